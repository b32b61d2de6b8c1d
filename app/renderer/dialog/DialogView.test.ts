/*
 * Runs the screen of an open chat in a real browser page against a staged server. Before each test
 * Anna gets a desk and a room in which Ben has written one message, which is why several tests
 * wait for exactly one row. Changes are mostly made through the server's knobs, so they reach the
 * screen the way they would in use, and the tests then poll the page until it has caught up. The
 * later tests cover what has to be gone, or handed on, once a screen is removed.
 */
import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { beforeEach, expect, test, vi } from 'vitest';
import { SubviewStore } from '../components/islands';
import { socketIOManager } from '../connection/socket';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../core/bus';
import { router } from '../core/navigation';
import { SoundPlayerStore } from '../media';
import { MessageModel, type MessageRecord } from '../records/messages';
import { livingMessages } from '../records/messages/model/MessageModel';
import { stageWithServerEachTest, watchListeners } from '../testing';
import { recordCalls } from '../testing/recordCalls';
import { annaAtHerDesk, type Desk, drawnRows, part, scrollTo, until } from './testing';

const stage = stageWithServerEachTest();
let desk: Desk;
let roomID: string;
beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
  roomID = `3-${stage.server.roomId}`;
  await desk.benWrites(roomID, 'Hello');
});

/**
 * Asks the server in Anna's name. The open screen is not told directly, so the tests wait for the
 * change to arrive.
 */
const changeRoom = (settings: object) =>
  stage.server.knobs.requestAs(desk.anna, `PUT /room/${stage.server.roomId}`, settings);

test('a chat that becomes mobile-only shows the reason and nothing else, and its history again when that ends', async () => {
  await desk.open(roomID);
  // Selects the message, so that the selection has something to lose when the notice takes over.
  drawnRows()[0]?.click();
  await changeRoom({ safeChat: 1, mobileOnlyMessageAccess: 1 });
  await expect.element(page.getByText('This chat is available only for mobile clients')).toBeVisible();
  const onEnd = vi.fn();
  eventBus.trigger(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId: 'any', onEnd });
  // With no history on the screen, the view itself answers at once that the message was not
  // reached. Otherwise the asker would wait for good.
  expect(onEnd.mock.calls).toEqual([[false]]);
  expect([drawnRows(), part('.js-message-text'), desk.selection.length]).toEqual([[], null, 0]);

  await changeRoom({ mobileOnlyMessageAccess: 0 });
  await expect.element(page.getByText('Hello', { exact: true })).toBeVisible();
  // Two in total shows that the second render replaced the first one's elements instead of adding
  // to them.
  expect(document.querySelectorAll('.chat-block, .js-message-text')).toHaveLength(2);
  expect(part('.js-dialog-notice')).toBeNull();
});

test('a clip falls silent when its chat becomes mobile-only', async () => {
  await stage.server.knobs.sendSample(desk.ben, roomID, 'audio');
  await desk.open(roomID);
  await page.getByRole('button', { name: 'Play', exact: true }).click();
  await until(() => SoundPlayerStore.getState().isPlaying).toBe(true);
  // Taken while the clip plays, because stopping clears the store's source and the element's own
  // state has to be checked as well.
  const { audio } = SoundPlayerStore.getState();
  await changeRoom({ mobileOnlyMessageAccess: 1 });
  await expect.element(page.getByText('This chat is available only for mobile clients')).toBeVisible();
  expect([SoundPlayerStore.getState().soundSource, audio?.paused]).toEqual([null, true]);
});

test('somebody who waits for approval gets the history and the composer when it comes', async () => {
  const chat = await desk.fetchChat(roomID);
  // The flag is set on the model before the screen is drawn, so the very first render already
  // shows the notice.
  desk.show(chat.set({ waitingForJoinApprove: 1 }));
  expect(part('.js-dialog-notice').textContent?.trim()).toBe(
    'Membership request submitted.\nWait for administrator confirmation',
  );
  // The changed attribute makes the view compare its reason for a notice with the one last shown.
  // The reason is gone, so it renders again and loads the history.
  chat.handleChatDataChange({ chatId: String(chat.id), waitingForJoinApprove: 0 });
  await until(drawnRows).toHaveLength(1);
  expect(part('.js-message-text').checkVisibility()).toBe(true);
});

test("a channel's composer comes and goes with the reader's role", async () => {
  const { knobs, roomId } = stage.server;
  await changeRoom({ readOnly: 1 });
  const setRole = (status: number) =>
    knobs.requestAs(desk.ben, `POST /room/${roomId}/users/setRoles`, { statusUpdates: [{ id: desk.anna, status }] });
  // Ben's status is raised first, because the later changes to Anna's status are asked for in his
  // name.
  await knobs.requestAs(desk.anna, `POST /room/${roomId}/users/setRoles`, {
    statusUpdates: [{ id: desk.ben, status: 2 }],
  });
  await desk.open(roomID);
  const isOffered = () => part('.js-message-text').checkVisibility();
  expect(isOffered()).toBe(true);
  await setRole(0);
  await until(isOffered).toBe(false);
  await setRole(2);
  await until(isOffered).toBe(true);
});

