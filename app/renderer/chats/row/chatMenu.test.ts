/*
 * Checks the context menu of a chat row, first as a plain list of titles for different kinds of
 * chat, then by choosing items on the rendered page. The page tests run against the stage's
 * server, whose answers can be replaced through its knobs, and wait by polling until the rows show
 * the result. They cover pinning at the limit, muting, deletion and the cancelling of a join
 * request.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { type ChatAttributes, ChatModel } from '../../records/chats';
import { groupEntry, onBus, privateEntry } from '../../records/chats/chats.fixture';
import { ChatContentView } from '..';
import { chatsStageEachTest, choose, names, rowElement } from '../testing/chatsStage';
import { getContextMenuItems } from './chatMenu';

const stage = chatsStageEachTest({ hasSamples: true });
const dialog = () => page.getByRole('dialog');
const press = (name: string) => dialog().getByRole('button', { name, exact: true }).click();
const isMuted = (name: string) => rowElement(name).querySelector('.js-chat-mute-icon') !== null;

async function showPage(): Promise<void> {
  stage.show(new ChatContentView()).$el.css('height', 650);
  // The rows arrive from the server, and a menu can be opened only on a row that is there.
  await expect.poll(names).not.toEqual([]);
}

test('each kind of chat has its own items', () => {
  // The pairs differ in few fields, so the effect of each can be read off: status 3 adds Delete to
  // a group, a `usersCount` of 1 then takes Leave away, and a pending request leaves only Pin and
  // Cancel request.
  const cases: [ChatAttributes, string][] = [
    [privateEntry('a', { isMuted: 1, pinned: 1 }), 'Unpin, Turn on notifications, Delete'],
    [groupEntry('b', { isReadOnly: 1 }), 'Pin, Turn off notifications, Leave channel'],
    [groupEntry('c', {}, { userStatus: 3 }), 'Pin, Turn off notifications, Leave group, Delete'],
    [groupEntry('d', {}, { userStatus: 3, usersCount: 1 }), 'Pin, Turn off notifications, Delete'],
    [groupEntry('e', { waitingForJoinApprove: 1 }), 'Pin, Cancel request'],
    [{ chatType: 4 }, 'Pin, Delete'],
    [{ chatType: 5 }, 'Pin, Turn off notifications'],
  ];
  const titles = cases.map(([entry]) => getContextMenuItems(new ChatModel(entry)).map(({ title }) => title));
  expect(titles.map((items) => items.join(', '))).toEqual(cases.map(([, expected]) => expected));
});

test('a fifth pin asks which one gives way, and then both rows move', async () => {
  await showPage();
  // The sample list starts with two pinned chats. The two pinned below make four, which is the
  // limit.
  const [newerPin, oldestPin] = names();
  for (const name of ['Clara Mendes', 'Spring release']) {
    await choose(name, 'Pin');
    // Waiting for each pin to reach the top fixes the order: Spring release, Clara Mendes, then
    // the two older pins.
    await expect.poll(() => names()[0]).toBe(name);
  }

  await choose('Кухня', 'Pin');
  await expect.element(dialog()).toHaveTextContent('You can pin no more than 4 chats');
  // Dismissing the question settles nothing, so the same pin can be asked for again and brings the
  // question back.
  await userEvent.keyboard('{Escape}');
  await choose('Кухня', 'Pin');
  // Counted from 0, the third entry is `newerPin`, which follows Spring release and Clara Mendes.
  await dialog().getByRole('listitem').nth(2).click();

  // The new pin goes to the top, and the other three keep their order below it.
  await expect.poll(() => names().slice(0, 4)).toEqual(['Кухня', 'Spring release', 'Clara Mendes', oldestPin]);
  expect(rowElement(newerPin ?? '').matches('.pinned')).toBe(false);
  const swaps = async () => (await stage.server.record()).events.filter(({ name }) => name === 'pinned_swap').length;
  expect(await swaps()).toBe(1);

  // Unpinned on another device while the question is open: there is room by now.
  await choose(newerPin ?? '', 'Pin');
  await expect.element(dialog()).toHaveTextContent('You can pin no more than 4 chats');
  // The first button in the popup belongs to the top pin, by now Кухня, so this unpins that chat
  // while its entry stays on offer.
  socketIOManager.emit('pinned', {
    chatId: document.querySelector<HTMLButtonElement>('.js-select-chat')?.value,
    state: 0,
  });
  await expect.poll(() => rowElement('Кухня').matches('.pinned')).toBe(false);
  await dialog().getByRole('listitem').nth(0).click();
  await expect.poll(() => names()[0]).toBe(newerPin);
  // Still one: picking an entry that is no longer pinned sends a plain `pinned` and not a second
  // swap.
  expect(await swaps()).toBe(1);
});

test('any other refusal of a pin is told with its code', async () => {
  await stage.server.knobs.answerWith({ path: '/history/1', body: { code: 1, data: { list: [groupEntry('team')] } } });
  await showPage();

  // The failure is put on the bus directly, with a code other than that of the limit, so no pin
  // has to be tried.
  onBus('CHAT_PINNING_FAILED', { chatId: 'entry-team', code: 4000001 });

  await expect.element(dialog()).toHaveTextContent(/An error occurred while pinning the chat.*Error: 4000001/);
});

test('muting shows when the server agrees, and a deletion waits for it too', async () => {
  await showPage();
  await choose('Weekly sync', 'Turn off notifications');
  await expect.poll(() => isMuted('Weekly sync')).toBe(true);
  await choose('Weekly sync', 'Turn on notifications');
  await expect.poll(() => isMuted('Weekly sync')).toBe(false);

  // This refusal serves one request only: the same deletion goes through in the loop below.
  await stage.server.knobs.answerWith({ path: `/room/${stage.server.roomId}`, method: 'DELETE', status: 500 });
  await choose('Weekly sync', 'Delete');
  await expect.element(dialog()).toHaveTextContent('Are you sure you want to delete the group?');
  await press('Yes');
  await expect.element(dialog()).toHaveTextContent(/API error\s*Try again later/);
  await press('Close');
  // The row has stayed, because it goes only after the server has agreed.
  expect(names()).toContain('Weekly sync');

  // The two take different paths: the group is destroyed as a model, while Ben's chat has its
  // history deleted through the user API.
  for (const name of ['Weekly sync', 'Ben Okafor']) {
    await choose(name, 'Delete');
    await press('Yes');
    await expect.poll(names).not.toContain(name);
  }
});

test('a request to join is cancelled after a question that names the group', async () => {
  const list = [groupEntry('club', { waitingForJoinApprove: 1 })];
  await stage.server.knobs.answerWith({ path: '/history/1', body: { code: 1, data: { list } } });
  await stage.server.knobs.answerWith({ path: '/room/club/request', method: 'DELETE', body: { code: 1, data: {} } });
  await showPage();

  await choose('club', 'Cancel request');
  await expect.element(dialog()).toHaveTextContent('the group club will be removed from your chat list');
  // Here Cancel is the confirming answer: it cancels the request. The button that backs out has
  // another title.
  await press('Cancel');

  await expect.element(dialog()).toHaveTextContent('Group join request canceled');
});
