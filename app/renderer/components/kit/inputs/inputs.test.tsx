/*
 * Drives the search field, the text field and the checkbox with browser input and checks what they
 * report to their owners. The search tests take over the clock before rendering, and the function
 * they get back moves time on by the milliseconds given, so the 500 ms wait can be checked to the
 * millisecond.
 */
import { page, userEvent } from '@vitest/browser/context';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { settle, stopClock } from '../samples/testing';
import { Checkbox, SearchField, TextField } from '.';

const stage = stageEachTest();
const search = page.getByRole('searchbox');

test('a search is reported once, 500 ms after the last key, and not when it ends where it began', async () => {
  const pass = stopClock();
  const onChange = vi.fn();
  await settle(() => stage.render(<SearchField onChange={onChange} />));
  await search.click();
  // Types a letter and deletes it, so the text is empty again when the wait ends and no report is
  // due.
  await userEvent.keyboard('x{Backspace}');
  await pass(500);
  await userEvent.keyboard('ab');
  await pass(400);
  // This key comes 400 ms after the others and starts the wait anew: 499 ms later nothing has been
  // reported, and 1 ms more brings a single call with 'abc'.
  await userEvent.keyboard('c');
  await pass(499);
  expect(onChange).not.toHaveBeenCalled();
  await pass(1);
  expect(onChange.mock.calls).toEqual([['abc']]);
});

test.each([
  ['pointer', () => page.getByRole('button', { name: 'Clear' }).click()],
  ['keyboard', () => userEvent.keyboard('{Tab}{Enter}')],
])('clearing by %s reports at once, drops the waiting search and leaves the focus in the input', async (_, clear) => {
  const pass = stopClock();
  const onChange = vi.fn();
  await settle(() => stage.render(<SearchField defaultValue="old" onChange={onChange} />));
  await search.fill('new');
  // 'new' is still waiting here, as no time has passed since it was filled in. Clearing reports
  // the empty text at once, and the 500 ms that follow must not add a second call.
  await clear();
  expect(onChange.mock.calls).toEqual([['']]);
  await pass(500);
  expect(onChange).toHaveBeenCalledOnce();
  expect(search.element()).toHaveFocus();
});

test('a removed search field reports nothing', async () => {
  const pass = stopClock();
  const onChange = vi.fn();
  const field = stage.render(<SearchField onChange={onChange} />);
  await search.fill('a');
  // Unmounts while the report of 'a' is still waiting.
  await settle(field.unmount);
  await pass(500);
  expect(onChange).not.toHaveBeenCalled();
});

/**
 * Hands back a value that differs from the typed one, so the field has to take over ' plan ' as
 * 'plan'.
 */
function TrimmingOwner() {
  const [value, setValue] = useState('');
  return <SearchField value={value} onChange={(text) => setValue(text.trim())} />;
}

test("a controlled search field shows its owner's answer", async () => {
  const pass = stopClock();
  stage.render(<TrimmingOwner />);
  await search.fill(' plan ');
  await pass(500);
  expect(search.element()).toHaveValue('plan');
});

test('labels name and press their controls without an id from the caller', async () => {
  const onChange = vi.fn();
  stage.render(
    <>
      <TextField labelText="Name" required />
      <Checkbox label="For everyone" onChange={onChange} />
    </>,
  );
  await page.getByText('Name*').click();
  expect(page.getByRole('textbox', { name: 'Name' }).element()).toHaveFocus();
  await page.getByText('For everyone').click();
  // The click on the label has ticked the box and the space bar unticks it, hence `true` and then
  // `false`.
  await userEvent.keyboard('{Tab} ');
  expect(onChange.mock.calls).toEqual([[true], [false]]);
});
