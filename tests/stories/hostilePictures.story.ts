import type { Locator, Page } from 'playwright';
import { PNG } from 'pngjs';
import { blankPicture } from '../../app/shared/testing/blankPicture';
import { disguisedPicture } from '../../app/shared/testing/disguisedPicture';
import { movingPicture } from '../../app/shared/testing/movingPicture';
import { slowPicture } from '../../app/shared/testing/slowPicture';
import type { Account, LocalServer } from '../../local-server';
import { ok } from '../../local-server/core';
import type { Written } from '../../local-server/messages/content';
import { storeAvatar } from '../../local-server/people/avatars';
import { updateUser } from '../../local-server/people/updateUser';
import { expect, type RunningApp, test } from '../support';
import { attachmentRows, fileOf, pickFiles } from '../support/attaching';
import { reactToCall } from '../support/calls';
import { chatRow, openChat } from '../support/chats';
import { historyOf, messageRow, scrollUpTo } from '../support/history';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';
const PREVIEWED = 'https://example.com/trap';
const TRAP_PATH = '/api/v2/file/webdav/files/trap';

/** Each level shows the one before ten times. */
const levels = Array.from({ length: 20 }, (_, level) => {
  const content = level ? `<use href="#l${level - 1}"/>`.repeat(10) : '<path d="M0 0h9v9z"/>';
  return `<g id="l${level}">${content}</g>`;
});

const DRAWING = {
  type: 'image/svg+xml',
  content: Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${levels.join('')}</svg>`),
};

/** So many lines that endless dashes are too much for any machine: a fast one paints fifty in three seconds. */
function drawLines(attribute: string, more = ''): Trap {
  const lines = `<g stroke="red" ${attribute}>${'<path d="M0 9h99"/>'.repeat(1000)}${more}</g>`;
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300">${lines}</svg>`;
  return { type: 'image/svg+xml', content: Buffer.from(drawing) };
}

interface Trap {
  type: string;
  content: Buffer;
  /** It does no harm once it is kept from what it waits for. */
  isShown?: boolean;
}

/** No sound server would take most of them. Of a still larger picture the engine reads nothing by itself. */
const TRAPS: Record<string, Trap> = {
  'a picture of 484 megapixels': { type: 'image/gif', content: Buffer.from(blankPicture(22_000, 22_000)) },
  'a drawing with 200 references': DRAWING,
  'a drawing of endless dashes': drawLines('stroke-dasharray=".0001"'),
  'a drawing that gets endless dashes in small and after a while': {
    ...drawLines(
      '',
      `<style>@media (max-width: 250px) { path { stroke-dasharray: .0001 } }</style>
      <set attributeName="stroke-dasharray" to=".0001" begin="4s"/>`,
    ),
    isShown: true,
  },
  'a photo in 2,000 layers': { type: 'image/jpeg', content: Buffer.from(slowPicture(7992, 2000)), isShown: true },
  'a photo of 400 megapixels that claims to be a small one': {
    type: 'image/jpeg',
    content: Buffer.from(disguisedPicture(slowPicture(20_000, 1200), 20_000, 200)),
  },
  'a moving picture of 64 megapixels': {
    type: 'image/gif',
    content: Buffer.from(movingPicture(8000, 8000)),
    isShown: true,
  },
};

function giveAvatar({ state }: LocalServer, { id }: Account, { type: mimeType, content }: Trap): void {
  const user = state.users.get(id);
  const picture = { mimeType, base64: content.toString('base64') };
  if (user) state.store.change(() => updateUser(state, user, { avatar: storeAvatar(state, picture) }));
}

