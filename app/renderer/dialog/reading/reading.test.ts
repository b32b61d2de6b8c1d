import { beforeEach, describe, expect, test, vi } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { encryptText } from '../../core/cipher';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { ChatModel } from '../../records/chats';
import { hearDialogs, layDialog, stageWithServerEachTest } from '../../testing';
import type { DialogView } from '../DialogView';
import {
  annaAtHerDesk,
  type Desk,
  distanceToBottom,
  drawnRows,
  edgesOf,
  isInSight,
  nextFrame,
  part,
  rowOf,
  scrollTo,
  until,
} from '../testing';

const stage = stageWithServerEachTest();
let desk: Desk;
let roomID: string;
beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
  roomID = await stage.server.knobs.addLongChat(60);
});

const readMarks = async () => (await desk.sent('read_message')).map(({ maxMessageId }) => maxMessageId);
const mentioningAnna = () => ({ entities: [{ type: 1, offset: 0, length: 4, userId: desk.anna, roomID }] });

async function benWritesLines(count: number, mentionsAt: number[] = []): Promise<string[]> {
  const ids = [];
  for (let line = 0; line < count; line++) {
    ids.push(await desk.benWrites(roomID, `Anna, line ${line}`, mentionsAt.includes(line) ? mentioningAnna() : {}));
  }
  return ids;
}

test('80 unread: the divider lands in the middle, and one mark names the lowest row that she has seen', async () => {
  const ids = await benWritesLines(80);
  const { chat } = await desk.open(roomID);
  expect(Math.abs(edgesOf(part('.message--new-message')).offCentre)).toBeLessThanOrEqual(1);
  await until(readMarks).toHaveLength(1);
  await until(() => chat.get('unreadCount')).toBeLessThan(80);

  const list = part('.dialog-chat');
  const start = list.scrollTop;
  const lowest = ids[20] ?? '';
  await scrollTo(start + edgesOf(rowOf(lowest)).bottom - list.clientHeight);
  await scrollTo(start + 60);
  await until(() => part('.js-scroll-down-unread-notification').textContent).toBe('59');
  expect((await readMarks()).slice(1)).toEqual([lowest]);

  part('.js-scroll-down-btn').click();
  await until(() => chat.get('unreadCount')).toBe(0);
  expect((await readMarks()).slice(2)).toEqual([ids.at(-1)]);
  expect(part('.js-scroll-down-btn').hidden).toBe(true);
});

test.each([
  ['for all', '1.11.0', true, false],
  ['for herself', '1.11.0', false, false],
  ['during an outage', '1.11.0', true, true],
  ['during an outage of an older server', '1.10.2', true, true],
])('"New messages" goes when all of them are deleted %s (%s)', async (_case, version, delForAll, isInOutage) => {
  const { knobs } = stage.server;
  runServerVersion(version);
  const messageID = await benWritesLines(2);
  await desk.open(roomID);
  await until(() => part('.message--new-message')).not.toBeNull();
  if (isInOutage) {
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
  }
  await knobs.emitAs(delForAll ? desk.ben : desk.anna, 'deleteMessage', { messageID, delForAll });
  if (isInOutage) await knobs.restoreLine();
  const isShown = () => [part('.message--new-message'), rowOf(messageID[0] ?? '')].map(Boolean);
  await until(() => [drawnRows().length > 0, ...isShown()]).toEqual([true, false, false]);
});

test.each(['1.11.0', '1.10.2'])(
  '"New messages" stands there when the last read one is deleted (%s)',
  async (version) => {
    const { knobs } = stage.server;
    runServerVersion(version);
    const ids = await benWritesLines(2);
    await knobs.read(desk.anna, roomID);
    await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [ids[1]], delForAll: true });
    const [first = ''] = await benWritesLines(2);
    await desk.open(roomID);
    const divider = part('.message--new-message');
    const rows = [...document.querySelectorAll('.dialog-chat .message')];
    expect(
      rows
        .slice(rows.indexOf(divider) - 1)
        .map(({ id }) => id)
        .slice(0, 3),
    ).toEqual([ids[0], '', first]);
  },
);

