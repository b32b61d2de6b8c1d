/*
 * Checks what is told of a person's presence: the status line for colleagues and for guests, the
 * dot on the picture, and the card that reads its user from the test server. The status tests set
 * the signed-in user first, because the same record reads differently to a guest.
 */
import { page } from '@vitest/browser/context';
import { describe, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { dayjs } from '../../core/formats';
import { stageEachTest, stageWithServerEachTest } from '../../testing';
import { UserCard } from './UserCard';
import { useUserMood } from './useUserMood';
import { type StatusFields, useUserStatus } from './useUserStatus';

/**
 * Days are calendar days: `daysAgo(1, 23)` is 23:50 yesterday, which may be just minutes ago, and
 * `daysAgo(0, 0)` is 00:50 today, even if that is still to come.
 */
const daysAgo = (days: number, hour: number) => dayjs().subtract(days, 'day').hour(hour).minute(50);
const phone = { type: 3, sip: [{ shortPhone: '89123456789' }] };
const guest = { type: 4, userid: 'visitor' };

/**
 * `useUserStatus` is a hook and needs a component to run in. The lines are joined by "|" so that
 * one text carries the whole table.
 */
function Lines({ users, label }: { users: StatusFields[]; label?: 'guest-user' }) {
  return <output>{users.map(useUserStatus(label).formatTimestampToStatus).join('|')}</output>;
}

describe('the status line', () => {
  const stage = stageEachTest();

  async function expectLines(cases: [StatusFields, string][], label?: 'guest-user') {
    stage.render(<Lines users={cases.map(([user]) => user)} label={label} />);
    // Polled because rendering may finish after `render` returns. An empty line survives the split
    // as an empty string, so it is compared as well.
    await expect.poll(() => stage.page.textContent?.split('|')).toEqual(cases.map(([, line]) => line));
  }

  test('tells a colleague presence, time and number', async () => {
    loginUserManager.setUser({ _id: 'anna', type: 1 });
    // The fourth case ends empty: being in a call rules out "never been seen", the call itself is
    // not to be shown, and there is neither an online status nor a time to fall back on.
    await expectLines([
      [{ onlineStatus: 0, lastSeen: null, inCall: 0 }, 'never been seen'],
      [{ onlineStatus: 1, inCall: 1, showCallStatus: 0 }, 'online'],
      [{ onlineStatus: 1, inCall: 1, showCallStatus: 1 }, 'In call'],
      [{ onlineStatus: 0, inCall: 1, showCallStatus: 0 }, ''],
      [{ lastSeen: +daysAgo(0, 0) }, 'last seen at 00:50'],
      [{ lastSeen: +daysAgo(1, 23) }, 'last seen yesterday at 23:50'],
      [{ lastSeen: +daysAgo(2, 23) }, `last seen ${daysAgo(2, 23).format('DD.MM.YYYY')} at 23:50`],
      [phone, '8 (912) 345-67-89'],
      [{ type: 3 }, ''],
      [guest, 'visitor'],
    ]);
  });

  test.each([
    [undefined, 'External user'],
    ['guest-user', 'Guest user'],
  ] as const)('tells a guest no number and no login of a guest (%s)', async (label, line) => {
    // The viewer has the same type as `guest`, which is what makes the number and the login
    // disappear from the lines. A colleague's presence stays readable.
    loginUserManager.setUser({ _id: 'me', type: 4 });
    await expectLines(
      [
        [phone, 'Phone number'],
        [{ type: 2 }, 'Phone number'],
        [guest, line],
        [{ type: 1, onlineStatus: 1 }, 'online'],
      ],
      label,
    );
  });
});

test.each([
  [{ doNotDisturb: true, mood: { type: 1 } }, 'dnd'],
  [{ inCall: 1, showCallStatus: 1, onlineStatus: 1 }, 'dnd'],
  [{ inCall: 1, mood: { type: 1 }, onlineStatus: 1 }, 'custom'],
  [{ onlineStatus: 1 }, 'online'],
  [{ mood: { type: 0 } }, undefined],
])('the dot of %j is %s', (user, kind) => {
  // `useUserMood` calls no React hook itself, so it can be tested as a plain function. The cases
  // follow its precedence: do-not-disturb or a visible call, then a mood with a non-zero type,
  // then online.
  expect(useUserMood(user)).toBe(kind);
});

describe('a user card', () => {
  const stage = stageWithServerEachTest();

  test('marks the own person and reports a click', async () => {
    await stage.signIn();
    const [anna, ben] = stage.server.accounts;
    const onSelect = vi.fn();
    stage.render([anna.id, ben.id].map((id) => <UserCard key={id} _id={id} onSelect={onSelect} />));

    await expect.element(page.getByText(`(Me) ${anna.name}`)).toBeVisible();
    await page.getByText(ben.name, { exact: true }).click();
    // Both cards share `onSelect`, so a single call with Ben's id also shows that Anna's card did
    // not answer the click.
    expect(onSelect.mock.calls).toEqual([[ben.id]]);
  });
});
