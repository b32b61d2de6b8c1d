/*
 * Plays out conversations with media in running windows of the program and checks what the other
 * side can do with them. The local server's knobs prepare the chats before a window opens them,
 * and later change them behind its back. The first test sends files from one window and plays,
 * views, saves and deletes them in another. The second opens pinned media from the drawer with a
 * Russian interface, and the third measures on screenshots whether zooming brings out fine detail.
 * The steps build on each other, since saved files, open viewers and positions such as "2 of 2"
 * carry over.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { PNG } from 'pngjs';
import { LANGUAGES } from '../../app/shared/records';
import { expect, type RunningApp, test } from '../support';
import { attach, fileOf } from '../support/attaching';
import { chatRow, openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { saveWithoutAsking } from '../support/saveWithoutAsking';
import { messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

/**
 * Spaces, Cyrillic letters, "%" and "#" all need escaping in an address, so a slip there would
 * show as a different name in the download folder.
 */
const REPORT = 'Отчёт 100% #1.pdf';

const sample = (app: RunningApp, name: string) => fileOf(app, name, readFileSync(`local-server/samples/media/${name}`));
/**
 * Knows the English labels only, which is why the Russian test finds its viewer by role alone.
 */
const viewerOf = (app: RunningApp) => app.page.getByRole('dialog', { name: /^(Photo|Video)$/ });

test('what Anna attaches, Ben sees, saves, hears and views', async ({ launch, server }) => {
  const [annasAccount, bensAccount, verasAccount] = server.accounts;
  const { roomID } = server.knobs.write(annasAccount.id, bensAccount.id, 'Good morning');
  // The 60 lines that follow push this photo far up the history. The viewer must still count it,
  // as "Photo 1 of 2" beside the later lake.jpg.
  server.knobs.sendSample(annasAccount.id, roomID, 'tinyPhoto');
  for (let line = 0; line < 60; line++) server.knobs.write(bensAccount.id, roomID, `Line ${line}`);
  server.knobs.write(verasAccount.id, bensAccount.id, 'Lunch?');
  // A chat with unread messages opens at the first of them, so both sides are marked as read to
  // start at the newest ones.
  for (const { id } of [annasAccount, bensAccount]) server.knobs.read(id, roomID);
  const signIn = async (account: typeof annasAccount) => (await launch()).signIn(account);
  const [anna, ben] = await Promise.all([signIn(annasAccount), signIn(bensAccount)]);
  await Promise.all([openChat(anna, bensAccount.name), openChat(ben, annasAccount.name)]);
  const attachments = [
    fileOf(anna, REPORT, Buffer.from('Figures')),
    ...['waltz.mp3', 'flight.mp4', 'lake.jpg'].map((name) => sample(anna, name)),
  ];
  // One file at a time, each awaited in Ben's window, keeps the order fixed. The captions follow
  // the index: 0 is the report, 1 the waltz, 2 the video and 3 lake.jpg, which is deleted at the
  // end through "Attachment 3".
  for (const [index, file] of attachments.entries()) {
    await attach(anna, file);
    await send(anna, `Attachment ${index}`);
    await messageRow(ben, `Attachment ${index}`).waitFor();
  }

  const folder = await saveWithoutAsking(ben);
  await messageRow(ben, REPORT).getByRole('link', { name: 'Download' }).click();
  // Comparing the whole folder, and not just looking for the name, also rules out a second copy or
  // a leftover partial file.
  await expect.poll(() => readdirSync(folder)).toEqual([REPORT]);
  expect(await ben.inHost(({ desktop }) => desktop.opened)).toEqual([]);

  const player = ben.page.getByRole('region', { name: 'Audio player' });
  const playWaltz = async () => {
    await messageRow(ben, /waltz.mp3\s+00:12/)
      .getByRole('button', { name: 'Play', exact: true })
      .click();
    // The Pause button stands for sound that is really running, so the callers may go on from
    // here.
    await player.getByRole('button', { name: 'Pause' }).waitFor();
  };
  await playWaltz();
  // Changing the chat must not stop the player. It has to stay on the page until it is closed by
  // hand.
  await openChat(ben, verasAccount.name);
  await player.getByText('waltz.mp3').waitFor();
  await player.getByRole('button', { name: 'Close the player' }).click();
  await player.waitFor({ state: 'detached' });
  await openChat(ben, annasAccount.name);

  // The waltz runs again so that the video has something to interrupt: once the video plays, the
  // audio player must offer Play instead of Pause.
  await playWaltz();
  await historyOf(ben).getByRole('link', { name: 'Video flight.mp4' }).click();
  // A time above 0 shows that the video is decoded and running. The fallback to 0 covers the
  // moment before the element exists.
  await ben.page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await player.getByRole('button', { name: 'Play', exact: true }).waitFor();
  await ben.page.keyboard.press('Escape');
  await viewerOf(ben).waitFor({ state: 'detached' });
  // Escape was meant for the viewer, so the chat behind it must still be the selected one.
  expect(await chatRow(ben, annasAccount.name).getAttribute('aria-current')).not.toBeNull();

  const openPhoto = () => historyOf(ben).getByRole('link', { name: 'Photo lake.jpg' }).first().click();
  await openPhoto();
  await ben.sees('Photo 2 of 2');
  await viewerOf(ben).getByRole('link', { name: 'Download' }).click();
  await expect.poll(() => readdirSync(folder)).toContain('lake.jpg');
  await ben.page.keyboard.press('ArrowLeft');
  await ben.sees('Photo 1 of 2');
  await ben.button('Reply to message').click();
  await ben.page.locator('.dialog-keyboard .media-quote').getByText('Photo').waitFor();
  // Replying from the viewer has to leave the cursor in the message field, ready for typing.
  await expect.poll(() => messageField(ben).evaluate((field) => field === document.activeElement)).toBe(true);
  await ben.page.keyboard.press('Escape');

  await openPhoto();
  await ben.page.keyboard.press('ArrowLeft');
  await ben.sees('Photo 1 of 2');
  await viewerOf(ben).getByRole('button', { name: 'Delete' }).click();
  await expect.poll(() => ben.page.getByRole('dialog').count()).toBe(1);
  await ben.page.keyboard.press('Escape');

  await openPhoto();
  await ben.sees('Photo 2 of 2');
  // A photo that arrives while the viewer is open raises the total from 2 to 3 but must not move
  // Ben from his place.
  await attach(anna, sample(anna, 'cover.jpg'));
  await send(anna);
  await ben.sees('Photo 2 of 3');
  // A row's id attribute is the message's id, and the event takes a list of them. Deleting the
  // very photo that Ben is looking at has to close his viewer.
  const messageID = [await messageRow(anna, 'Attachment 3').getAttribute('id')];
  server.knobs.emitAs(annasAccount.id, 'deleteMessage', { messageID, delForAll: true });
  await viewerOf(ben).waitFor({ state: 'detached' });
});