test.each([500, 700, 1600])('in a chat of %i px the round buttons cover no message', async (width) => {
  desk.frame.style.width = `${width}px`;
  await benWritesLines(1, [0]);
  for (let line = 0; line < 12; line++) await stage.server.knobs.write(desk.anna, roomID, 'A long answer. '.repeat(20));
  await benWritesLines(12, [11]);
  await desk.open(roomID);
  const boxes = (selector: string) =>
    [...document.querySelectorAll(selector)].map((element) => element.getBoundingClientRect());
  for (let step = 0; step < 4; step++) {
    await scrollTo(part('.dialog-chat').scrollTop - 150);
    const buttons = boxes('.dialog-scroll-down-button:not([hidden])');
    expect(buttons).toHaveLength(2);
    const leftmost = Math.min(...buttons.map(({ left }) => left));
    expect(Math.max(...boxes('.message__babble').map(({ right }) => right))).toBeLessThanOrEqual(leftmost);
  }
});

test('the way down leads on from a message that she has read and that is taller than the view', async () => {
  const { chat } = await desk.open(roomID);
  const tallId = await desk.benWrites(roomID, 'One of many lines\n'.repeat(80));
  await until(() => chat.get('lastReadMessageId')).toBe(tallId);
  await until(() => rowOf(tallId)).not.toBeNull();
  const list = part('.dialog-chat');
  await scrollTo(list.scrollTop + edgesOf(rowOf(tallId)).top - list.clientHeight);
  await benWritesLines(2);
  await until(() => chat.get('unreadCount')).toBe(2);

  part('.js-scroll-down-btn').click();
  await until(() => Math.abs(edgesOf(rowOf(tallId)).top)).toBeLessThanOrEqual(1);
  part('.js-scroll-down-btn').click();
  await until(distanceToBottom).toBeLessThanOrEqual(1);
});

test('the way down leads on from a read message that the lower edge cuts', async () => {
  const { chat } = await desk.open(roomID);
  const lastReadId = (await benWritesLines(20)).at(-1) ?? '';
  await until(() => chat.get('lastReadMessageId')).toBe(lastReadId);
  await until(() => rowOf(lastReadId)).not.toBeNull();
  const list = part('.dialog-chat');
  const { top, bottom } = edgesOf(rowOf(lastReadId));
  await scrollTo(list.scrollTop + (top + bottom) / 2 - list.clientHeight);
  await benWritesLines(30);
  await until(() => chat.get('unreadCount')).toBe(30);

  part('.js-scroll-down-btn').click();
  await until(() => chat.get('unreadCount')).toBe(0);
  expect(distanceToBottom()).toBeLessThanOrEqual(1);
});

test('a chat whose record comes from a profile opens at the first unread message too', async () => {
  const [first = ''] = await benWritesLines(20);
  const { chatId, chatType, room } = (await desk.fetchChat(roomID)).attributes;
  desk.show(new ChatModel({ roomID, chatId, chatType, room, isActive: true }));
  await until(() => part('.message--new-message')).not.toBeNull();
  expect(Math.abs(edgesOf(part('.message--new-message')).offCentre)).toBeLessThanOrEqual(1);
  expect(edgesOf(rowOf(first)).top).toBeLessThan(400);
  await until(readMarks).toHaveLength(1);
});

test('messages that were sent within one second are read as they come into sight', async () => {
  for (let line = 0; line < 30; line++) await stage.server.knobs.write(desk.ben, roomID, `Line ${line}`);
  const { chat } = await desk.open(roomID);
  await until(readMarks).toHaveLength(1);
  await until(() => chat.get('unreadCount')).toBeLessThan(30);
  const readOn = async () => {
    await scrollTo(part('.dialog-chat').scrollTop + 200);
    return chat.get('unreadCount');
  };
  await until(readOn).toBe(0);
});

test('a message that she sees arrive is read at once, and never counted', async () => {
  const { chat } = await desk.open(roomID);
  const counted = vi.fn();
  chat.on('change:unreadCount', counted);
  const ids = await benWritesLines(2);
  await until(readMarks).toEqual(ids);
  expect(distanceToBottom()).toBeLessThanOrEqual(1);
  expect(counted).not.toHaveBeenCalled();
});

test('a notice that comes while she reads farther up counts as it does on the server', async () => {
  const { chat } = await desk.open(roomID);
  const [line] = await benWritesLines(20);
  await until(readMarks).toHaveLength(20);
  await scrollTo(0);
  await stage.server.knobs.emitAs(desk.ben, 'pinMessages', { ids: [line], pinForAll: true, notifyOthers: true });
  await until(() => chat.get('unreadCount')).toBe(1);
  await scrollTo(100_000);
  await until(() => chat.get('unreadCount')).toBe(0);
});

