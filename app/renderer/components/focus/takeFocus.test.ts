import { userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { currentWish, ignoreEnter, keepKeyboard, leaveField, takeFocus, trapFocus, type Wish } from '.';

let page: HTMLElement;
const part = (id: string) => page.querySelector<HTMLElement>(`#${id}`) as HTMLElement;
const focused = () => document.activeElement?.id;
const aTurnLater = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  page = document.body.appendChild(document.createElement('div'));
  page.innerHTML = `
    <input id="search"><button id="row">Row</button><button id="other">Other</button>
    <div id="composer"><button id="send">Send</button><div id="field" contenteditable>Text</div></div>
    <div id="dialog"><button id="yes">Yes</button><input id="late"></div>`;
  const stop = keepKeyboard();
  return () => {
    stop();
    page.remove();
  };
});

const press = () => userEvent.click(part('row'));
const pressByKey = async () => {
  part('row').focus();
  await userEvent.keyboard('{Enter}');
};

test.each([
  ['a press into a field', press, 'field', true],
  ['a press to no button', press, 'other', false],
  ['a key anywhere', pressByKey, 'other', true],
])('the keyboard follows %s, also when the answer comes late', async (_name, act, target, isTaken) => {
  const takes: boolean[] = [];
  let wish: Wish | undefined;
  part('row').onclick = () => {
    wish = currentWish();
    takes.push(takeFocus(part(target)));
  };
  part('search').focus();
  await act();
  part('search').focus();
  takes.push(takeFocus(part(target)), takeFocus(part(target), { wish }));
  expect(takes).toEqual([isTaken, false, isTaken]);
});

test('a wish is forgotten when the user goes on', async () => {
  let wish: Wish | undefined;
  part('row').onclick = () => {
    wish = currentWish();
  };
  await press();
  await userEvent.type(part('search'), 'a');
  expect([takeFocus(part('field'), { wish }), focused()]).toEqual([false, 'search']);
});

test('an answer finds the user who waits beside the button, and no other', () => {
  for (const [place, expected] of [
    ['send', 'field'],
    ['row', 'row'],
    ['search', 'search'],
  ] as const) {
    part(place).focus();
    takeFocus(part('field'), { from: part('composer') });
    expect(focused()).toBe(expected);
  }
});

test('what has gone or cannot take keys any more has lost it', () => {
  const losses: ((button: HTMLElement) => void)[] = [
    (button) => (button.hidden = true),
    (button) => button.setAttribute('disabled', ''),
    (button) => button.parentElement?.toggleAttribute('inert', true),
    (button) => button.remove(),
  ];
  for (const lose of losses) {
    part('send').focus();
    lose(part('send'));
    takeFocus(part('row'));
    expect(focused()).toBe('row');
    page.querySelector('#composer')?.removeAttribute('inert');
    page.querySelector('#send')?.removeAttribute('disabled');
    part('send')?.toggleAttribute('hidden', false);
  }
});

test('nothing takes it from who is in the middle of a text, also when its field has gone', async () => {
  await userEvent.type(part('search'), 'half a te');
  part('search').remove();
  expect(takeFocus(part('late'))).toBe(false);
  await userEvent.click(part('row'));
  expect(takeFocus(part('late'))).toBe(true);
});

test('what comes in the place of the chat does not get what is meant for the next message', async () => {
  const field = openChat();
  await userEvent.keyboard('{Enter}');
  field.remove();
  expect(takeFocus(part('late'))).toBe(false);
  await userEvent.keyboard('another{Enter}');
  expect(takeFocus(part('late'))).toBe(false);
  await userEvent.click(part('row'));
  expect(takeFocus(part('late'))).toBe(true);
});

test.each<[string, string, number, string, string[]]>([
  ['has just gone by itself', '{ArrowDown}', 0, '{Escape}{Escape}', ['field']],
  ['has gone by itself a while ago', '{ArrowDown}', 1000, '{Escape}{Escape}', ['field', 'field']],
  ['has gone by itself a while ago', '{ArrowDown}', 1000, '{Enter}', ['field']],
  ['the user has just left', '{ArrowDown}{Enter}', 0, '{Escape}{Escape}', ['field', 'field']],
  ['has gone long after the last press there', '{ArrowDown}{Enter}', -3000, '{Escape}{Escape}', ['field']],
  ['has gone long after the last press there', '{ArrowDown}{Tab}', -3000, '{Enter}', []],
  ['a slow answer to an Enter has just closed', '{ArrowDown}{Enter}', -1300, '{Enter}', []],
  ['a slow answer to an Enter has just closed', '{ArrowDown}{Enter}', -1300, '{Escape}{Escape}', ['field']],
])('behind a menu that %s, the page hears what was meant for it', async (_case, keys, agoMs, next, heard) => {
  openChat();
  const close = trapFocus(part('dialog'));
  await userEvent.keyboard(keys);
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() - agoMs);
  close();
  clock.mockRestore();
  const places: unknown[] = [];
  page.onkeydown = ({ target }) => places.push((target as Element).id);
  await userEvent.keyboard(next);
  expect(places).toEqual(heard);
});

