import Backbone from 'backbone';
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { USER_TYPES } from '../../core/consts';
import { ChatModel } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { RoomService } from '../../records/rooms';
import { recordCalls, stageEachTest } from '../../testing';
import { GroupMembersMenuView } from './GroupMembersMenuView';
import type { MemberMenuOptions } from './MemberMenuEntry';

const { DEFAULT, PHONE, EXTERNAL } = USER_TYPES;
const stage = stageEachTest();
let calls: ReturnType<typeof recordCalls>;

beforeEach(() => {
  loginUserManager.setUser({ _id: '65a', type: DEFAULT, created: 1 });
  calls = recordCalls(stage);
});
afterEach(() => void vi.restoreAllMocks());

class Participant extends Backbone.Model {
  getUserStatus = () => this.get('userStatus');
  setUserStatus = (userStatus: number) => void this.set({ userStatus });
}

/** The ids begin alike: read as numbers, they would be the same person's. */
function menuOf(member: object, viewerRole: number, options: Partial<MemberMenuOptions> = {}) {
  return new GroupMembersMenuView({
    model: new Participant({ _id: '65b', name: 'Ben', type: DEFAULT, created: 2, veskoUserId: 'v', ...member }),
    chatId: 'team',
    $targetEl: $(stage.page),
    getCurrentUser: () => new Participant({ userStatus: viewerRole }),
    checkCurrentUserAdmin: () => viewerRole === 2,
    checkCurrentUserSpeaker: () => viewerRole === 4,
    ...options,
  });
}

const offered = (menu: GroupMembersMenuView) =>
  menu
    .getAvailableContextMenuItems()
    .map(({ option }) => String(option).slice('js-'.length))
    .join(' ');

const choose = (menu: GroupMembersMenuView, name: string) =>
  menu
    .getAvailableContextMenuItems()
    .find(({ option }) => option === `js-${name}`)
    ?.action?.();

const inForm = { isEdit: true, isConference: true };

test.each<[string, object, number, Partial<MemberMenuOptions>, string]>([
  ['a member on another', {}, 0, {}, 'open-chat audio-call'],
  ['a member during a call', {}, 0, { hasActiveCall: true }, 'open-chat'],
  ['an admin on the own row', { _id: '65a' }, 2, {}, ''],
  ['an admin on a member', {}, 2, {}, 'open-chat audio-call delete-member make-admin'],
  ['an admin on a phone', { type: PHONE }, 2, {}, 'audio-call delete-member'],
  ['an admin on a guest', { type: EXTERNAL }, 2, inForm, 'delete-member make-speaker'],
  ['an admin on a speaker', { status: 4 }, 2, inForm, 'delete-member make-admin demoted-speaker'],
  ['an admin on an admin who speaks', { userStatus: 6 }, 2, inForm, 'delete-member demoted-admin'],
])('offers %s', (_case, member, role, options, entries) => {
  expect(offered(menuOf(member, role, options))).toBe(entries);
});

test('offers a guest no other guest and no phone, and of a link only its address', () => {
  const chat = new ChatModel(groupEntry('team', {}, { link: { url: 'code' } }));
  const options = { $targetEl: $(stage.page), checkCurrentUserAdmin: () => true };
  const linkMenu = new GroupMembersMenuView({ ...options, model: chat, externalLinkMenu: true });
  expect(offered(linkMenu)).toBe('copy-link copy-link-invitation remove-link');

  loginUserManager.setUser({ _id: '65a', type: EXTERNAL });
  expect([EXTERNAL, PHONE].map((type) => offered(menuOf({ type }, 0)))).toEqual(['', '']);
  expect(offered(linkMenu)).toBe('copy-link');

  vi.spyOn(document, 'execCommand').mockReturnValue(false);
  choose(linkMenu, 'copy-link');
  expect(document.body.textContent).toContain('Not copied');
});

const running = (options: Partial<MemberMenuOptions> = {}, state: object = {}) => ({
  ...inForm,
  isActiveConference: true,
  confId: 'c',
  conferenceState: new Backbone.Model(state),
  ...options,
});
const sending = { mediaState: { camera: 1, micro: 1, screenShared: 1, docSharingId: 'd' } };
const away = { userConnectionState: 'notConnected' };

