/*
 * Checks what `MessageModel` derives from a raw record: template data, copy text, reading details,
 * chat id and mention checks. The tests build models from fixture records whose fields each row
 * overrides, and compare the derived result with literal values. Since the expected objects are
 * partial, a row names the fields that its case is about and leaves the others open. Ownership
 * depends on the signed-in user, so Anna is set as the user before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { loginUserManager } from '../../../connection/session';
import { CHAT_TYPES } from '../../../core/consts';
import { applyFormatting } from '../../../core/helpers';
import { stageEachTest } from '../../../testing';
import { checkMention, MessageModel } from '..';
import { CARD, DOCUMENT, FORWARDED, messageAt, quoting, saying, withFile } from '../messages.fixture';

stageEachTest();
beforeEach(() => loginUserManager.setUser({ _id: 'anna', name: 'Anna' }));

/**
 * With `parse: true` the fields go through `MessageModel.parse`, which adds `direction` and
 * `selected`. Without it `direction` would stay unset, and `isIncoming` would be false for every
 * record.
 */
const modelOf = (fields: object) => new MessageModel(messageAt(0, fields), { parse: true });
const NOT_VALID = { isMessageNotValid: true };

// In the file row the extension begins after the last dot of `data.v2.jsonld`, which gives
// `jsonld`; its first two and last two letters make the short `jsld`. The only dot of `.bashrc` is
// at position 0, which counts as no extension.
test.each<[string, object, object]>([
  [
    'a text',
    saying('Hi'),
    { message: 'Hi', color: '#336699', directionClassName: 'incoming', chatType: 3, isMine: false, isEdited: false },
  ],
  ['an own edited text', { userID: 'anna', lastUpdated: 4 }, { isMine: true, direction: 2, isEdited: true }],
  [
    'a file',
    { ...withFile('text/plain', {}, { name: '/webdav/files/a', originalName: 'data.v2.jsonld' }), ...saying('Here') },
    { fileUrl: '/api/v2/file/webdav/files/a', extension: 'jsonld', fileExtensions: 'jsld', message: 'Here' },
  ],
  ['a hidden file', withFile('text/plain', {}, { originalName: '.bashrc' }), { extension: '', fileSize: '2 KB' }],
  ['a clip', withFile('audio/ogg', { metaData: { totalSeconds: 65 } }), { duration: '01:05', messageMediaType: 3 }],
  ['a video without a preview', withFile('video/mp4'), { messageMediaType: 2, viewFrame: { width: 'auto' } }],
  [
    'a picture on its way up',
    { ...withFile('image/png', { tempURL: 'blob:picked' }), isFileUploading: true },
    { fileUrl: 'blob:picked', thumbUrl: 'blob:picked', isCompressedMedia: true },
  ],
  ['a card', { type: 4, message: CARD }, { vcard: { fullName: 'Vera Lind' } }],
  ['a document', { type: 7, nerloDocument: DOCUMENT }, { nerloDocument: { docType: 'SPREADSHEET_DOCUMENT' } }],
  ['a forward', FORWARDED, { isForward: true, forwardedUserName: 'Name of vera', message: 'Hello' }],
  [
    'a reply',
    quoting(messageAt(-1, saying('Lunch?'))),
    { repliedMessage: 'Lunch?', repliedMessageTemplate: 'textMessageReplied', replied: { hasDeleted: false } },
  ],
  [
    'a reply to a deleted message',
    { ...quoting(messageAt(-1)), repliedMessageId: null },
    { repliedMessage: 'Deleted message', repliedType: -1, replied: { hasDeleted: true } },
  ],
  [
    'a reply to a video',
    quoting(messageAt(-1, withFile('video/mp4', { metaData: { videoPreviewUri: '/still' } }))),
    { replied: { messageMediaType: 4, metaData: { videoPreviewUri: 'still' } } },
  ],
  ['a place without an address', { type: 3, location: { lat: 1, lng: 2 }, message: undefined }, { message: '' }],
  ['a reply to a broken document', quoting(messageAt(-1, { type: 7 })), { repliedMessageData: NOT_VALID }],
  [
    'a reply to an unknown kind',
    quoting(messageAt(-1, { type: 9 })),
    { repliedMessageData: { isMessageNotSupported: true } },
  ],
  ['an unknown kind', { type: 9 }, { isMessageNotSupported: true }],
])('the template data of %s', (_name, fields, data) => {
  const json = modelOf(fields).toJSON();
  expect(json).toMatchObject(data);
  // `toMatchObject` passes over keys that the row doesn't name, so the missing fault needs a check
  // of its own. It holds for the broken quotes too, because their fault is set on
  // `repliedMessageData` and not on the message.
  expect(json.isMessageNotValid).toBeUndefined();
});

test.each([
  { user: undefined },
  { message: '' },
  { message: 5 },
  { entities: 5 },
  { type: 2 },
  { type: 3 },
  { type: 7 },
  { ...FORWARDED, forwardFromUserId: undefined },
])('a record with %j is marked as not valid, and shows no text', (fields) => {
  const json = modelOf(fields).toJSON();
  expect([json.isMessageNotValid, json.message]).toEqual([true, undefined]);
});

