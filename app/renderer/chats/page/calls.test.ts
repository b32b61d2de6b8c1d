/*
 * Drives the calls tab of the chat view in a real browser against a staged server and checks the
 * list of calls, the history beside it, and what both send back. A view without calls is put up
 * before each test; keepCall, or a live ring, then makes the server note calls, and the open view
 * has to take them in. Expectations read visible text from the DOM and mostly poll, because the
 * news arrives asynchronously. The races are staged in a fixed order: record an answer, hold its
 * path, act in the page, release.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { callManager } from '../../call-engine';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { dayjs } from '../../core/formats';
import { localizationManager } from '../../core/i18n';
import { router } from '../../core/navigation';
import { missedCounters } from '../../records/chats';
import { visibleLines } from '../../testing';
import { ChatContentView } from '..';
import { choose, names, row, rowElement } from '../testing/chatsStage';

const stage = callStageEachTest();
const MINUTE_MS = 60_000;
/**
 * Statuses of one participant in a call, as the server stores them. Two people in one call may
 * differ in theirs, but keepCall gives both the same.
 */
const [MISSED, FINISHED, REJECTED] = [4, 5, 6];
/**
 * Noon of yesterday in local time, despite the name: noon today minus 24 hours. Offsets such as
 * 4e7 ms, about 11 hours, therefore still lie in the past and on that same day.
 */
const TODAY = new Date().setHours(12, 0, 0, 0) - 24 * 60 * MINUTE_MS;

/**
 * Passes the missing element on while the row is not there, so that a poll around it goes on
 * trying instead of failing on a null.
 */
const lineOf = (name: string) => {
  const element = rowElement(name);
  return element && visibleLines(element.querySelector('.calls-list__bottom') as HTMLElement).join(' ');
};
/**
 * Queried anew at every use, since items are added and removed while a test runs; an element kept
 * from before could be a detached one.
 */
const history = () => [...document.querySelectorAll<HTMLElement>('.calls-history-list__item')];
/**
 * Without exact, a name also matches as a part of a longer one, and Delete would find Delete call
 * as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Reads the requests that reached the server, in their recorded order, so a test can tell both how
 * many deletions were sent and which ids each one carried.
 */
const deletions = async () =>
  (await stage.server.record()).requests
    .filter(({ method }) => method === 'DELETE')
    .map(({ path, search }) => path + search);

/**
 * Rooms by the id of the colleague. A further call with the same person goes into the same room,
 * and no second message is written to create one.
 */
const roomIDs = new Map<string, string>();
let view: ChatContentView;

/** Anna and a colleague; who calls is named first. */
async function keepCall(
  id: string,
  [caller, called]: [string, string],
  created: number,
  lengthMs: number,
  status: number,
) {
  const [callerId, calledId] = [stage.idOf(caller), stage.idOf(called)];
  // The room and the target are named from Anna's side, so one of the two logins has to be anna;
  // with two others the call would be filed under the caller.
  const other = caller === 'anna' ? calledId : callerId;
  const roomID = roomIDs.get(other) ?? (await stage.server.knobs.write(stage.idOf('anna'), other, 'Hi')).roomID;
  roomIDs.set(other, roomID);
  // Only a finished call has a start. Missed and rejected ones keep started undefined, though they
  // still get an end, which equals created when the length is 0.
  const times = { started: status === FINISHED ? created : undefined, ended: created + lengthMs };
  await stage.server.knobs.noteCall({
    ...{ id, roomID, typeUnion: 1, targetId: other, callType: 'regular_call', typeMedia: 1 },
    ...{ userInitiate: callerId, created, ended: created + lengthMs },
    users: [
      { id: callerId, typeDirection: 2, status, ...times },
      { id: calledId, typeDirection: 1, status, ...times },
    ],
  });
  return roomID;
}

// The view is open before a call exists, so rows for calls noted later have to come through
// updates and not through the first load.
beforeEach(() => {
  view = stage.show(new ChatContentView({ activeTab: 'calls' }));
  view.$el.css({ height: 650, width: 1000 });
});

