/*
 * Checks what remains of pending attachments and drafts on disk when a session ends, and what the
 * next session gets back. A test fills a `PendingAttachments`, whose events write to
 * `keptAttachments`, releases it, signs in anew and restores the room. The disk is also read
 * directly through IndexedDB, to see what is stored and to wait for writes that go on in the
 * background. The database is deleted and the user signed in anew before each test.
 */
import { beforeEach, expect, test } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { DocumentMessageSender, FileUploadHelper, resumeUploads, unsentMessages } from '../../message-actions';
import { MESSAGE_TYPE, MessageModel } from '../../records/messages';
import { sendingStageEachTest } from '../../testing/sendingStage';
import { PendingAttachments, pickFile, untilExamined } from '.';
import { keptAttachments } from './keptAttachments';

const stage = sendingStageEachTest();
const roomID = '3-room';
const NOTHING = { files: [], drafts: [], lost: [] };

const noteOf = (name: string) => new File(['a secret'], name, { type: 'text/plain' });
const answerOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = reject;
  });

/** As somebody reads it who looks into the files. */
async function readDisk(): Promise<string[]> {
  const database = await answerOf(indexedDB.open('pending-files'));
  const entries = await answerOf(database.transaction('files').objectStore('files').getAll());
  database.close();
  return Promise.all(entries.map(async ({ content, ...entry }) => JSON.stringify([entry, await content?.text()])));
}

/**
 * `JSON.stringify` writes an undefined array member as null, so an entry stored without content
 * ends in `null]` and is left out.
 */
const withContent = async () => (await readDisk()).filter((entry) => !entry.endsWith('null]'));

async function leftBehind(room = roomID) {
  const { attachments, drafts, lost } = await keptAttachments.restore(room);
  // A document has no file to read, so its name stands in the place of the content, and its file
  // name is undefined.
  const read = ({ attributes }: MessageModel) => attributes.tempFile?.text() ?? attributes.nerloDocument?.name;
  const names = attachments.map((attachment) => attachment.get('file')?.file?.name);
  const contents = await Promise.all(attachments.map(read));
  return { files: names.map((name, index) => [name, contents[index]]), drafts, lost };
}

async function signInAnew(account = stage.server.accounts[0]): Promise<void> {
  // Signing out and in begins a new session within the same page, so whatever the old one left
  // must come from the disk.
  loginUserManager.clear();
  await stage.signIn(account);
}

beforeEach(async () => {
  await answerOf(indexedDB.deleteDatabase('pending-files'));
  await signInAnew();
  expect(await leftBehind()).toEqual(NOTHING);
});

test('what was left comes back once and in its order, to its own user only, and nobody can read it on disk', async () => {
  const pending = new PendingAttachments();
  // The names are out of alphabetical order, so a result sorted by name would fail.
  for (const name of ['b.txt', 'a.txt', 'removed.txt']) pending.add(pickFile(noteOf(name), { roomID }));
  pending.add(new MessageModel({ ...DocumentMessageSender.getMessageData({ name: 'Plan' }), roomID }));
  pending.remove(pending.at(2));
  keptAttachments.addDraft(roomID, { message: 'a secret' });
  // The document and the draft are stored without file content, and removed.txt is gone, which
  // leaves two.
  await expect.poll(withContent).toHaveLength(2);
  expect((await readDisk()).join()).not.toMatch(/secret|txt|Plan/);
  // Releasing resets the collection. That fires no `remove` event, and only that event deletes
  // from disk.
  pending.release();

  await signInAnew(stage.server.accounts[1]);
  // The other user gets nothing, and this reading must not use up the entries either: their owner
  // finds them below.
  expect(await leftBehind()).toEqual(NOTHING);
  await signInAnew();
  const files = [
    ['b.txt', 'a secret'],
    ['a.txt', 'a secret'],
    [undefined, 'Plan'],
  ];
  expect(await leftBehind()).toEqual({ files, drafts: [{ message: 'a secret' }], lost: [] });
  // A second restore in the same session is empty, so nothing is attached twice.
  expect(await leftBehind()).toEqual(NOTHING);
});

/** Nothing else is written until the answer is called. */
async function occupyDisk(): Promise<() => void> {
  const database = await answerOf(indexedDB.open('pending-files'));
  // A `readwrite` transaction makes all later ones on the same store wait until it has finished.
  const store = database.transaction('files', 'readwrite').objectStore('files');
  let isBusy = true;
  const goOn = () => {
    // A transaction stays open as long as each answer leads to another request. Once no count
    // follows, it completes and the waiting ones go on.
    if (isBusy) store.count().onsuccess = goOn;
    else database.close();
  };
  goOn();
  return () => {
    isBusy = false;
  };
}

