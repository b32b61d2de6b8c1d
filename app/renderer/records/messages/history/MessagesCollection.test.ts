/*
 * Drives a history in the three ways in which messages reach it: pages fetched from a test server,
 * single records through addMessage, and events on the bus. Fixtures count time in minutes, and
 * outline turns the history into nested lists of days, blocks and the minute at which each message
 * was created, so an expected value reads like the screen. Each test starts with a signed-in user
 * and a fresh history. Page answers have to be prepared before the fetch that asks for them.
 */
import Backbone from 'backbone';
import _ from 'underscore';
import { beforeEach, expect, test, vi } from 'vitest';
import { offlineManager } from '../../../connection/offline';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { runServerVersion } from '../../../core/helpers/serverVersion.fixture';
import { stageWithServerEachTest } from '../../../testing';
import { type HistoryFetchOptions, type MessageAttributes, MessagesCollection } from '..';
import { FORWARDED, idAt, messageAt, outline, ROOM, serviceAt, timeAt, withFile } from '../messages.fixture';

const stage = stageWithServerEachTest();
/**
 * In minutes, the unit of the fixtures. Midnight lies between minutes 839 and 841, so minute 0 is
 * not the start of a day.
 */
const DAY = 1440;

let history: MessagesCollection;
let anna: { userID: string };
beforeEach(async () => {
  anna = { userID: (await stage.signIn()).user._id };
  runServerVersion('1.10.3');
  // The last read id matches no message used here, which keeps the divider out of tests that are
  // not about it. A history without such an id counts as never read and gets a divider on top.
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: 'elsewhere' });
});

const pageOf = (from: number, count: number) => _.range(from, from + count).map((minute) => messageAt(minute));
/**
 * Flattening by two levels removes days and blocks but leaves 'divider' and 'service' as entries
 * among the minutes.
 */
const minutes = () => outline(history).flat(2);
const prepare = (direction: string, messages: unknown) =>
  stage.server.knobs.answerWith({ path: `/${direction}`, body: { code: 1, data: { messages }, time: 0 } });
/**
 * The confirmed message carries this copy's id in its localID: `_ 5` belongs to the copy of minute
 * 5. That is how the tests pair the two.
 */
const localCopy = (minute: number, fields: MessageAttributes = {}) =>
  messageAt(minute, { ...anna, _id: `_ ${minute}`, isSending: true, ...fields });

async function load(direction: string, messages: unknown, options: HistoryFetchOptions = {}): Promise<void> {
  await prepare(direction, messages);
  await history.fetch({ direction, ...options });
}

test('a block ends at another sender, an event, midnight, and a quarter of an hour after it began', async () => {
  const vera = { userID: 'vera' };
  // The block opened at 0 takes 10 but not 16, since the quarter of an hour counts from its first
  // message and not from the one before. The event at 18 parts two messages of one sender that are
  // two minutes apart.
  await load('new', [
    ...[0, 10, 16].map((minute) => messageAt(minute)),
    messageAt(17, vera),
    serviceAt(18),
    ...[19, 839, 841].map((minute) => messageAt(minute, vera)),
  ]);
  // Older pages list the newest message first. Minutes -100 and -200 join the block opened at 0
  // despite the distance, because their difference from its opening time is negative and so below
  // the limit.
  await load('old', [messageAt(-100), messageAt(-200), messageAt(-201, vera), messageAt(-DAY)]);

  expect(outline(history)).toEqual([
    [[-DAY]],
    [[-201], [-200, -100, 0, 10], [16], [17], 'service', [19], [839]],
    [[841]],
  ]);
});

// Both kinds carry the user's own id, so the sender alone cannot part them. The block's forward
// flag does: it is false for 0, true for 1 and 2, and false again for 3.
test('a saved copy of what others wrote shares no block with the own notes beside it', async () => {
  const copy = { ...anna, forwardRoomID: 'elsewhere' };
  await load('new', [messageAt(0, anna), messageAt(1, copy), messageAt(2, copy), messageAt(3, anna)]);
  expect(outline(history)).toEqual([[[0], [1, 2], [3]]]);
});

