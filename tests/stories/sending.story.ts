/*
 * Messages, files and deletions are followed from one program to another through failures that the
 * stories cause: stalled uploads, lost lines, swallowed events and restarts. Three views are
 * compared: the sender's page, the receiver's page and the server's record of events and requests.
 * A message must arrive once, or wait at the sender for "Redo". Counts taken from the record
 * before a step separate what that step sent from what came earlier, so the order of the steps
 * matters.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { onTestFinished } from 'vitest';
import type { Account, LocalServer } from '../../local-server';
import { expect, test } from '../support';
import { attach, attachmentRows, dragOver, fileOf } from '../support/attaching';
import { chatRow, openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { OwnLine } from '../support/OwnLine';
import { setNetwork } from '../support/setNetwork';
import { untilReload } from '../support/untilReload';
import type { World } from '../support/World';
import { beginWithMessage, messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const MB = 1024 * 1024;

/**
 * `Object` turns a missing payload into an empty object, so reading a field of it gives undefined
 * instead of throwing.
 */
const payloadsOf = ({ record }: LocalServer) =>
  record.events.filter(({ name }) => name === 'sendMessage').map(({ payload }) => Object(payload));
/**
 * A PATCH carries bytes of a file, starting at the position in its upload-offset header.
 */
const patchesOf = ({ record }: LocalServer) => record.requests.filter(({ method }) => method === 'PATCH');

/** Anna has a chat with Ben and one with Vera, and both have theirs open. */
async function meet({ server, launch }: World) {
  const [own, ...others] = server.accounts;
  for (const { id } of others.slice(0, 2)) server.knobs.write(id, own.id, 'Good morning');
  const [benName, veraName] = [others[0].name, others[1].name];
  const enter = async (account: Account, chatName: string) => {
    const app = await (await launch()).signIn(account);
    await openChat(app, chatName);
    return app;
  };
  const [anna, ben] = await Promise.all([enter(own, benName), enter(others[0], own.name)]);
  // Both must be connected under their user before the story goes on, or what is sent to the later
  // one might not be seen to arrive live.
  await expect.poll(() => server.record.connections.filter(({ userId }) => userId)).toHaveLength(2);
  return { anna, ben, benName, veraName };
}