// In the second case the field starts with the message being edited, `Mine, too: `, and the typed
// `Half a` follows it. In the first, the same message is merely quoted and the field holds just
// what was typed.
test.each([
  ['a text, its quote and a file', APP_EVENTS.REPLY_MESSAGE, 'Half a'],
  ['a changed edit', APP_EVENTS.EDIT_MESSAGE, 'Mine, too: Half a'],
])('a group that becomes a channel and a group again keeps %s for its member', async (_name, begin, text) => {
  const { knobs, roomId } = stage.server;
  const own = new MessageModel((await knobs.write(desk.anna, roomID, 'Mine, too: ')) as MessageRecord);
  // Anna's status is lowered while the chat is still a group, where she may write regardless. From
  // then on the `readOnly` setting alone decides whether she has a composer.
  const statusUpdates = [
    { id: desk.ben, status: 2 },
    { id: desk.anna, status: 0 },
  ];
  await knobs.requestAs(desk.anna, `POST /room/${roomId}/users/setRoles`, { statusUpdates });
  // Returns once the composer is shown for 0 or hidden for 1, so the next step cannot run ahead of
  // the change.
  const turnInto = async (readOnly: 0 | 1) => {
    await knobs.requestAs(desk.ben, `PUT /room/${roomId}`, { readOnly });
    await until(() => part('.js-message-text').checkVisibility()).toBe(!readOnly);
  };
  // What the composer holds: its text, whether the strip above it names the message, and how many
  // files are attached.
  const held = () => [
    part('.js-message-text').textContent,
    part('.js-mode-strip').textContent?.includes('Mine, too'),
    part('.dialog-keyboard').querySelectorAll('[role="listitem"]').length,
  ];
  // Files go with the reply alone; the edit is expected to hold none.
  const files = begin === APP_EVENTS.REPLY_MESSAGE ? [new File(['x'], 'a.txt')] : [];
  let { chat, dialog } = await desk.open(roomID);
  eventBus.trigger(begin, own);
  await userEvent.keyboard('Half a');
  if (files.length > 0) eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, files);
  await until(held).toEqual([text, true, files.length]);

  await turnInto(1);
  // The screen is closed and opened again while Anna is a reader. What she had written has to
  // outlive the view, not just the switch of composers.
  dialog.remove();
  dialog = desk.show(chat);
  const chats = channel('chats-channel');
  const cancelled = vi.fn();
  chats.on(APP_EVENTS.MESSAGE_FORWARD_CANCEL, cancelled);
  // A reader's chat has a hidden composer for forwarding. It has to start empty, or the
  // half-written text would go out along with the forwarded message.
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, new Backbone.Collection([own]));
  dialog.startForwardContent(false);
  expect([held()[0], chats.request(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT)]).toEqual(['', '']);

  await turnInto(0);
  await until(held).toEqual([text, true, files.length]);
  // Replacing the reader's composer calls off the forward that was under way, and does so a single
  // time.
  expect(cancelled).toHaveBeenCalledOnce();
});

test('when the first page is refused, the wheel asks for it again', async () => {
  await stage.server.knobs.answerWith({ path: '/new', method: 'GET', status: 500 });
  desk.show(await desk.fetchChat(roomID));
  await expect.element(page.getByText('The messages could not be loaded')).toBeVisible();
  // There are no rows to scroll, so a wheel event by itself has to be enough to ask again.
  part('.dialog-chat').dispatchEvent(new WheelEvent('wheel'));
  await until(drawnRows).toHaveLength(1);
});