/** The same picture in every place that a message has for one. */
function messagesWith(
  { knobs }: LocalServer,
  { type: mimeType, content }: Trap,
  id = 'trap',
): Record<string, Partial<Written>> {
  const { name, path } = knobs.addFile(id, content, mimeType);
  const inside = `data:${mimeType};base64,${content.toString('base64')}`;
  const frame = { width: 200, height: 100 };
  const file = { name, mimeType, originalName: 'trap.png' };
  const video = { name: 'webdav/files/none', mimeType: 'video/mp4', originalName: 'trap.mp4' };
  return {
    photo: { type: 2, file: { file, thumb: { name, frame } } },
    'photo inside the record': { type: 2, file: { file, thumb: { name: inside, frame } } },
    'moving picture': { type: 2, file: { file: { ...file, originalName: 'trap.gif' } } },
    video: { type: 2, file: { file: video, metaData: { videoPreviewUri: name, frame } } },
    'video with a still inside the record': {
      type: 2,
      file: { file: video, metaData: { videoPreviewUri: inside, frame } },
    },
    sticker: { type: 5, message: path },
    'sticker inside the record': { type: 5, message: inside },
  };
}

/** A page that paints one of the traps has no next frame for half a minute and more. */
async function answers(page: Page): Promise<void> {
  const frameMs = () =>
    page.evaluate(async () => {
      const start = performance.now();
      await new Promise(requestAnimationFrame);
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    });
  await expect.poll(frameMs, { timeout: 10_000 }).toBeLessThan(1000);
}

async function look(anna: RunningApp, { accounts, knobs }: LocalServer, captions: string[], isLost: boolean) {
  const [annas, bens] = accounts;
  await openChat(anna, bens.name);
  await answers(anna.page);
  await openChat(anna, GROUP);
  await messageRow(anna, 'A trap').waitFor();
  await answers(anna.page);
  for (const caption of captions.toReversed()) {
    await scrollUpTo(anna, caption);
    await answers(anna.page);
  }

  await historyOf(anna).getByRole('link', { name: 'Photo trap.png' }).first().click();
  if (isLost) await anna.sees('Failed to load image');
  else await anna.page.locator('.media-gallery__image').waitFor({ state: 'attached' });
  await answers(anna.page);
  await anna.page.keyboard.press('Escape');
  await historyOf(anna).getByRole('link', { name: 'Video trap.mp4' }).first().click();
  await anna.page.locator('video').waitFor({ state: 'attached' });
  await answers(anna.page);
  await anna.page.keyboard.press('Escape');

  knobs.ringAs(bens.id, annas.id);
  await answers(await anna.window('call-request'));
  await reactToCall(anna, 'Decline');
  await answers(anna.page);
}

test.for(Object.entries(TRAPS))(
  '%s stops nobody, wherever it is put, and not after a restart',
  async ([, trap], { anna, server }) => {
    const [annas, bens] = server.accounts;
    const { knobs, record } = server;
    const room = `3-${server.roomId}`;
    await expect.poll(() => record.events.map(({ name }) => name)).toContain('login');

    giveAvatar(server, bens, trap);
    await anna.hideWindow();
    knobs.write(bens.id, annas.id, 'Hello');
    const lastNotice = () => anna.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body);
    await expect.poll(lastNotice, { timeout: 10_000 }).toBe('Hello');
    await anna.lookAtWindow();
    await chatRow(anna, bens.name).waitFor();
    await answers(anna.page);

    const messages = Object.entries(messagesWith(server, trap));
    const sent = messages.map(([caption, message]) => knobs.writeUnchecked(bens.id, room, caption, message));
    knobs.pin(bens.id, [sent[0]?._id ?? '']);
    const preview = {
      success: true,
      ogTitle: 'A trap',
      ogDescription: 'Come closer',
      ogImage: [{ url: server.address + TRAP_PATH }],
    };
    knobs.answerWith({ path: '/link-preview/', method: 'GET', times: 20, ...ok(preview) });
    knobs.write(bens.id, room, `A preview: ${PREVIEWED}`);
    knobs.write(bens.id, room, 'The last one');
    knobs.read(annas.id, room);

    const captions = messages.flatMap(([caption, { type }]) => (type === 5 ? [] : caption));
    const isLost = !trap.isShown;
    await look(anna, server, captions, isLost);
    expect(record.requests.map(({ path }) => path)).toContain(TRAP_PATH);
    await anna.restart();
    await look(anna, server, captions, isLost);
  },
);

