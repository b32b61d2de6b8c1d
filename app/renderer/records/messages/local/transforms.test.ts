/*
 * Checks how raw records become local messages, and how those become text runs and list rows. Most
 * cases start from a valid fixture message, override a few fields and go through the same parser
 * the app uses for records that may be faulty. The later tests call the formatting and list
 * functions directly, because there the exact cuts, run places and object identities matter.
 */
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { applyFormatting, LOCAL_MESSAGE_TYPES as KIND, normalizeMessageList, safeParseMessage } from '..';
import { CARD, DOCUMENT, FORWARDED, messageAt, quoting, saying, serviceAt, withFile } from '../messages.fixture';

const SERVER = 'http://127.0.0.1:9';
const FILES = `${SERVER}/api/v2/file`;
stageEachTest({ server: SERVER });

/**
 * The fields replace those of a valid text message sent at minute 0, so a case names only what
 * differs. A field given as undefined overwrites the valid value and so stands for a missing one.
 */
const parse = (fields: object) => safeParseMessage(messageAt(0, fields));
const reaction = (id: string, count: number, type = 'emoji') => ({ id, count, type, myReaction: false, path: null });
const thumb = { id: 't', name: 'small' };

test.each<[string, object, object]>([
  [
    'a text',
    { ...saying('See example.com'), seenByCount: 2, lastUpdated: 9, pinnedForSelf: 1 },
    {
      localType: KIND.TEXT,
      formattedMessageText: [{ substring: 'See ' }, { entities: [{ href: 'http://example.com' }] }],
      metadataUrls: ['http://example.com'],
      messageStatus: { isRead: true, isEdited: true, isPinned: true },
      messageReplied: null,
      reactions: null,
      originMessage: { entities: [] },
    },
  ],
  [
    'reactions, the most given first',
    { reactions: [reaction('a', 1), reaction('b', 3), reaction('c', 1)] },
    { reactions: [{ id: 'b' }, { id: 'a' }, { id: 'c' }] },
  ],
  [
    'a file',
    withFile(undefined),
    { localType: KIND.FILE, file: { downloadUrl: `${FILES}/webdav/files/a##isfile##Plan.bin`, fileSize: 2048 } },
  ],
  [
    'a clip',
    withFile('audio/ogg', { metaData: { totalSeconds: 4 } }),
    { localType: KIND.AUDIO, audio: { totalSeconds: 4, soundSource: { soundPath: `${SERVER}/webdav/files/a` } } },
  ],
  [
    'a picture of which only the thumbnail is stored',
    withFile('image/png', { thumb }, { name: undefined }),
    {
      localType: KIND.IMAGE,
      image: { thumbSrc: `${FILES}/small`, downloadUrl: `${FILES}/small##isfile##Plan.bin`, frame: { width: 150 } },
      bubbleOptions: { hasFooter: false, hasHeader: false },
    },
  ],
  [
    'a forwarded video',
    { ...withFile('video/webm'), ...FORWARDED },
    {
      localType: KIND.VIDEO,
      video: { previewSrc: null, duration: '00:00', frame: { width: 303, height: 144 } },
      bubbleOptions: { hasFooter: true, hasHeader: true },
    },
  ],
  [
    'a place without an address',
    { type: 3, location: { lat: 1, lng: 2 }, message: '' },
    { formattedMessageText: null },
  ],
  [
    'a place, its address without links',
    { type: 3, location: { lat: 1.5, lng: -2 }, ...saying('example.org, Main Street') },
    {
      formattedMessageText: [{ substring: 'example.org, Main Street', entities: [] }],
      location: { googleMapsHref: expect.stringMatching(/\?q=loc:1.5,-2$/) },
    },
  ],
  [
    'a card',
    { type: 4, message: CARD },
    { contact: { phoneNumber: '79161234567', isNotCityPhone: true, phoneNumberParse: '+7 (916) 123-45-67' } },
  ],
  ['a sticker', { type: 5, message: '@host/x' }, { sticker: { src: `${SERVER}/@host/x` } }],
  ['a document', { type: 7, nerloDocument: DOCUMENT, message: '' }, { nerloDocument: DOCUMENT, metadataUrls: null }],
  ['an event without a sender', { ...serviceAt(0), user: undefined }, { localType: KIND.SERVICE, userID: null }],
])('%s takes its local form', (_name, fields, local) => {
  // Only the fields named in the case are compared; others in the result do not fail it.
  expect(parse(fields)).toMatchObject(local);
});