test('messages of one millisecond all show, and rubbish in a page costs only itself', async () => {
  const created = timeAt(0);
  // The first and third record share sender and time, so their blocks would get the same id, and
  // the collection would drop the second one. The message id is appended to keep both. The outline
  // shows 0 three times because it goes by creation time.
  const records = [messageAt(0), messageAt(1, { created, userID: 'vera' }), messageAt(2, { created })];
  await load('new', [null, ...records, { message: 'no id' }, messageAt(3, { userID: undefined, user: undefined })]);

  expect(outline(history)).toEqual([[[0], [0], [0], [3]]]);
  expect([history.oldestMessageId, history.newestMessageId]).toEqual([idAt(0), idAt(3)]);
});

// A full page has 51 messages, so the 50 older ones and the empty newer page mark the ends. The
// local copy at 500 becomes the last row, yet the next request starts from minute 52, the newest
// message that the server knows.
test('pages go on from the ends of the last ones, never from a local id, until one is short', async () => {
  await load('around', pageOf(0, 53), { newestMessageId: idAt(26) });
  history.addMessage(localCopy(500));
  await load('old', pageOf(-51, 51).reverse());
  await load('new', pageOf(53, 51));
  expect([history.isOldReachToEnd, history.isNewReachToEnd]).toEqual([false, false]);
  await load('old', pageOf(-101, 50).reverse());
  await load('new', []);
  expect([history.isOldReachToEnd, history.isNewReachToEnd]).toEqual([true, true]);

  const asked = (await stage.server.record()).requests.filter(({ path }) => path.includes('/message/list/'));
  expect(asked.map(({ path }) => path.split(`/${ROOM}/`)[1])).toEqual([
    `${idAt(26)}/around`,
    `${idAt(0)}/old`,
    `${idAt(52)}/new`,
    `${idAt(-51)}/old`,
    `${idAt(103)}/new`,
  ]);
  expect(asked[0]?.search).toContain('size=51');
});

// The halves of a page around a message are judged apart. With 51 messages, place 25 has 25 older
// ones, which is short, and 25 newer ones, which is not; place 26 has 26 and 24, which turns the
// result round. A place outside the page says nothing about either end.
test.each([
  [51, 25, true, false],
  [51, 26, false, true],
  [40, 20, true, true],
  [10, 99, false, false],
])('a page of %i around place %i reaches the oldest: %s, the newest: %s', async (count, place, ...ends) => {
  await load('around', pageOf(0, count), { newestMessageId: idAt(place) });
  expect([history.isOldReachToEnd, history.isNewReachToEnd, minutes().length]).toEqual([...ends, count]);
});

test('the divider stands behind the last read message, or on top of a chat never read', async () => {
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(1), unreadCount: 1 });
  await load('around', pageOf(0, 3), { newestMessageId: idAt(1) });
  // This page repeats 1 and 2, which must neither double nor move the divider. Minute 3 then joins
  // the block that 2 opened behind it.
  await load('new', pageOf(1, 3));
  expect(outline(history)).toEqual([[[0, 1], 'divider', [2, 3]]]);

  history = new MessagesCollection(null, { roomID: ROOM });
  await load('new', [messageAt(0), messageAt(DAY)]);
  // The divider keeps its place above the day where the unread part began, although an older day
  // now stands before it.
  await load('old', [messageAt(-DAY)]);
  expect(outline(history)).toEqual([[[-DAY]], ['divider', [0]], [[DAY]]]);
});