test('files travel from Anna to Ben, each once and whole, also through an outage; texts that failed wait for "Redo", and come once', async ({
  world,
  server,
}) => {
  const { anna, ben, benName, veraName } = await meet(world);
  const lakeBytes = readFileSync('local-server/samples/media/lake.jpg');
  const lake = fileOf(anna, 'lake.jpg', lakeBytes);

  await attach(anna, lake);
  // The limit is an eighth of the picture's own size, so that the upload is still running while
  // Anna types on and opens another chat. The call without a number further down takes the limit
  // away.
  server.knobs.slowUploads(lakeBytes.length / 8);
  await send(anna, 'Our lake');
  await type(anna, 'And then');
  await openChat(anna, veraName);
  server.knobs.slowUploads();
  const picture = messageRow(ben, 'Our lake').locator('.media-photos__img');
  // The width is 0 until Ben's page has loaded the picture, so this waits for the image itself and
  // not just for its row.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(256);
  await openChat(anna, benName);
  await messageRow(anna, 'Our lake').and(anna.page.locator(':not([id^="_"])')).waitFor();
  await expect.poll(() => messageField(anna).textContent()).toBe('And then');
  await messageField(anna).clear();

  // `dragOver` hands back the drop as a function. The wait for the message starts together with
  // the drop, because the message disappears again by itself.
  const dropFolder = await dragOver(historyOf(anna), dirname(lake));
  await Promise.all([anna.sees('The file could not be loaded'), dropFolder()]);
  await anna.page.getByText('The file could not be loaded').waitFor({ state: 'detached' });
  await (await dragOver(chatRow(anna, veraName), lake))();
  await attachmentRows(anna).getByText('lake.jpg').waitFor();
  await send(anna);
  // The lake in Ben's chat was event 0, so event 1 is this drop. Its room must be Vera's, although
  // Ben's chat is the open one.
  await expect.poll(() => payloadsOf(server)[1]?.roomID).toContain(server.accounts[2].id);

  await openChat(anna, benName);
  const contents = new Map(['one', 'two', 'three'].map((name) => [`${name}.bin`, randomBytes(20 * MB)]));
  // The loop only counts: one stall for each of the three files, at 10 of their 20 MB.
  for (const _name of contents) server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 10 * MB });
  await (await dragOver(historyOf(anna), ...[...contents].map(([name, bytes]) => fileOf(anna, name, bytes))))();
  await attachmentRows(anna).nth(2).waitFor();
  await send(anna);
  await openChat(anna, veraName);
  await openChat(anna, benName);
  // Half of each file is 50%, so the pattern holds only when all three uploads have come as far as
  // their stall. They must also have outlived the visit to Vera's chat.
  await expect.poll(() => messageRow(anna, /[5-9]\d% uploaded/).count()).toBe(3);

  await Promise.all([anna.sees('There is no Internet'), setNetwork(server, anna, false)]);
  // Taken while there is no line, so that `slice(before)` leaves just the requests of the resumed
  // uploads.
  const before = patchesOf(server).length;
  server.knobs.expireTokens();
  await untilReload(anna, () => setNetwork(server, anna, true));

  // Read without polling: by the time the page reloads, the three files must have been sent.
  const files = payloadsOf(server).map(({ file }) => file.file);
  expect(
    files
      .slice(2)
      .map(({ originalName }) => originalName)
      .sort(),
  ).toEqual([...contents.keys()].sort());
  // Three requests, each starting beyond 1 MB, show that the uploads went on from where they had
  // stalled. A fresh start at 0 would give false, and a further request a fourth entry.
  expect(
    patchesOf(server)
      .slice(before)
      .map(({ headers }) => Number(headers['upload-offset']) > MB),
  ).toEqual([true, true, true]);
  // The server stores a file under its own name, so `originalName` leads back to the bytes that
  // were generated for it.
  for (const { name, originalName } of files.slice(2)) {
    const stored = await (await fetch(`${server.address}/api/v2/file/${name}`)).arrayBuffer();
    expect(contents.get(originalName)?.equals(Buffer.from(stored))).toBe(true);
    await expect.poll(() => messageRow(ben, originalName).count()).toBe(1);
  }

  await openChat(anna, benName);
  // The tiny pages could overtake the large ones, as 10 bytes are uploaded long before 3 MB. Both
  // sides must still show them in the order in which they were attached.
  const pages = [3 * MB, 10, MB, 10].map((size, index) => [`page ${index}`, randomBytes(size)] as const);
  await attach(anna, ...pages.map(([name, bytes]) => fileOf(anna, name, bytes)));
  server.knobs.slowUploads(3 * MB);
  await send(anna);
  for (const app of [ben, anna]) {
    await expect
      .poll(() => messageRow(app, /page \d/).allTextContents())
      .toEqual(pages.map(([name]) => expect.stringContaining(name)));
  }

  const sentBefore = payloadsOf(server).length;
  const redoOf = (text: string) => messageRow(anna, text).locator('.js-repeat-send');

  await setNetwork(server, anna, false);
  await send(anna, 'Written on the train');
  await openChat(anna, veraName);
  await untilReload(anna, () => setNetwork(server, anna, true));
  await chatRow(anna, benName).getByText('Written on the train').waitFor();
  await openChat(anna, benName);
  await redoOf('Written on the train').click();
  await ben.sees('Written on the train');

  // The server receives this event but leaves it without an answer, so the row stays at "Sending"
  // until the page gives up.
  server.knobs.swallowNext('sendMessage');
  // Only timers that are made after this follow the clock. The page's age begins anew with it, so no reload waits for that.
  await anna.page.clock.install();
  await send(anna, 'Are you there?');
  await messageRow(anna, 'Are you there?').getByRole('img', { name: 'Sending' }).waitFor();
  // Timers due within 15 seconds fire now, and the row offers "Redo" without a real wait. The
  // reload that follows shows that the failed text is kept.
  await anna.page.clock.fastForward(15_000);
  await redoOf('Are you there?').waitFor();
  await anna.page.reload();
  await openChat(anna, benName);
  await redoOf('Are you there?').click();
  await ben.sees('Are you there?');

  await redoOf('Are you there?').waitFor({ state: 'detached' });
  for (const app of [anna, ben]) expect(await messageRow(app, /the train|you there/).count()).toBe(2);
  // One event is the train text, whose first try never left the program. The other two are the
  // swallowed question and its repetition.
  expect(payloadsOf(server)).toHaveLength(sentBefore + 3);
});