test('pinned media open from the drawer, in Russian; Escape closes the viewer alone', async ({ launch, server }) => {
  const [account, partner] = server.accounts;
  const { roomID } = server.knobs.write(partner.id, account.id, 'Look');
  const photo = server.knobs.sendSample(partner.id, roomID, 'photo');
  const video = server.knobs.sendSample(partner.id, roomID, 'video', 'Ролик #1.webm');
  server.knobs.sendSample(partner.id, roomID, 'video', 'Newer.webm');
  // Newer.webm stays unpinned, yet the viewer says "1 из 2" for videos: it counts those of the
  // chat, not those of the drawer.
  server.knobs.pin(account.id, [photo._id, video._id]);
  const anna = await (await launch({ settings: { APP_LANGUAGE: LANGUAGES[0] } })).signIn(account);
  const { page } = anna;
  const [drawer, viewer] = [page.locator('.pinned-drawer'), page.getByRole('dialog')];
  const folder = await saveWithoutAsking(anna);
  await openChat(anna, partner.name);
  await anna.button('Все закрепленные сообщения').click();

  await drawer.getByRole('button', { name: 'Ролик #1' }).click();
  await anna.sees('Видео 1 из 2');
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await viewer.locator('media-controller').hover();
  await viewer.getByRole('button', { name: 'во весь экран' }).click();
  // The search goes through descendants, so it is a container around the video that must fill the
  // screen, not the bare video element.
  await page.waitForFunction(() => document.fullscreenElement?.querySelector('video'));
  await viewer.locator('media-controller').hover();
  await viewer.getByRole('button', { name: 'выйти из полноэкранного режима' }).click();
  await page.waitForFunction(() => !document.fullscreenElement);
  await viewer.getByRole('link', { name: 'Скачать' }).click();
  await expect.poll(() => readdirSync(folder)).toEqual(['Ролик #1.webm']);
  await page.keyboard.press('Escape');
  // The drawer has to outlive this Escape, as the next click is made in it. Only the later Escape,
  // with no viewer open, closes the drawer, and the chat stays selected even then.
  await viewer.waitFor({ state: 'detached' });

  await drawer.getByRole('button', { name: 'lake' }).click();
  await anna.sees('Фото 1 из 1');
  await viewer.getByRole('link', { name: 'Скачать' }).click();
  await expect.poll(() => readdirSync(folder)).toContain('lake.jpg');
  await page.keyboard.press('Escape');
  await viewer.waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'detached' });
  expect(await chatRow(anna, partner.name).getAttribute('aria-current')).not.toBeNull();
  expect(await anna.inHost(({ desktop }) => desktop.opened)).toEqual([]);
});