test('a row says how its last call went, whatever the clock setting, and the newest stands on top', async () => {
  // Set before any row is drawn: lengths such as 01:02:03 look like clock times, but must not
  // follow the clock setting.
  localizationManager.handleDateFormat({ dateFormatID: 1, timeFormatID: 2, dateFormatChatDialogID: 1 });
  // The lengths are in milliseconds: 303,000 is 5 minutes 3 seconds, and 3,723,000 in the next
  // call is 1 hour 2 minutes 3 seconds. The calls are noted oldest first, so the list has to turn
  // the order round.
  await keepCall('a', ['benjamin', 'anna'], TODAY, 303_000, FINISHED);
  await keepCall('b', ['anna', 'vera'], TODAY + 1, 3_723_000, FINISHED);
  await keepCall('c', ['clara', 'anna'], TODAY + 2e7, 0, MISSED);
  await keepCall('d', ['anna', 'dmitry'], TODAY + 3e7, 0, MISSED);
  await keepCall('e', ['elena', 'anna'], TODAY + 4e7, 0, REJECTED);

  await expect
    .poll(names)
    .toEqual([...['Елена Морозова', 'Дмитрий Орлов', 'Clara Mendes', 'Вера Соколова', 'Ben Okafor']]);
  // In the order of the names above: a rejected incoming call says nothing, an unanswered outgoing
  // one has no length, and the number after a missed call counts what has not been seen yet.
  expect(names().map((name) => lineOf(name ?? ''))).toEqual([
    ...['', 'Outgoing call', 'Missed call 1', 'Outgoing call – 01:02:03', 'Incoming call – 00:05:03'],
  ]);
});

test('of a call that the user joined late and left early, list and history tell the same', async () => {
  const [roomID, started] = [`3-${stage.server.roomId}`, TODAY + MINUTE_MS];
  // Anna joins a minute after the call began and leaves a minute before it ends. The call as a
  // whole lasts 1:04:03, her part 1:02:03, and both places must show her part, with the time at
  // which she left.
  const ended = started + 3_723_000;
  await stage.server.knobs.noteCall({
    ...{ id: 'met', roomID, typeUnion: 3, targetId: stage.server.roomId, callType: 'regular_call', typeMedia: 1 },
    ...{ userInitiate: stage.idOf('benjamin'), created: TODAY, ended: ended + MINUTE_MS },
    users: [{ id: stage.idOf('anna'), typeDirection: 1, status: FINISHED, started, ended }],
  });
  const chat = await row('Weekly sync');
  expect(lineOf('Weekly sync')).toBe('Incoming call – 01:02:03');
  await chat.click();
  await expect
    .poll(() => history().map(visibleLines))
    .toEqual([['Incoming', '1 h 2 min 3 sec', dayjs(ended).format('LT')]]);
});

test('a record that lacks its call, person or room spoils no other row, nor a call without my part', async () => {
  const { knobs } = stage.server;
  const roomID = await keepCall('good', ['benjamin', 'anna'], TODAY, 42_000, FINISHED);
  // The true list is fetched first, so that the spoiled answer below can carry one sound row after
  // the odd ones.
  const { list } = (await knobs.requestAs(stage.idOf('anna'), 'GET /user/callHistory/1')) as { list: object[] };
  const odd = [
    null,
    5,
    { _id: 'a', roomID: '3-a', chatType: 3 },
    { _id: 'b', chatId: 'b', chatType: 1, lastConference: {} },
  ];
  // The markup in the name must come out as plain text. The lastConference that is a string
  // instead of an object must not cost the row its name.
  const named = { _id: 'c', roomID: '3-c', chatType: 3, room: { name: '<b>R&D (new)</b>' }, lastConference: 'soon' };
  // The list that is open already would take the answer.
  await expect.poll(names).toEqual(['Ben Okafor']);
  await knobs.answerWith({ path: '/user/callHistory/1', body: { code: 1, data: { list: [...odd, named, ...list] } } });
  // Rendering asks for the list again, and this time gets the prepared answer.
  view.render({ activeTab: 'calls' });
  // Rows that stay nameless are left out of the comparison; what counts is that the two nameable
  // ones survive. Sorting removes the order, which is not at issue here.
  await expect.poll(() => names().filter(Boolean).sort()).toEqual(['<b>R&D (new)</b>', 'Ben Okafor']);
  expect(lineOf('Ben Okafor')).toBe('Incoming call – 00:00:42');

  // Three items are expected from these five, as many as there are records with an _id. Broken
  // times or users do not cost a record its place, and the good call is not in this answer.
  const conferences = [
    {},
    null,
    { _id: 'x' },
    { _id: 'y', created: TODAY, users: 'all' },
    { _id: 'z', created: 'soon', users: [null] },
  ];
  await knobs.answerWith({ path: `/${roomID}/0/new`, body: { code: 1, data: { conferences } } });
  await (await row('Ben Okafor')).click();
  await expect.poll(() => history().length).toBe(3);
});

