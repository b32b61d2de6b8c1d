/*
 * Checks how the history of a chat that is being opened arrives and where the view lands, against
 * a server whose answers the tests hold back, refuse or drop. Each test gets a new desk on the
 * shared stage. The server is prepared first and the chat shown second, since a page that is not
 * held in time could be there before the state in between is seen. desk.show returns while the
 * opening still runs; desk.open is for tests that need the opened chat.
 */
import { page } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { appStateManager } from '../../core/app-state';
import { eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { buildMessage, unsentMessages } from '../../message-actions';
import { hearDialogs, stageWithServerEachTest } from '../../testing';
import {
  annaAtHerDesk,
  type Desk,
  distanceToBottom,
  drawnRows,
  edgesOf,
  isInSight,
  part,
  rowOf,
  rowsSaying,
  until,
} from '../testing';

const stage = stageWithServerEachTest();
let desk: Desk;
beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
});

const loader = () => part('#preloader-contact');
const failure = () => part('.js-opening-failed');

/** Of a chat with no mark, in which somebody has written this often. */
async function neverRead(count: number): Promise<{ roomID: string; ids: string[] }> {
  const roomID = `3-${stage.server.roomId}`;
  // Awaited one by one, so that the lines stand in the chat in the order of their numbers.
  for (let line = 0; line < count; line++) await desk.benWrites(roomID, `Line ${line}`);
  return { roomID, ids: await desk.idsOf(roomID) };
}

test('an opening chat shows the loader only after a moment, until its messages come', async () => {
  const { knobs } = stage.server;
  const chat = await desk.fetchChat(await knobs.addLongChat(5));
  await knobs.hold('/around');
  desk.show(chat);
  // No await lies between this and show, so this sees the very first state, before the loader's
  // delay has passed.
  expect(loader().hidden).toBe(true);
  await until(() => loader().hidden).toBe(false);
  await knobs.release();
  await until(drawnRows).toHaveLength(5);
  expect([loader().hidden, failure().hidden]).toEqual([true, true]);
});

test('what she writes into a chat that is still opening shows at once, and stays one row', async () => {
  const { knobs } = stage.server;
  const chat = await desk.fetchChat(await knobs.addLongChat(5));
  // With both requests held no page can bring the message, so the row that shows comes from the
  // sending itself.
  for (const path of ['/around', '/new']) await knobs.hold(path);
  desk.show(chat);
  const message = buildMessage('text', { roomID: chat.roomID ?? '', message: '«Early»' });
  if (message) unsentMessages.send(message);
  // The row has its id of 24 hex digits before the pages are released. The page then meets a
  // message that is already drawn: 5 + 1 must make 6 rows, not 7.
  await until(() => rowsSaying('«Early»')[0]?.id).toMatch(/^[\da-f]{24}$/);
  await knobs.release();
  await until(drawnRows).toHaveLength(6);
  expect(drawnRows().at(-1)).toBe(rowsSaying('«Early»')[0]);
});

test('a first page that is refused leaves a sentence, no alert, and another try', async () => {
  const alerts = vi.fn();
  hearDialogs(alerts);
  const chat = await desk.fetchChat(await stage.server.knobs.addLongChat(5));
  // Two refusals cover the opening and the first retry; the third request gets its five messages.
  await stage.server.knobs.answerWith({ path: '/around', method: 'GET', status: 500, times: 2 });
  desk.show(chat);
  const retry = page.getByRole('button', { name: 'Try again' });
  await expect.element(page.getByText('The messages could not be loaded')).toBeVisible();
  await retry.click();
  // Waits for the second request first, because the button of the first failure could still be in
  // view and pass for that of the second.
  await until(desk.pagesAsked).toHaveLength(2);
  await expect.element(retry).toBeVisible();
  await retry.click();
  await until(drawnRows).toHaveLength(5);
  expect([failure().hidden, document.activeElement, alerts.mock.calls]).toEqual([true, part('.js-message-text'), []]);
});

test('offline nothing is said to have failed, and the return of the network opens the chat by itself', async () => {
  const chat = await desk.fetchChat(await stage.server.knobs.addLongChat(5));
  offlineManager.handleOffline();
  await stage.server.knobs.dropRequest({ path: '/around', method: 'GET' });
  desk.show(chat);
  await until(() => part('.new-dialog-offline').style.display).toBe('flex');
  expect([failure().hidden, loader().hidden]).toEqual([true, true]);
  // The manager's state and the listeners on the window are both told. No button is pressed, so
  // the messages can come only from a new try that starts by itself.
  offlineManager.handleOnline();
  dispatchEvent(new Event('online'));
  await until(drawnRows).toHaveLength(5);
});

