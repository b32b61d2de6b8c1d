/*
 * Follows attached files from the composer to the server's record of sent messages, through slow
 * preparation, reloads, a restart, cancelling and changes on disk. The page keeps files in two
 * IndexedDB databases, pending-files for what is still attached and unsent-files for what is on
 * its way. Several stories reload or cancel while such a write is under way, so their order of
 * steps matters. What counts in the end is which sendMessage events the server has recorded, and
 * for which room.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { onTestFinished } from 'vitest';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { attach, attachmentRows, dragOver, fileOf, pickFiles } from '../support/attaching';
import { chatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { OwnLine } from '../support/OwnLine';
import { messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';

const albumOf = (app: RunningApp, count: number) =>
  Array.from({ length: count }, (_, index) =>
    fileOf(app, `${index}.jpg`, readFileSync(`local-server/samples/media/album-${index}.jpg`)),
  );
/**
 * Gives the file name of each message sent to the room, in the order the server recorded them, or
 * "text" for one without a file. A caption and two photos would read as text, 0.jpg, 1.jpg.
 */
const sentTo = ({ record }: LocalServer, room: string) =>
  record.events
    .filter(({ name, payload }) => name === 'sendMessage' && Object(payload).roomID.includes(room))
    .map(({ payload }) => Object(payload).file?.file.originalName ?? 'text');
const names = async (app: RunningApp) =>
  (await attachmentRows(app).locator('.keyboard-message-preview__title').allTextContents()).map((name) => name.trim());

/** Runs in the page: as on a slow disk, nothing else is written until the page is left. */
async function occupyDisk(database: string): Promise<void> {
  const opening = indexedDB.open(database);
  await new Promise((resolve) => opening.addEventListener('success', resolve));
  const store = opening.result.transaction('files', 'readwrite').objectStore('files');
  const goOn = () => {
    // Each count that ends asks for the next one, so the transaction does not run out of requests
    // and stays open. Being readwrite, it makes later transactions on the same store wait until
    // the page goes away and ends it.
    store.count().onsuccess = goOn;
  };
  goOn();
}

/** Files whose messages have not arrived. Runs in the page. */
const countUnsentFiles = () =>
  new Promise<number>((resolve) => {
    const opening = indexedDB.open('unsent-files');
    opening.onsuccess = () => {
      const counting = opening.result.transaction('files').objectStore('files').count();
      // Closing here does not cut the count short, since IndexedDB lets a running transaction
      // finish first.
      opening.result.close();
      counting.onsuccess = () => resolve(counting.result);
    };
  });

test('photos that nobody has looked into yet leave with their text, in their own chat, also over a slow line', async ({
  launch,
  server,
}) => {
  const [account, ben] = server.accounts;
  server.knobs.write(ben.id, account.id, 'Hello');
  const line = await OwnLine.open(server);
  onTestFinished(() => line.close());
  const anna = await (await launch({ settings: { APP_SERVER_ADDRESS: line.address } })).signIn(account);
  await openChat(anna, GROUP);
  // Slowed down once she is signed in and the group is open, so that the delay falls on the
  // sending.
  line.delayMs = 200;
  const album = albumOf(anna, 12);
  // As on a machine that takes a while for each.
  await anna.page.evaluate(() => {
    const { set } = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src') as PropertyDescriptor;
    Object.defineProperty(HTMLImageElement.prototype, 'src', {
      // Delays images that are loaded from a blob outside the document by 300 ms; others get their
      // address in a later turn. The native setter still does the work.
      set(address: string) {
        setTimeout(() => set?.call(this, address), address.startsWith('blob:') && !this.isConnected ? 300 : 0);
      },
    });
  });

  await type(anna, 'Our trip');
  await pickFiles(anna, ...album);
  await expect.poll(() => names(anna)).toHaveLength(12);
  await send(anna);
  await anna.sees(/^Will be sent as soon as \d+ files are ready$/);
  expect([await names(anna), await messageField(anna).textContent()]).toEqual([[], '']);
  await type(anna, 'Which one do you like?');
  await send(anna);
  // The field is empty by now, so this second press must not add a message: one caption, 12 photos
  // and one question make the 14 expected below.
  await send(anna);
  expect(sentTo(server, server.roomId)).toEqual([]);

  await openChat(anna, ben.name);
  await expect.poll(() => sentTo(server, server.roomId), { timeout: 90_000 }).toHaveLength(14);
  const sent = sentTo(server, server.roomId);
  expect(sent.filter((name) => name !== 'text')).toEqual(Array.from({ length: 12 }, (_, index) => `${index}.jpg`));
  // The caption goes before the photos, and leaving for Ben's chat must not carry anything over
  // into it.
  expect([sent[0], sentTo(server, ben.id)]).toEqual(['text', []]);
});