test.each([
  ['none sends', 'field', [1300]],
  ['each acts elsewhere than', 'search', [100, 750, 1300]],
])('of several Enters within a second, %s what has come into the message by itself', (_name, place, heard) => {
  openChat();
  ignoreEnter(1000);
  const start = performance.now();
  const acting: number[] = [];
  for (const ms of [100, 750, 1300]) {
    const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
    vi.spyOn(event, 'timeStamp', 'get').mockReturnValue(start + ms);
    page.onkeydown = () => acting.push(ms);
    part(place).dispatchEvent(event);
  }
  expect(acting).toEqual(heard);
});

test("a dialog's late field takes it from the dialog's frame, and not from a button that the user has reached", () => {
  onTestFinished(trapFocus(part('dialog')));
  expect(focused()).toBe('dialog');
  expect([takeFocus(part('field')), takeFocus(part('late')), focused()]).toEqual([false, true, 'late']);
  part('yes').focus();
  expect([takeFocus(part('late')), focused()]).toEqual([false, 'yes']);
});

test('who goes on outside the page leaves a field, and no dialog', () => {
  part('search').focus();
  leaveField();
  expect(document.activeElement).toBe(document.body);
  onTestFinished(trapFocus(part('dialog')));
  part('late').focus();
  leaveField();
  expect(focused()).toBe('late');
});

/** The chat in sight. */
function openChat(): HTMLElement {
  const field = part('field');
  field.dataset.messageField = '';
  field.focus();
  getSelection()?.collapse(field.firstChild, 2);
  return field;
}

const PRESSES: [string, () => Promise<unknown>][] = [
  ['a button', () => userEvent.click(part('row'))],
  ['a draggable row', () => userEvent.click(Object.assign(part('row'), { draggable: true }))],
  [
    'the ground',
    () => userEvent.click(Object.assign(part('dialog'), { tabIndex: -1 }), { position: { x: 300, y: 2 } }),
  ],
  ['a tick box by its label', () => userEvent.click(part('tick').parentElement as Element)],
];

test.each(PRESSES)('a press on %s leaves keyboard and caret in the message', async (_name, act) => {
  part('dialog').insertAdjacentHTML('beforeend', '<label>Tick <input type="checkbox" id="tick"></label>');
  const field = openChat();
  let presses = 0;
  part('row').onclick = () => presses++;
  await act();
  await aTurnLater();
  await userEvent.keyboard(' or ');
  expect([field.textContent, presses < 2]).toEqual(['Te or xt', true]);
});

test.each([
  [' ', []],
  ['Enter', ['field']],
])('a "%s" right behind a press is for the message, and not for what was pressed', async (key, expected) => {
  const [field, row] = [openChat(), Object.assign(part('row'), { draggable: true })];
  const heard: string[] = [];
  for (const place of [field, row]) place.onkeydown = () => heard.push(place.id);
  // A channel of others takes a comment only once a chat is ticked.
  field.contentEditable = 'false';
  row.onclick = () => {
    field.contentEditable = 'true';
    row.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  };
  await userEvent.click(row);
  expect([heard, focused()]).toEqual([expected, 'field']);
});

test('an Enter right behind the press that opens another chat sends nothing there', async () => {
  const [field, row] = [openChat(), Object.assign(part('row'), { draggable: true })];
  const heard: string[] = [];
  page.onkeydown = ({ target }) => heard.push((target as Element).id);
  row.onclick = () => {
    field.replaceWith(field.cloneNode(true));
    row.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
  };
  await userEvent.click(row);
  expect([heard, focused()]).toEqual([['row'], 'field']);
});

test('what is typed outside any field is written into the message, and a button reached by keys hears its blank', async () => {
  const field = openChat();
  let presses = 0;
  part('row').onclick = () => presses++;
  field.blur();
  await userEvent.keyboard(' o');
  part('row').focus();
  await userEvent.keyboard(' ');
  expect([field.textContent, presses]).toEqual(['Te oxt', 1]);
  await userEvent.keyboard('h');
  expect(field.textContent).toBe('Te ohxt');
});

test.each([
  ['not a button elsewhere', '', 0],
  ["a dialog's first one", ' data-autofocus', 2],
  ['the opener of a list', ' role="combobox"', 2],
])('after a press by which code has led there, Enter and blank press %s', async (_name, marks, expected) => {
  part('dialog').insertAdjacentHTML('beforeend', `<button type="button" id="next"${marks}>Next</button>`);
  let presses = 0;
  part('next').onclick = () => presses++;
  // It can be pressed only a moment after the dialog has opened.
  part('next').hidden = true;
  part('row').onclick = () => {
    onTestFinished(trapFocus(part('dialog')));
    part('next').hidden = false;
    takeFocus(part('next'));
  };
  await userEvent.click(part('row'));
  await aTurnLater();
  await userEvent.keyboard('{Enter} ');
  expect([focused(), presses]).toEqual(['next', expected]);
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Tab} ');
  expect([focused(), presses]).toEqual(['next', expected + 1]);
});

test('selected text stays selected, and writing goes on in the message', async () => {
  const field = openChat();
  const text = Object.assign(document.createElement('p'), { textContent: 'Something to copy', tabIndex: 0 });
  page.prepend(text);
  await userEvent.tripleClick(text);
  await aTurnLater();
  expect([getSelection()?.toString().trim(), document.activeElement]).toEqual(['Something to copy', document.body]);
  await userEvent.keyboard('!');
  expect(field.textContent).toBe('Te!xt');
});