test('a first call comes into the list while it rings, runs there with its time, and leaves its length', async () => {
  const { knobs } = stage.server;
  // No chat with Ben was written beforehand, so the row below can come only from the ringing call.
  const { confId } = await knobs.ringAs(stage.idOf('benjamin'), stage.idOf('anna'));
  const ben = await row('Ben Okafor');
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Calling...');
  await ben.click();
  await expect.poll(() => history().length).toBe(1);

  // Looks the row up at each press, because the row may have been redrawn since the last one.
  const press = (hook: string) => rowElement('Ben Okafor').querySelector<HTMLElement>(hook)?.click();
  press('.js-start-audio-call');
  // The time has to run from the answer, so a few seconds after it the line still shows less than
  // ten.
  await expect.poll(() => lineOf('Ben Okafor')).toMatch(/^Ongoing call 00:0\d$/);
  // The history beside the list has the same button.
  await userEvent.click(rowElement('Ben Okafor').querySelector('.call-finish__button') as HTMLElement);
  // The focused button goes away with the call. Focus has to land on the scroll area, or a
  // keyboard user would lose the place in the page.
  await expect.poll(() => document.activeElement?.matches('.js-scroll')).toBe(true);
  await expect.poll(() => lineOf('Ben Okafor')).toMatch(/^Incoming call – 00:00:\d\d$/);
  await expect
    .poll(() => history().map(visibleLines))
    .toMatchObject([['Incoming', expect.stringMatching(/^\d+ sec$/), /:/]]);
  // The change of the line alone could be local; the record shows that the answer also reached the
  // server.
  expect((await stage.server.record()).events.some(({ name }) => name === 'conference_answer')).toBe(true);
  expect(confId).toBeTruthy();
});

test('a call of two that goes on in a group goes there, and leaves neither row nor history behind', async () => {
  const { knobs } = stage.server;
  // An older call with someone else, to show that the move takes away Ben's row and not the rest
  // of the list.
  await keepCall('old', ['anna', 'vera'], TODAY, 1000, FINISHED);
  const [ben, anna] = [stage.idOf('benjamin'), stage.idOf('anna')];
  const { confId } = await knobs.ringAs(ben, anna);
  await (await row('Ben Okafor')).click();
  // On another device.
  await knobs.joinCall(confId, anna);
  // No running time here, unlike a call answered in this window: Anna takes part from elsewhere.
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Ongoing call');
  await knobs.emitAs(ben, 'conference_move_to_room', { confId, roomId: stage.server.roomId });
  // The group's row replaces Ben's and stands above the older call.
  await expect.poll(names).toEqual(['Weekly sync', 'Вера Соколова']);
  expect(lineOf('Weekly sync')).toBe('Ongoing call');
  await expect.poll(() => history().map((call) => visibleLines(call)[0])).toEqual(['Incoming']);
});

test('a missed call is marked until its chat is opened, and stays seen', async () => {
  const { knobs } = stage.server;
  const { confId } = await knobs.ringAs(stage.idOf('benjamin'), stage.idOf('anna'));
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Calling...');
  await knobs.endCall(confId);
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call 1');

  await (await row('Ben Okafor')).click();
  await expect.poll(() => history().length).toBe(1);
  // Checked without a poll: once the history is there, the number has to be gone already.
  expect(lineOf('Ben Okafor')).toBe('Missed call');

  // The second call is missed while its history is open, so it counts as seen at once and gets no
  // number.
  const next = await knobs.ringAs(stage.idOf('benjamin'), stage.idOf('anna'));
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Calling...');
  await knobs.endCall(next.confId);
  await expect.poll(() => history().map((call) => visibleLines(call)[0])).toEqual(['Missed', 'Missed']);
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call');
  // A fresh load of the list must not bring the mark back either.
  view.render({ activeTab: 'calls' });
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call');
});