// 100 x 50 is raised to the smallest room, 130 x 60. For 640 x 480 the width would be 320 * 640 /
// 480, about 427, and is capped at 320, while the height becomes 320 * 480 / 640 = 240. The last
// row ends below the smallest width, as 320 * 130 / 1000 = 41.6, because the minimum is applied
// before the scaling and not after it.
test.each([
  [100, 50, 130, 60],
  [640, 480, 320, 240],
  [480, 640, 240, 320],
  [130, 1000, 41.6, 320],
])('a thumbnail of %i x %i takes the room of %d x %d', (width, height, ...room) => {
  const { viewFrame } = modelOf(withFile('image/png', { thumb: { frame: { width, height } } })).toJSON();
  expect([viewFrame?.width, viewFrame?.height]).toEqual(room);
});

test('formatting a text for the screen leaves the entities of the message as they were', () => {
  const model = modelOf({ message: 'See example.com' });
  const { message = '', entities } = model.toJSON();
  expect(applyFormatting(message, entities)).toContain('<a');
  // Had the formatter been given the model's own list, anything it added there would show up here.
  expect(model.get('entities')).toEqual([]);
});

// The first row lists its links in reverse, yet the copy follows the order of the text. In the
// second, the shown addresses are replaced by the hosts they really lead to, which changes the
// length of the text before `that`; the link on `that` gets no brackets, because its `javascript:`
// address yields no href.
test.each<[object, string | RegExp]>([
  [
    {
      ...saying('One and two.'),
      entities: [
        { type: 12, offset: 8, length: 3, url: 'http://b' },
        { type: 12, offset: 0, length: 3, url: 'http://a' },
      ],
    },
    '\nOne ( http://a ) and two ( http://b ).',
  ],
  [
    {
      ...saying('a.com;ls, or https://a.com@b.com or that'),
      entities: [
        { type: 12, offset: 0, length: 8, url: 'http://b.com' },
        { type: 12, offset: 36, length: 4, url: 'javascript:ls' },
      ],
    },
    '\nhttp://b.com/ ( http://b.com ), or https://b.com/ or that',
  ],
  [withFile('image/png'), '\n[Picture]'],
  [{ ...withFile('video/mp4', { metaData: { videoPreviewUri: null } }), ...saying('Look') }, '\n[File]\nLook'],
  [{ type: 3, location: { lat: 1, lng: 2 }, ...saying('Main Street') }, /^\nhttps:\S+\?q=loc:1,2\nMain Street$/],
  [{ type: 3, location: { lat: 1, lng: 2 }, message: '' }, /^\nhttps:\S+\?q=loc:1,2$/],
  [{ type: 4, message: CARD }, '\n79161234567, 112'],
  [{ type: 4, message: 'no card' }, '\n[Contact]'],
  [{ type: 5 }, '\n[Sticker]'],
  [{ type: 7, message: '' }, '[Document]'],
  [{ type: 7, message: '', nerloDocument: { ...DOCUMENT, links: [] } }, '\n[Table]'],
])('the copy of message %#', async (fields, text) => {
  expect(await modelOf(fields).getInfoForCopyMessage()).toEqual(
    typeof text === 'string' ? text : expect.stringMatching(text),
  );
});

const liked = { reactions: [{ id: 'like', count: 1 }] };

// Reactions alone open the details in a room but not in a channel, hence the two rows with
// `liked`. A room of one shows when the message was written instead, and a personal chat shows
// nothing.
test.each<[keyof typeof CHAT_TYPES, number, object, string | RegExp]>([
  ['PRIVATE', 1, { seenByCount: 1 }, 'Read by your chat partner'],
  ['PRIVATE', 1, {}, 'Not read by your chat partner yet'],
  ['ROOM', 1, {}, /^Read \S*2026\S* at 10:00/],
  ['ROOM', 5, liked, 'Details of reading'],
  ['CHANNEL', 5, liked, 'No one has read yet'],
  ['PERSONAL', 1, { seenByCount: 1 }, /^$/],
])('in a %s chat of %i, a message with %j is described as %s', (kind, usersCount, fields, text) => {
  expect(modelOf(fields).getMessageDetails(usersCount, CHAT_TYPES[kind]).description).toMatch(text);
});

// The number before the first dash is the chat type. A room's id is cut from the room id, but a
// private chat is named by the `_id` of the record's `user`, and a personal one by that of
// `favorites`.
test.each([
  [{ roomID: '3-weekly' }, 'weekly', true],
  [{ roomID: '1-anna-ben' }, 'ben', true],
  [{ roomID: '4-anna', favorites: { _id: 'saved' } }, 'saved', false],
  [{ roomID: '5-system', type: 6 }, null, false],
])('a message with %j belongs to the chat %s; incoming: %s', (fields, chatId, isIncoming) => {
  expect([modelOf(fields).getChatId(), modelOf(fields).isIncoming()]).toEqual([chatId, isIncoming]);
});

// An entity without a `userId` still counts for Anna if its room matches the chat `weekly`, while
// one that names her in another room doesn't. The last row replaces type 1 with 8 and has neither
// user nor room.
test.each([
  [{ userId: 'anna', roomID: '3-weekly' }, true],
  [{ roomID: '3-weekly' }, true],
  [{ userId: 'ben', roomID: '3-weekly' }, false],
  [{ userId: 'anna', roomID: '3-other' }, false],
  [{ type: 8 }, false],
])('the entity %j calls on Anna: %s', (entity, isMention) => {
  expect(checkMention([{ type: 1, offset: 0, length: 4, ...entity }], 'weekly')).toBe(isMention);
});