test.each([
  ['on top of a chat never read', undefined, [undefined, 0]],
  ['behind the last read message', 30, [30, 31]],
  ['behind the one before it when that is deleted', 60, [59, 61]],
  ['between two pages', 99, [99, 100]],
  ['between two pages, when the last read message is deleted', 99.5, [99, 100]],
])('the divider comes with the older page that tells its place: %s', async (_name, lastRead, around) => {
  const lastReadMessageId = lastRead === undefined ? undefined : idAt(lastRead);
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId, unreadCount: 99 });
  await load('around', pageOf(100, 53), { newestMessageId: idAt(126) });
  expect(outline(history).flat()).not.toContain('divider');
  // There are 99 older messages, as minute 60 is left out. The first page reaches from 99 down to
  // 48, and the remaining 48 messages are a short page that proves the start of the chat. A last
  // read id of 99.5 belongs to no message but sorts between the two pages.
  const older = _.range(0, 100)
    .filter((minute) => minute !== 60)
    .map((minute) => messageAt(minute))
    .reverse();
  await load('old', older.slice(0, 51));
  await load('old', older.slice(51));
  const rows = minutes();
  const at = rows.indexOf('divider');
  // With the divider on top its index is 0, so the entry before it is undefined, as the first case
  // expects.
  expect([rows[at - 1], rows[at + 1]]).toEqual(around);
});

// The last read message, minute 0, is in none of these pages. Two messages are a short page, so
// nothing can precede them and the divider goes on top. A full page of 51 leaves open what lies
// before it, so no divider is placed.
test.each([
  ['is first in the page around it', 'around', idAt(0), 2, 0],
  ['is first in a page that holds the whole chat', 'new', undefined, 2, 0],
  ['is not in a page that may begin behind it', 'new', undefined, 51, -1],
])('when the only read message is deleted, the divider %s', async (_name, direction, newestMessageId, count, place) => {
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(0), unreadCount: 60 });
  await load(direction, pageOf(1, count), { newestMessageId });
  expect(outline(history).flat().indexOf('divider')).toBe(place);
});

// The divider starts behind minute 0, with unread messages on two days. In the second case minute
// 0 keeps the first day alive, and the divider with it. In the third that day holds nothing but
// the divider and goes, so the divider has to move on to the next day.
test.each<[string, number[], unknown[][]]>([
  ['stays before the first that is left', [1, 2], [[[0], 'divider', [3]], [[DAY, DAY + 1]]]],
  ['stays for what was written on another day', [1, 2, 3], [[[0], 'divider'], [[DAY, DAY + 1]]]],
  ['moves there when its own day has gone', [0, 1, 2, 3], [['divider', [DAY, DAY + 1]]]],
  ['goes with the last one', [1, 2, 3, DAY, DAY + 1], [[[0]]]],
])('when new messages are deleted, the divider %s', async (_name, deleted, expected) => {
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(0), unreadCount: 5 });
  await load('around', [...pageOf(0, 4), ...pageOf(DAY, 2)], { newestMessageId: idAt(0) });
  for (const minute of deleted) eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: idAt(minute) });
  expect(outline(history)).toEqual(expected);
});

test('the divider stays while newer messages are still to be loaded, and never stands before own ones alone', async () => {
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(50), unreadCount: 9 });
  await load('new', pageOf(0, 51));
  expect(outline(history).flat()).toContain('divider');
  // The first page was full and ended at the last read message, so unread ones could still follow.
  // This short page settles it: behind the divider stands just an own message, which is no news.
  await load('new', [messageAt(51, anna)]);
  expect(outline(history).flat()).not.toContain('divider');

  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(0), unreadCount: 1 });
  await load('new', [messageAt(1, anna)]);
  expect(outline(history).flat()).toEqual([[1]]);
});

test('a day of a page is announced filled, and a live row can be found by the time that it is announced', async () => {
  const heard: unknown[] = [];
  // The listener records how many blocks the day holds at the moment of its announcement: 2 means
  // that the whole page was filed first.
  history.on('add', (day, _history, { direction }) => heard.push([direction, day.messageBlocks.length]));
  await load('old', [messageAt(0), serviceAt(-1)]);
  const { messageBlocks } = history.first();
  const isFound = (row: Backbone.Model) => history.findMessageById(row.get('_id')) === row;
  messageBlocks
    .last()
    .get('messages')
    .on('add', (row: Backbone.Model, _list: unknown, options: { isNew: boolean }) => {
      heard.push([options.isNew, isFound(row)]);
    });
  // A message that joins an existing block is announced by that block's collection, an event by
  // the day's. Both are listened to, and in both the lookup must already succeed inside the
  // handler.
  messageBlocks.on('add', (block) => heard.push(isFound(block)));

  history.addMessage(messageAt(1), { direction: 'new', isNew: true });
  history.addMessage(serviceAt(2));

  expect(heard).toEqual([['old', 2], [true, true], true]);
});