/** Black and white lines of its smallest unit, of which a coarse picture makes an even grey. */
const planOf = (size: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1600 400" ${size}><rect width="1600" height="400" fill="#fff"/>
    <path d="M0 200h1600" stroke="#000" stroke-width="400" stroke-dasharray="1"/></svg>`;

// The plan is 1600 units wide with stripes of one unit. In a frame 300 pixels wide more than five
// units share a pixel and blur to grey, so only a picture drawn anew at a larger scale shows black
// and white.
test('the smallest parts of a plan can be told apart in both viewers', async ({ anna, server }) => {
  const [account, partner] = server.accounts;
  const { knobs } = server;
  const { roomID } = knobs.write(partner.id, account.id, 'Look');
  const mimeType = 'image/svg+xml';
  // The second plan has no width or height, which leaves just its viewBox to tell the proportions.
  const plans = Object.entries({ 'sized.svg': 'width="1600" height="400"', 'of any size.svg': '' });
  const messages = plans.map(([originalName, size]) => {
    const { name } = knobs.addFile(originalName, planOf(size), mimeType);
    const thumb = { name, frame: { width: 300, height: 75 } };
    return knobs.writeUnchecked(partner.id, roomID, '', {
      type: 2,
      file: { file: { name, mimeType, originalName }, thumb },
    });
  });
  knobs.pin(
    account.id,
    messages.map(({ _id }) => _id),
  );

  const { page } = anna;
  // Each call zooms one step further and returns the spread between the lightest and darkest
  // pixel: near 0 for even grey, up to 255 for clear stripes. Polling it therefore keeps zooming
  // until the stripes part.
  const zoomInAndCompare = async () => {
    await page.mouse.move(640, 340);
    await page.mouse.wheel(0, -100);
    // The strip covers x 600 to 680 and y 330 to 350, so the pointer at 640, 340 lies in its
    // middle.
    const { data } = PNG.sync.read(await page.screenshot({ clip: { x: 600, y: 330, width: 80, height: 20 } }));
    // Pixels come as four bytes, red, green, blue and alpha. Red alone is enough for a picture
    // without colour.
    const shades = data.filter((_value, index) => index % 4 === 0);
    return Math.max(...shades) - Math.min(...shades);
  };
  const canBeRead = async () => {
    await page.locator('.media-gallery__image').waitFor();
    await expect.poll(zoomInAndCompare, { timeout: 20_000 }).toBeGreaterThan(200);
    await page.keyboard.press('Escape');
    await viewerOf(anna).waitFor({ state: 'detached' });
  };
  await openChat(anna, partner.name);
  for (const [name] of plans) {
    await historyOf(anna)
      .getByRole('link', { name: `Photo ${name}` })
      .click();
    await canBeRead();
  }
  await anna.button('All pinned messages').click();
  for (const [name] of plans) {
    await page
      .locator('.pinned-drawer')
      .getByRole('button', { name: `Photo ${name}` })
      .click();
    await canBeRead();
  }
});
