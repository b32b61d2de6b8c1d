/*
 * Opens the profile popup against the staged server and follows the ways out of it: closing,
 * writing, calling, and asking for a section of the info panel. Where the popup hands over to the
 * main window, the tests listen on the bus or record the calls rather than draw that window.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import type { ChatModel } from '../../records/chats';
import { recordCalls, stageWithServerEachTest } from '../../testing';
import { UserProfileModalView } from '..';

const stage = stageWithServerEachTest();
const chats = channel('chats-channel');
const popup = () => page.getByRole('dialog', { name: 'User information' });
const button = (name: string) => page.getByRole('button', { name });
const open = (userID = stage.server.accounts[1].id) => stage.show(new UserProfileModalView({ userID }));

function hear(source: { on(name: string, handler: () => void): unknown }, name: string) {
  const heard = vi.fn();
  source.on(name, heard);
  return heard;
}

// Vitest takes a function returned from here as a cleanup, so the result of signing in is dropped.
beforeEach(() => stage.signIn().then(() => {}));

// The last case clicks at 2,2 of the popup's own element, near its corner, where the content does
// not reach.
test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['Enter', () => userEvent.keyboard('{Enter}')],
  ['its button', () => button('Close').click()],
  ['a click beside it', () => popup().click({ position: { x: 2, y: 2 } })],
])('closes on %s', async (_, close) => {
  open();
  await expect.element(popup()).toHaveTextContent('Ben Okafor');
  // Checked while open as well, so that the false after closing shows the mark was given back.
  expect(appStateManager.getCurrentContainer()).toBeTruthy();
  await close();
  expect([popup().query(), appStateManager.getCurrentContainer()]).toEqual([null, false]);
});

test("one's own profile leads to the saved messages", async () => {
  const { id } = stage.server.accounts[0];
  const navigated = hear(chats, APP_EVENTS.ROOM_NAVIGATE_REQUEST);
  open(id);
  await button('Message').click();
  // Exactly one request, for the personal room: goToChat returns early only for other people's
  // chats.
  expect(navigated.mock.calls).toEqual([[{ roomID: `4-${id}`, hasFavoritesChat: true }]]);
});

test.each([
  [1200, 'beside the chat', false],
  [800, 'which would cover the chat', true],
])('writing to the person in a window of %i px: the info panel, %s, stays closed: %s', async (width, _, isClosed) => {
  await page.viewport(width, 650);
  onTestFinished(() => page.viewport(800, 650));
  // Closed at the start for both widths, so at 1200 the click has to open it, while at 800 it must
  // leave it alone.
  appStateManager.state.get('infoPanel')?.set({ closed: true });
  open();
  await button('Message').click();
  expect(appStateManager.state.get('infoPanel')?.get('closed')).toBe(isClosed);
});

test('calls the person', async () => {
  const calls = recordCalls(stage);
  open();
  await button('Call').click();
  expect(calls.asked).toMatchObject([{ targetID: stage.server.accounts[1].id, usersCount: 2, typeUnion: 1 }]);
  expect(popup().query()).toBeNull();
});

test.each([
  ["the person's chat", (chat: ChatModel) => chat.roomID, 1],
  ['another chat', () => '3-team', 0],
])('a section is asked for at most once, when the panel that reports is of %s', async (_, roomOf, asks) => {
  const asked = hear(channel('group-media'), APP_EVENTS.CHATS_ABOUT_OPEN);
  // Plays the main window: once the chat is asked for, it names the open room and reports the
  // section as opened, twice. The second report must do nothing, as the listener is bound with
  // once. With '3-team' as the open room even the first asks for nothing.
  chats.on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat: ChatModel) => {
    chats.reply(APP_EVENTS.CHATS_STATE_REQUEST, { get: () => roomOf(chat) } as never);
    eventBus.trigger(APP_EVENTS.CHATS_ABOUT_OPENED).trigger(APP_EVENTS.CHATS_ABOUT_OPENED);
  });
  onTestFinished(() => void chats.stopReplying(APP_EVENTS.CHATS_STATE_REQUEST));
  open();
  await button('User info').click();
  expect([asked.mock.calls.length, popup().query()]).toEqual([asks, null]);
});

test('an unknown user is an error, and the empty popup still closes', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => logged.mockRestore());
  open('0'.repeat(24));
  await expect.element(page.getByRole('dialog', { name: 'Error' })).toHaveTextContent('Something went wrong');
  // The first Escape is for the alert on top, the second for the popup under it.
  await userEvent.keyboard('{Escape}{Escape}');
  expect(document.querySelector('.popup-layout')).toBeNull();
});
