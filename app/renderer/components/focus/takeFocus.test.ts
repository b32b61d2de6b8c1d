import { userEvent } from '@vitest/browser/context';
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { leaveField, takeFocus, trapFocus } from '.';
import { type KeyboardFacts, mayTakeFocus } from './mayTakeFocus';

test.each<[string, Partial<KeyboardFacts>, boolean]>([
  ['follows a click or a key', { isUsersTurn: true }, true],
  ['follows the button that is about to close its dialog', { isUsersTurn: true, isBehindDialog: true }, true],
  ['stays when something comes late', {}, false],
  ['is found again when it is lost', { isLost: true }, true],
  ['stays in an open dialog, also when nothing there has it', { isLost: true, isBehindDialog: true }, false],
  ['goes on to what the user waits for', { isAwaited: true }, true],
  ['stays in the dialog that a user who waits has opened', { isAwaited: true, isBehindDialog: true }, false],
])('the keyboard %s', (_claim, facts, expected) => {
  const facing = { isUsersTurn: false, isLost: false, isAwaited: false, isBehindDialog: false };
  expect(mayTakeFocus({ ...facing, ...facts })).toBe(expected);
});

describe('in the page', () => {
  let page: HTMLElement;
  const part = (id: string) => page.querySelector<HTMLElement>(`#${id}`) as HTMLElement;
  const focused = () => document.activeElement?.id;

  beforeEach(() => {
    page = document.body.appendChild(document.createElement('div'));
    page.innerHTML = `
      <input id="search"><button id="row">Row</button>
      <div id="composer"><button id="send">Send</button><div id="field" contenteditable>Text</div></div>
      <div id="dialog"><button id="yes">Yes</button><input id="late"></div>`;
    return () => page.remove();
  });

  test('the rest of a turn answers its click, a later turn does not', async () => {
    const answers: unknown[] = [];
    part('row').onclick = async () => {
      await Promise.resolve();
      answers.push(takeFocus(part('field')), focused());
      part('search').focus();
      setTimeout(() => answers.push(takeFocus(part('field')), focused()));
    };
    await userEvent.click(part('row'));
    await expect.poll(() => answers).toEqual([true, 'field', false, 'search']);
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
});
