/*
 * Checks how unsent files lie on disk, both through keptFiles and by looking straight into the
 * database behind it. The tests store a small note with a preview, then compare the raw entry with
 * what its user gets back. They cover the cipher, a quit that comes before it, a removal that
 * comes before the write, and the clearing of files whose owner stays away.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { pageReload } from '../../core/connectivity';
import { sendingStageEachTest } from '../../testing/sendingStage';
import { buildMessage, type OutgoingMessage } from '..';
import { dropAbandoned } from './dropAbandoned';
import { keptFiles } from './keptFiles';

const DAY_MS = 24 * 60 * 60 * 1000;
const stage = sendingStageEachTest();
const note = (name = 'plan.txt') => new File(['a secret'], name, { type: 'text/plain', lastModified: 5 });

function keep(content = note()): string {
  const message = buildMessage('file', { roomID: stage.roomID, message: 'a secret', file: {} }) as OutgoingMessage;
  keptFiles.add({ message, content, preview: note('small.txt') });
  return message.socket.localID;
}

function inStore<Result>(work: (store: IDBObjectStore) => IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('unsent-files');
    opening.onsuccess = () => {
      const request = work(opening.result.transaction('files', 'readwrite').objectStore('files'));
      // Closing waits for the transaction that has begun, so the request still finishes and its
      // handlers may be set afterwards.
      opening.result.close();
      request.onsuccess = () => resolve(request.result);
      request.onerror = reject;
    };
  });
}

async function read() {
  await keptFiles.settle();
  const [kept] = await keptFiles.read();
  const { content, preview } = (await kept?.open()) ?? {};
  return { facts: [content?.name, content?.type, content?.lastModified, preview?.name], text: await content?.text() };
}

beforeEach(async () => {
  // This read comes first because inStore opens the database without setting up any store, and a
  // transaction on a missing one would throw.
  await keptFiles.read();
  await inStore((store) => store.clear());
});

const SOUND = { facts: ['plan.txt', 'text/plain', 5, 'small.txt'], text: 'a secret' };

test('nobody can read a kept file on the disk, and its user gets it back whole', async () => {
  keep();
  expect(await read()).toEqual(SOUND);
  const [{ content, preview, ...entry }] = await inStore((store) => store.getAll());
  // A blob turns into an empty object in JSON, so the enciphered contents are read as text and
  // searched separately.
  const onDisk = [entry, content, preview, await content.content.text(), await preview.content.text()];
  expect(JSON.stringify(onDisk)).not.toMatch(/secret|plan|txt/);
});

test('a quit that is faster than the cipher leaves the file as it is, and the next start enciphers it', async () => {
  let goOn = () => {};
  const waits = new Promise<void>((resolve) => (goOn = resolve));
  // Holds up the first digest, and with it the cipher, so that saveAll finds the file not yet
  // enciphered and writes it as it is.
  const digest = vi.spyOn(crypto.subtle, 'digest').mockImplementationOnce(async (...input) => {
    await waits;
    digest.mockRestore();
    return crypto.subtle.digest(...input);
  });
  const localID = keep();
  pageReload.saveAll();
  const contentOnDisk = () => inStore((store) => store.get(localID)).then((entry) => entry?.content);
  await expect.poll(contentOnDisk).toBeInstanceOf(File);
  // Opening a plain copy also adds it again, which is how it gets enciphered later.
  const [kept] = await keptFiles.read();
  expect(await (await kept?.open())?.content.text()).toBe('a secret');
  goOn();
  await expect.poll(contentOnDisk).not.toBeInstanceOf(File);
  expect(await read()).toEqual(SOUND);
});

test('one that arrives before its turn to be written leaves nothing behind', async () => {
  // Both ids are gone from the awaited ones before the writes finish. They are checked before the
  // cipher and again at the put, so neither file is stored.
  for (const localID of [keep(), keep()]) void keptFiles.remove(localID);
  await keptFiles.settle();
  expect(await inStore((store) => store.count())).toBe(0);
});

test('the files of a user who does not come back go after half a year of others', async () => {
  const start = Date.now();
  async function countAfterSignIn(index: number, day: number): Promise<number> {
    loginUserManager.clear();
    await stage.signIn(stage.server.accounts[index]);
    // The clock is false only during dropAbandoned, which both records and compares the days.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(start + day * DAY_MS);
    await dropAbandoned();
    clock.mockRestore();
    return inStore((store) => store.count());
  }
  keep();
  await keptFiles.settle();
  // The absence counts from day 200, when another user is first seen, not from the sending. By day
  // 370 that makes 170 days, under the limit of 180.
  expect([await countAfterSignIn(1, 200), await countAfterSignIn(1, 370)]).toEqual([1, 1]);
  // Back for once.
  expect([await countAfterSignIn(0, 371), await countAfterSignIn(1, 400)]).toEqual([1, 1]);
  // The owner's return on day 371 emptied the record, so the count began again on day 400. Day 575
  // makes 175 days and day 581 makes 181, which is over.
  expect([await countAfterSignIn(2, 575), await countAfterSignIn(1, 581)]).toEqual([1, 0]);
});
