import { page } from '@vitest/browser/context';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { type ChatAttributes, ChatModel, type ChatRoom } from '../../records/chats';
import { groupEntry, onSocket, privateEntry } from '../../records/chats/chats.fixture';
import { recordCalls, stageEachTest, visibleLines } from '../../testing';
import { ChatHeadingView } from './ChatHeadingView';

const stage = stageEachTest();
const MARKUP = '<img src=x onerror=alert(1)>';
const MODERATED = { supportedCallTypes: ['conference'] };
const group = (room?: ChatRoom, fields?: ChatAttributes) => groupEntry('team', fields, { usersCount: 5, ...room });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const updateRoom = (changes: ChatRoom) => onSocket('UPDATE_CHAT', { roomID: '3-team', ...changes });

function show(entry: ChatAttributes) {
  const model = new ChatModel(entry);
  stage.onClose(() => model.release());
  return stage.show(new ChatHeadingView({ model }));
}

const tools = () =>
  [...stage.page.querySelectorAll<HTMLElement>('.heading-tools [data-melbo-title]:not(.js-info-panel-switch)')].map(
    (tool) => `${tool.dataset.melboTitle}${tool.ariaDisabled === 'true' ? ' (off)' : ''}`,
  );

beforeEach(() => {
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  runServerVersion('1.11.0');
  return () => vi.useRealTimers();
});

test('follows the partner and the room, and shows names as text', () => {
  const ben = show(privateEntry('ben', {}, { name: MARKUP }));
  const team = show(group());
  expect([ben.el, team.el].map(visibleLines)).toEqual([
    [MARKUP, 'never been seen'],
    ['team', '5 participants'],
  ]);

  ben.model.handleUserStatusChange({ userId: 'ben', status: 1 });
  updateRoom({ name: 'Launch', usersCount: 1, hasGuests: true });
  expect([ben.el, team.el].map(visibleLines)).toEqual([
    [MARKUP, 'online'],
    ['Launch', '1 participant'],
  ]);
  expect(team.el.querySelector('.svg-icon__group--warning')).not.toBeNull();
});

test('says "Guest" as soon as that is known, and while they type', () => {
  const { el, model } = show(privateEntry('ben'));
  model.setUserDetail(undefined, { _id: 'ben', type: 4 });
  expect(visibleLines(el)).toEqual(['ben', 'Guest', 'never been seen']);
  model.typingUsers.add({ userID: 'ben', userName: 'ben' });
  expect(visibleLines(el)).toEqual(['ben', 'Guest', 'typing']);
});

test('a chat that stays open overnight says in the morning that its partner was last here yesterday', () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 23) });
  const { el } = show(privateEntry('ben', {}, { lastSeen: new Date(2026, 2, 4, 18, 2).getTime() }));
  expect(visibleLines(el)).toEqual(['ben', 'last seen at 18:02']);
  vi.advanceTimersByTime(10 * 3_600_000);
  expect(visibleLines(el)).toEqual(['ben', 'last seen yesterday at 18:02']);
});

test.each([
  [{}, [MARKUP, 'and 1 user', 'typing']],
  [{ mobileOnlyMessageAccess: 1 }, ['5 participants']],
])('says who types in a room with %j, until they stop', (room, lines) => {
  const { el, model } = show(group(room));
  model.typingUsers.add([MARKUP, 'Vera'].map((userName) => ({ userID: userName, userName })));
  expect(visibleLines(el)).toEqual(['team', ...lines]);
  model.typingUsers.set([]);
  expect(visibleLines(el)).toEqual(['team', '5 participants']);
});

test.each<[string, boolean, string, number, () => ChatAttributes]>([
  ['a group', true, '1.10.4', 1, group],
  ['an old server', false, '1.10.3', 1, group],
  ['a guest', false, '1.10.4', 4, group],
  ['the system chat', false, '1.10.4', 1, () => ({ chatType: 5, roomID: '5-anna' })],
  ['a room for phones only', false, '1.10.4', 1, () => group({ mobileOnlyMessageAccess: 1 })],
  ['a waiting request', false, '1.10.4', 1, () => group({}, { waitingForJoinApprove: true })],
])('a search button for %s: %s', (_name, isOffered, version, type, entry) => {
  runServerVersion(version);
  loginUserManager.setUser({ _id: 'anna', type });
  const { el } = show(entry());
  expect(el.querySelector('.chat-search-button') !== null).toBe(isOffered);
});