// With a width of 303, 16:9 gives 303 / 1.778 = 170 and 9:16 gives 303 / 0.5625 = 539. The narrow
// video would be about 54 wide at that height and is raised to 170. Two zeros fall back to the
// widest and lowest frame.
test.each([
  [1920, 1080, 303, 170],
  [1080, 1920, 303, 539],
  [100, 1000, 170, 539],
  [0, 0, 303, 144],
])('a video of %i x %i gets a frame of %i x %i', (width, height, ...frame) => {
  expect(parse(withFile('video/mp4', { metaData: { frame: { width, height } } }))).toMatchObject({
    video: { frame: { width: frame[0], height: frame[1] } },
  });
});

// Unknown kinds, of a message, an entity or a reaction, are unsupported; known kinds with missing
// or impossible values are invalid. In the titles %j leaves out undefined fields, so the row
// without mentionedUserId prints as an empty object.
test.each<[object, keyof typeof KIND]>([
  [{ type: -1 }, 'UNSUPPORTED'],
  [{ type: 8 }, 'UNSUPPORTED'],
  [{ entities: [{ type: 99, offset: 0, length: 1 }] }, 'UNSUPPORTED'],
  [{ reactions: [reaction('a', 1, 'sound')] }, 'UNSUPPORTED'],
  [{ reactions: [reaction('a', 0)] }, 'INVALID'],
  [{ message: '' }, 'INVALID'],
  [{ lastUpdated: null }, 'INVALID'],
  [{ mentionedUserId: undefined }, 'INVALID'],
  [serviceAt(0, { actionType: 16 }), 'INVALID'],
  [withFile('audio/ogg', { metaData: { totalSeconds: 0 } }), 'INVALID'],
  [withFile('text/plain', {}, { name: undefined }), 'INVALID'],
])('a record with %j is %s, and still names who sent it', (fields, kind) => {
  // The forwarding fields are spread last because the service record brings a senderType of its
  // own, which would otherwise replace theirs.
  expect(parse({ ...fields, ...FORWARDED })).toMatchObject({
    localType: KIND[kind],
    userData: { userName: { name: 'Name of ben', isDeleted: 0 } },
    messageForwarded: { forwardFromUserId: 'vera' },
  });
});

// The parser has to return a row even for something that is not an object, and for an object that
// has nothing but a kind.
test.each([null, 'text', [], { type: 1 }])('%j in place of a record is an invalid row', (rubbish) => {
  expect(safeParseMessage(rubbish)).toMatchObject({ localType: KIND.INVALID, userData: { userName: null } });
});

test.each<[string, object, object]>([
  ['a text', saying('Lunch?'), { text: 'Lunch?', attachmentType: null, user: { _id: 'ben' } }],
  ['a sticker', { type: 5, message: '/cat.svg' }, { preview: `${SERVER}/cat.svg`, text: null }],
  ['a picture', withFile('image/png', { thumb }), { preview: `${FILES}/small`, attachmentType: 'image' }],
  ['a file', withFile('text/plain'), { text: 'Plan.bin' }],
  ['a document', { type: 7, message: '', nerloDocument: DOCUMENT }, { text: 'Budget' }],
  ['a clip without a caption', withFile('audio/ogg'), { attachmentType: 'audio', text: null }],
  ['a card', { type: 4, message: CARD }, { attachmentType: 'contact', text: 'Vera Lind' }],
  ['an empty text', { message: '' }, { isNotValid: true }],
  ['a record without its author', { user: undefined }, { isNotValid: true }],
  ['an unknown kind', { type: 9 }, { isNotSupported: true }],
])('a reply shows its quote of %s', (_name, quoted, messageReplied) => {
  // The reply itself stays a text message in each case, also when its quote is invalid or
  // unsupported: faults below repliedMessage do not condemn the record around them.
  expect(parse(quoting(messageAt(-1, quoted)))).toMatchObject({ localType: KIND.TEXT, messageReplied });
});