function setHidden(isHidden: boolean): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

test.each<[string, (isAway: boolean) => void]>([
  ['the window is hidden', setHidden],
  ['a call or a service covers the page', (isThere) => stage.page.toggleAttribute('inert', isThere)],
  [
    'the pinned messages cover the history',
    (isThere) => part('.dialog-chat-wrapper').toggleAttribute('inert', isThere),
  ],
  ['a photo lies over the page', layDialog],
])('while %s, messages are counted and move nothing, and are read when she looks again', async (_reason, setAway) => {
  const { chat } = await desk.open(roomID);
  setAway(true);
  const row = drawnRows().at(-1) as HTMLElement;
  const { top } = edgesOf(row);
  const ids = await benWritesLines(3);
  await until(() => chat.get('unreadCount')).toBe(3);
  await nextFrame();
  expect(edgesOf(row).top).toBe(top);
  await scrollTo(100_000);
  expect(await readMarks()).toEqual([]);

  setAway(false);
  await until(readMarks).toEqual([ids.at(-1)]);
});

test.each([0, 2])(
  'behind an outage with %i messages the chat reads none for a user who is in another window',
  async (count) => {
    const { knobs } = stage.server;
    const { chat } = await desk.open(roomID);
    await until(readMarks).toEqual(await benWritesLines(1));
    appStateManager.updateCurrentChatID(roomID);
    const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    const ids = await benWritesLines(count);
    await knobs.restoreLine();
    await until(() => socketIOManager.isLoginned).toBe(true);
    await until(() => [chat.get('unreadCount'), ids.every(rowOf)]).toEqual([count, true]);
    ids.push(...(await benWritesLines(1)));
    await until(() => chat.get('unreadCount')).toBe(count + 1);
    // Whoever watches the chat beside their work sees it go on.
    await until(() => isInSight(rowOf(ids.at(-1) ?? ''))).toBe(true);

    hasFocus.mockReturnValue(true);
    window.dispatchEvent(new Event('focus'));
    await until(async () => (await readMarks()).slice(1)).toEqual([ids.at(-1)]);
  },
);

describe('whoever has left a chat at its end', () => {
  let chat: ChatModel;
  let dialog: DialogView;
  beforeEach(async () => {
    ({ chat, dialog } = await desk.open(roomID));
    await until(readMarks).toEqual(await benWritesLines(20));
    setHidden(true);
  });

  function isWholeInView(id = ''): boolean {
    const { top, bottom } = edgesOf(rowOf(id));
    return top >= -1 && bottom <= part('.dialog-chat').clientHeight + 1;
  }

  test.each([1, 40])('comes back to the first of %i messages', async (count) => {
    const [first] = await benWritesLines(count);
    await until(() => chat.get('unreadCount')).toBe(count);
    setHidden(false);
    expect(isWholeInView(first)).toBe(true);
  });

  test.each([0, 40])('and answered on another device, comes back to the first of %i messages since', async (count) => {
    await benWritesLines(40);
    await stage.server.knobs.read(desk.anna, roomID);
    const answer = await stage.server.knobs.write(desk.anna, roomID, 'From the train');
    const ids = [answer._id, ...(await benWritesLines(count))];
    await until(() => chat.get('lastMessage')?.messageId).toBe(ids.at(-1));
    await until(() => chat.get('unreadCount')).toBe(count);
    setHidden(false);
    expect(isWholeInView(ids[Math.min(count, 1)])).toBe(true);
  });

  test('comes back to the message that a notification has led to', async () => {
    const last = (await benWritesLines(40)).at(-1);
    await until(() => chat.get('unreadCount')).toBe(40);
    eventBus.trigger(APP_EVENTS.GO_TO_MESSAGE, { _id: last, userID: desk.ben }, false);
    await until(distanceToBottom).toBeLessThanOrEqual(1);
    setHidden(false);
    expect(isWholeInView(last)).toBe(true);
  });

  test('comes back to the first of them also when the page was loaded anew meanwhile', async () => {
    const [first] = await benWritesLines(40);
    await until(() => chat.get('unreadCount')).toBe(40);
    dialog.remove();
    await desk.open(roomID);
    setHidden(false);
    expect(isWholeInView(first)).toBe(true);
  });
});