test('one message has one row, whichever way it comes and in whatever order', async () => {
  const copy = history.addMessage(localCopy(0, { isFailed: true }));
  // This record has the same local id but another sender, so it must not take over the user's
  // copy.
  history.addMessage(messageAt(2.5, { localID: '_ 0' }));
  const echo = messageAt(2, { ...anna, localID: '_ 0' });
  // The first echo confirms the copy, and the second is found by its server id. The late local
  // copy then meets a confirmed row and must not turn it back into one that is being sent.
  for (const again of [echo, echo, localCopy(0), serviceAt(3), serviceAt(3)]) history.addMessage(again);
  await load('new', [echo, messageAt(2.5, { message: 'Edited meanwhile' }), serviceAt(3), messageAt(4)]);

  expect(outline(history)).toEqual([[[2], [2.5], 'service', [4]]]);
  expect(copy.attributes).toMatchObject({ _id: idAt(2), isSending: false, isFailed: false });
  expect([history.findMessageById(idAt(2)), history.findMessageByLocalId(anna.userID, '_ 0')]).toEqual([copy, copy]);
  // Confirmation changes the row's id, and the index files it anew, so the old local id finds
  // nothing.
  expect(history.findMessageById('_ 0')).toBeNull();
  expect(history.findPersonal('ben', idAt(2.5))?.getMessage()).toBe('Edited meanwhile');
});

test('a copy moves when its echo falls on the next day or a page knows its place; a second delivery shows', async () => {
  const announced = vi.fn();
  eventBus.on(APP_EVENTS.DELETE_SHARED_MESSAGE, announced);
  const rowGone = vi.fn();
  history.addMessage(localCopy(1)).on('destroy', rowGone);
  // The page puts the confirmed message between 0 and 3, while the copy stood alone before. Its
  // row is destroyed and a new one made at the right place.
  await load('new', [messageAt(0), messageAt(2, { ...anna, localID: '_ 1' }), messageAt(3)]);
  history.addMessage(localCopy(839)).on('destroy', rowGone);
  // The first echo replaces the copy and lands beyond midnight. The second has the same local id
  // but is confirmed too, and two confirmed messages stay two rows.
  for (const minute of [841, 842]) history.addMessage(messageAt(minute, { ...anna, localID: '_ 839' }));

  expect(outline(history)).toEqual([[[0], [2], [3]], [[841, 842]]]);
  // Both copies end with a destroy event, but moving a message must not be announced as a
  // deletion.
  expect([rowGone.mock.calls.length, announced.mock.calls.length]).toEqual([2, 0]);
});

test('an echo goes behind what others wrote before it, unless it is a file, which stays where its upload began', () => {
  for (const minute of [0, 1]) history.addMessage(localCopy(minute));
  history.addMessage(messageAt(2));
  history.addMessage(messageAt(3, { ...anna, localID: '_ 0' }));
  history.addMessage(messageAt(4, { ...anna, localID: '_ 1', ...withFile('text/plain') }));
  // The file's row now has minute 4 and still comes first, where its copy stood; the text written
  // at 0 has moved behind minute 2 with its new time of 3.
  expect(outline(history)).toEqual([[[4], [2], [3]]]);

  history.addMessage(localCopy(5));
  history.addMessage(messageAt(6));
  // Echo and foreign message share a millisecond. The one that arrived first counts as older, so
  // the echo goes behind it.
  history.addMessage(messageAt(6, { ...anna, localID: '_ 5', _id: idAt(6.5) }));
  expect(history.last()?.messageBlocks.last()?.get('userID'), 'after what came in the same moment').toBe(anna.userID);
});

