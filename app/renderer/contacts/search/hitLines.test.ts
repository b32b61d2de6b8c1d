/*
 * Checks the two lines that a search hit shows under its name: the reason why it was found and the
 * presence of the person. The reason is tested by taking fields away one at a time, the presence
 * against a clock fixed at noon on 10 March 2026.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import type { ChatUser } from '../../records/chats';
import { stageEachTest } from '../../testing';
import { getOverlapBlock, lastSeenLine } from './hitLines';

stageEachTest();
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('the first field that holds the text is the reason, unless the name holds it', () => {
  const fields: Record<string, unknown> = {
    sip: [{ shortPhone: 900 }, { shortPhone: 'x+1 phone' }],
    userid: 'X+1 login',
    description: 'x+1 about',
    companyName: 'x+1 department',
    position: 'x+1 job',
    attributes: [null, { name: 'Floor', value: 'x+1 floor' }],
  };
  const hit = { title: 'Ben', isPrivate: true, fields };
  expect(getOverlapBlock({ ...hit, title: 'x+1' }, 'x+1')).toBeUndefined();
  // Each round deletes a field after its label is read, so the next in the order of precedence
  // must take over. The number 900 and the null attribute stand before the matching entries to
  // show that they are passed over without an error.
  const labels = Object.keys(fields).map((name) => {
    const label = getOverlapBlock(hit, 'x+1')?.label;
    delete fields[name];
    return label;
  });
  expect(labels).toEqual(['Phone number', 'Login', 'User info', 'Department', 'Position', 'Floor']);
  expect(getOverlapBlock(hit, 'x+1')).toBeUndefined();
});

test('a single organisation shows no department', () => {
  vi.spyOn(appStateManager, 'getSingleOrgInfo').mockReturnValue({ enabled: true });
  const fields = { companyName: 'Sales', position: 'Head of sales' };
  expect(getOverlapBlock({ isPrivate: true, fields }, 'sales')).toEqual({ label: 'Position', value: 'Head of sales' });
});

/**
 * Months count from zero, so 2 is March, and `onDay(9)` is 9 March at 09:05, the day before the
 * fixed clock.
 */
const onDay = (day: number) => new Date(2026, 2, day, 9, 5).getTime();

test.each<[ChatUser, string]>([
  [{ inCall: 1, showCallStatus: 1, onlineStatus: 1 }, 'In call'],
  [{ inCall: 1, showCallStatus: 0, onlineStatus: 1 }, 'online'],
  [{ lastSeen: onDay(10) }, 'last seen  at 09:05'],
  [{ lastSeen: onDay(9) }, 'last seen yesterday at 09:05'],
  [{ lastSeen: onDay(7) }, 'last seen 07.03.2026 at 09:05'],
  [{}, 'never been seen'],
])('%j reads "%s"', (user, line) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 10, 12) });
  expect(lastSeenLine(user)).toBe(line);
});