test('a list that is older than the look at a missed call does not mark it again', async () => {
  const { knobs } = stage.server;
  const path = '/user/callHistory/1';
  await keepCall('first', ['benjamin', 'anna'], TODAY, 0, MISSED);
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call 1');
  // Taken while the call is still unseen. Served later, this copy claims a missed call that the
  // user has looked at meanwhile.
  const data = await knobs.requestAs(stage.idOf('anna'), `GET ${path}`);
  await knobs.answerWith({ path, body: { code: 1, data } });
  // Holds the stale answer back until the history has been opened; without this it would arrive
  // first and prove nothing.
  await knobs.hold(path);
  view.render({ activeTab: 'calls' });
  await (await row('Ben Okafor')).click();
  await expect.poll(() => history().length).toBe(1);

  // Has to listen before the release, or the event could pass unheard. It serves as the sign that
  // the held list has been dealt with, so the last check needs no poll.
  const answer = new Promise((resolve) => eventBus.once(APP_EVENTS.MISSED_CALL, resolve));
  await knobs.release();
  await answer;
  view.render({ activeTab: 'calls' });
  expect(lineOf('Ben Okafor')).toBe('Missed call');
});

test('a call that comes while the list is on its way is not undone by the older list', async () => {
  const { knobs } = stage.server;
  await keepCall('first', ['benjamin', 'anna'], TODAY, 42_000, FINISHED);
  await keepCall('second', ['anna', 'vera'], TODAY, 1000, FINISHED);
  await expect.poll(names).toEqual(['Ben Okafor', 'Вера Соколова']);
  // Both calls are in this copy, and Ben's is still the finished one of 42 seconds. If the older
  // list won, his line would turn back from the missed call to that one.
  const data = await knobs.requestAs(stage.idOf('anna'), 'GET /user/callHistory/1');
  await knobs.answerWith({ path: '/user/callHistory/1', body: { code: 1, data } });
  await knobs.hold('/user/callHistory/1');
  // A new view starts without the rows of the old one, so until the release the list holds just
  // what the live call brings.
  view.remove();
  view = stage.show(new ChatContentView({ activeTab: 'calls' }));

  const { confId } = await knobs.ringAs(stage.idOf('benjamin'), stage.idOf('anna'));
  await expect.poll(names).toEqual(['Ben Okafor']);
  await knobs.endCall(confId);
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call 1');
  await knobs.release();
  // Vera's row can come only from the held list. Waiting for it makes sure that the list was taken
  // in before Ben's line is checked again.
  await expect.poll(names).toContain('Вера Соколова');
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call 1');
});

test('nor is one that comes after a return to the calls, which wait for the news', async () => {
  const { knobs } = stage.server;
  await keepCall('first', ['benjamin', 'anna'], TODAY, 42_000, FINISHED);
  await expect.poll(names).toEqual(['Ben Okafor']);
  view.render({ activeTab: 'contacts' });
  // The page is not told of the next call, so after the return it still shows the old list and
  // learns of Vera only through the held answer.
  await knobs.withholdNext('update_call_history');
  await keepCall('second', ['anna', 'vera'], TODAY, 1000, FINISHED);
  const data = await knobs.requestAs(stage.idOf('anna'), 'GET /user/callHistory/1');
  await knobs.answerWith({ path: '/user/callHistory/1', body: { code: 1, data } });
  await knobs.hold('/user/callHistory/1');
  view.render({ activeTab: 'calls' });
  // No poll: the known rows have to stand there at once, while the answer is still held.
  expect(names()).toEqual(['Ben Okafor']);

  const { confId } = await knobs.ringAs(stage.idOf('benjamin'), stage.idOf('anna'));
  await knobs.endCall(confId);
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call 1');
  await knobs.release();
  await expect.poll(names).toContain('Вера Соколова');
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Missed call 1');
});

test('whoever goes on to other calls is not led away by an earlier wish for a chat', async () => {
  const { knobs } = stage.server;
  const roomID = await keepCall('first', ['benjamin', 'anna'], TODAY, 42_000, FINISHED);
  await keepCall('second', ['vera', 'anna'], TODAY, 0, MISSED);
  await keepCall('third', ['anna', 'clara'], TODAY, 1000, FINISHED);
  await expect.poll(() => names().length).toBe(3);
  // The first status tells which history is open, so the three calls were given three different
  // ones: incoming, missed and outgoing. Waiting for it keeps a click from outrunning the previous
  // view.
  const opens = async (name: string, status: string) => {
    await (await row(name)).click();
    await expect.poll(() => history().map((call) => visibleLines(call)[0])).toEqual([status]);
  };
  await opens('Ben Okafor', 'Incoming');
  // Keeps the wish for Ben's chat pending while the user turns to another call.
  await knobs.hold(`/user/history/chat/${roomID}`);
  await button('Go to the chat').click();
  await opens('Вера Соколова', 'Missed');
  await knobs.release();
  // Asked for later: the answer about the chat has come by then.
  await opens('Clara Mendes', 'Outgoing');
  expect(appStateManager.getCurrentChatID()).not.toBe(roomID);
});

