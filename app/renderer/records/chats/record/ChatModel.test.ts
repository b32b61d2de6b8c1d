/*
 * Checks chat records from the raw entry to their release, first by themselves and then against a
 * staged server. The first group builds records from fixture entries, feeds them socket and bus
 * events, and reads back attributes, announced events and screen updates. The second signs in
 * before each test, sets up answers for single paths, and compares what a record keeps with the
 * requests that the server noted. Both need a signed-in user, because private room ids and the own
 * role are worked out from the user's id.
 */
import Backbone from 'backbone';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { loginUserManager } from '../../../connection/session';
import { appStateManager } from '../../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { encryptText } from '../../../core/cipher';
import { runServerVersion } from '../../../core/helpers/serverVersion.fixture';
import { hearDialogs, stageEachTest, stageWithServerEachTest } from '../../../testing';
import { UserModel } from '../../users';
import { buildChatModel, type ChatAttributes, ChatModel, type ChatRoom, ContactsCollection } from '..';
import { answerOf, groupEntry, incoming, onBus, onSocket, ownId, privateEntry } from '../chats.fixture';
import { livingChats } from './BaseChatModel';

/**
 * Goes through `parse`, as an answer of the server does; the plain constructor would keep the raw
 * entry.
 */
const parsed = (entry: ChatAttributes) => new ChatModel(entry, { parse: true });

/**
 * Notes from here on the events that start with the prefix, and cuts it off: with `change:room.`
 * the event `change:room.name` is kept as `name`. An empty prefix keeps each name whole.
 */
function eventsOf(source: Backbone.EventsMixin | Backbone.Events, prefix: string): string[] {
  const names: string[] = [];
  source.on('all', (name: string) => name.startsWith(prefix) && names.push(name.slice(prefix.length)));
  return names;
}

