import { userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { holdKeysFor, keepKeyboard, setPartInReach, trapFocus } from '.';

let page: HTMLElement;
let open: () => void;
let presses: string[];
const part = <Part extends HTMLElement = HTMLElement>(id: string) => page.querySelector(`#${id}`) as Part;
const focused = () => document.activeElement?.id;

/** The button asks for a dialog, which stands there only after `open`. */
beforeEach(async () => {
  page = document.body.appendChild(document.createElement('div'));
  page.innerHTML = '<input id="search"><button id="ask">New table</button>';
  presses = [];
  let release = () => {};
  const code = new Promise<void>((resolve) => (open = resolve));
  async function load(markup: string): Promise<void> {
    await code;
    const dialog = document.createElement('div');
    dialog.ariaModal = 'true';
    dialog.onkeydown = ({ key }) => presses.push(key);
    release = trapFocus(dialog);
    dialog.innerHTML = markup;
    page.append(dialog);
  }
  part('ask').onclick = ({ shiftKey }) =>
    void holdKeysFor(
      load(shiftKey ? '<button id="send" data-autofocus>' : '<input id="name" data-autofocus value="">'),
    );
  return () => {
    release();
    page.remove();
  };
});

test.each<[string, string, string, string[]]>([
  ['letters', 'Plam{Backspace}n', 'Plan', []],
  ['a text and the Enter behind it', 'Plan{Enter}B', 'Plan', ['Enter']],
  ['an Enter alone', '{Enter}', '', []],
  ['Escape', 'Pl{Escape}', 'Pl', ['Escape']],
])('%s before the dialog is there: its field gets what was meant for it', async (_name, typed, value, keys) => {
  await userEvent.click(part('ask'));
  await userEvent.keyboard(typed);
  open();
  await expect.poll(focused).toBe('name');
  expect([part<HTMLInputElement>('name').value, presses]).toEqual([value, keys]);
  await userEvent.keyboard('!');
  expect(part<HTMLInputElement>('name').value).toBe(`${value}!`);
});

test('a dialog without a field gets no Enter that was pressed before anybody could read it', async () => {
  await userEvent.click(part('ask'), { modifiers: ['Shift'] });
  await userEvent.keyboard('Plan{Enter}');
  open();
  await expect.poll(focused).toBe('send');
  expect(presses).toEqual([]);
});

test.each([
  ['{Escape}never mind', 'never mind'],
  ['one{Enter}two', 'one two'],
])('%s before a dialog without a field: the text goes on in the message', async (typed, text) => {
  const message = document.createElement('div');
  message.contentEditable = 'true';
  message.dataset.messageField = '';
  page.append(message);
  await userEvent.click(part('ask'), { modifiers: ['Shift'] });
  await userEvent.keyboard(typed);
  open();
  await expect.poll(() => message.textContent).toBe(text);
});

test('who goes on in another field writes there', async () => {
  await userEvent.click(part('ask'));
  await userEvent.keyboard('Pl');
  await userEvent.click(part('search'));
  await userEvent.keyboard('clara');
  expect(part<HTMLInputElement>('search').value).toBe('clara');
});

test('a press on what stays in reach, a tool of the call for instance, takes the dialog none of its keys', async () => {
  const tools = page.appendChild(document.createElement('div'));
  tools.innerHTML = '<button id="mute">Mute</button>';
  for (const stop of [keepKeyboard(), setPartInReach(() => tools)]) onTestFinished(stop);
  await userEvent.click(part('ask'));
  await userEvent.keyboard('Pl');
  await userEvent.click(part('mute'));
  await userEvent.keyboard('an');
  open();
  await expect.poll(focused).toBe('name');
  expect(part<HTMLInputElement>('name').value).toBe('Plan');
});

test('code that never comes gives the keyboard back', async () => {
  part('ask').onclick = () => void holdKeysFor(Promise.reject(new Error('No such file'))).catch(() => {});
  await userEvent.click(part('ask'));
  await expect.poll(focused).toBe('ask');
  expect(document.querySelectorAll('input')).toHaveLength(1);
});