test('what was picked just before the session ended is there in the next one, however slow the disk is', async () => {
  const freeDisk = await occupyDisk();
  const pending = new PendingAttachments();
  pending.add(pickFile(noteOf('a.txt'), { roomID }));
  await untilExamined(pending.models);
  await signInAnew();
  pending.release();
  // The reading begins while the disk is still blocked, so it has to wait for the earlier write
  // and not answer with an empty list.
  const reading = leftBehind();
  freeDisk();
  expect(await reading).toEqual({ ...NOTHING, files: [['a.txt', 'a secret']] });
});

test('what is sent while the disk is still being read has not been left behind', async () => {
  await signInAnew();
  const reading = leftBehind();
  // This draft is written while `restore` is under way. It belongs to the present session, so it
  // must not come back as left behind.
  keptAttachments.addDraft(roomID, { message: 'Here' });
  await expect.poll(readDisk).toHaveLength(1);
  expect(await reading).toEqual(NOTHING);
});

test('a file for which there was no room is named once, and those of a deleted chat are gone', async () => {
  const pending = new PendingAttachments();
  // An own `size` property hides the real one, so a file counts as 150 MB without taking up that
  // memory.
  const largeFile = (name: string) => Object.defineProperty(noteOf(name), 'size', { value: 150_000_000 });
  pending.add(pickFile(noteOf('a.txt'), { roomID: '3-deleted' }));
  for (const name of ['1.zip', '2.zip', '3.zip', '4.zip']) pending.add(pickFile(largeFile(name), { roomID }));
  // These are a.txt and three archives, 450 MB together. The fourth would make it 600 MB and is
  // kept without its content.
  await expect.poll(withContent).toHaveLength(4);
  // Takes out 1.zip to 3.zip. What stays is a.txt and the entry of 4.zip, which holds no content.
  pending.remove(pending.slice(1, 4));
  await expect.poll(readDisk).toHaveLength(2);
  pending.release();

  await signInAnew();
  await keptAttachments.drop('3-deleted');
  expect(await leftBehind()).toEqual({ ...NOTHING, lost: ['4.zip'] });
  // Naming the lost file has also deleted its entry, so it is not reported again.
  await expect.poll(readDisk).toEqual([]);
});

test('what a quit has left as a message, too, is sent once, though it arrives before its chat is opened', async () => {
  const pending = new PendingAttachments();
  for (const name of ['sent.txt', 'waiting.txt']) pending.add(pickFile(noteOf(name), { roomID: stage.roomID }));
  pending.add(new MessageModel({ ...DocumentMessageSender.getMessageData({ name: 'Plan' }), roomID: stage.roomID }));
  await expect.poll(withContent).toHaveLength(2);
  // The gap skips waiting.txt, which is never sent and must still be an attachment at the end.
  const [sent = {}, , plan = {}] = pending.map(({ attributes }) => attributes);
  // The stalled upload and the swallowed message keep both from being finished before the session
  // ends.
  await stage.server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 1 });
  await stage.server.knobs.swallowNext('sendMessage');
  FileUploadHelper.handleSend(sent);
  keptAttachments.letLeave(pending.models[0] as MessageModel, { message: 'Its caption' });
  DocumentMessageSender.sendMessage(plan);
  // The session may end only after the sent file has been stored as a message, or there would be
  // nothing to resume.
  await FileUploadHelper.untilKept();
  const uploads = async () => (await stage.server.record()).requests.filter(({ method }) => method === 'PATCH');
  await expect.poll(uploads).toHaveLength(1);
  await expect.poll(stage.payloads).toHaveLength(1);
  pending.release();

  await signInAnew();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  // After the resumed upload, only the document is still unsent. Neither it nor sent.txt may come
  // back as an attachment, so waiting.txt is the only one restored.
  await resumeUploads(() => keptAttachments.dropSent());
  await expect.poll(() => unsentMessages.all().map(({ type }) => type)).toEqual([MESSAGE_TYPE.NERLODOCUMENT]);
  expect(await leftBehind(stage.roomID)).toEqual({ ...NOTHING, files: [['waiting.txt', 'a secret']] });
});

test('a message that arrives before all that was sent with it lies on disk takes its attachment along', async () => {
  const pending = new PendingAttachments([pickFile(noteOf('a.txt'), { roomID: stage.roomID })]);
  await expect.poll(withContent).toHaveLength(1);
  // Sending takes the attachment out of the collection, so the loop runs over a copy of its
  // models.
  for (const { attributes } of [...pending.models]) FileUploadHelper.handleSend(attributes);
  await expect.poll(readDisk).toEqual([]);
  expect(pending.length).toBe(0);
});
