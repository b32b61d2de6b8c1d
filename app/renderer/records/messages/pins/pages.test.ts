/*
 * Checks how pinned messages turn into short entries for the bar and into pages. The first and
 * last tests call the transforms directly on built entries. The two between go through a staged
 * server: they sign in, prepare the answers, and only then start the queries whose results they
 * compare.
 */
import { expect, test } from 'vitest';
import { stageWithServerEachTest } from '../../../testing';
import {
  isPinnedMessageKey,
  LOCAL_MESSAGE_TYPES,
  type MessagePinnedShort,
  messageApi,
  pinnedMessageTexts,
  safeTransform,
  transformFlatMessagesToPages,
  transformFullPinnedMessagesDto,
  transformShortPinnedMessageDto,
  transformSinglePinnedMessageDto,
} from '..';
import { CARD, DOCUMENT, messageAt, ROOM, saying, withFile } from '../messages.fixture';

const stage = stageWithServerEachTest();

/**
 * The serial both seeds the message and is written last, so it stands whatever messageAt returns.
 */
const entry = (fields: object = {}, serial = 1) => ({ ...messageAt(serial, fields), serial });
const answer = (path: string, data: unknown) =>
  stage.server.knobs.answerWith({ path, body: { code: 1, data, time: 0 } });

/**
 * Resolves an entry's message as a reader would see it: a key is translated with its options,
 * other text stays as it is.
 */
function lineOf({ message, textOptions }: MessagePinnedShort) {
  return isPinnedMessageKey(message) ? pinnedMessageTexts().t(message, textOptions) : message;
}

test('the bar gets a line, an icon and a picture for each kind', () => {
  // An empty text gives no line, an empty caption of a video stays empty, and an empty caption of
  // a plain file gives way to the file's name. The text 'constructor' must stay text, although
  // every object inherits a property of that name.
  const cases: [object, line: string | undefined, icon?: string, preview?: string][] = [
    [saying('At ten'), 'At ten'],
    [{ message: 'constructor' }, 'constructor'],
    [{ message: '' }, undefined],
    [withFile('image/png', { thumb: { id: 't', name: 'small' } }), 'Picture', 'image', 'small'],
    [{ ...withFile('video/mp4', { metaData: { videoPreviewUri: 'still' } }), message: '' }, '', 'video', 'still'],
    [withFile('audio/ogg'), 'Audio message', 'audio'],
    [{ ...withFile(undefined), message: '' }, 'File Plan.bin', 'file'],
    [{ type: 3, ...saying('Main Street') }, 'Main Street', 'location'],
    [{ type: 4, message: CARD }, 'Contact', 'contact'],
    [{ type: 7, message: undefined, nerloDocument: DOCUMENT }, 'Document Budget', 'nerloDocument'],
    [{ type: 9 }, 'This message is not supported in your version of the app'],
  ];
  for (const [fields, line, icon, preview] of cases) {
    const short = safeTransform(entry(fields));
    expect([lineOf(short), short.attachmentType, short.preview]).toEqual([line, icon, preview]);
  }
  // Two faults at once, the unknown kind and the absent entities, so the pardon for a lone unknown
  // kind does not apply.
  expect(() => safeTransform(entry({ type: 9, entities: undefined }))).toThrow();
});

test('a broken entry costs only itself, in both lists', async () => {
  await stage.signIn();
  // The second entry is broken but has an id and a serial; the third has nothing to hold on to.
  // Both lists therefore end with two items, while totalCount stays 3.
  const page = { list: [entry(saying('Kept'), 3), entry({ entities: 5 }, 2), null], totalCount: 3, page: 1, size: 20 };
  await answer(`/pinned/${ROOM}/short`, page);
  await answer(`/pinned/${ROOM}`, page);
  await answer('/message/one', entry({ type: 9 }));

  expect(await transformShortPinnedMessageDto(messageApi.pinnedMessageShortQuery(ROOM))).toMatchObject({
    list: [
      { serial: 3, message: 'Kept' },
      { serial: 2, message: 'unsupported-message' },
    ],
    totalCount: 3,
  });
  const { list } = await transformFullPinnedMessagesDto(messageApi.pinnedMessagesQuery(ROOM));
  const { TEXT, INVALID } = LOCAL_MESSAGE_TYPES;
  // The full list keeps the broken entry as an INVALID message, where the short list shows it as
  // unsupported.
  expect(list.map(({ localType }) => localType)).toEqual([TEXT, INVALID]);
  // The unknown kind 9 is the entry's only fault, so the single message resolves instead of
  // rejecting.
  const single = await transformSinglePinnedMessageDto(messageApi.singlePinnedMessageQuery('one'));
  expect(single.message).toBe('unsupported-message');
  expect(await stage.server.requests('/message/one')).toMatchObject([{ search: '?for=pin' }]);
});

test('a refused list is a failure, not an empty page', async () => {
  await stage.signIn();
  await stage.server.knobs.answerWith({ path: '/short', status: 500 });
  await expect(transformShortPinnedMessageDto(messageApi.pinnedMessageShortQuery(ROOM))).rejects.toBeDefined();
});

test('a list is cut into the pages that the server would give', () => {
  // Serials 0 to 40 make 41 entries, cut into 20, 20 and 1. The total of 50 is repeated on each
  // page and not recounted from the list.
  const entries = Array.from({ length: 41 }, (_, index) => safeTransform(entry({}, index)));
  const pages = transformFlatMessagesToPages(entries, 50);
  expect(pages.map(({ page, list, totalCount }) => `${page}: ${list.length} of ${totalCount}`)).toEqual([
    '1: 20 of 50',
    '2: 20 of 50',
    '3: 1 of 50',
  ]);
  // No entries make no pages, rather than one empty page.
  expect(transformFlatMessagesToPages([], 0)).toEqual([]);
});
