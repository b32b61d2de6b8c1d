/*
 * Checks the display code through ChatModel, the way its callers meet it: an entry goes into the
 * model, and the row, heading, profile, service line or typing line is read from it. Each test
 * begins with the user "me" and a server of version 1.11.0, and one that needs another state sets
 * it itself. Markup planted in names and texts must come out as the same characters, never as
 * elements.
 */
import { beforeEach, expect, test } from 'vitest';
import { loginUserManager } from '../../../connection/session';
import { appStateManager } from '../../../core/app-state';
import { encryptText } from '../../../core/cipher';
import { runServerVersion } from '../../../core/helpers/serverVersion.fixture';
import { stageEachTest } from '../../../testing';
import type { ServiceMessage } from '../../messages';
import { type ChatAttributes, type ChatMessage, ChatModel, type ChatUser } from '..';
import { groupEntry, privateEntry } from '../chats.fixture';

stageEachTest();
beforeEach(() => {
  loginUserManager.setUser({ _id: 'me' });
  runServerVersion('1.11.0');
});

/**
 * Put wherever a person can choose the text: messages, file names, user names and group names.
 */
const MARKUP = '<img src=x onerror=alert(1)>';
/**
 * With parse the entry goes through the model's own reading of server data before it becomes
 * attributes.
 */
const parsed = (entry: ChatAttributes) => new ChatModel(entry, { parse: true });

/** The markup as a reader sees it, with stars around what is bold. */
function read(markup = ''): string {
  // The content of a template is inert: an image that slipped in would neither load nor run its
  // handler, but could still be found.
  const line = Object.assign(document.createElement('template'), { innerHTML: markup }).content;
  // Had the text not been escaped, the parser would have made an element of it here.
  expect(line.querySelector('img')).toBeNull();
  for (const bold of line.querySelectorAll('b, .message__message-descr--bold'))
    bold.textContent = `*${bold.textContent}*`;
  // Tags are dropped and entities decoded, so the expected values can be written as plain
  // sentences.
  return line.textContent ?? '';
}

/**
 * The details are nested here, while the preview reads mimeType and originalName from the message
 * itself, so these cases also depend on the parsing.
 */
const file = (mimeType?: string, originalName?: string) => ({ type: 2, file: { file: { mimeType, originalName } } });

// Each case gives the message, the expected kind of attachment and the text as read. A picture
// shows its word even when it has a file name, a caption beats that word, and other files fall
// back from caption to name to "File". The address of a location is not shown.
test.each<[ChatMessage | undefined, string | null, string]>([
  [undefined, null, ''],
  [{ type: 1, message: encryptText(MARKUP) }, null, MARKUP],
  [file('image/png', 'a.png'), 'image', 'Photo'],
  [{ ...file('video/mp4'), message: encryptText('Look') }, 'video', 'Look'],
  [file('application/pdf', MARKUP), 'file', MARKUP],
  [file(), 'file', 'File'],
  [{ type: 3, message: 'An address' }, 'location', 'Location'],
  [{ type: 4 }, 'contact', 'Contact'],
  [{ type: 5, message: '/sticker.png' }, 'stickers', 'Sticker'],
  [{ type: 7, nerloDocument: { name: 'Plan' } }, 'nerloDocument', 'Plan'],
  [{ type: 7 }, 'nerloDocument', 'Document'],
])('the row of the last message %j', (lastMessage, attachmentType, text) => {
  // The author's id is that of the logged-in user, which is why the row says "Me" and not "Anna".
  const row = parsed(groupEntry('g', { lastMessage, lastUpdateUser: { _id: 'me', name: 'Anna' } })).toJSON();
  expect([row.attachmentType, read(row.lastMessageText), Boolean(row.isMessageNotValid)]).toEqual([
    attachmentType,
    text,
    false,
  ]);
  expect(row).toMatchObject({ title: 'g', usersCount: 2, lastUpdaterName: 'Me', messageIsOutgoing: true });
});