test('a slow photo behind a vast one is lost also when both come while the window is hidden', async ({
  anna,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const { knobs } = server;
  const { roomID } = knobs.write(bens.id, annas.id, 'Look');
  await openChat(anna, bens.name);
  await anna.hideWindow();
  const send = (name: string, type: string, content: Uint8Array) => {
    const { file } = messagesWith(server, { type, content: Buffer.from(content) }, name).photo ?? {};
    knobs.writeUnchecked(bens.id, roomID, name, { type: 2, file });
    return historyOf(anna).locator(`img[src$="/${name}"]`);
  };
  const vast = send('vast', 'image/gif', blankPicture(8000, 8000));
  const slow = send('slow', 'image/jpeg', slowPicture(2000, 30_000));
  const widthOf = (picture: Locator) => picture.evaluateAll(([image]) => (image as HTMLImageElement)?.naturalWidth);
  await expect.poll(() => widthOf(slow)).toBe(2000);
  // Longer than the page asks for room: what it asks while it is hidden must not count.
  await anna.page.evaluate(async () => {
    for (let wait = 0; wait < 60; wait++) await new Promise((resolve) => setTimeout(resolve, 10));
  });
  await anna.lookAtWindow();
  await expect.poll(() => slow.count()).toBe(0);
  expect(await widthOf(vast)).toBe(8000);
});

test('a moving avatar stands still, and a moving picture in a message moves beside it', async ({ anna, server }) => {
  const [annas, bens] = server.accounts;
  const { knobs } = server;
  const moving = { type: 'image/gif', content: Buffer.from(movingPicture(1, 1, 300)) };
  giveAvatar(server, bens, moving);
  const { name } = knobs.addFile('blink', moving.content, moving.type);
  const file = { name, mimeType: moving.type, originalName: 'blink.gif' };
  knobs.writeUnchecked(bens.id, knobs.write(bens.id, annas.id, 'Look').roomID, 'It blinks', {
    type: 2,
    file: { file },
  });
  await openChat(anna, bens.name);

  /** How many looks differ from the one before. That edges are not always painted quite alike is no motion. */
  const changes = async (picture: Locator) => {
    const looks: Buffer[] = [];
    for (let look = 0; look < 10; look++) looks.push(PNG.sync.read(await picture.screenshot()).data);
    const differ = (one: Buffer, other: Buffer) => one.some((value, at) => Math.abs(value - (other[at] ?? 0)) > 15);
    return looks.filter((look, index) => differ(look, looks[index - 1] ?? look)).length;
  };
  await expect.poll(() => changes(messageRow(anna, 'It blinks').locator('img').first())).toBeGreaterThan(0);
  await expect.poll(() => changes(chatRow(anna, bens.name).locator('img'))).toBe(0);
});

test('a drawing that would stop the page can be attached like any file, and is still there after a restart', async ({
  anna,
}) => {
  await openChat(anna, GROUP);
  const harmless = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><style/><path d="M0 0h9v9z"/></svg>';
  const traps = [DRAWING, drawLines('stroke-dasharray=".0001"')].map(({ content }, index) =>
    fileOf(anna, `trap${index}.svg`, content),
  );
  await pickFiles(anna, fileOf(anna, 'logo.svg', harmless), ...traps);
  const rows = () => attachmentRows(anna);
  const look = async () => {
    await rows().filter({ hasText: 'trap1.svg' }).waitFor();
    await answers(anna.page);
    await expect.poll(() => rows().locator('img').count()).toBe(1);
  };
  await look();
  await anna.restart();
  await openChat(anna, GROUP);
  await look();
});
