/*
 * Checks how unread counts from the server, the chat list and a fetch reach `missedCounters`, and
 * which of them go on to the host's badge. Most tests send counts over the socket or the bus and
 * then let the badge delay pass on fake timers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { IpcBadgeEvent } from '../../../../shared/channels/names';
import { loginUserManager } from '../../../connection/session';
import { runServerVersion } from '../../../core/helpers/serverVersion.fixture';
import { stageWithServerEachTest } from '../../../testing';
import { MissedCountersModel, missedCounters } from '..';
import { onBus, onSocket } from '../chats.fixture';

const stage = stageWithServerEachTest();
const serverCounts = (count: number) =>
  onSocket('APP_UPDATE_MISSED_COUNTERS', { historyUnreadCount: 1, messageUnreadCount: count });

/** The message counts that the host has been given once the page is quiet. */
function badges(): unknown[] {
  // As long as the badge delay, so a waiting update goes out. Fake timers must be on by then. The
  // answer holds all sends of the test so far, not just the new ones.
  vi.advanceTimersByTime(500);
  return stage.host
    .sentOn(IpcBadgeEvent.updateBadgeCount)
    .map(([counts]) => Reflect.get(Object(counts), 'messageCount'));
}

beforeEach(async () => {
  await stage.signIn();
  runServerVersion('1.11.0');
});
afterEach(() => void vi.useRealTimers());

test('the badge gets the last of a burst, the same counts only when its source changes, and none after a logout', () => {
  vi.useFakeTimers();
  for (const count of [1, 2, 3]) serverCounts(count);
  // Ignored, because this server sends its own counters.
  onBus('MISSED_MESSAGE', 99);
  expect(badges()).toEqual([3]);
  serverCounts(3);
  expect(badges()).toEqual([3]);
  onBus('APP_BADGE_INFO_TYPE_CHANGED');
  expect(badges()).toEqual([3, 3]);

  // The logout comes while this update still waits, and must stop it.
  serverCounts(4);
  loginUserManager.clear();
  expect([badges(), missedCounters.attributes]).toEqual([[3, 3], {}]);
});

test('a page that was loaded again tells the host also that nothing is unread any more', () => {
  const nothing = { chatCount: 0, messageCount: 0 };
  // A new record does not know what the host shows, so the first zeros are sent and the second are
  // not.
  const counters = new MissedCountersModel();
  counters.handleUpdateUnreadMessagesCount(nothing);
  counters.handleUpdateUnreadMessagesCount(nothing);
  expect(stage.host.sentOn(IpcBadgeEvent.updateBadgeCount)).toEqual([[nothing]]);
});

test("with an older server the list's total counts, and the badge is left alone", () => {
  vi.useFakeTimers();
  runServerVersion('1.9.0');
  onBus('MISSED_MESSAGE', 5);
  expect([missedCounters.get('messageCount'), badges()]).toEqual([5, []]);
});

test('an answer does not undo the counts that overtook it', async () => {
  const data = { chatCount: 1, messageCount: 1, conferenceCount: 2 };
  await stage.server.knobs.answerWith({ path: '/user/missed', body: { code: 1, data } });
  const request = missedCounters.fetch();
  // Arrives between the request and its answer, so the answer may add `conferenceCount` but not
  // put `messageCount` back to 1.
  serverCounts(2);
  await request;
  expect(missedCounters.attributes).toEqual({ ...data, messageCount: 2 });
});