test('attachments come back after a reload and a restart, and "Cancel all" ends them for good', async ({
  launch,
  server,
}) => {
  const [account, ben] = server.accounts;
  server.knobs.write(ben.id, account.id, 'Hello');
  const anna = await (await launch()).signIn(account);
  await openChat(anna, ben.name);
  await openChat(anna, GROUP);
  const [photo = '', other = ''] = albumOf(anna, 2);
  // The row of a chat that is closed.
  await (await dragOver(chatRow(anna, ben.name), photo, fileOf(anna, 'notes.txt', 'ab')))();
  // The drop alone must bring both files into view, since no step here opens Ben's chat.
  await expect.poll(() => names(anna)).toEqual(['0.jpg', 'notes.txt']);
  await openChat(anna, GROUP);
  await attach(anna, other);
  await type(anna, 'Look');
  await expect.poll(() => anna.page.evaluate(() => localStorage.getItem('ls_kept_texts'))).toContain('Look');

  await anna.page.reload();
  await openChat(anna, GROUP);
  await expect.poll(() => names(anna)).toEqual(['1.jpg']);
  await anna.quit();
  await anna.start();
  await openChat(anna, GROUP);
  await expect.poll(() => names(anna)).toEqual(['1.jpg']);
  await expect.poll(() => messageField(anna).textContent()).toBe('Look');
  await send(anna);
  await expect.poll(() => sentTo(server, server.roomId)).toEqual(['1.jpg']);

  await openChat(anna, ben.name);
  await expect.poll(() => names(anna)).toEqual(['0.jpg', 'notes.txt']);
  // With the store occupied the removal cannot be written before the reload, and yet the files
  // must not come back.
  await anna.page.evaluate(occupyDisk, 'pending-files');
  await anna.button('Cancel all (2)').click();
  await anna.page.reload();
  await openChat(anna, GROUP);
  await openChat(anna, ben.name);
  expect(await names(anna)).toEqual([]);
});

test('a file whose sending is cancelled never arrives, though the client is loaded anew at once', async ({
  anna,
  server,
}) => {
  await openChat(anna, GROUP);
  // The upload stops after 1,000,000 of its 3,000,000 bytes, which leaves time to cancel it
  // halfway.
  server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 1_000_000 });
  await attach(anna, fileOf(anna, 'plans.zip', randomBytes(3_000_000)));
  await send(anna);
  await expect.poll(() => anna.page.evaluate(countUnsentFiles)).toBe(1);
  await anna.page.evaluate(occupyDisk, 'unsent-files');
  await messageRow(anna, 'plans.zip').locator('.message__babble').click({ button: 'right' });
  await anna.page.getByRole('menuitem', { name: 'Cancel sending' }).click();
  await anna.button('Yes, for everyone').click();
  await messageRow(anna, 'plans.zip').waitFor({ state: 'detached' });
  await anna.page.reload();
  // The client loaded anew has to clear the store itself, as the old page had no chance to write.
  await expect.poll(() => anna.page.evaluate(countUnsentFiles)).toBe(0);
  expect(sentTo(server, server.roomId)).toEqual([]);
});

test('a large file that was attached just before the client is loaded anew is there again', async ({ anna }) => {
  await openChat(anna, GROUP);
  // 80 MB, so that storing it is likely still going on when the reload is asked for.
  await pickFiles(anna, fileOf(anna, 'plans.zip', randomBytes(80_000_000)));
  await attachmentRows(anna).first().waitFor();

  const loaded = anna.page.waitForEvent('load');
  await anna.inHost(({ container, TYPES, runtime }) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    runtime.windows
      .all()
      .find((window) => window.contents === contents)
      ?.contents.pressShortcut('CommandOrControl+R');
  });
  await loaded;

  await openChat(anna, GROUP);
  await expect.poll(() => names(anna)).toEqual(['plans.zip']);
});

test('a file that is saved anew after it was attached leaves as it was picked; a long one comes back with its caption', async ({
  anna,
  server,
}) => {
  await openChat(anna, GROUP);
  const notes = fileOf(anna, 'notes.txt', 'as picked');
  await attach(anna, notes);
  writeFileSync(notes, 'saved anew');
  await type(anna, 'Look');
  await send(anna);
  await expect.poll(() => sentTo(server, server.roomId)).toEqual(['notes.txt']);
  const { payload } = server.record.events.findLast(({ name }) => name === 'sendMessage') ?? {};
  // The two contents differ in length, 9 against 10 bytes, so the size tells which one left.
  expect(Object(payload).file.file.size).toBe('as picked'.length);

  const film = fileOf(anna, 'film.bin', new Uint8Array(21 * 1024 * 1024));
  await attach(anna, film);
  // The 21 MiB film is treated otherwise than the short notes: its changed content is refused, and
  // file and caption return to the composer instead of being lost.
  writeFileSync(film, 'saved anew');
  await type(anna, 'The film');
  await send(anna);
  await anna.sees('The file has changed since you attached it. Attach it again');
  expect([await names(anna), await messageField(anna).textContent()]).toEqual([['film.bin'], 'The film']);
  expect(sentTo(server, server.roomId)).toEqual(['notes.txt']);
});