test('the mention button counts what she has not seen, follows a deletion, and leads from one to the next', async () => {
  const ids = await benWritesLines(70, [1, 30, 45, 65]);
  await desk.open(roomID);
  const count = () => part('.js-scroll-down-mention-notification').textContent;
  await until(count).toBe('3');

  const before = (await stage.server.requests('/unreadmentions')).length;
  await stage.server.knobs.emitAs(desk.ben, 'deleteMessage', { messageID: ids.slice(26, 32), delForAll: true });
  await until(count).toBe('2');
  expect((await stage.server.requests('/unreadmentions')).length - before).toBeLessThan(6);

  for (const id of [ids[45], ids[65]]) {
    part('.dialog-scroll-down-button--reference').click();
    await until(() => isInSight(rowOf(id ?? '')) && rowOf(id ?? '').matches('.message-highlight')).toBe(true);
  }
  await until(() => part('.dialog-scroll-down-button--reference').hidden).toBe(true);
});

test('the mention button follows edits, also one during an outage', async () => {
  const { knobs } = stage.server;
  const ids = await benWritesLines(70, [50]);
  const { chat } = await desk.open(roomID);
  const count = () => chat.get('unreadMentionsCount');
  const edit = (line: number, fields: object = { entities: [] }) =>
    knobs.requestAs(desk.ben, `POST /message/update/${ids[line]}`, { message: encryptText('Anna'), ...fields });
  await until(count).toBe(1);
  await edit(60, mentioningAnna());
  await until(count).toBe(2);
  await edit(50);
  await until(count).toBe(1);
  await knobs.cutLine();
  await until(() => socketIOManager.isLoginned).toBe(false);
  await edit(60);
  await knobs.restoreLine();
  await until(count).toBe(0);
});

test('a mention above the message that a notice has led to keeps its button until she has seen it, or read on elsewhere', async () => {
  const ids = await benWritesLines(40, [5, 20]);
  appStateManager.setMessageToGo({ _id: ids.at(-1) ?? '' });
  const { chat } = await desk.open(roomID);
  await until(() => chat.get('unreadCount')).toBe(0);
  const button = part('.dialog-scroll-down-button--reference');
  expect(button.textContent).toContain('2');

  button.click();
  await until(() => isInSight(rowOf(ids[5] ?? ''))).toBe(true);
  await until(() => button.textContent).toContain('1');
  setHidden(true);
  await benWritesLines(1);
  await stage.server.knobs.read(desk.anna, roomID);
  await until(() => button.hidden).toBe(true);
});

test('a mention that the button did not reach is not passed over', async () => {
  const ids = await benWritesLines(120, [90, 119]);
  await desk.open(roomID);
  const { knobs } = stage.server;
  const alerts = vi.fn();
  hearDialogs(alerts);
  const button = part('.dialog-scroll-down-button--reference');
  const count = () => part('.js-scroll-down-mention-notification').textContent;
  await until(count).toBe('2');

  // The chat may just be asking ahead, which must not use up the only refusal.
  await knobs.answerWith({ path: '/new', method: 'GET', status: 500, times: 10 });
  button.click();
  await until(() => alerts.mock.calls).toHaveLength(1);
  expect(count()).toBe('2');

  await knobs.behave();
  await knobs.hold('/new');
  for (let press = 0; press < 3; press++) button.click();
  await knobs.release();
  await until(() => isInSight(rowOf(ids[90] ?? '')) && rowOf(ids[90] ?? '').matches('.message-highlight')).toBe(true);
  await until(count).toBe('1');
});

test.each([
  ['scrolls on the way', 20, () => part('.message--new-message').scrollIntoView()],
  ['presses "down" while its page loads', 119, () => part('.js-scroll-down-btn').click()],
])('a mention is not passed over by a user who %s', async (_case, mentionAt, turnAway) => {
  const ids = await benWritesLines(120, [mentionAt]);
  await desk.open(roomID);
  const button = part('.dialog-scroll-down-button--reference');
  await until(() => button.hidden).toBe(false);
  await scrollTo(part('.dialog-chat').scrollTop - 600);

  await stage.server.knobs.hold('/new');
  // Within one slow frame the view would arrive, and she would have seen it.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now());
  button.click();
  await nextFrame();
  turnAway();
  await nextFrame();
  clock.mockRestore();
  await stage.server.knobs.release();
  await until(() => isInSight(part('.message--new-message'))).toBe(true);
  expect(part('.js-scroll-down-mention-notification').textContent).toBe('1');

  button.click();
  await until(() => isInSight(rowOf(ids[mentionAt] ?? ''))).toBe(true);
});
