/*
 * Drives the title service with bus events, page visibility and staged calls, and reads
 * `document.title` after each tick of the blinker. Only the intervals are faked, so ticks are
 * stepped by hand while timeouts, promises and the test server run in real time. That is why what
 * reaches the server or the host is polled for.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { callManager } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { getHostBridge } from '../../core/host';
import { onBus, ownId } from '../../records/chats/chats.fixture';
import { messageAt, serviceAt } from '../../records/messages/messages.fixture';
import { layDialog, stageWithServerEachTest } from '../../testing';
import { recordCalls } from '../../testing/recordCalls';
import { bookmarkService } from './bookmarkService';

const PLAIN = 'Nerlo-Cordo';
const stage = stageWithServerEachTest();
let calls: ReturnType<typeof recordCalls>;

/**
 * The mocked getter alone would tell nobody, so the event is sent as well.
 */
function setHidden(isHidden: boolean): void {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

function arrive(...minutes: number[]): void {
  for (const minute of minutes) onBus('NEW_MESSAGE', messageAt(minute));
}

/**
 * One step is as long as one tick of the blinker. The first title after a start is therefore the
 * lit one, the second the plain one.
 */
function nextTitles(count: number): string[] {
  return Array.from({ length: count }, () => {
    vi.advanceTimersByTime(1500);
    return document.title;
  });
}

beforeEach(async () => {
  await stage.signIn();
  calls = recordCalls(stage);
  // The delay before the host's title bar is a timeout and stays real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  document.title = PLAIN;
  bookmarkService.init();
  onBus('USER_LOGIN');
});
// The cycles end while the fake clock is still in place, and the listeners go before the next
// `init`.
afterEach(() => {
  bookmarkService.setDefault();
  bookmarkService.stopListening();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('messages count while the window shows, but blink only while it is hidden, and for 45 s', () => {
  arrive(1, 2);
  // A service message, an own one and a muted one: none of them may raise the count, so message 6
  // below makes it 3, not 6.
  for (const uncounted of [serviceAt(3), messageAt(4, { userID: ownId() }), messageAt(5, { muted: true })]) {
    onBus('NEW_MESSAGE', uncounted);
  }
  expect(nextTitles(1)).toEqual([PLAIN]);
  setHidden(true);
  arrive(6);
  expect(nextTitles(3)).toEqual(['(3) new messages', PLAIN, '(3) new messages']);
  // Seven more make ten, shown as 9+. The last arrival starts the cycle anew: of the 33 ticks, the
  // slice keeps 29 to 33. Tick 29 is lit, tick 30 ends the blinking, and nothing follows.
  arrive(7, 8, 9, 10, 11, 12, 13);
  expect(nextTitles(33).slice(28)).toEqual(['(9+) new messages', PLAIN, PLAIN, PLAIN, PLAIN]);
});

test('they blink under whatever covers the chats, whose user is there for the others, and rest when it goes', async () => {
  layDialog(true);
  await Promise.resolve();
  arrive(1);
  expect(nextTitles(1)).toEqual(['(1) new message']);
  layDialog(false);
  await expect.poll(() => document.title).toBe(PLAIN);
  // The document itself was never hidden, so no status goes out.
  expect(await stage.server.requests('/user/status')).toEqual([]);
});

test.each<[string, () => unknown, string, number]>([
  ["somebody else's reading", () => onBus('READ_MESSAGES', {}), '(2) new messages', 2],
  ['the own reading', () => onBus('READ_MESSAGES', { unreadCount: 0 }), PLAIN, 0],
  ['the deletion of any message', () => onBus('DELETE_MESSAGE', messageAt(9)), PLAIN, 2],
  ['the deletion of a counted one', () => onBus('DELETE_MESSAGE', messageAt(1)), PLAIN, 1],
  ['an edit', () => onBus('UPDATE_MESSAGE', messageAt(1, { seenBy: [{ user: 'vera' }] })), '(2) new messages', 2],
  ['seeing one elsewhere', () => onBus('UPDATE_MESSAGE', messageAt(1, { seenBy: [{ user: ownId() }] })), PLAIN, 1],
  ['a logout', () => loginUserManager.clear(), PLAIN, 0],
])('after %s', (_name, happen, title, count) => {
  setHidden(true);
  arrive(1, 2);
  // Stops after a plain tick, so the next one would be lit. A count in the title then proves that
  // the blinking goes on, the plain title that it has ended.
  nextTitles(2);
  happen();
  expect([nextTitles(1), bookmarkService.newUnreadMessage.size]).toEqual([[title], count]);
});

test('the server and the page hear of hiding and showing, but only in a session', async () => {
  const heard: string[] = [];
  eventBus.on(APP_EVENTS.APP_WINDOW_INACTIVE, () => heard.push('inactive'));
  eventBus.on(APP_EVENTS.APP_WINDOW_ACTIVE, () => heard.push('active'));
  const statuses = async () => (await stage.server.requests('/user/status')).map(({ body }) => body);
  setHidden(true);
  await expect.poll(statuses).toEqual([{ status: 0 }]);
  setHidden(false);
  await expect.poll(statuses).toEqual([{ status: 0 }, { status: 1 }]);

  // Without a session the next hiding is ignored, so the list keeps its two entries.
  loginUserManager.clear();
  setHidden(true);
  expect(heard).toEqual(['inactive', 'active']);
});

test.each([
  ['Incoming call', () => calls.ring('3-g')],
  ['Outgoing call', () => callManager.showCallRequest(calls.add('3-g', { direction: 2, userInitiate: ownId() }))],
])('"%s" blinks in place of new messages until the call is on, and the title bar follows', async (text, begin) => {
  const updateTitle = vi.spyOn(getHostBridge() as { updateTitle(text: string): void }, 'updateTitle');
  setHidden(true);
  begin();
  // Counted, but it must not start a cycle of its own beside the call's.
  arrive(1);
  expect(nextTitles(3)).toEqual([text, PLAIN, text]);

  const call = await calls.join('3-g');
  expect(nextTitles(2)).toEqual(['On a call', 'On a call']);
  // The host hears one title only: each change cancels the pending one, and the faked ticks pass
  // faster than the delay.
  await expect.poll(() => updateTitle.mock.calls).toEqual([['On a call']]);
  setHidden(false);
  // Reading starts the unread cycle with nothing to count. Its first tick goes back to the resting
  // title, which is still that of the call.
  onBus('READ_MESSAGES', { unreadCount: 0 });
  expect([document.title, ...nextTitles(1)]).toEqual(['On a call', 'On a call']);

  call.destroy();
  expect([document.title, bookmarkService.isCalling]).toEqual([PLAIN, false]);
});

test('a call that does not ring here leaves the title alone, also when its chat is no longer muted', () => {
  const mute = vi.spyOn(loginUserManager, 'isChatMuted').mockReturnValue(true);
  // The mute is lifted only after the ring, so the call must stay silent although a later look
  // would find its chat unmuted.
  calls.ring('3-muted');
  mute.mockReturnValue(false);
  calls.add('3-g');
  expect(nextTitles(2)).toEqual([PLAIN, PLAIN]);
});