test('on a line that has died unnoticed, what Anna deletes for everyone goes from Ben, too, and what she forwards waits for "Redo"', async ({
  launch,
  server,
}) => {
  // Anna's program reaches the server through this line and Ben's goes there directly, so cutting
  // it leaves Ben connected.
  const line = await OwnLine.open(server);
  // Registered at once, so that the line is closed even if a later step fails.
  onTestFinished(() => line.close());
  const [annas, bens, vera] = server.accounts;
  const texts = ['The old plan', 'The older plan'];
  for (const text of texts) server.knobs.write(annas.id, bens.id, text);
  const enter = async (account: Account, chatName: string, address: string) => {
    const app = await (await launch({ settings: { APP_SERVER_ADDRESS: address } })).signIn(account);
    await openChat(app, chatName);
    return app;
  };
  const [anna, ben] = await Promise.all([
    enter(annas, bens.name, line.address),
    enter(bens, annas.name, server.address),
  ]);
  await expect.poll(() => server.record.connections.filter(({ userId }) => userId)).toHaveLength(2);

  // In the first round Anna's program keeps running while the line is cut and restored. In the
  // second it is quit before the line returns, so the deletion must outlive the program.
  for (const [index, text] of texts.entries()) {
    line.isDead = true;
    await beginWithMessage(anna, text, 'Delete');
    await anna.button('Yes, for everyone').click();
    await anna.button('Yes, for everyone').waitFor({ state: 'detached' });
    line.cut();
    if (index === 1) await anna.quit();
    line.restore();
    if (index === 1) await anna.start();
    await messageRow(ben, text).waitFor({ state: 'detached' });
  }

  for (const text of ['One', 'Two']) server.knobs.write(vera.id, annas.id, text);
  await openChat(anna, vera.name);
  // The line dies before the messages are forwarded, so both copies stay at "Sending" until it is
  // cut.
  line.isDead = true;
  for (const text of ['One', 'Two']) await messageRow(anna, text).click({ position: { x: 2, y: 8 } });
  await anna.button('Forward').first().click();
  await chatRow(anna, bens.name).click();
  await send(anna);
  const copies = () => messageRow(anna, /One|Two/);
  await expect.poll(() => copies().getByRole('img', { name: 'Sending' }).count()).toBe(2);
  line.cut();
  await anna.quit();
  line.restore();
  await anna.start();
  await openChat(anna, bens.name);
  for (const text of ['One', 'Two']) {
    await messageRow(anna, text).locator('.js-repeat-send').click({ timeout: 30_000 });
    await messageRow(ben, text).waitFor();
  }
  // First both copies must have an id without the leading underscore. Then they are counted
  // whatever their id, so a leftover beside a sent copy would show.
  await expect.poll(() => copies().and(anna.page.locator(':not([id^="_"])')).count()).toBe(2);
  expect([await copies().count(), await messageRow(ben, /One|Two/).count()]).toEqual([2, 2]);
});