// These reach the same flag by different ways: a text message with nothing in it, a call that has
// no line yet, an error caught on the way, and a head without its room.
test.each<[string, ChatAttributes]>([
  ['a text without text', { lastMessage: { type: 1 } }],
  ['a running call', { lastMessage: { type: 6, serviceMessage: { actionType: 8, userFrom: { status: 2 } } } }],
  ['a broken list of users', { lastMessage: { type: 6, serviceMessage: { actionType: 3, users: 5 as never } } }],
  ['a group without its room', { room: undefined }],
])('%s makes a row that says so', (_name, fields) => {
  // The room's id is checked too, because a broken message must not cost the row its identity.
  expect(parsed(groupEntry('g', fields)).toJSON()).toMatchObject({ isMessageNotValid: true, roomID: '3-g' });
});

/**
 * The id equals the name, so a list with "me" in it includes the reader.
 */
const users = (...names: string[]) => names.map((name) => ({ _id: name, name }));
/**
 * From 0 to 65,000 milliseconds makes 1 min 5 sec. Of the 3 users one is the reader, which leaves
 * the "2 participants" of the group call.
 */
const finished = { userCount: 3, beginTime: 0, endTime: 65_000 };

// The third value says whether the line counts as a missed call. Left out, it means false.
test.each<[ServiceMessage, string, boolean?]>([
  [{ actionType: 1 }, '*Ben* created the group'],
  [{ actionType: 2, userFrom: { name: MARKUP } }, `*${MARKUP}* left the group`],
  [{ actionType: 3, users: users('Eve', 'me') }, 'You have been added to the group'],
  [{ actionType: 3, users: users('Eve', MARKUP) }, `*Ben* added *Eve, ${MARKUP}* to the group`],
  [{ actionType: 4 }, '*Ben* is now an administrator of the group'],
  [{ actionType: 5, text: MARKUP }, `*Ben* changed the group name to "${MARKUP}"`],
  [{ actionType: 6 }, '*Ben* changed group photo'],
  [{ actionType: 7, users: users('Eve', 'Tom'), text: 'Team' }, '*Ben* removed *Eve, Tom* from the group "Team"'],
  [
    { actionType: 8, userFrom: { status: 4 }, userCount: 2 },
    'You missed a conference call, attended by *2 participants*',
    true,
  ],
  [
    { actionType: 8, userFrom: { status: 5 }, ...finished },
    'You and *2 participants* took part in a conference call – 1 min 5 sec',
  ],
  [{ actionType: 9, userFrom: { status: 6, typeDirection: 1 } }, 'Missed call', true],
  [{ actionType: 10, maxConferenceDuration: 60 }, 'There is a call duration limit in your organization plan of'],
  [{ actionType: 11, users: users('A', 'B', 'C', 'D', 'E') }, '*A, B, C and 2 more users* connected by link'],
  [{ actionType: 12 }, '*Ben* is no longer an administrator of the group'],
  [{ actionType: 15, unionType: 1, userFor: { typeDirection: 2 }, ...finished }, 'Outgoing call – 1 min 5 sec'],
  [{ actionType: 15, unionType: 1, ...finished }, 'Incoming call – 1 min 5 sec'],
  [{ actionType: 15, unionType: 3 }, 'Meeting rejected', true],
  [{ actionType: 16 }, 'This message is not supported in your version of the app'],
  [{ actionType: 17, text: MARKUP }, `*Ben* submitted the request to join the group *${MARKUP}*`],
  [{ actionType: 20, text: 'Team' }, 'Your request to join the chat *Team* has been rejected'],
  [{ actionType: 21, messages: [{ id: 'm', deleted: 1 }] }, '*Ben* pinned *deleted message*'],
  [{ actionType: 22, message: { type: 1, message: encryptText(MARKUP) } }, `*Ben* pinned *message ${MARKUP}*`],
  [{}, 'Failed to load message'],
])('the service message %j', (event, text, missedCall = false) => {
  // Ben is the actor unless the event has its own userFrom, which replaces him whole: the call
  // cases carry a status there and no name.
  const line = parsed(groupEntry('g')).parseServiceMessage({ userFrom: { name: 'Ben' }, ...event });
  expect([read(line.message), line.missedCall]).toEqual([text, missedCall]);
});

test('a channel is called so, and an older server has no join requests', () => {
  // Overrides the version set before each test, so that action 17, a request to join, is too new
  // for this server.
  runServerVersion('1.9.0');
  // readOnly in the room's fields is what turns "group" into "channel" in the wording.
  const chat = parsed(groupEntry('g', {}, { readOnly: 1 }));
  expect(
    [1, 17].map((actionType) => read(chat.parseServiceMessage({ actionType, userFrom: { name: 'Ben' } }).message)),
  ).toEqual(['*Ben* created the channel', 'This message is not supported in your version of the app']);
});

