/*
 * Checks that the sample data of the test server can be shown by the real client code. Before each
 * test the samples are added, a user signs in and the whole chat list is loaded page by page. The
 * tests then go from the rows of that list to the messages behind them, and on to the files that
 * those messages point at.
 */
import { beforeEach, expect, test } from 'vitest';
import * as z from 'zod/mini';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { stageWithServerEachTest } from '../testing';
import { ChatsCollection } from './chats';
import {
  ATTACHMENT_TYPE,
  LOCAL_MESSAGE_TYPES,
  MESSAGE_TYPE,
  MessageModel,
  type MessageRecord,
  MessagesDtoSchema,
  ServiceMessageModel,
  transformMessageToLocalTypes,
} from './messages';

const stage = stageWithServerEachTest();
/**
 * A hundred hexadecimal digits in a row are taken for a text that was left encrypted.
 */
const CIPHER_TEXT = /[\da-f]{100}/;

let list: ChatsCollection;
let token: string;
beforeEach(async () => {
  await stage.server.knobs.addSamples();
  token = (await stage.signIn()).newToken;
  runServerVersion('1.11.0');
  list = new ChatsCollection();
  // The call does the work, so the loop has no body. It ends when a page answers something falsy.
  while (await list.fetchNextPageChats());
});

/**
 * Asks the server directly, past the client's own message loading, so the records come as they
 * were sent.
 */
async function allMessages(): Promise<MessageRecord[]> {
  const histories = list.map(async (chat) => {
    const address = `${stage.server.address}/api/v2/message/list/${chat.get('roomID')}/0/new?size=1000`;
    const answer = await fetch(address, { headers: { 'access-token': token } });
    // A chat whose history is refused to this user adds no messages and does not fail the test.
    return answer.status === 403 ? [] : (await answer.json()).data.messages;
  });
  return (await Promise.all(histories)).flat();
}

test('every sample chat makes a row, and every kind of last message is among them', () => {
  const rows = list.order.slice().map((chat) => chat.toJSON());
  expect(rows.length).toBeGreaterThanOrEqual(30);
  // Comparing the faulty rows with an empty list, and not just their number, makes a failure print
  // them.
  expect(
    rows.filter((row) => !row.title || row.isMessageNotValid || CIPHER_TEXT.test(row.lastMessageText ?? '')),
  ).toEqual([]);
  const kinds = Object.values(ATTACHMENT_TYPE).filter((kind) => kind !== ATTACHMENT_TYPE.LINK);
  // Sets must match both ways: a kind that is missing fails, and so does one that is not expected.
  // Null stands for a last message without an attachment.
  expect(new Set(rows.map((row) => row.attachmentType))).toEqual(new Set([null, ...kinds]));
  expect(rows.slice(0, 2).map((row) => row.title)).toEqual(['Ben Okafor', 'Weekly sync']);
  expect(rows.flatMap((row) => row.draftMessage?.message ?? [])).toEqual([expect.stringContaining('С двенадцатого')]);
});

test('every sample message passes the schemas and can be shown, in the dialog and in a component list', async () => {
  const messages = await allMessages();
  z.parse(MessagesDtoSchema, { messages });
  // These two mark records that could not be shown, so no sample may become one, while each other
  // local type must occur.
  const { INVALID, UNSUPPORTED, ...showable } = LOCAL_MESSAGE_TYPES;
  expect(new Set(messages.map((record) => transformMessageToLocalTypes(record).localType))).toEqual(
    new Set(Object.values(showable)),
  );

  const faulty = messages.flatMap((record) => {
    const model = record.type === MESSAGE_TYPE.SERVICE ? new ServiceMessageModel(record) : new MessageModel(record);
    const data = model.toJSON();
    // The model is let go once its data has been copied out.
    model.release();
    return data.isMessageNotValid || data.isMessageNotSupported || CIPHER_TEXT.test(data.message ?? '') ? data : [];
  });
  expect(faulty).toEqual([]);
});

test('every picture, clip, sound and file that a sample points at is served, and the engine can show it', async () => {
  // Searching the JSON text finds an address at whatever depth a record holds it. A match ends at
  // the closing quote or before a fragment.
  const addresses = (await allMessages())
    .map((record) => JSON.stringify(transformMessageToLocalTypes(record)))
    .flatMap((json) => json.match(/http:[^"#]*webdav[^"#]*/g) ?? []);
  const kinds = new Set<string>();

  for (const address of new Set(addresses)) {
    const answer = await fetch(address);
    // The address is compared along with the status so that a failure names the file.
    expect([address, answer.status]).toEqual([address, 200]);
    const file = await answer.blob();
    const [kind = ''] = file.type.split('/');
    kinds.add(kind);
    if (kind === 'image') (await createImageBitmap(file)).close();
    if (kind === 'audio' || kind === 'video') {
      // The context is used only to decode, so one channel and one frame are enough. Content that
      // cannot be decoded rejects and fails the test.
      await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await file.arrayBuffer());
    }
  }
  expect([...kinds].sort()).toEqual(['application', 'audio', 'image', 'text', 'video']);
});