test.each<[string, object, number, Partial<MemberMenuOptions>, string]>([
  [
    'oneself',
    { _id: '65a', handRaisedAt: 1 },
    0,
    running(sending, { isFullVideo: true }),
    'reduce-full-screen lower-hand',
  ],
  ['a listener on a listener', { handRaisedAt: 1 }, 0, running(), ''],
  ['a speaker on a listener', { handRaisedAt: 1 }, 4, running(), 'lower-hand make-temp-speaker'],
  ['a speaker on who has the floor', { isTempSpeaker: 1 }, 4, running(), 'demoted-temp-speaker'],
  ['a speaker on an admin', { userStatus: 2, handRaisedAt: 1 }, 4, running(), ''],
  ['anybody on an absent one in a regular call', {}, 0, running({ ...away, isConference: false }), 'call-repeat'],
  ['a speaker on an absent one', {}, 4, running(away), ''],
  [
    'an admin on one who was just called',
    { userStatus: 2 },
    2,
    running({ ...away, isCallRepeated: true }),
    'delete-member demoted-admin',
  ],
  [
    'an admin on one who sends everything',
    { userStatus: 2 },
    2,
    running(sending, { isMosaicVideo: true }),
    'delete-member demoted-admin set-spotlight set-speaker-mode set-full-screen stop-share-screen stop-share-document micro-off camera-off participant-disconnect',
  ],
])('in a conference offers %s', (_case, member, role, options, entries) => {
  expect(offered(menuOf(member, role, options))).toBe(entries);
});

test.each([
  ['set-spotlight', [['conference_spotlite', { operationId: expect.any(Number), userId: '65b' }]]],
  ['micro-off', [['conference_modify_participant_media', { userId: '65b', media: { audio: 0 } }]]],
  ['camera-off', [['conference_modify_participant_media', { userId: '65b', media: { video: 0 } }]]],
  [
    'stop-share-screen',
    [['conference_modify_participant_media', { userId: '65b', secondaryMedia: { audio: 0, video: 0 } }]],
  ],
  ['stop-share-document', [['conference_doc_sharing_stop', { docSharingId: 'd' }]]],
  ['participant-disconnect', [['conference_disconnect_user', { userId: '65b' }]]],
  [
    'demoted-temp-speaker',
    [
      ['conference_unset_temp_speaker', { toUserId: '65b' }],
      ['conference_lower_hand', { toUserId: '65b' }],
    ],
  ],
] as [string, [string, object][]][])('"%s" tells the server', (name, events) => {
  const emit = vi.spyOn(socketIOManager, 'emit').mockImplementation(() => {});
  choose(menuOf({ isTempSpeaker: 1, handRaisedAt: 1 }, 2, running(sending)), name);
  expect(emit.mock.calls).toEqual(events.map(([event, fields]) => [event, { conferenceId: 'c', ...fields }]));
});

test('speaker mode ends the mosaic and the full screen, and brings the participant to the front', () => {
  const fronted = vi.fn();
  channel('app-channel').on(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, fronted);
  const options = running(sending, { isMosaicVideo: true, isFullVideo: true });
  choose(menuOf({}, 2, options), 'set-speaker-mode');
  expect(options.conferenceState.attributes).toEqual({ isMosaicVideo: false, isFullVideo: false });
  expect(fronted.mock.calls).toEqual([[{ conferenceId: 'c', userId: '65b', veskoUserId: 'v' }]]);
});

test("a new role keeps a participant's other bits", () => {
  const changeUsers = vi.spyOn(RoomService, 'changeUsers').mockReturnValue(new Promise(() => {}) as never);
  choose(menuOf({ userStatus: 4 }, 2), 'make-admin');
  choose(menuOf({ userStatus: 7 }, 2), 'demoted-admin');
  expect(changeUsers.mock.calls).toEqual([6, 5].map((status) => ['team', { update: [{ id: '65b', status }] }]));
});

test('offers no call to a phone where telephony is enabled but not available', () => {
  appStateManager.setTelephony({ name: 'telephony', available: 0, enabled: 1 });
  expect(offered(menuOf({ type: PHONE }, 2))).toBe('delete-member');
  expect(offered(menuOf({}, 0))).toBe('open-chat audio-call');
});

test('calls a person by id and a phone by its number', () => {
  choose(menuOf({}, 0), 'audio-call');
  calls.end();
  choose(menuOf({ type: PHONE, sip: [{ shortPhone: '1042' }] }, 0), 'audio-call');
  expect(calls.asked).toMatchObject([
    { typeUnion: 1, targetID: '65b', isExternal: false, roomID: '1-65a-65b' },
    { typeUnion: 0, targetID: '1042', isExternal: true },
  ]);
});
