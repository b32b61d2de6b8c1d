/*
 * Checks where keystrokes go when a menu, question or dialog closes under the user's hands, and
 * that none of them sends a draft unasked. Each test begins in an open chat with an empty message
 * field and types without clicking back into it, so the text shows where the focus went. draft()
 * tells what the field holds, sendings() what has reached the server. Several tests end with an
 * Enter that must send, to prove that the hold on sending does not last.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test } from 'vitest';
import { BasePopupView } from '../components/popup';
import { View } from '../components/view';
import { ask } from '../core/alerts';
import { inUsersTurn, stageWithServerEachTest } from '../testing';
import { annaAtHerDesk, type Desk, drawnRows, part, rowsSaying, until } from './testing';

const stage = stageWithServerEachTest();

/**
 * A minimal dialog with one field that takes the focus. The tests close it with remove(), as if it
 * went by itself and not by the user's answer.
 */
@View({
  className: 'popup-layout',
  escapeEvent: 'form',
  template: () => '<div class="popup"><input data-autofocus></div>',
})
class FormPopup extends BasePopupView {}

let desk: Desk;
let room: string;
const draft = () => part('.js-message-text').textContent;
const dialog = () => page.getByRole('dialog');
const lastRow = () => drawnRows().at(-1) as HTMLElement;
const sendings = () => desk.sent('sendMessage');

/**
 * The default is worked out at each call, so it means the row that is last at that moment.
 */
async function openMenu(row = lastRow()): Promise<void> {
  await userEvent.click(row.querySelector('.message__text') as Element, { button: 'right' });
  await expect.element(page.getByRole('menuitem', { name: 'Delete' })).toBeVisible();
}

async function askToDelete(): Promise<void> {
  await openMenu();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await expect.element(dialog()).toBeVisible();
}

beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
  room = await stage.server.knobs.addLongChat(5);
  await desk.open(room);
  await userEvent.clear(part('.js-message-text'));
});

test.each([
  ['menu', openMenu],
  ['question', askToDelete],
])('a message that goes under its own %s leaves the keyboard in the chat', async (_name, open) => {
  await open();
  // Read before the deletion, since lastRow() gives the row above once this one has gone.
  const { id } = lastRow();
  await stage.server.knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [id], delForAll: true });
  await until(() => lastRow().id === id).toBe(false);
  await expect.element(dialog()).not.toBeInTheDocument();
  await expect.element(page.getByRole('menuitem')).not.toBeInTheDocument();
  await userEvent.keyboard('See you');
  expect(draft()).toBe('See you');
});

test('arrow and Enter that were meant for the menu of a message send no draft when that message goes', async () => {
  await userEvent.type(part('.js-message-text'), 'Half a dra');
  await openMenu();
  const { id } = lastRow();
  await stage.server.knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [id], delForAll: true });
  await expect.element(page.getByRole('menuitem')).not.toBeInTheDocument();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  expect([draft(), await sendings()]).toEqual(['Half a dra', []]);
  // The text and the Enter that follow are meant for the composer, so this time the draft does go
  // and the field empties.
  await userEvent.keyboard('{End}ft{Enter}');
  await until(draft).toBe('');
});

// The last column says how the question loses its subject: the message is deleted, or the pins are
// taken off.
test.each([
  ['pin', 'Pin', 'deletes'],
  ['unpin', 'Unpin the message', 'deletes'],
  ['unpin', 'Unpin the message', 'unpins'],
  ['unpin all', 'Unpin all messages', 'unpins'],
])(
  'the question to %s ("%s") goes when Ben %s what it is about, and she writes on in the chat',
  async (wish, name, act) => {
    const { id } = lastRow();
    const { knobs } = stage.server;
    // Only an unpinned message can be offered for pinning; the other questions need pins first,
    // and "unpin all" gets every drawn row.
    if (wish === 'pin') await openMenu();
    else await knobs.pin(desk.ben, wish === 'unpin' ? [id] : drawnRows().map((row) => row.id));
    if (wish === 'unpin all') await page.getByRole('button', { name: 'All pinned messages' }).click();
    // Exact, because "Pin" is also part of other names, such as "Unpin the message".
    await page.getByRole(wish === 'pin' ? 'menuitem' : 'button', { name, exact: true }).click();
    await expect.element(dialog()).toBeVisible();
    if (act === 'deletes') await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [id], delForAll: true });
    else await knobs.emitAs(desk.ben, 'unpinAllMessages', { chatId: room });
    await expect.element(dialog()).not.toBeInTheDocument();
    await userEvent.keyboard('See you');
    expect(draft()).toBe('See you');
  },
);

