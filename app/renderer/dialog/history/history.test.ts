import { beforeEach, describe, expect, test, vi } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, type BusEvents, channel, type EventName, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { buildMessage, unsentMessages } from '../../message-actions';
import { hearDialogs, stageWithServerEachTest } from '../../testing';
import {
  allDrawn,
  annaAtHerDesk,
  type Desk,
  distanceToBottom,
  drawnRows,
  edgesOf,
  isInSight,
  nextFrame,
  part,
  rowOf,
  rowsSaying,
  scrollTo,
  until,
} from '../testing';

const DAY_MS = 24 * 3_600_000;
const stage = stageWithServerEachTest();
let desk: Desk;
beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
});

function annaWrites(roomID: string, message: string, copy?: { created?: number; isFailed: boolean }): void {
  const built = buildMessage('text', { roomID, message });
  if (built) unsentMessages.send({ ...built, local: { ...built.local, ...copy } });
}

function jumpTo(messageId = '') {
  return new Promise((onEnd) =>
    eventBus.trigger(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId, needToHighlight: true, onEnd }),
  );
}

const heard = (name: EventName<BusEvents>) =>
  new Promise<unknown>((resolve) => eventBus.once(name, (...[payload]: unknown[]) => resolve(payload)));
const lastTexts = (count: number) =>
  drawnRows()
    .slice(-count)
    .map((row) => /«(.*)»/.exec(row.textContent ?? '')?.[1]);

