/*
 * Runs the field in a page, with a rule against slashes and a default text. The first test follows
 * an error from typing to its disappearance. The second checks the handed-out text at the start
 * and after a set that follows typing.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { FieldComponent, FieldModel } from '.';

const stage = stageEachTest();
const input = () => page.getByRole('textbox', { name: 'Name' });

function showField() {
  const model = new FieldModel({
    placeholder: 'Name',
    value: ' "Plan" ',
    fillByDefault: () => 'New document',
    findError: (text) => (text.includes('/') ? 'No slashes' : undefined),
  });
  return stage.show(new FieldComponent({ model }));
}

test('shows the error of what is typed, until the default is filled in', async () => {
  const field = showField();
  await input().fill(' a/b ');
  await expect.element(input()).toHaveAccessibleDescription('No slashes');
  // The text is handed out trimmed, even though it breaks the rule.
  expect(field.getFieldValue()).toBe('a/b');

  await page.getByRole('button', { name: 'Fill in by default' }).click();
  await expect.element(input()).toBeValid();
  expect([field.getFieldValue(), field.model.get('value')]).toEqual(['New document', 'New document']);
});

test('always hands out the text that is on screen', async () => {
  const field = showField();
  expect(field.getFieldValue()).toBe('"Plan"');
  await input().fill('Typed');
  // Typing has kept "Typed" in the view; this call drops it, so the input is read again and
  // trimmed.
  field.setFieldValue('Uploaded ');
  expect(field.getFieldValue()).toBe('Uploaded');
});