test('an unsent message of earlier stands at its time, also in the middle of a block, until it is sent again', async () => {
  history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(12), unreadCount: 1 });
  await load('new', [...[0, 1, 10].map((minute) => messageAt(minute)), messageAt(12, anna), messageAt(20)]);
  // Minute 5 parts the block of 0, 1 and 10. Minute 15 is placed before 20 and also before the
  // divider, so that it can join the block opened at 12. Minute 30 has nothing later and goes to
  // the end.
  for (const minute of [5, 11, 15, 30]) history.addMessage(localCopy(minute, { isFailed: true }), { byTime: true });
  expect(outline(history)).toEqual([[[0, 1], [5], [10], [11, 12, 15], 'divider', [20], [30]]]);

  // Sent again, the two get the times 40 and 46. The first is 10 minutes from the block opened at
  // 30 and joins it, the second is 16 away and opens its own. The blocks that minute 5 had parted
  // are not joined again.
  for (const minute of [5, 11]) history.addMessage(messageAt(35 + minute, { ...anna, localID: `_ ${minute}` }));
  expect(outline(history)).toEqual([[[0, 1], [10], [12, 15], 'divider', [20], [30, 40], [46]]]);
});

test('the last own message is of the newest day also after an older page, and is never a forward', async () => {
  expect(history.getLastMessage()).toBeNull();
  await load('new', [messageAt(0, anna), messageAt(1, anna), messageAt(2)]);
  await load('old', [messageAt(-DAY, anna)]);
  expect(history.getLastMessage()?.id).toBe(idAt(1));

  history.addMessage(messageAt(3, { ...anna, ...FORWARDED }));
  // A forward as the newest own message gives null; the search does not fall back to the message
  // at minute 1.
  expect(history.getLastMessage()).toBeNull();
});

test('only a page that holds the target of a jump replaces the history, and the selection stays', async () => {
  await load('new', pageOf(DAY, 2));
  // A Backbone collection drops any model that triggers destroy. The selection still holding its
  // row at the end shows that replacing a history ends its rows without that event, while their
  // day does send it.
  const selection = new Backbone.Collection([history.findMessageById(idAt(DAY)) ?? {}]);
  const dayGone = vi.fn();
  history.first().on('destroy', dayGone);

  // The target is not among the three messages, so rows and both ends stay as they were, although
  // the request itself succeeded.
  await load('around', pageOf(0, 3), { newestMessageId: idAt(99) });
  expect([minutes(), history.newestMessageId, history.isNewReachToEnd]).toEqual([[DAY, DAY + 1], idAt(DAY + 1), true]);

  await load('around', pageOf(0, 53), { newestMessageId: idAt(26) });
  expect([minutes(), history.oldestMessageId, history.isNewReachToEnd]).toEqual([_.range(53), idAt(0), false]);
  expect([dayGone.mock.calls.length, selection.length, history.findMessageById(idAt(DAY))]).toEqual([1, 1, null]);
});

test('a reset forgets both ends; on an older server the newest is reached from the start', async () => {
  await load('around', pageOf(0, 2), { newestMessageId: idAt(0) });
  history.reset(undefined, { silent: true });
  expect(history).toMatchObject({ length: 0, isOldReachToEnd: false, isNewReachToEnd: false });
  expect(history.url()).toBe(`/message/list/${ROOM}/0/new?size=51`);

  runServerVersion('1.10.2');
  history.reset(undefined, { silent: true });
  expect(history.isNewReachToEnd).toBe(true);
  // A full page would leave the newest end open on the newer server version; here it must not
  // reopen it.
  await load('new', pageOf(0, 51));
  expect(history.isNewReachToEnd).toBe(true);
});

test('a page does not bring back what was deleted while it was on its way', async () => {
  await prepare('new', pageOf(0, 2));
  const request = history.fetch();
  // The deletion arrives while the history has no such row, so it has to be remembered until the
  // answer, which still contains the message, is read.
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: idAt(1) });
  await request;
  expect(minutes()).toEqual([0]);
});