// A call is told only if the user shows it. With the call hidden and nothing else known the
// description is null, not "never been seen", since that would be untrue of somebody in a call.
test.each<[ChatUser, string | null]>([
  [{}, 'never been seen'],
  [{ inCall: 1, showCallStatus: 1, onlineStatus: 1 }, 'In call'],
  [{ inCall: 1, showCallStatus: 0, onlineStatus: 1 }, 'online'],
  [{ inCall: 1, showCallStatus: 0 }, null],
  [{ lastSeen: new Date(2020, 2, 4, 9, 5).getTime() }, 'last seen 04.03.2020 at 09:05'],
])('the heading of a user with %o', (user, description) => {
  // A private chat has no count of members, so it is taken for one with a single participant.
  expect(parsed(privateEntry('ben', {}, user)).getChatInfo()).toMatchObject({
    title: 'ben',
    description,
    singleParticipant: true,
  });
});

test("a group's heading tells its members and until when its link holds", () => {
  // Made at 8:05 with a duration of 60, the link is expected to hold until 9:05: the duration is
  // in minutes. The date is built in local time, and month 2 is March.
  const link = { url: 'code', duration: 60, createdAt: new Date(2020, 2, 4, 8, 5).getTime() };
  // The reader's status of 3 in the list of users is what gives both isOwner and the userStatus
  // below.
  const chat = parsed(groupEntry('g', { pinned: 1 }, { link, users: [{ id: 'me', status: 3 }] }));
  expect(chat.getChatInfo()).toMatchObject({
    description: '2 participants',
    pinned: true,
    isOwner: true,
    singleParticipant: false,
    link: { validity: '04.03.2020 9:05', href: 'http://127.0.0.1:9/#join/code' },
  });
  // The room of this entry has none of the other listed fields, so the role is all that remains.
  expect(chat.toComponentJSON()).toEqual({ chatId: 'g', roomID: '3-g', chatType: 3, room: { userStatus: 3 } });
  expect(parsed({ _id: 'e', chatType: 5, chatId: 'me' }).getChatInfo().title).toBe('Notifications');
});

test('a profile lists its rows in order, and with one organisation leaves the workplace out', () => {
  const userDetail = {
    name: 'Ben',
    userid: 'ben',
    organization: { name: 'Acme' },
    companyName: 'Sales',
    manager: { _id: 'eve', name: 'Eve' },
    attributes: [{ name: 'Floor', value: '2', code: 'floor' }],
    sip: [{ shortPhone: '102' }],
  };
  const chat = new ChatModel(privateEntry('ben', { userDetail }));
  // A function, so that the list is built again after the setting has changed.
  const titles = () => chat.getPersonalUser().list?.map(({ title }) => title);
  expect(titles()).toEqual(['Name', 'Login', 'Organization', 'Department', 'Manager', 'Floor', 'Phone number 1']);
  // Drops both workplace rows, organization and department, and leaves the order of the others as
  // it was.
  appStateManager.setSingleOrgInfo({ name: 'singleorg', enabled: 1 });
  expect(titles()).toEqual(['Name', 'Login', 'Manager', 'Floor', 'Phone number 1']);
});

// In a group the first user is named and the others are counted, so three typing users give "User
// 0" and "2 users". A file being sent reads as typing there, while the chat of kind 1 names the
// action and no user.
test.each([
  [3, ['typing', 'typing', 'typing'], ['User 0', 'typing', ' and 2 users']],
  [3, ['send_file', 'typing'], ['User 0', 'typing', ' and 1 user']],
  [1, ['send_video'], ['', 'sends video', '']],
])('the typing line of the kind %i with %j', (chatType, actions, texts) => {
  const chat = new ChatModel({ chatType });
  chat.typingUsers.add(actions.map((action, index) => ({ userID: `u${index}`, userName: `User ${index}`, action })));
  const line = chat.getTypingText({});
  expect([line.messageHeader, line.messageText, line.typingTextUsers]).toEqual(texts);
});
