import { userEvent } from '@vitest/browser/context';
import { expect, onTestFinished, test } from 'vitest';
import { trapFocus } from '.';

function add(markup: string): HTMLElement {
  const box = document.body.appendChild(document.createElement('div'));
  box.innerHTML = markup;
  onTestFinished(() => box.remove());
  return box;
}

function trap(box: HTMLElement): () => void {
  const release = trapFocus(box);
  onTestFinished(release);
  return release;
}

const focused = () => document.activeElement?.id;

test('Tab goes round inside, in both directions, past what cannot take the focus', async () => {
  add('<button id="before"></button>');
  const dialog = add(`
    <input id="name" data-autofocus><button disabled></button><button hidden></button>
    <input type="radio" name="kind" id="chosen" checked><input type="radio" name="kind">`);
  add('<button id="after"></button>');
  trap(dialog);

  const visited = [focused()];
  for (const shift of [false, false, true, true]) {
    await userEvent.tab({ shift });
    visited.push(focused());
  }
  expect(visited).toEqual(['name', 'chosen', 'name', 'chosen', 'name']);
});

test('the caret waits behind the text of a field', async () => {
  const dialog = add('<input value="Weekly" data-autofocus>');
  trap(dialog);
  await userEvent.keyboard(' sync');
  expect(dialog.querySelector('input')?.value).toBe('Weekly sync');
});

test('a dialog that opens another and closes first hands its opener on', () => {
  add('<button id="opener"></button>').querySelector('button')?.focus();
  const first = add('<button id="first" data-autofocus></button>');
  const closeFirst = trap(first);
  const closeSecond = trap(add('<button id="second" data-autofocus></button>'));

  closeFirst();
  first.remove();
  expect(focused()).toBe('second');
  closeSecond();
  expect(focused()).toBe('opener');
});

test('waits for a dialog that is shown later', async () => {
  const dialog = add('<button id="late" data-autofocus></button>');
  dialog.hidden = true;
  trap(dialog);
  await new Promise(requestAnimationFrame);

  dialog.hidden = false;
  await expect.poll(focused).toBe('late');
});

test('a dialog that shows late beneath another gets the focus when that one closes', async () => {
  const dialog = add('<button id="late" data-autofocus></button>');
  dialog.hidden = true;
  trap(dialog);
  const closeFront = trap(add('<button id="front" data-autofocus></button>'));
  dialog.hidden = false;
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  expect(focused()).toBe('front');
  closeFront();
  expect(focused()).toBe('late');
});

test.each([
  ['the row of a list', '<ul tabindex="-1" id="list"><li><button id="opener"></button></li></ul>', 'li', 'list'],
  ['the button in a field', '<div><input id="field"><p><button id="opener"></button></p></div>', 'p', 'field'],
  ['one that is only hidden', '<ul tabindex="-1" id="list"><li><button id="opener"></button></li></ul>', '', 'list'],
])(
  'what is opened gives the keyboard to what stands around its opener when that has gone: %s',
  (_case, markup, gone, next) => {
    const page = add(markup);
    const opener = page.querySelector('button') as HTMLElement;
    opener.focus();
    const close = trap(add('<button data-autofocus></button>'));
    if (gone) page.querySelector(gone)?.remove();
    else opener.hidden = true;
    close();
    expect(focused()).toBe(next);
  },
);

test('a dialog whose opener has gone from another one leads back into that, and not past it', () => {
  add('<button id="page"></button>').querySelector('button')?.focus();
  const first = add(
    '<input id="name" data-autofocus><ul tabindex="-1" id="list"><li><button id="opener"></button></li></ul>',
  );
  const closeFirst = trap(first);
  first.querySelector('button')?.focus();
  const closeSecond = trap(add('<button data-autofocus></button>'));
  first.querySelector('li')?.remove();
  closeSecond();
  expect(focused()).toBe('list');
  closeFirst();
  expect(focused()).toBe('page');
});