test('who unpins from the banner goes on writing', async () => {
  await stage.server.knobs.pin(desk.ben, [lastRow().id]);
  await page.getByRole('button', { name: 'Unpin the message' }).click();
  // Answers the question that the click has opened; the focus must then return to the field
  // without another click.
  await userEvent.keyboard('{Enter}');
  await until(() => part('.pinned-banner')).toBeNull();
  await userEvent.keyboard('See you');
  expect(draft()).toBe('See you');
});

test('the second half of a double Enter that has answered a question sends no draft, and the next text goes', async () => {
  await userEvent.type(part('.js-message-text'), 'Half a dra');
  // The answer is not awaited, for the promise stays open until the keyboard below has answered
  // the question.
  inUsersTurn(() => void ask({ title: 'Delete?', answers: [{ title: 'Yes' }] }));
  await expect.element(dialog()).toBeVisible();
  // Both strokes are sent in one go: the first answers, and the second arrives when the composer
  // may already have the focus.
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.element(dialog()).not.toBeInTheDocument();
  expect(draft()).toBe('Half a dra');
  await userEvent.keyboard('ft{Enter}');
  await until(() => rowsSaying('Half a draft')).toHaveLength(1);
});

test.each([
  ['by and by', () => userEvent.keyboard('Weekly s')],
  [
    'with clicks',
    async () => {
      await userEvent.keyboard('Weekly s');
      await userEvent.click(document.activeElement as Element);
    },
  ],
  [
    // All that a busy page has missed comes before its timers.
    'while the page was busy',
    () => {
      // The three events run in one piece, with no timer between them, as when a page catches up
      // on its input.
      const field = document.activeElement as Element;
      field.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, detail: 1 }));
      field.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, key: 'W' }));
      document.execCommand('insertText', false, 'W');
    },
  ],
])(
  'what she was writing %s in a dialog that goes by itself is kept in the composer, and sent to nobody',
  async (_, write) => {
    await userEvent.type(part('.js-message-text'), 'Half a dra');
    const form = inUsersTurn(() => new FormPopup().open());
    // Clears the dialog away even if the test fails before it reaches remove().
    stage.onClose(() => form.remove());
    await until(() => form.el.contains(document.activeElement)).toBe(true);
    await write();
    form.remove();
    // The rest of "Weekly sync" lands behind the draft: "Half a dra" and "ync" make "Half a
    // draync". Neither of the two Enters may send that mixture.
    await userEvent.keyboard('ync{Enter}{Enter}');
    expect(draft()).toBe('Half a draync');
    expect(await sendings()).toEqual([]);
  },
);

// The keys hold the first Enter, which must not send; the last column is what stands in the field
// after it. In the second row Ctrl+A selects the stray "ync", and "See you" replaces it.
test.each([
  ['has read what went astray, and means it', 'ync{Enter}', 'ync'],
  ['has read it, and writes something else', 'ync{Enter}{Control>}a{/Control}See you', 'See you'],
])('after a dialog that has gone by itself, who %s sends with the second Enter', async (_name, keys, text) => {
  await userEvent.click(part('.js-message-text'));
  const form = inUsersTurn(() => new FormPopup().open());
  stage.onClose(() => form.remove());
  await userEvent.keyboard('Weekly s');
  form.remove();
  await userEvent.keyboard(keys);
  expect(draft()).toBe(text);
  // Shift is pressed and let go before Enter, so this is a plain Enter and no line break. Unlike
  // two Enters in a row, it sends.
  await userEvent.keyboard('{Shift}{Enter}');
  expect(draft()).toBe('');
  await until(() => rowsSaying(text)).toHaveLength(1);
});