describe('by itself', () => {
  stageEachTest();
  beforeEach(() => loginUserManager.setUser({ _id: 'me', created: 1000 }));

  // Whoever was created first stands first: with 1000 against 2000 that is `1-me-ben`. At equal
  // times `ben` comes before `me`, the chat with oneself is `4-me`, and an id that the server sent
  // is kept even if it fits no pattern.
  test.each([
    [{ roomID: undefined }, { created: 2000 }, '1-me-ben'],
    [{ roomID: undefined }, { created: 1000 }, '1-ben-me'],
    [{ roomID: undefined }, { _id: 'me' }, '4-me'],
    [{ roomID: '1-odd' }, { created: 2000 }, '1-odd'],
  ])('a private entry with %o and the user %o is the room %s, and hears its events', (fields, user, roomID) => {
    const chat = parsed(privateEntry('ben', fields, user));
    onBus('NEW_MESSAGE', incoming(roomID, 1));
    expect([chat.roomID, chat.get('unreadCount')]).toEqual([roomID, 1]);
  });

  test('parsing deciphers, finds the own role and the open room, and leaves the entry as it came', () => {
    // Parsing asks this channel which room is open, and has to mark `3-g` as active.
    const state = new Backbone.Model({ activeRoomID: '3-g' });
    channel('chats-channel').reply(APP_EVENTS.CHATS_STATE_REQUEST, () => state as never);
    onTestFinished(() => channel('chats-channel').stopReplying(APP_EVENTS.CHATS_STATE_REQUEST));
    const room = { users: [{ id: 'me', status: 2 }], link: { url: 'code' }, extensionNumber: '7' };
    const entry = groupEntry('g', { lastMessage: incoming('3-g', 5) }, room);
    const before = structuredClone(entry);

    expect(new ChatModel().parse(answerOf([entry]))).toMatchObject({
      isActive: true,
      link: { url: 'code' },
      extensionNumber: '7',
      room: { userStatus: 2 },
      lastMessage: { message: 'Text 5', messageId: entry.lastMessage?._id },
    });
    expect(entry).toEqual(before);
    expect(new ChatModel().parse(answerOf([]))).toEqual(answerOf([]));
  });

  test('a fresh entry clears the pin, draft and waiting that it no longer has', () => {
    const chat = parsed(groupEntry('g', { pinned: 5, draftMessage: { message: 'a' }, waitingForJoinApprove: true }));
    // `set` leaves alone what it is not given, so `parse` has to name the missing fields for them
    // to go.
    chat.set(chat.parse(groupEntry('g')));
    expect(['pinned', 'draftMessage', 'waitingForJoinApprove'].filter((name) => chat.has(name))).toEqual([]);
  });

  test('a draft kept in the history is taken over once, and outlasts a fetch', () => {
    const entry = groupEntry('g', {}, { history_docs: { draftMessage: { message: 'kept' } } });
    const [chat, drafted] = [parsed(entry), parsed({ ...entry, draftMessage: { message: 'own' } })];
    for (const each of [chat, drafted]) each.injectDraftObj();
    // The fresh entry has no `draftMessage` at its top, only the one in its history, and must not
    // clear the draft taken over before.
    chat.set(chat.parse(entry));
    expect([chat, drafted].map((each) => each.get('draftMessage')?.message)).toEqual(['kept', 'own']);

    drafted.unset('draftMessage');
    // The second call must not bring back `kept` after the draft was removed.
    drafted.injectDraftObj();
    expect(drafted.has('draftMessage')).toBe(false);
  });

  // An hour back, a link of 59 minutes has just run out and one of 90 has half an hour left.
  const hourAgo = Date.now() - 3_600_000;
  // Each row gives the question, the entry's fields, the room's fields and the answer. Where the
  // two flags disagree, the entry's wins: `isReadOnly: 0` over `readOnly: 1`, and `allowReactions:
  // 0` over 1.
  test.each<[keyof ChatModel, ChatAttributes, ChatAttributes['room'], unknown]>([
    ['isReadOnlyChatWithout', { isReadOnly: 0 }, { readOnly: 1 }, false],
    ['isReadOnlyChatWithout', {}, { readOnly: 1 }, true],
    ['isReadOnlyChatWithout', { chatType: -1 }, {}, true],
    ['isReadOnlyChat', { isReadOnly: 1 }, { userStatus: 2 }, false],
    ['getChatType', { isReadOnly: 1 }, { readOnly: 1 }, -1],
    ['getChatType', {}, { readOnly: 1 }, 3],
    ['hasAdmin', {}, { userStatus: undefined, users: [{ id: 'me', status: 2 }] }, true],
    ['hasAdmin', {}, { userStatus: 1 }, false],
    ['hasSpeaker', {}, { userStatus: 4 }, false],
    ['hasSpeaker', {}, { userStatus: 4, supportedCallTypes: ['conference'] }, true],
    ['checkShowHandRaisedUsersToAllWithAdmin', {}, { supportedCallTypes: ['conference'] }, false],
    ['checkShowHandRaisedUsersToAllWithAdmin', {}, { supportedCallTypes: ['conference'], userStatus: 2 }, true],
    ['hasGuestActionsForbidden', {}, { guestMessageAccessForbidden: 1 }, false],
    ['hasGuestActionsForbidden', {}, { mobileOnlyMessageAccess: 1 }, true],
    ['checkHasChatRestrictions', { waitingForJoinApprove: 1 }, {}, true],
    ['isLinkExpired', {}, {}, true],
    ['isLinkExpired', {}, { link: { duration: 0, createdAt: 0 } }, false],
    ['isLinkExpired', {}, { link: { duration: 59, createdAt: hourAgo } }, true],
    ['isLinkExpired', {}, { link: { duration: 90, createdAt: hourAgo } }, false],
    ['isWaitingRoomAvailable', {}, { link: { byApproveAccess: 1 }, userStatus: 2 }, true],
    ['getAllowReactions', { allowReactions: 0 }, { allowReactions: 1 }, 0],
    ['getChatAvatar', {}, { avatar: { thumbnail: { nameOnServer: 't' } } }, 'room/t'],
    ['getChatAvatar', {}, { avatar: 'room/path' }, 'room/path'],
  ])('%s of a group with %o and the room %o is %s', (question, fields, room, answer) => {
    // Whether a waiting room is on offer depends on the server's version.
    runServerVersion('1.11.0');
    const chat = new ChatModel(groupEntry('g', fields, room));
    expect((chat[question] as () => unknown)()).toBe(answer);
  });

  // Each row gives the update, what the room must hold afterwards and the fields announced, in
  // their order. A list of users yields the own role too, so `userStatus` is announced beside
  // `users`.
  test.each([
    [{ linkId: null, link: { url: 'new' } }, { link: null }, ['link', 'roomID', 'linkId']],
    [{ link: { url: 'new' } }, { link: { url: 'new' } }, ['link', 'roomID']],
    [{ usersCount: 2 }, { usersCount: 2 }, ['roomID']],
    [{ usersCount: 5, name: 'New' }, { usersCount: 5, name: 'New' }, ['usersCount', 'roomID', 'name']],
    [{ users: [{ id: 'me', status: 2 }] }, { userStatus: 2 }, ['userStatus', 'users', 'roomID']],
  ])('the room update %o', (fields, room, announced) => {
    const [chat, other] = [parsed(groupEntry('g', {}, { link: { url: 'old' } })), parsed(groupEntry('h'))];
    // The other chat hears the same broadcast and must stay silent.
    const [events, otherEvents] = [eventsOf(chat, 'change:room.'), eventsOf(other, '')];
    // Frozen, so that a handler writing into the shared update throws. The room's `_id` is `g`,
    // and must not replace the entry's id `entry-g`.
    const update = Object.freeze({ _id: 'g', roomID: '3-g', ...fields });

    onSocket('UPDATE_CHAT', update);

    expect(chat.get('room')).toMatchObject(room);
    expect([chat.id, events, otherEvents]).toEqual(['entry-g', announced, []]);
  });

  // What an answer leaves out is not always gone: a missing link is announced, missing call types
  // are not. Nor is `showHandRaisedUsersToAll` when it was unknown before, whereas
  // `mobileOnlyMessageAccess` is.
  test.each<[string, ChatRoom, string[]]>([
    ['without any change', {}, []],
    [
      'renamed and hiding the silent',
      { name: 'New', hideUsersWithoutAudioVideo: 1 },
      ['name', 'hideUsersWithoutAudioVideo'],
    ],
    ['with other calls', { supportedCallTypes: ['conference'] }, ['supportedCallTypes']],
    ['by an answer that tells less', { supportedCallTypes: undefined, hideUsersWithoutAudioVideo: undefined }, []],
    ['by an answer that tells more', { showHandRaisedUsersToAll: 1, guestMessageAccessForbidden: 0 }, []],
    ['without the link that it had', { link: undefined }, ['link']],
    ['closed to its readers', { mobileOnlyMessageAccess: 1 }, ['mobileOnlyMessageAccess']],
  ])('a room that is read again %s', (_name, fields, announced) => {
    const room = { link: { url: 'code' }, supportedCallTypes: ['regular_call'], hideUsersWithoutAudioVideo: 0 };
    const chat = parsed(groupEntry('g', {}, structuredClone(room)));
    // The plain `change` is kept as an empty name here, which marks where the attribute events
    // end.
    const events = eventsOf(chat, 'change');

    chat.set(chat.parse(groupEntry('g', {}, { ...structuredClone(room), ...fields })));

    // Behind "change", like those of an update: by then every other listener knows the new state.
    expect(events.slice(events.indexOf('') + 1)).toEqual(announced.map((name) => `:room.${name}`));
  });

  test('becoming a channel, being admitted and being found safe each tell the screens once', () => {
    const chat = parsed(groupEntry('g', { waitingForJoinApprove: true }, { safeChat: 0 }));
    const told = vi.fn();
    eventBus.on(`${APP_EVENTS.UPDATE_CHAT_VIEW} ${APP_EVENTS.UPDATE_DIALOG_MODEL}`, told);

    for (const fields of [{ name: 'Other' }, { readOnly: 1 }]) onSocket('UPDATE_CHAT', { roomID: '3-g', ...fields });
    for (const _time of [1, 2]) onSocket('CHAT_HISTORY_UPDATED', { chatId: 'entry-g', waitingForJoinApprove: false });
    onSocket('GUESTS_DETECTED', { roomID: '3-g', hasGuests: true });

    // One for the channel and one for the admission; its repetition, the new name and the detected
    // guests add none.
    expect(told).toHaveBeenCalledTimes(2);
    expect([chat.getChatType(), chat.isWaitingForJoinApprove(), chat.get('room')?.hasGuests]).toEqual([
      -1,
      false,
      true,
    ]);

    // `safeChat` goes from 0 to 1 in the first round; the second reads the same again and stays
    // silent.
    for (const _time of [1, 2]) chat.set(chat.parse(groupEntry('g', {}, { readOnly: 1, safeChat: 1 })));
    expect(told).toHaveBeenCalledTimes(3);
  });

  test("a user's changes reach the private chat, and the rows whose last message the user wrote or is named in", () => {
    const serviceMessage = {
      actionType: 3,
      userFrom: { _id: 'eve', name: 'Eve' },
      users: [{ _id: 'ben', name: 'ben' }],
    };
    const [chat, group] = [parsed(privateEntry('ben', { userDetail: { _id: 'ben' } })), parsed(groupEntry('g'))];
    const other = parsed(groupEntry('h'));
    // Ben is named inside this service message, and is the author of the next message; the two
    // groups have no other tie to him.
    onBus('NEW_MESSAGE', incoming('3-g', 1, { type: 6, serviceMessage }));
    onBus('NEW_MESSAGE', incoming('3-h', 1, { user: { _id: 'ben', name: 'ben' } }));
    const events = eventsOf(chat, 'change:user.');

    onSocket('USER_DATA_CHANGE', { _id: 'ben', user: { name: 'Benjamin', position: 'Cook', doNotDisturb: true } });
    onSocket('ONLINE_STATUS', { userId: 'ben', status: 1 });
    onSocket('IN_CALL_STATUS', { userId: 'ben', inCall: 1 });

    expect(chat.attributes).toMatchObject({
      user: { name: 'Benjamin', position: 'Cook', onlineStatus: 1, inCall: 1 },
      userDetail: { name: 'Benjamin' },
      doNotDisturb: true,
    });
    // The presence report's own `userId` is announced like a field, and its `status` as
    // `onlineStatus`.
    expect(events).toEqual(['name', 'position', 'doNotDisturb', 'userId', 'onlineStatus', 'inCall']);
    expect(group.get('lastMessage')?.serviceMessage?.users).toEqual([{ _id: 'ben', name: 'Benjamin' }]);
    // A group's row takes the new name, but must not gain a partner by it.
    expect([group.has('user'), other.toJSON().lastUpdaterName]).toEqual([false, 'Benjamin']);
  });

  test('a released record lives while it is held or current, and none outlives the session', () => {
    // The first is held by nobody, the second by `hold`, the third as the current chat; the fourth
    // is not released at all until the session ends.
    const [plain, held, current, kept] = ['a', 'b', 'c', 'd'].map((id) => parsed(groupEntry(id)));
    const letGo = held?.hold();
    appStateManager.updateCurrentChat(current);
    const living = () => livingChats.byRoom.all().map((chat) => chat.get('chatId'));

    // Releasing ends only the plain record; the claims on the others still stand.
    for (const chat of [plain, held, current]) chat?.release();
    expect(living()).toEqual(['b', 'c', 'd']);
    letGo?.();
    appStateManager.updateCurrentChat(kept);
    expect(living()).toEqual(['d']);
    loginUserManager.clear();
    expect(Object.values(livingChats).map((index) => index.size)).toEqual([0, 0, 0]);
  });

  test('a user becomes a private chat of its own', () => {
    const chat = buildChatModel(new UserModel({ _id: 'ben', name: 'Ben', created: 5, isMuted: 1 }));
    expect(chat.toJSON()).toMatchObject({ roomID: '1-ben-me', title: 'Ben', muted: true, isActive: true });
  });
});