test('a group call that rang out is marked at once, though the others talk on, and no more once it is in sight', async () => {
  const { knobs } = stage.server;
  // Fetches before reading, so the number is the server's and not one the page has worked out for
  // itself.
  const isMissed = async () => {
    await missedCounters.fetch();
    return missedCounters.get('conferenceCount');
  };
  const { confId } = await knobs.ringAs(stage.idOf('benjamin'), stage.server.roomId);
  await knobs.joinCall(confId, stage.idOf('vera'));
  // The request must be on screen before the clock moves on; otherwise there would be nothing to
  // close.
  await expect.poll(() => stage.request()).not.toBeNull();
  await knobs.advanceClock(20_000);
  stage.request()?.close();
  // Both at once: the call goes on for Ben and Vera, and the 1 marks that Anna has missed it.
  await expect.poll(() => lineOf('Weekly sync')).toBe('Ongoing call 1');
  expect(await isMissed()).toBe(1);

  await (await row('Weekly sync')).click();
  await expect.poll(() => history().map((call) => visibleLines(call)[0])).toEqual(['Missed']);
  // Nobody asks for it: the reading brings the new count.
  await expect.poll(() => missedCounters.get('conferenceCount')).toBe(0);
  // When the others hang up, the line changes from ongoing to missed, but the mark that was
  // already read must not return.
  await knobs.endCall(confId);
  await expect.poll(() => lineOf('Weekly sync')).toBe('Missed call');
});

test('a declined call has no length in the history', async () => {
  const { knobs } = stage.server;
  const [ben, anna] = [stage.idOf('benjamin'), stage.idOf('anna')];
  const { confId } = await knobs.ringAs(ben, anna);
  await expect.poll(() => lineOf('Ben Okafor')).toBe('Calling...');
  await knobs.refuseCall(confId, anna);
  await (await row('Ben Okafor')).click();
  // Two entries, the direction and the time; a call with a length has three, with the length
  // between them.
  await expect.poll(() => history().map(visibleLines)).toEqual([['Incoming', expect.stringMatching(/:/)]]);
});

test('a call from a time without a connection comes into the open history', async () => {
  const { knobs } = stage.server;
  await keepCall('before', ['benjamin', 'anna'], TODAY, 42_000, FINISHED);
  await (await row('Ben Okafor')).click();
  await expect.poll(() => history().length).toBe(1);
  // The second call is noted while the page is cut off. After the line is restored, the open
  // history has to catch up without being opened again.
  await knobs.cutLine();
  await keepCall('meanwhile', ['benjamin', 'anna'], TODAY + MINUTE_MS, 0, MISSED);
  await knobs.restoreLine();
  await expect.poll(() => history().map((call) => visibleLines(call)[0])).toEqual(['Missed', 'Incoming']);
});