test('a page does not undo the edits, reactions, pins and read marks that have overtaken it', async () => {
  history.addMessage(messageAt(0));
  await prepare('new', pageOf(0, 2));
  const request = history.fetch();
  // Minute 0 already has a row and minute 1 exists just in the answer under way. The same events
  // must survive in both: against the merge into the row, and for a row that is yet to be made.
  for (const minute of [0, 1]) {
    const about = { chatId: ROOM, roomId: ROOM, messageId: idAt(minute) };
    eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, messageAt(minute, { message: 'Edited' }));
    channel('socket-channel').trigger(APP_EVENTS.MESSAGES_PINNED, { ...about, pinnedForAll: 1 });
    channel('socket-channel').trigger(APP_EVENTS.REACTIONS_CHANGED, {
      ...about,
      reactions: [{ id: 'a', type: 'emoji', count: 1 }],
    });
  }
  eventBus.trigger(APP_EVENTS.READ_MESSAGES, { roomID: ROOM, maxMessageId: idAt(1) });
  await request;

  const followed = { message: 'Edited', pinnedForAll: 1, reactions: [{ count: 1 }], seenByCount: 1 };
  expect([0, 1].map((minute) => history.findMessageById(idAt(minute))?.attributes)).toMatchObject([followed, followed]);
});

test('what was written during an outage stands before the live messages that followed it', async () => {
  await load('new', pageOf(0, 1));
  const [beforeGap] = [1, DAY + 1, DAY + 2].map((minute) => history.addMessage(messageAt(minute)));
  // The page overlaps the live message at 1, and its minutes 2 and DAY have to go before the live
  // ones at DAY + 1 and DAY + 2, which came earlier. The next page adds DAY + 3 alone.
  await load('new', [messageAt(1), messageAt(2), messageAt(DAY)]);
  await load('new', pageOf(DAY + 1, 3));

  expect(minutes()).toEqual([0, 1, 2, DAY, DAY + 1, DAY + 2, DAY + 3]);
  expect(history.findMessageById(idAt(1))).toBe(beforeGap);
});

test('a new request cancels the old, and one made at the end of another counts as running', async () => {
  const states: unknown[] = [];
  history.on('change:isFetching', ({ status, direction }) => states.push(`${direction} ${status}`));
  const onError = vi.fn();
  await prepare('new', pageOf(0, 1));
  await stage.server.knobs.hold('/old');

  history.fetch({ direction: 'around', newestMessageId: idAt(7), onError });
  // The first request is cancelled without its onError. The follow-up starts inside onSuccess, so
  // the end of the second request must be reported before it and must not clear the running state
  // afterwards. Its answer is held back, which leaves it open for release to cancel.
  await history.fetch({ direction: 'new', onSuccess: () => history.fetch({ direction: 'old', onError }) });
  expect(states).toEqual(['around true', 'around false', 'new true', 'new false', 'old true']);

  history.release();
  expect([history.isFetching, onError.mock.calls]).toEqual([false, []]);
});

test.each([{ status: 500 }, { body: { code: 1, data: {} } }])(
  'the answer %j is a failure, not an end',
  async (answer) => {
    await stage.server.knobs.answerWith({ path: '/new', ...answer });
    // The promise resolves through onError alone, so an answer taken for a success would leave the
    // test waiting until it times out.
    await new Promise((onError) => history.fetch({ onError }));
    expect(history).toMatchObject({ isFetching: false, isNewReachToEnd: false });
  },
);

test('a lost page comes when the network is back, unless the history has moved on', async () => {
  const lose = async () => {
    await stage.server.knobs.cutLine();
    await new Promise((onError) => history.fetch({ direction: 'new', onError }));
    await stage.server.knobs.restoreLine();
  };
  stage.page.innerHTML = '<p class="new-dialog-offline" style="display: none">Offline</p>';
  offlineManager.handleOffline();
  await lose();
  expect(stage.page.querySelector('p')?.style.display).toBe('flex');
  await prepare('new', pageOf(0, 1));
  offlineManager.handleOnline();
  // The repeated request offers no promise to wait for, hence the polling.
  await expect.poll(minutes).toEqual([0]);

  await lose();
  await prepare('new', pageOf(1, 1));
  offlineManager.handleOnline();
  // The reset comes after the network's return has set off the repeat. Minute 1 is prepared for
  // that request, so it would show beside 5 if the lost page still found its way in.
  history.reset();
  await load('old', pageOf(5, 1));
  expect(minutes()).toEqual([5]);
});