describe('live messages', () => {
  test('an echo that comes after somebody else has written stays one row', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(30);
    await desk.open(roomID);
    await knobs.withholdNext('newmessage', desk.anna);
    annaWrites(roomID, '«Mine»');
    await until(() => desk.sent('sendMessage')).toHaveLength(1);
    await desk.benWrites(roomID, '«His»');
    await until(() => lastTexts(2)).toEqual(['Mine', 'His']);

    const [payload] = await desk.sent('sendMessage');
    await knobs.emitAs(desk.anna, 'sendMessage', payload);
    await until(() => rowsSaying('«Mine»')[0]?.id).toMatch(/^[\da-f]{24}$/);
    expect(lastTexts(3)).toEqual([undefined, 'Mine', 'His']);
    expect(distanceToBottom()).toBeLessThanOrEqual(1);
  });

  test.each([
    ['that the page holds', true],
    ['that the page has missed', false],
  ])('a message %s, sent while the first page is on its way, shows once', async (_case, isInPage) => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(10);
    const chat = await desk.fetchChat(roomID);
    const page = `/message/list/${roomID}/${chat.get('lastReadMessageId')}/around`;
    const data = await knobs.requestAs(desk.anna, `GET ${page}`);
    if (!isInPage) await knobs.answerWith({ path: '/around', method: 'GET', body: { code: 1, data } });
    await knobs.hold('/around');
    desk.show(chat);
    await Promise.all([heard(APP_EVENTS.NEW_MESSAGE), desk.benWrites(roomID, '«Early»')]);
    await knobs.release();

    await until(() => drawnRows()).toHaveLength(11);
    expect(lastTexts(2)).toEqual([undefined, 'Early']);
  });

  test('writing far up in the history leads to the newest messages, with hers last, and reads them', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(400);
    const ids = await desk.idsOf(roomID);
    appStateManager.setMessageToGo({ _id: ids[30] ?? '' });
    await desk.open(roomID);
    expect(Math.abs(edgesOf(rowOf(ids[30] ?? '')).offCentre)).toBeLessThanOrEqual(1);

    await Promise.all([heard(APP_EVENTS.NEW_MESSAGE), desk.benWrites(roomID, '«His»')]);
    annaWrites(roomID, '«Mine»');
    await until(() => lastTexts(3)).toEqual([undefined, 'His', 'Mine']);
    await until(distanceToBottom).toBeLessThanOrEqual(1);
    await until(() => knobs.requestAs(desk.anna, 'GET /user/missed')).toMatchObject({ messageCount: 0 });
  });

  test('what she sends from another device leaves her where she reads', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(60);
    await desk.open(roomID);
    await scrollTo(part('.dialog-chat').scrollTop - 400);
    const row = drawnRows().find(isInSight) as HTMLElement;
    const { top } = edgesOf(row);
    await Promise.all([heard(APP_EVENTS.NEW_MESSAGE), knobs.write(desk.anna, roomID, '«From the train»')]);
    await until(() => lastTexts(1)).toEqual(['From the train']);
    await nextFrame();
    expect(edgesOf(row).top).toBe(top);

    annaWrites(roomID, '«From here»');
    await until(() => isInSight(rowsSaying('«From here»')[0])).toBe(true);
  });

  test('an answer that fills the view reads what lies above it', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(30);
    for (let line = 0; line < 20; line++) await desk.benWrites(roomID, `Line ${line}`);
    const { chat } = await desk.open(roomID);
    annaWrites(roomID, 'Tall\n'.repeat(80));
    await until(() => chat.get('unreadCount')).toBe(0);
    await until(() => knobs.requestAs(desk.anna, 'GET /user/missed')).toMatchObject({ messageCount: 0 });
  });

  test('a message that the server has swallowed is there again when the chat is opened again', async () => {
    const roomID = await stage.server.knobs.addLongChat(10);
    const { dialog } = await desk.open(roomID);
    await stage.server.knobs.swallowNext('sendMessage');
    annaWrites(roomID, '«Lost»');
    dialog.remove();
    await desk.open(roomID);
    expect(lastTexts(2)).toEqual([undefined, 'Lost']);
  });

  test.each([-1, 1])('a failed message stands at its place on a clock that is %i h ahead', async (hours) => {
    await stage.server.knobs.advanceClock(-hours * 3_600_000);
    const roomID = await stage.server.knobs.addLongChat(10);
    await desk.benWrites(roomID, '«Before»');
    const { dialog } = await desk.open(roomID);
    annaWrites(roomID, '«Failed»', { isFailed: true });
    await desk.benWrites(roomID, '«After»');
    dialog.remove();
    await desk.open(roomID);
    expect(lastTexts(3)).toEqual(['Before', 'Failed', 'After']);
  });

  test('without a first page her unsent messages show and can be repeated, and later stand by their times', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(10);
    for (const text of ['«Repeated»', '«Failed»']) annaWrites(roomID, text, { created: Date.now(), isFailed: true });
    await knobs.answerWith({ path: '/around', method: 'GET', status: 500 });
    desk.show(await desk.fetchChat(roomID));
    await until(() => lastTexts(3)).toEqual(['Repeated', 'Failed']);

    rowsSaying('«Repeated»')[0]?.querySelector<HTMLElement>('.js-repeat-send')?.click();
    await until(() => rowsSaying('«Repeated»')[0]?.id).toMatch(/^[\da-f]{24}$/);
    part('.dialog-chat').dispatchEvent(new WheelEvent('wheel'));
    await until(drawnRows).toHaveLength(12);
    expect(lastTexts(3)).toEqual([undefined, 'Failed', 'Repeated']);
  });

  test('a message that failed long ago waits for its own day, and pushes no row away meanwhile', async () => {
    const roomID = await stage.server.knobs.addLongChat(100);
    annaWrites(roomID, '«Old»', { created: Date.now() - 400 * DAY_MS, isFailed: true });
    await desk.open(roomID);
    await stage.server.knobs.hold('/old');
    await scrollTo(0);
    const row = drawnRows()[2] as HTMLElement;
    const { bottom } = edgesOf(row);
    await stage.server.knobs.release();
    await until(() => part('#preloader-contact').hidden).toBe(true);
    expect(Math.abs(edgesOf(row).bottom - bottom)).toBeLessThanOrEqual(1);

    await until(() => scrollTo(0).then(() => drawnRows()[0]?.textContent)).toContain('«Old»');
  });

  test('an echo that the server dates to the next day stays in sight', async () => {
    const roomID = await stage.server.knobs.addLongChat(30);
    await desk.open(roomID);
    await stage.server.knobs.advanceClock(DAY_MS);
    annaWrites(roomID, '«Late»');
    await until(() => rowsSaying('«Late»').map(({ id }) => id.length)).toEqual([24]);
    await nextFrame();
    expect(distanceToBottom()).toBeLessThanOrEqual(1);
  });

  test('a chat that opened empty keeps its order after an outage of more than a page', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(1);
    await knobs.emitAs(desk.anna, 'deleteMessage', { messageID: await desk.idsOf(roomID), delForAll: false });
    desk.show(await desk.fetchChat(roomID));
    await until(async () => (await desk.pagesAsked()).at(-1)).toBe('new');
    await nextFrame();
    const ids = [await desk.benWrites(roomID, 'First')];
    await until(drawnRows).toHaveLength(1);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    for (let line = 0; line < 55; line++) ids.push(await desk.benWrites(roomID, `Missed ${line}`));
    await knobs.restoreLine();
    await until(async () => {
      for (const top of [0, part('.dialog-chat').clientHeight * 2]) await scrollTo(top).then(allDrawn);
      return drawnRows().map(({ id }) => id);
    }).toEqual(ids);
  });

  test.each([1, 55])(
    'she who stands at the end sees the first of %i messages that an outage kept back',
    async (count) => {
      const { knobs } = stage.server;
      const roomID = await knobs.addLongChat(30);
      await desk.open(roomID);
      for (let line = 0; line < 20; line++) await desk.benWrites(roomID, `«Seen ${line}»`);
      await until(() => rowsSaying('«Seen 19»')).toHaveLength(1);
      await knobs.cutLine();
      await until(() => socketIOManager.isLoginned).toBe(false);
      for (let line = 0; line < count; line++) await desk.benWrites(roomID, `«Missed ${line}»`);
      await knobs.restoreLine();
      await until(() => rowsSaying('«Missed 0»')).toHaveLength(1);
      await nextFrame();
      const { top, bottom } = edgesOf(rowsSaying('«Missed 0»')[0] as HTMLElement);
      const view = edgesOf(part('.dialog-chat'));
      expect([top >= view.top - 1, bottom <= view.bottom + 1]).toEqual([true, true]);
    },
  );

  test('a message far above that went in an outage goes here too, though nobody turns to it', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(100);
    const [oldest = ''] = await desk.idsOf(roomID);
    await desk.open(roomID);
    await until(() => scrollTo(0).then(() => rowOf(oldest))).toBeTruthy();
    await scrollTo(100_000);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    await knobs.emitAs(desk.anna, 'deleteMessage', { messageID: [oldest] });
    const gone = vi.fn();
    void heard(APP_EVENTS.DELETE_SHARED_MESSAGE).then(gone);
    await knobs.restoreLine();
    await until(() => gone.mock.calls[0]?.[0]).toMatchObject({ id: oldest });
    expect(distanceToBottom()).toBeLessThanOrEqual(1);
  });

  test('a message that went while its page was on its way, and the line down, does not stay', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(10);
    const chat = await desk.fetchChat(roomID);
    const data = await knobs.requestAs(
      desk.anna,
      `GET /message/list/${roomID}/${chat.get('lastReadMessageId')}/around`,
    );
    await knobs.answerWith({ path: '/around', method: 'GET', body: { code: 1, data } });
    await knobs.hold('/around');
    desk.show(chat);
    await until(desk.pagesAsked).toContain('around');
    const isBack = new Promise<void>((resolve) =>
      channel('socket-channel').once(APP_EVENTS.SOCKET_RECONNECT, () => resolve()),
    );
    await knobs.dismissSockets();
    await knobs.emitAs(desk.anna, 'deleteMessage', { messageID: (await desk.idsOf(roomID)).slice(3, 4) });
    await isBack;
    await knobs.release();
    await until(() => drawnRows()).toHaveLength(9);
  });

  test('pages that the server refuses after an outage are asked for again, without an alert or a touch', async () => {
    const { knobs } = stage.server;
    const alerts = vi.fn();
    hearDialogs(alerts);
    const roomID = await knobs.addLongChat(30);
    const ids = [await desk.benWrites(roomID, '«Gone»'), await desk.benWrites(roomID, '«Seen»')];
    await knobs.read(desk.anna, roomID);
    await desk.open(roomID);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [ids[0]], delForAll: true });
    for (let line = 0; line < 55; line++) await desk.benWrites(roomID, `«Missed ${line}»`);
    await knobs.answerWith({ path: '/new', method: 'GET', status: 503, times: 2 });
    await knobs.answerWith({ path: '/around', method: 'GET', status: 429 });
    await knobs.restoreLine();

    const wayDown = () => part('.js-scroll-down-btn');
    await until(() => wayDown().hidden).toBe(false);
    expect(isInSight(rowOf(ids[1] ?? ''))).toBe(true);
    await until(() => isInSight(rowsSaying('«Missed 0»')[0])).toBe(true);
    await until(() => rowsSaying('«Gone»')).toEqual([]);
    expect(isInSight(rowsSaying('«Missed 54»')[0])).toBe(false);
    const { messageCount } = (await knobs.requestAs(desk.anna, 'GET /user/missed')) as { messageCount: number };
    expect(messageCount).toBeGreaterThan(30);
    expect(alerts).not.toHaveBeenCalled();
    await until(() => scrollTo(100_000).then(() => lastTexts(2))).toEqual(['Missed 53', 'Missed 54']);
  });

  test('a server that refuses them is not asked more often by a turn of the wheel, and a jump there says so', async () => {
    const { knobs } = stage.server;
    const alerts = vi.fn();
    hearDialogs(alerts);
    const roomID = await knobs.addLongChat(30);
    await desk.open(roomID);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    const missedId = await desk.benWrites(roomID, '«Missed»');
    await knobs.answerWith({ path: '/new', method: 'GET', status: 503, times: 1000 });
    await knobs.restoreLine();
    await until(() => part('.js-scroll-down-btn').hidden).toBe(false);

    const before = (await desk.pagesAsked()).length;
    for (let turn = 0; turn < 60; turn++) {
      part('.dialog-chat').dispatchEvent(new WheelEvent('wheel'));
      await scrollTo(part('.dialog-chat').scrollTop - 5);
    }
    expect((await desk.pagesAsked()).length - before).toBeLessThan(8);
    expect(alerts).not.toHaveBeenCalled();
    expect(await jumpTo(missedId)).toBe(false);
    expect(alerts).toHaveBeenCalledOnce();
  });

  test('an older server that refuses the first page after an outage does not leave the chat empty', async () => {
    const { knobs } = stage.server;
    const alerts = vi.fn();
    hearDialogs(alerts);
    runServerVersion('1.10.2');
    const roomID = await knobs.addLongChat(30);
    await desk.open(roomID);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    await desk.benWrites(roomID, '«Missed»');
    await knobs.answerWith({ path: '/new', method: 'GET', status: 503, times: 2 });
    await knobs.restoreLine();
    await until(() => lastTexts(2)).toEqual([undefined, 'Missed']);
    expect(alerts).not.toHaveBeenCalled();
  });

  test('a chat that was deleted in an outage closes without an error', async () => {
    const { knobs } = stage.server;
    const alerts: unknown[] = [];
    hearDialogs((alert) => alerts.push(alert));
    const roomID = await knobs.addLongChat(10);
    await desk.open(roomID);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    await knobs.requestAs(desk.ben, `DELETE /room/${roomID.slice(2)}`);
    const closing = heard(APP_EVENTS.DELETE_ROOM);
    await knobs.restoreLine();
    expect([await closing, alerts]).toEqual([{ roomID }, []]);
  });

  test('a chat that was limited to phones in an outage says only that when it is opened', async () => {
    const { knobs } = stage.server;
    const alerts = vi.fn();
    hearDialogs(alerts);
    const roomID = await knobs.addLongChat(10);
    const chat = await desk.fetchChat(roomID);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    await knobs.requestAs(desk.ben, `PUT /room/${roomID.slice(2)}`, { safeChat: 1, mobileOnlyMessageAccess: 1 });
    await knobs.restoreLine();
    await until(() => socketIOManager.isLoginned).toBe(true);
    chat.mayBeOutdated = true;
    desk.show(chat);
    await until(() => part('.js-dialog-notice')?.textContent).toContain('only for mobile clients');
    expect(alerts).not.toHaveBeenCalled();
  });

  test.each([
    ['comes by itself', 1, 10, false],
    ['is said to have failed when that lasts', 1000, 0, true],
  ])('after an outage the history of a chat that she may read %s', async (_name, times, rowCount, hasFailed) => {
    const { knobs } = stage.server;
    const chat = await desk.fetchChat(await knobs.addLongChat(10));
    await knobs.answerWith({ path: '/around', method: 'GET', status: 403, times });
    chat.mayBeOutdated = true;
    desk.show(chat);
    await until(() => [drawnRows().length, !part('.js-opening-failed').hidden]).toEqual([rowCount, hasFailed]);
  });

  test('what she writes while an outage is made up for shows at once, and ends up behind what she missed', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(10);
    await desk.open(roomID);
    await knobs.cutLine();
    await until(() => socketIOManager.isLoginned).toBe(false);
    await desk.benWrites(roomID, '«Missed»');
    await knobs.hold('/new');
    await knobs.restoreLine();
    await until(desk.pagesAsked).toContain('new');
    await knobs.swallowNext('sendMessage');
    annaWrites(roomID, '«Mine»');
    await until(() => isInSight(rowsSaying('«Mine»')[0])).toBe(true);
    await until(() => desk.sent('sendMessage')).toHaveLength(1);
    await knobs.release();
    await until(() => rowsSaying('«Missed»')).toHaveLength(1);

    await knobs.emitAs(desk.anna, 'sendMessage', (await desk.sent('sendMessage'))[0]);
    await until(() => lastTexts(3)).toEqual([undefined, 'Missed', 'Mine']);
  });

  test('what she writes among many unread messages while the line is cut shows once it is back', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(10);
    for (let line = 0; line < 80; line++) await desk.benWrites(roomID, `«Unread ${line}»`);
    await desk.open(roomID);
    const handleLostPage = vi.spyOn(offlineManager, 'handleDialog');
    const writeInOutage = async () => {
      await knobs.cutLine();
      await until(() => socketIOManager.isLoginned).toBe(false);
      handleLostPage.mockClear();
      annaWrites(roomID, '«Mine»');
      await until(() => handleLostPage.mock.calls).not.toEqual([]);
    };

    await writeInOutage();
    // She has gone to read something else since, and stays there.
    expect(await jumpTo(drawnRows()[0]?.id)).toBe(true);
    await knobs.restoreLine();
    await until(async () => (await desk.pagesAsked()).slice(1)).toContain('around');

    await writeInOutage();
    await knobs.restoreLine();
    await until(() => desk.sent('sendMessage')).toHaveLength(2);
    await desk.benWrites(roomID, '«His»');
    await until(() => [lastTexts(2), distanceToBottom() <= 1]).toEqual([['Mine', 'His'], true]);
  });

  test.each(['1.11.0', '1.10.2'])(
    'on server %s, what was written, edited and deleted in an outage shows',
    async (version) => {
      const { knobs } = stage.server;
      runServerVersion(version);
      const roomID = await knobs.addLongChat(70);
      const ids = [];
      for (const text of ['«Gone»', '«Draft»', '«Last gone»']) ids.push(await desk.benWrites(roomID, text));
      await knobs.read(desk.anna, roomID);
      await desk.open(roomID);

      await knobs.cutLine();
      await until(() => socketIOManager.isLoginned).toBe(false);
      await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [ids[0], ids[2]], delForAll: true });
      await knobs.requestAs(desk.ben, `POST /message/update/${ids[1]}`, { message: '«Final»' });
      await desk.benWrites(roomID, '«Missed»');
      await knobs.restoreLine();
      await until(() => lastTexts(3)).toEqual([undefined, 'Final', 'Missed']);
      await desk.benWrites(roomID, '«Live»');
      await until(() => lastTexts(3)).toEqual(['Final', 'Missed', 'Live']);
    },
  );

  test('a day goes with its last message', async () => {
    const { knobs } = stage.server;
    const roomID = await knobs.addLongChat(1);
    await desk.open(roomID);
    await knobs.advanceClock(2 * DAY_MS);
    const id = await desk.benWrites(roomID, 'Two days later');
    await until(() => document.querySelectorAll('.chat-block')).toHaveLength(2);
    await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [id], delForAll: true });
    await until(() => document.querySelectorAll('.chat-block')).toHaveLength(1);
  });
});