test('the selected rows are deleted after a question, and a failure leaves them all', async () => {
  const { knobs } = stage.server;
  // Waits for one call before noting the next. The index adds a millisecond to each, so Clara's is
  // the newest and stands on top.
  for (const [index, login] of ['benjamin', 'vera', 'clara'].entries())
    await keepCall(login, ['anna', login], TODAY + index, 1000, FINISHED);
  await expect.poll(names).toEqual(['Clara Mendes', 'Вера Соколова', 'Ben Okafor']);

  await choose('Clara Mendes', 'Select');
  await (await row('Ben Okafor')).click();
  // Vera is not among the selected. Her own question is dismissed, and the Delete that follows
  // still acts on Clara and Ben.
  await choose('Вера Соколова', 'Delete call');
  await expect.element(page.getByText('Delete all call history in the selected chats?')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await button('Delete').click();
  await knobs.answerWith({ path: '/user/callHistory', status: 500 });
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(async () => (await deletions()).length).toBe(1);
  // After the refused deletion the page must not have dropped any row in advance. The request is
  // already recorded, so this does not merely look too early.
  expect([names().length, document.querySelector('.js-calls-settings:not([hidden])')]).toEqual([3, null]);
  // The notice of the failure.
  await button('Close').click();

  await choose('Ben Okafor', 'Delete call');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(names).toEqual(['Clara Mendes', 'Вера Соколова']);
  // The first request names the two selected chats and the second only Ben's, so nothing of the
  // failed selection has leaked into it.
  expect(await deletions()).toEqual([
    expect.stringMatching(/callHistory\?id=calls-\w+&id=calls-\w+$/),
    expect.stringMatching(/callHistory\?id=calls-\w+$/),
  ]);
});

test('clearing the list closes the open history, and no call', async () => {
  await keepCall('old', ['anna', 'vera'], TODAY, 1000, FINISHED);
  // A live call gives the list a row too. Clearing must remove that row and close its history, yet
  // leave the call itself running.
  await stage.call(stage.idOf('benjamin'));
  await (await row('Ben Okafor')).click();
  await expect.poll(() => history().length).toBe(1);

  await button('Call list actions').click();
  await page.getByRole('menuitem', { name: 'Clear call list' }).click();
  await button('Clear').click();
  await expect.element(page.getByText('Select a chat to view its calls')).toBeVisible();
  await expect.poll(names).toEqual([]);
  expect(callManager.isCalling).toBe(true);
});

test('the calls of a chat stand by day, come page by page, and are selected and deleted there', async () => {
  const { knobs } = stage.server;
  // Twelve hours apart, going back from noon: call-0 is at noon and call-1 at midnight of the same
  // day, call-2 at noon of the day before. That makes two calls a day.
  for (let number = 0; number < 40; number++)
    await keepCall(`call-${number}`, ['benjamin', 'anna'], TODAY - number * 12 * 60 * MINUTE_MS, 42_000, FINISHED);
  // Fails the request for older calls, so the second page comes only after the retry: 30 items at
  // first, 40 in the end.
  await knobs.answerWith({ path: '/old', status: 502 });
  await (await row('Ben Okafor')).click();
  await expect.poll(() => history().length).toBe(30);
  // Far beyond the content; the browser stops at the end, and reaching it asks for the next page.
  document.querySelector('.calls-history-wrapper')?.scrollTo(0, 1e6);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => history().length).toBe(40);
  const days = [...document.querySelectorAll('.calls-history-day')];
  expect(days.map((day) => day.querySelectorAll('li').length).slice(0, 3)).toEqual([2, 2, 2]);

  history()[0]?.focus();
  // Space selects the first call, the arrow moves on, and Enter selects the second.
  await userEvent.keyboard(' {ArrowDown}{Enter}');
  await expect.element(page.getByText('Selected 2 calls')).toBeVisible();
  expect(document.querySelector('.js-info')).toBeNull();
  await button('Delete').click();
  await userEvent.keyboard('{Escape}');
  // Here Escape ends the selection together with the question, so the clicks below start from
  // nothing.
  expect([page.getByRole('dialog').query(), document.querySelectorAll('[aria-selected="true"]').length]).toEqual([
    null,
    0,
  ]);
  expect(history().length).toBe(40);

  // Clicked in reverse on purpose: the ids in the request follow the order of selection, call-1
  // before call-0.
  history()[1]?.click();
  history()[0]?.click();
  await button('Delete').click();
  await button('Yes').click();
  await expect.poll(() => history().length).toBe(38);
  expect(await deletions()).toEqual([expect.stringMatching(/conference\?id=call-1&id=call-0$/)]);
});

test("today's calls are yesterday's once midnight has passed over the open history", async () => {
  // One second after the real midnight, since the constant above lies a day earlier and would
  // already be under yesterday.
  await keepCall('today', ['benjamin', 'anna'], new Date().setHours(0, 0, 1), 42_000, FINISHED);
  // Replaced before the history opens, so that an interval it starts is one the test can move.
  // setTimeout stays real.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  await (await row('Ben Okafor')).click();
  await expect.element(page.getByRole('group', { name: 'Today' })).toBeVisible();
  // A whole day crosses exactly one midnight, whatever the hour at which the test runs.
  vi.advanceTimersByTime(24 * 60 * MINUTE_MS);
  await expect.element(page.getByRole('group', { name: 'Yesterday' })).toBeVisible();
  expect(page.getByText('Today').query()).toBeNull();
});

