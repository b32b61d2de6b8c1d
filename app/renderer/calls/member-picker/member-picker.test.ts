/*
 * Opens the member picker in a real browser page against a stage server, and checks which lists
 * its promise gives. Each test begins with openPicker, which signs in, sets the server's list of
 * members, opens the picker and waits until a row is visible. The array it hands back is filled
 * when the picker ends with lists, so it stays empty as long as no call was confirmed.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import type { WhomToRing } from '../../records/calls';
import { ChatModel } from '../../records/chats';
import { pressWhereTheyStood, stageWithServerEachTest } from '../../testing';
import { openMemberPicker } from './openMemberPicker';

const stage = stageWithServerEachTest();
const row = (name: string) => page.getByRole('checkbox', { name, exact: true });
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const chips = () => [...document.querySelectorAll('.chip')].map(({ textContent }) => textContent?.trim());
const count = () => document.querySelector('.js-selected-members-count')?.textContent;

async function openPicker(size: number) {
  await stage.signIn();
  // The signed-in user takes one place in the list: a size of 10 makes user0 to user8, and Anna is
  // the tenth.
  const people = Array.from({ length: size - 1 }, (_, index) => ({ _id: `user${index}`, name: `User ${index}.` }));
  const list = [{ _id: stage.server.accounts[0].id, name: 'Anna' }, ...people];
  await stage.server.knobs.answerWith({ path: '/room/team/users', body: { code: 1, data: { list, total: size } } });
  const chat = new ChatModel({
    chatId: 'team',
    chatType: 3,
    roomID: '3-team',
    room: { _id: 'team', usersCount: size },
  });
  stage.onClose(() => chat.release());
  const asked: WhomToRing[] = [];
  // Not awaited, because the promise settles when the dialog ends, and the test has yet to press
  // its buttons.
  void openMemberPicker(chat, { title: 'Whom?', cancel: 'Cancel', call: 'Call' }, []).then(
    (lists) => lists && asked.push(lists),
  );
  await expect.element(row('User 1.')).toBeVisible();
  return asked;
}

test('a small group opens with everybody picked, and whoever is unpicked does not ring', async () => {
  const asked = await openPicker(10);
  expect(count()).toBe('Participants of the selective call: 10');
  await row('User 1.').click();
  // With a member unpicked, Escape brings up a question instead of closing. The second Escape
  // dismisses just that question, so the picker is still there for the next press.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog', { name: 'Close without saving?' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await press('Remove User 2.');
  // Ten less User 1 and User 2. One was unpicked by its row, the other by its chip.
  expect(count()).toBe('Participants of the selective call: 8');
  await press('Call');
  expect(asked).toEqual([{ selectedParticipants: null, excludedParticipants: ['user1', 'user2'] }]);
});

test('a larger group opens with nobody picked, and only the picked ring', async () => {
  const asked = await openPicker(21);
  const call = page.getByRole('button', { name: 'Call', exact: true });
  await expect.element(call).toBeDisabled();
  await row('User 1.').click();
  await row('User 2.').click();
  // The second click on the same row unpicks it, which leaves user1 alone.
  await row('User 2.').click();
  await call.click();
  expect(asked).toEqual([{ selectedParticipants: ['user1'], excludedParticipants: null }]);
});

test('quick presses on rows pick those that stood there', async () => {
  await openPicker(21);
  // All four elements are looked up before the first press, so a row that moves as chips appear is
  // not looked up again.
  await pressWhereTheyStood([1, 2, 3, 4].map((index) => row(`User ${index}.`).element()));
  expect(chips()).toEqual(['User 1.', 'User 2.', 'User 3.', 'User 4.']);
});

test('"Select all" rings the whole group, and "Reset all" leaves nobody', async () => {
  const asked = await openPicker(21);
  await press('Select all');
  expect(count()).toBe('Participants of the selective call: 21');
  await press('Reset all');
  // With nobody picked the count is an empty text, not a line with 0.
  expect([count(), document.querySelectorAll('.chip').length]).toEqual(['', 0]);
  await press('Select all');
  await page.getByRole('searchbox').click();
  // Enter belongs to the search, not to the call.
  await userEvent.keyboard('{Enter}');
  expect(asked).toEqual([]);
  await press('Call');
  // Two nulls stand for the whole group: nobody is named as picked or as left out.
  expect(asked).toEqual([{ selectedParticipants: null, excludedParticipants: null }]);
});