test("a sender's avatar leads to the profile, and its menu to the private chat and to a call", async () => {
  const calls = recordCalls(stage);
  const [profile, select] = [vi.fn(), vi.fn()];
  eventBus.on(APP_EVENTS.APP_USER_PROFILE_MODAL, profile);
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, ({ roomID }) => select(roomID));
  // The router is made to say that the chats section is open, and `navigate` is stubbed so that
  // the test page stays where it is.
  const section = vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage: 'chats' });
  const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => router);
  await desk.open(roomID);
  const avatar = page.elementLocator(part('.js-user-icon'));
  await avatar.click();
  expect(profile).toHaveBeenCalledWith(desk.ben);

  for (const name of ['Message', 'Call']) {
    await avatar.click({ button: 'right' });
    await page.getByRole('menuitem', { name }).click();
  }
  const privateRoomID = `1-${desk.anna}-${desk.ben}`;
  // One entry after both menu items: `Message` selects the private chat, while `Call` goes ahead
  // without opening it.
  expect(select.mock.calls).toEqual([[privateRoomID]]);
  expect(calls.asked).toMatchObject([{ roomID: privateRoomID, targetID: desk.ben, typeUnion: 1, usersCount: 2 }]);

  // The contacts show an open group, too.
  section.mockReturnValue({ currentPage: 'contacts' });
  await avatar.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Message' }).click();
  // Away from the chats section, `Message` selects the chat a second time and also moves to
  // `chats`. That is the first navigation so far.
  expect([select.mock.calls.length, navigate.mock.calls]).toEqual([2, [['chats']]]);

  // The menu needs the sender's details. When they are refused, it has to say so instead of
  // staying empty.
  await stage.server.knobs.answerWith({ path: `/user/detail/${desk.ben}`, method: 'GET', status: 500 });
  await avatar.click({ button: 'right' });
  await expect.element(page.getByText('Something went wrong')).toBeVisible();
});

test('members who leave while the line is down are not online afterwards', async () => {
  const { knobs } = stage.server;
  await knobs.goOnline(desk.ben);
  const { chat } = await desk.open(roomID);
  const isBenOnline = () => chat.getChatUsers().get(desk.ben)?.get('onlineStatus');
  await until(isBenOnline).toBe(1);

  await knobs.cutLine();
  // Ben may leave only after the page has noticed the cut, so that his going offline is not
  // delivered as an ordinary event. The status can then be right again only because the members
  // are reloaded when the line is back.
  await until(() => socketIOManager.isLoginned).toBe(false);
  await knobs.goOffline(desk.ben);
  await knobs.restoreLine();
  await until(isBenOnline).toBe(0);
});

test('a redraw of the page hands the composer on to its own chat alone, and to nobody after a logout', async () => {
  const other = await desk.fetchChat(`1-${desk.anna}-${desk.ben}`);
  const chat = await desk.fetchChat(roomID);
  let dialog = desk.show(chat);
  function keepsComposer(meanwhile?: () => void): boolean {
    const field = part('.js-message-text');
    // The event has to come before `remove`: it takes the composer out of the footer's subviews,
    // which would otherwise be removed with the screen.
    eventBus.trigger(MVC_GLOBAL_EVENT.BEFORE_REDRAW);
    dialog.remove();
    meanwhile?.();
    dialog = desk.show(chat);
    // Compares the element itself, not its text, since a new composer filled with the same text
    // would not count as kept.
    return part('.js-message-text') === field;
  }
  // The composer comes back after a plain redraw, but not once another chat has been shown in
  // between, nor after a logout.
  expect([
    keepsComposer(),
    keepsComposer(() => desk.show(other).remove()),
    keepsComposer(() => eventBus.trigger(APP_EVENTS.USER_LOGOUT)),
  ]).toEqual([true, false, false]);
});

test('a chat that is left takes its rows and the menu of a message along at once', async () => {
  const { dialog } = await desk.open(roomID);
  const menu = () => document.querySelector('.context-menu__box');
  drawnRows()[0]?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  await until(menu).toBeTruthy();
  dialog.remove();
  // Nothing is awaited after `remove`, so rows or a menu that went a moment later would fail here.
  expect([drawnRows(), menu()]).toEqual([[], null]);
});

test('closing leaves no listener, island or record behind', async () => {
  const chat = await desk.fetchChat(await stage.server.knobs.addLongChat(150));
  async function visit() {
    const dialog = desk.show(chat);
    await until(() => drawnRows().length).toBeGreaterThan(0);
    await scrollTo(0);
    drawnRows()[0]?.click();
    dialog.remove();
    // The selection belongs to the desk and outlives the screen, so the selected message would
    // keep its record alive.
    desk.selection.reset();
    // The records are released in slices after the screen is gone, hence the wait.
    await until(() => livingMessages.byId.size).toBe(0);
  }
  const sources = [eventBus, channel('chats-channel'), channel('socket-channel'), chat, desk.selection];
  // Counts the handlers in Backbone's own `_events` table, where each event name has a list.
  const handlers = () => sources.map((source) => Object.values(Reflect.get(source, '_events') ?? {}).flat().length);
  // The first visit sets up what is made once and kept. Counting before it would take that for a
  // leak, so the second visit is the one compared.
  await visit();
  const before = handlers();
  const islands = SubviewStore.getState().subviews.size;
  const listeners = watchListeners();
  await visit();

  expect(handlers()).toEqual(before);
  expect(SubviewStore.getState().subviews.size).toBe(islands);
  expect(listeners()).toEqual([]);
});