describe('with a call manager', () => {
  let calls: ReturnType<typeof recordCalls>;
  beforeEach(() => {
    calls = recordCalls(stage);
  });

  test.each<[string, () => ChatAttributes, string[]]>([
    ['a private chat', () => privateEntry('ben'), ['Start a call']],
    ['a group', group, ['Start a call without moderation']],
    ['a group of one', () => group({ usersCount: 1 }), ['Start a call without moderation (off)']],
    ['an admin of a moderated group', () => group({ ...MODERATED, userStatus: 2 }), ['Start a call with moderation']],
    ['a member of a moderated group', () => group(MODERATED), []],
    ['an admin of a channel', () => group({ readOnly: 1, userStatus: 2 }), []],
    ['a waiting request', () => group({}, { waitingForJoinApprove: true }), []],
    ['the saved messages', () => ({ chatType: 4, roomID: '4-anna' }), []],
    ['the system chat', () => ({ chatType: 5, roomID: '5-anna' }), []],
  ])('the control for %s', (_name, entry, expected) => {
    show(entry());
    expect(tools()).toEqual(expected);
  });

  test('a double click asks for one call, and the control is back when that has ended', async () => {
    show(privateEntry('ben', {}, { name: 'Ben', avatar: { thumbnail: { nameOnServer: 'face' } } }));
    await button('Start a call').dblClick();
    expect(calls.asked).toEqual([
      {
        ...{ avatar: 'user/face', callType: 'regular_call', isExternal: false, userInitiate: 'anna', typeMedia: 1 },
        ...{ selectedParticipants: null, excludedParticipants: null, typeUnion: 1, roomID: '1-me-ben' },
        ...{ usersCount: 2, name: 'Ben', targetID: 'ben' },
      },
    ]);
    calls.end();
    await expect.poll(tools).toEqual(['Start a call']);
  });

  test('a call in another room disables the control until the user leaves it', async () => {
    show(privateEntry('ben'));
    await calls.join('3-other');
    expect(tools()).toEqual(['Start a call (off)']);
    calls.end();
    await expect.poll(tools).toEqual(['Start a call']);
  });

  test('a member joins a moderated call, and can hang up whatever happens to the role', async () => {
    show(group(MODERATED));
    const conference = calls.add('3-team', { callType: 'conference', status: 1, direction: 2 });
    expect(tools()).toEqual([]);

    conference.set({ status: 2 });
    await button('Join the call').click();
    expect(calls.asked).toMatchObject([{ callType: 'conference', targetID: 'team', usersCount: 5 }]);

    await calls.join('3-team');
    updateRoom({ userStatus: 4 });
    expect([tools(), stage.page.querySelectorAll('.js-finish-call > .call-finish').length]).toEqual([['Hang up'], 1]);

    calls.end();
    updateRoom({ userStatus: 2 });
    expect(tools()).toEqual(['Start a call with moderation']);
    updateRoom({ userStatus: 0, supportedCallTypes: ['regular_call'] });
    expect(tools()).toEqual(['Start a call without moderation']);
  });

  test('while a chat is picked for a message a call can be left, and none begun', async () => {
    const { el } = show(privateEntry('ben'));
    const callTool = el.querySelector('.js-item-call');
    channel('chats-channel').trigger(APP_EVENTS.MESSAGE_FORWARD_START, []);
    await calls.join('1-me-ben');
    expect([tools(), callTool]).toMatchObject([['Hang up'], { inert: false }]);
    calls.end();
    await expect.poll(tools).toEqual(['Start a call']);
    expect(callTool).toHaveProperty('inert', true);
  });

  test('asks whom a group call rings; on an old server it rings everybody at once', async () => {
    show(group());
    await button('Start a call without moderation').click();
    await expect.element(button('Call')).toBeDisabled();
    await button('Cancel').click();

    runServerVersion('1.8.9');
    await button('Start a call without moderation').click();
    expect(calls.asked).toMatchObject([{ selectedParticipants: null, excludedParticipants: null }]);
  });
});
