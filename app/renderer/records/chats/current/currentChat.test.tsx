/*
 * Follows the current chat from the id in the app state to a fetched record, and on to the
 * components that show it. The first tests set an id, ask `currentChatService` for the record and
 * look at what the app state holds afterwards. The last two cover the context that gives
 * components the chat, and the info panel's toggle.
 */
import { page } from '@vitest/browser/context';
import { beforeEach, expect, test } from 'vitest';
import { appStateManager } from '../../../core/app-state';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { stageWithServerEachTest } from '../../../testing';
import { ActiveChat, ChatModel, currentChatService, toggleChatInfoPanel, useActiveChatContext } from '..';
import { answerOf, groupEntry, onSocket, privateEntry } from '../chats.fixture';

const stage = stageWithServerEachTest();
beforeEach(async () => void (await stage.signIn()));

test('the current chat is fetched once, and ends when it is closed', async () => {
  const roomID = `3-${stage.server.roomId}`;
  appStateManager.updateCurrentChatID(roomID);
  const chat = await currentChatService.getCurrentChatPromise();

  // The second call gets the record that the app state now holds, so one request is enough.
  expect([(await currentChatService.getCurrentChatPromise()) === chat, chat.hasEnded]).toEqual([true, false]);
  expect(await stage.server.requests(`/chat/${roomID}`)).toHaveLength(1);
  appStateManager.resetCurrentChat();
  expect(chat.hasEnded).toBe(true);
});

// An empty list in a good answer means that the chat is gone, while a failed request gives the
// general reason.
test.each([
  [200, 'This chat was deleted, or you are no longer in it'],
  [500, 'Something went wrong'],
])('a current chat that does not come (%i) is given up with one alert: %s', async (status, reason) => {
  await stage.server.knobs.answerWith({ path: '/chat/3-gone', status, body: answerOf([]), times: 2 });
  for (const _time of [1, 2]) {
    // Set again in each round, because the failure before it has reset the current chat.
    appStateManager.updateCurrentChatID('3-gone');
    await expect(currentChatService.getCurrentChatPromise()).rejects.toBeInstanceOf(ChatModel);
  }
  // The locator accepts a single match, so a second alert with this text would fail here.
  await expect.element(page.getByText(reason)).toBeVisible();
  expect(appStateManager.isCurrentChat()).toBe(false);
});

test('a chat that a reload would bring back is given up in silence when it is gone', async () => {
  await stage.server.knobs.answerWith({ path: '/chat/3-gone', body: answerOf([]) });
  appStateManager.updateCurrentChatID('3-gone');
  // Keeping, resetting and restoring stand in for a reload. The chat then counts as kept, and its
  // failure raises no alert.
  appStateManager.keepCurrentChat();
  appStateManager.resetCurrentChat();
  appStateManager.restoreAppState();

  expect(appStateManager.getCurrentChatID()).toBe('3-gone');
  await expect(currentChatService.getCurrentChatPromise()).rejects.toBeInstanceOf(ChatModel);
  expect(page.getByText('Something went wrong').query()).toBeNull();
  expect(appStateManager.isCurrentChat()).toBe(false);
});

test('a late answer does not replace the chat that was opened meanwhile', async () => {
  appStateManager.updateCurrentChatID(`3-${stage.server.roomId}`);
  const asked = currentChatService.getCurrentChatPromise();
  const opened = new ChatModel(groupEntry('g'));
  // Takes the place of the chat that is still being fetched, so the waiting call must answer with
  // this one.
  appStateManager.updateCurrentChat(opened);
  expect([(await asked) === opened, appStateManager.getCurrentChatID()]).toEqual([true, '3-g']);
});

const Name = () => <p>With {useActiveChatContext().chat.user?.name}</p>;

test('components see the active chat change', async () => {
  stage.render(
    <ActiveChat chat={new ChatModel(privateEntry('ben'))}>
      <Name />
    </ActiveChat>,
  );
  await expect.element(page.getByText('With ben')).toBeVisible();
  // Changes the user and not the chat, and the name on the page must still follow.
  onSocket('USER_DATA_CHANGE', { _id: 'ben', user: { name: 'Eve' } });
  await expect.element(page.getByText('With Eve')).toBeVisible();
});

test('the info panel flips unless it is told what to be', () => {
  const states: boolean[] = [];
  eventBus.on(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, (panel) => states.push(panel.get('closed')));
  // No wish flips the panel to closed, and a click event counts as no wish and flips it back. The
  // two booleans are taken as they are, which gives true, false, false, true.
  for (const wish of [undefined, new Event('click'), false, true]) toggleChatInfoPanel(wish);
  expect(states).toEqual([true, false, false, true]);
});