test('a chat never read opens at its beginning, below "New messages", and reads only what has been in sight', async () => {
  // Without a last read message, openingAnchor asks from the very beginning only when the unread
  // count reaches PAGE_SIZE.
  const { roomID, ids } = await neverRead(120);
  const { chat } = await desk.open(roomID);
  expect(part('.dialog-chat .message')).toBe(part('.message--new-message'));
  expect(edgesOf(rowOf(ids[0] ?? '')).top).toBeGreaterThan(0);
  const seen = drawnRows().filter((row) => isInSight(row)).length;
  await until(() => chat.get('unreadCount')).toBeLessThan(120);
  // Only rows in sight may count as read: with 8 of them the count may fall to 112, but not below.
  expect(chat.get('unreadCount')).toBeGreaterThanOrEqual(120 - seen);
});

test('a large window that the first page only just fills has the next one before the wheel is turned', async () => {
  desk.frame.style.height = '1000px';
  const { roomID } = await neverRead(120);
  await desk.open(roomID);
  // Nothing scrolls in this test, so the second request can come only from the opening.
  await until(desk.pagesAsked).toEqual(['around', 'new']);
});

test('whoever opens a chat at its new messages has the next of them before any older ones', async () => {
  desk.frame.style.height = '1000px';
  const roomID = await stage.server.knobs.addLongChat(60);
  for (let line = 0; line < 80; line++) await desk.benWrites(roomID, `Line ${line}`);
  await desk.open(roomID);
  // Index 0 is the page around the opening place; only the direction of the request that follows
  // it matters here.
  await until(async () => (await desk.pagesAsked())[1]).toBe('new');
});

test('what another device reads while a chat opens is neither new nor where it opens', async () => {
  const { knobs } = stage.server;
  const roomID = await knobs.addLongChat(60);
  const ids: string[] = [];
  for (let line = 0; line < 80; line++) ids.push(await desk.benWrites(roomID, `Line ${line}`));
  const chat = await desk.fetchChat(roomID);
  await knobs.hold('/around');
  desk.show(chat);
  await knobs.read(desk.anna, roomID);
  // The chat must know of the reading before the page is released, because landingGoal looks at
  // unreadCount when it places the view: 0 means the end, anything else the divider.
  await until(() => chat.get('unreadCount')).toBe(0);
  await knobs.release();
  await until(() => isInSight(rowOf(ids.at(-1) ?? '')) && distanceToBottom() <= 1).toBe(true);
  expect(part('.message--new-message')).toBeNull();
});

test('the message at which a chat shall open leads no other chat astray, however long its members take', async () => {
  const { knobs } = stage.server;
  runServerVersion('1.9.0');
  const [first, second] = [await knobs.addLongChat(60), await knobs.addLongChat(70)];
  appStateManager.setMessageToGo({ _id: (await desk.idsOf(first))[0] ?? '' });
  // Shown and removed in one statement, so its opening has no time to finish. The message to go
  // was meant for this chat alone, and the second must open at its end.
  desk.show(await desk.fetchChat(first)).remove();
  await desk.open(second);
  expect(distanceToBottom()).toBeLessThanOrEqual(1);
});

// Of 300 messages the eleventh is far from the end, where the chat would open without the jump.
// The other id has the form of a real one but belongs to no message.
test.each([
  ['leads there', (ids: string[]) => ids[10]],
  ['to one that has gone opens the chat as usual', () => 'f'.repeat(24)],
])('a jump into a chat that is still opening %s', async (_name, pick) => {
  const { knobs } = stage.server;
  const roomID = await knobs.addLongChat(300);
  const ids = await desk.idsOf(roomID);
  const chat = await desk.fetchChat(roomID);
  await knobs.hold('/around');
  desk.show(chat);
  await until(() => loader().hidden).toBe(false);
  const messageId = pick(ids);
  // Made while the page is still held, so that the jump meets an unfinished opening. The promise
  // takes the value that onEnd is called with: true if the message was reached, false if it has
  // gone.
  const hasArrived = new Promise((onEnd) =>
    eventBus.trigger(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId, needToHighlight: true, onEnd }),
  );
  await knobs.release();
  expect(await hasArrived).toBe(ids.includes(messageId ?? ''));
  await until(() => isInSight(rowOf((ids.includes(messageId ?? '') ? messageId : ids.at(-1)) ?? ''))).toBe(true);
  await until(() => [loader().hidden, failure().hidden]).toEqual([true, true]);
});