test('beside the calls of a group its panel describes it, and a button leads to the chat itself', async () => {
  const [roomID, me] = [`3-${stage.server.roomId}`, stage.idOf('anna')];
  // The index turns the direction: 2 for Anna, who calls, and 1 for Benjamin, who is called.
  const users = ['anna', 'benjamin'].map((login, index) => ({
    ...{ id: stage.idOf(login), typeDirection: 2 - index, status: FINISHED, started: TODAY, ended: TODAY + 9000 },
  }));
  await stage.server.knobs.noteCall({
    ...{ id: 'met', roomID, typeUnion: 3, targetId: stage.server.roomId, callType: 'regular_call', typeMedia: 2 },
    ...{ userInitiate: me, created: TODAY, ended: TODAY + 9000, users },
  });
  await (await row('Weekly sync')).click();
  document.querySelector<HTMLElement>('.calls-history .js-info-panel-switch')?.click();
  const panel = () => visibleLines(document.querySelector('#info-panel') as HTMLElement);
  await expect
    .poll(panel)
    .toEqual(expect.arrayContaining(['Information about the group', 'Weekly sync', 'Participants']));

  // In a narrow window the panel lies over the button.
  document.querySelector<HTMLElement>('.js-btn-go-to-chat')?.click();
  // Opening the calls of a group does not suffice for this; the button has to make its room the
  // current chat.
  await expect.poll(() => appStateManager.getCurrentChatID()).toBe(roomID);
});

test('a shared group leads from the calls to the chats', async () => {
  vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage: 'calls' });
  const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => router);
  onTestFinished(() => void vi.restoreAllMocks());
  appStateManager.updateCurrentChatID('3-news');
  await keepCall('old', ['anna', 'vera'], TODAY, 1000, FINISHED);
  await (await row('Вера Соколова')).click();
  // Looking at someone's calls must leave the current chat alone; only the shared group may change
  // it.
  expect(appStateManager.getCurrentChatID()).toBe('3-news');

  // In a narrow window the panel is closed.
  for (const hook of ['.js-shared-chats', '.js-open-shared-chat']) {
    // The second element appears only after the first is clicked, so each is awaited before its
    // click.
    await expect.poll(() => document.querySelector(hook)).not.toBeNull();
    document.querySelector<HTMLElement>(hook)?.click();
  }
  expect([appStateManager.getCurrentChatID(), navigate.mock.calls]).toEqual([`3-${stage.server.roomId}`, [['chats']]]);
});

test('a call that the server refuses to make leaves its button ready for another try', async () => {
  await keepCall('old', ['anna', 'vera'], TODAY, 1000, FINISHED);
  await (await row('Вера Соколова')).click();
  // Limited to the POST that starts a call, so other requests are answered as usual.
  await stage.server.knobs.answerWith({ method: 'POST', path: '/conference', status: 500 });
  await button('Start a call').click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // A refusal must undo the busy state of the button, and the call manager must not believe that a
  // call is on.
  await expect.element(button('Start a call')).toHaveAttribute('aria-disabled', 'false');
  expect(callManager.isCalling).toBe(false);
});

test('however often the section is opened, as many listen as after the first time', async () => {
  await keepCall('old', ['anna', 'vera'], TODAY, 1000, FINISHED);
  const buses = [eventBus, ...(['socket-channel', 'calls-channel', 'conference-channel'] as const).map(channel)];
  // Counts the handlers per bus by reading the internal table of events, which maps a name to an
  // array of handlers. Reflect.get reaches it past the types.
  const listeners = () => buses.map((bus) => Object.values(Reflect.get(bus, '_events') ?? {}).flat().length);
  const open = async () => {
    view.render({ activeTab: 'calls' });
    await expect.poll(names).toEqual(['Вера Соколова']);
    rowElement('Вера Соколова').click();
    await expect.poll(() => history().length).toBe(1);
  };
  await open();
  // The measure is taken after the first opening, which may add listeners that stay; each of the
  // five rounds after it must add none on balance.
  const first = listeners();
  for (let round = 0; round < 5; round++) await open();
  expect(listeners()).toEqual(first);
});