test('a reply to a deleted message shows nothing of the copy that came with it', () => {
  // Unlike toMatchObject, this compares the whole value, so any detail of the quoted copy left
  // beside the flag would fail the test.
  expect(parse({ ...quoting(messageAt(-1)), repliedMessageId: null })).toHaveProperty('messageReplied', {
    deleted: true,
  });
});

// Type 8 covers positions 1 to 4 and type 9 covers 2 to 6, so "cd" carries both, the later start
// first. The hashtag claims four characters where three are left, which yields the empty run at
// the end.
test('a text is cut at every edge of its entities, the innermost first', () => {
  const entities = [
    { type: 8, offset: 1, length: 3 },
    { type: 9, offset: 2, length: 4 },
    { type: 2, offset: 6, length: 4 },
  ];
  // Only hashtags have a tag; the other entities are shown by their type number.
  const cut = applyFormatting('abcdef#go', entities).map((each) => [
    each.substring,
    ...each.entities.map((entity) => entity.tag || entity.type),
  ]);
  expect(cut).toEqual([['a'], ['b', 8], ['cd', 9, 8], ['ef', 9], ['#go', '#go'], ['', '#go']]);
});

// An address that may not be opened loses its url but keeps its entity, while a bare host gains a
// scheme and a lower-case name.
test.each([
  ['javascript:alert(1)', undefined],
  ['javascript://%0aalert(1)', undefined],
  ['Example.org/Path', 'http://example.org/Path'],
])('the hidden address %s leads to %s', (url, href) => {
  const [interval] = applyFormatting('here', [{ type: 12, offset: 0, length: 4, url }], true);
  // Expecting a list with one undefined, not an empty list, proves that the entity itself is still
  // there.
  expect(interval?.entities.map((entity) => entity.url)).toEqual([href]);
});

test('a run ends at another sender, an event, a new day and after sixteen minutes', () => {
  // From 0 to 15.99 counts as 15 whole minutes and stays one run; from 15.99 to 32 counts as 16
  // and breaks it. The event at 33 parts two messages of ben only two minutes apart. Minutes 839
  // and 841 are 23:59 and 00:01, so midnight alone separates them. The broken record has no time
  // and must not open another day.
  const records = [
    messageAt(0),
    messageAt(15.99),
    messageAt(32),
    serviceAt(33),
    messageAt(34),
    messageAt(35, { userID: 'vera' }),
    messageAt(839, { userID: 'vera' }),
    messageAt(841, { userID: 'vera' }),
    { _id: 'broken' },
  ];
  // The context is two digits, first of run and last of run: "10" opens a run, "01" closes it and
  // "11" stands alone.
  const items = normalizeMessageList(records.map(safeParseMessage), (isFirst, isLast) => `${+isFirst}${+isLast}`);
  // Date rows appear as the day of the month, a number, and message rows as their two digits.
  const places = items.map((item) => ('message' in item ? item.messageContext : new Date(item.date).getDate()));
  expect(places).toEqual([10, '10', '01', '11', '11', '11', '11', '11', 11, '11', '11']);
});

// At first all three messages stand alone. The one at 25 joins the one at 20, whose place changes
// from "11" to "10", so it gets a new row object; those at 0 and 60 keep theirs.
test('only the rows beside a new message become others', () => {
  // Parsed once and used in both lists, because rows are remembered by message object: parsing
  // again would make every row new.
  const [first, second, third, fourth] = [0, 20, 25, 60].map((minute) => safeParseMessage(messageAt(minute)));
  // Returns a string, so equal places compare as identical; a fresh object for each call would
  // defeat the reuse.
  const placeIn = (isFirst: boolean, isLast: boolean) => `${+isFirst}${+isLast}`;
  // Date rows are left out because they are created anew on each call and would never be found
  // among the earlier ones.
  const rowsOf = (...messages: (typeof first)[]) =>
    normalizeMessageList(
      messages.filter((message) => message !== undefined),
      placeIn,
    ).filter((item) => 'message' in item);
  const before = rowsOf(first, second, fourth);
  const after = rowsOf(first, second, third, fourth);
  expect(after.map((row) => before.includes(row))).toEqual([true, false, false, true]);
});