describe('with a server', () => {
  const stage = stageWithServerEachTest();
  const answer = (path: string, body: object, status = 200) => stage.server.knobs.answerWith({ path, body, status });
  const members = (...ids: string[]) =>
    answerOf(
      ids.map((_id) => ({ _id, name: _id })),
      { total: ids.length },
    );
  beforeEach(async () => void (await stage.signIn()));

  test('a group goes only once the server has deleted it', async () => {
    const chat = parsed(groupEntry('g'));
    const list = new Backbone.Collection([chat]);
    const alerts = vi.fn();
    hearDialogs(alerts);

    await answer('/room/g', {}, 403);
    await chat.destroy().catch(() => {});
    expect(list.length).toBe(1);
    expect(alerts.mock.calls).toMatchObject([[{ title: 'API error', message: 'Try again later' }]]);

    await answer('/room/g', answerOf([]));
    // Backbone's collections drop a model on its `destroy` event, so an empty list shows that the
    // event came after the server had agreed.
    await chat.destroy();
    expect([list.length, chat.hasEnded]).toEqual([0, true]);
    expect((await stage.server.requests('/room/g')).map(({ method }) => method)).toEqual(['DELETE', 'DELETE']);
  });

  test('link and number are removed when the server agrees', async () => {
    const chat = parsed(groupEntry('g', {}, { link: { url: 'code' }, extensionNumber: '77' }));
    await answer('/room/g', answerOf([]));
    // The first answer meets the link's removal, the second refuses the number's, so `77` stays.
    await answer('/room/g', {}, 500);

    await chat.removeLink();
    await chat.removeExtNumber()?.catch(() => {});

    // The last call finds no link and sends nothing, which is why the server sees two requests.
    expect([chat.getLink(), chat.getExtNumber(), chat.removeLink()]).toEqual([null, '77', undefined]);
    expect(await stage.server.requests('/room/g')).toMatchObject([
      { method: 'PUT', body: { link: { delete: 'code' } } },
      { method: 'PUT', body: { extensionNumber: 0 } },
    ]);
  });

  test("muting keeps the value asked for, also when the server's event came first", async () => {
    const chat = parsed(groupEntry('g'));
    await answer('/history/3-g/notification', answerOf([]));
    const request = chat.setMuted(true);
    // Nothing has been awaited since the request went out, so the event comes ahead of the answer.
    onBus('CHAT_MUTE_TOGGLED', { roomId: '3-g', muted: 1 });
    await request;
    expect(chat.get('isMuted')).toBe(1);
  });

  test('the members load once, and follow joins and leaves in the same collection', async () => {
    const chat = parsed(groupEntry('g'));
    await answer('/room/g/users', members(ownId(), 'ben'));
    const loaded = chat.getChatUsers();
    await expect.poll(() => chat.getChatUsers().length).toBe(2);
    const update = (...ids: string[]) =>
      onSocket('UPDATE_CHAT', { roomID: '3-g', users: ids.map((id) => ({ id, status: 2 })) });

    update(ownId());
    expect(loaded.map((member) => [member.id, member.get('status')])).toEqual([[ownId(), 2]]);
    // Set up first, since eve is new to the chat and her arrival loads the members again.
    await answer('/room/g/users', members(ownId(), 'eve'));
    update(ownId(), 'eve');

    await expect.poll(() => loaded.pluck('_id')).toEqual([ownId(), 'eve']);
    // Who has left is named in `deletedUsers` this time; the collection drops eve without a third
    // request.
    onSocket('UPDATE_CHAT', { roomID: '3-g', usersCount: 1, deletedUsers: 'eve' });
    expect(loaded.pluck('_id')).toEqual([ownId()]);
    expect(await stage.server.requests('/room/g/users')).toHaveLength(2);
  });

  test("a private chat gets its partner's detail, and its promise settles without it too", async () => {
    const ben = stage.server.accounts[1];
    const chat = parsed(privateEntry(ben.id));
    // Meant for the first request; the next one gets the detail of the server's own account.
    await answer(`/user/detail/${ben.id}`, {}, 500);
    await chat.getUserDetail();
    expect(chat.getPersonalUser()).toEqual({});

    await chat.getUserDetail();
    expect(chat.getPersonalUser().list?.[1]).toEqual({ title: 'Login', description: ben.login, class: 'login' });
    await expect.poll(() => chat.getChatUsers().pluck('_id')).toEqual([ownId(), ben.id]);
  });

  test('a released record takes no late answer', async () => {
    const chat = new ChatModel({ roomID: `3-${stage.server.roomId}` });
    const request = chat.fetch();
    chat.release();
    await expect(request).rejects.toMatchObject({ statusText: 'abort' });
  });

  test('a contact follows its user and its chat, and stays one over two pages and its own fetch', async () => {
    const lastMessage = { _id: 'm', type: 1, message: encryptText('Hello') };
    const ben = { _id: 'ben', name: 'Ben', created: 1, unreadCount: 1, history_docs: { lastMessage } };
    const contacts = new ContactsCollection([], { excludeIds: [ownId()] });
    for (const page of [1, 2]) await answer(`/user/list/${page}`, answerOf([ben]));
    await contacts.fetch();
    // Without `remove: false` the second page would drop what it does not repeat. Both pages bring
    // the same user, who has to stay a single contact.
    await contacts.incrementPage().fetch({ remove: false });
    const contact = contacts.first();
    expect([contacts.length, contact.get('lastMessage')?.message]).toEqual([1, 'Hello']);
    // The last message has moved out of `history_docs`, and can be read with `get` but is not
    // written out.
    expect(contact.toJSON()).toEqual({ ...ben, history_docs: {} });
    expect((await stage.server.requests('/user/list/1'))[0]?.search).toContain(`history=1&excludeIds=${ownId()}`);

    const roomID = `1-ben-${ownId()}`;
    onSocket('ONLINE_STATUS', { userId: 'ben', status: 1 });
    onBus('NEW_MESSAGE', incoming(roomID, 1));
    // The service message does not count as unread: from 1, the two messages lead to 2.
    onBus('NEW_MESSAGE', incoming(roomID, 2, { type: 6, serviceMessage: { actionType: 14 } }));
    expect([contact.get('onlineStatus'), contact.getChatInfo().description, contact.get('unreadCount')]).toEqual([
      1,
      'online',
      2,
    ]);

    // This entry is a chat's and not a user's, yet the contact has to keep `ben` as its id.
    await answer(`/chat/${roomID}`, answerOf([privateEntry('ben', { roomID, unreadCount: 9 })]));
    await contact.fetch();
    expect([contacts.get('ben') === contact, contact.get('unreadCount')]).toEqual([true, 9]);
    contacts.release();
    expect(livingChats.byUser.size).toBe(0);
  });
});