describe('jumps', () => {
  let roomID: string;
  let ids: string[];
  beforeEach(async () => {
    roomID = await stage.server.knobs.addLongChat(600);
    ids = await desk.idsOf(roomID);
    await desk.open(roomID);
  });

  test('a far message takes four requests, lights up, and the selection stays; the button leads back', async () => {
    const newest = ids.at(-1) ?? '';
    desk.selection.add(channel('chats-channel').request(APP_EVENTS.LAST_MESSAGE) as never);
    const selectedId = String(desk.selection.first().id);
    expect(await jumpTo(ids[60])).toBe(true);
    expect(await desk.pagesAsked()).toEqual(['around', 'old', 'old', 'old', 'around']);
    const row = rowOf(ids[60] ?? '');
    expect(Math.abs(edgesOf(row).offCentre)).toBeLessThanOrEqual(1);
    await until(() => row.matches('.message-highlight')).toBe(true);
    await until(() => row.matches('.message-highlight')).toBe(false);

    part('.js-scroll-down-btn').click();
    await until(() => isInSight(rowOf(newest)) && distanceToBottom() <= 1).toBe(true);
    expect(rowOf(selectedId).matches('.message--active')).toBe(true);
    expect(desk.selection.first()).toBe(channel('chats-channel').request(APP_EVENTS.LAST_MESSAGE));
  });

  test.each([
    ['among the loaded ones', 590, 0],
    ['far back', 20, 4],
  ])(
    'a deleted message %s ends the jump, and the view stays; whoever clicked is told',
    async (_case, index, requests) => {
      await stage.server.knobs.emitAs(desk.anna, 'deleteMessage', { messageID: [ids[index]], delForAll: false });
      await until(() => rowOf(ids[index] ?? '')).toBeNull();
      expect(await jumpTo(ids[index])).toBe(false);
      expect(await desk.pagesAsked()).toHaveLength(1 + requests);
      expect(isInSight(rowOf(ids.at(-1) ?? ''))).toBe(true);

      eventBus.trigger(APP_EVENTS.GO_TO_MESSAGE, { _id: ids[index] });
      await until(() => document.querySelector('.info-tooltip')?.textContent).toContain('Deleted');
    },
  );

  test('a new jump ends the old one, whose page then replaces nothing', async () => {
    await stage.server.knobs.hold('/around');
    const far = jumpTo(ids[10]);
    await until(desk.pagesAsked).toHaveLength(5);
    const near = jumpTo(ids[450]);
    await stage.server.knobs.release();
    expect([await far, await near]).toEqual([undefined, true]);
    await stage.server.record();
    expect(isInSight(rowOf(ids[450] ?? ''))).toBe(true);
  });

  test('a message that arrives during a jump which then fails is not lost', async () => {
    const { knobs } = stage.server;
    await knobs.hold('/around');
    await knobs.answerWith({ path: '/around', method: 'GET', status: 500 });
    const jump = jumpTo(ids[10]);
    await until(desk.pagesAsked).toHaveLength(5);
    await Promise.all([heard(APP_EVENTS.NEW_MESSAGE), desk.benWrites(roomID, '«During»')]);
    await knobs.release();
    expect(await jump).toBe(false);
    await desk.benWrites(roomID, '«After»');
    await until(() => lastTexts(3)).toEqual([undefined, 'During', 'After']);
  });

  test('a refused page gives one alert and fails the jump; the next scroll asks again', async () => {
    const alerts = vi.fn();
    hearDialogs(alerts);
    await stage.server.knobs.answerWith({ path: '/old', method: 'GET', status: 500, times: 2 });
    expect(await jumpTo(ids[10])).toBe(false);
    await scrollTo(0);
    await until(() => alerts.mock.calls).toHaveLength(2);
    expect(alerts).toHaveBeenLastCalledWith(expect.objectContaining({ title: 'Error', message: 'Try again later' }));
    await nextFrame();
    expect(await desk.pagesAsked()).toEqual(['around', 'old', 'old']);

    await scrollTo(5);
    await until(() => part('.dialog-chat').scrollTop).toBeGreaterThan(1000);
  });

  test('a page that is refused ahead is asked for again, and the refusal told, once she has come there', async () => {
    const alerts = vi.fn();
    hearDialogs(alerts);
    await stage.server.knobs.answerWith({ path: '/old', method: 'GET', status: 500, times: 2 });
    const list = part('.dialog-chat');
    await scrollTo(list.clientHeight * 1.9);
    await until(desk.pagesAsked).toEqual(['around', 'old']);
    for (let step = 1; step < 10; step++) await scrollTo(list.scrollTop - 20);
    expect([await desk.pagesAsked(), alerts.mock.calls.length]).toEqual([['around', 'old'], 0]);
    await scrollTo(0);
    await until(() => alerts.mock.calls).toHaveLength(1);
  });
});

test('an older server is paged back to the message at which the chat shall open', async () => {
  runServerVersion('1.9.0');
  const roomID = await stage.server.knobs.addLongChat(300);
  const ids = await desk.idsOf(roomID);
  appStateManager.setMessageToGo({ _id: ids[60] ?? '' });
  await desk.open(roomID);
  await until(() => isInSight(rowOf(ids[60] ?? ''))).toBe(true);
  expect(await desk.pagesAsked()).toEqual(['new', 'old', 'old', 'old', 'old']);
});

test('a record without a sender, markup and an endless word cost no other row', async () => {
  const { knobs } = stage.server;
  const roomID = await knobs.addLongChat(5);
  await desk.open(roomID);
  const markup = '<img src=x onerror=alert(1)>';
  await knobs.emitTo(desk.anna, 'newmessage', { _id: 'odd "id"', roomID, type: 1, created: Date.now() });
  await desk.benWrites(roomID, markup);
  const longId = await desk.benWrites(roomID, 'w'.repeat(16_000));

  await until(() => drawnRows().at(-1)?.id).toBe(longId);
  // The long one pushes the others out of sight, where their rows may go.
  await until(() => scrollTo(0).then(drawnRows)).toHaveLength(8);
  expect(rowsSaying(markup)).toHaveLength(1);
  expect(part('img[src="x"]')).toBeNull();
  expect(part('.dialog-chat').scrollWidth).toBe(part('.dialog-chat').clientWidth);
});
