/*
 * Draws message rows in a real browser against a test server and checks what the user sees and can
 * do: texts, pictures, links, players, cards and the menu. Most tests pass raw records to show,
 * which waits for the rows and returns their bubbles in order. Pictures are lost by having the
 * server drop requests, and come back after a reconnect event on the bus. Stores and the bus
 * outlive a single test, so what a test starts there is handed to the stage to be stopped.
 */
import { page } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { queryClient } from '../../../connection/query';
import { AvailabilityFeaturesStore, type ServerInfo } from '../../../connection/system';
import { APP_EVENTS, channel } from '../../../core/bus';
import { askAgainForLostPictures } from '../../../core/connectivity';
import { injector } from '../../../core/injector';
import { linkPreviewServices } from '../../../link-previews';
import { SoundPlayerStore } from '../../../media';
import { heardOnBus, mediaStageEachTest } from '../../../media/testing/mediaStage';
import { MessageUnpinModalStore } from '../../../message-actions';
import { ActiveChatStore } from '../../../records/chats';
import { MESSAGE_TYPE, type MessageModel, messageQueries, safeParseMessage } from '../../../records/messages';
import {
  CARD,
  DOCUMENT,
  FORWARDED,
  idAt,
  messageAt,
  person,
  quoting,
  saying,
  withFile,
} from '../../../records/messages/messages.fixture';
import { recordCalls } from '../../../testing';
import { Rows } from '../../messages.fixture';
import { GROUP, SampleList, type SampleListProps } from '../list.fixture';

const stage = mediaStageEachTest();
/**
 * Read as markup, this would put an image with the source "x" into the page, which is what the
 * first test looks for.
 */
const TRAP = '<img src=x onerror=alert(1)>';
const bubbles = () => [...stage.page.querySelectorAll('article')];
const button = (name: string) => page.getByRole('button', { name, exact: true });

/**
 * Records go through safeParseMessage, so a broken one becomes a row as well. The list is virtual
 * and draws just the rows near the visible part: with too many records the count would never be
 * reached, and the wait would fail.
 */
async function show(records: unknown[], props?: Partial<SampleListProps>): Promise<HTMLElement[]> {
  AvailabilityFeaturesStore.getState().init({ version: '1.10.4' } as ServerInfo);
  stage.page.style.display = 'block';
  stage.render(<SampleList messages={records.map(safeParseMessage)} {...props} />);
  await expect.poll(bubbles).toHaveLength(records.length);
  return bubbles();
}

test('markup stays text wherever it stands, and a bad record costs only its row', async () => {
  const user = { ...person('ben'), name: TRAP };
  // Fields of a record, and the text its row must contain. One entity starts at 20,000 in a text
  // of 16,000 characters, beyond its end, and the text must still come out whole.
  const cases: [object, string][] = [
    [{ user }, TRAP],
    [{ message: TRAP }, TRAP],
    [withFile('application/pdf', {}, { originalName: TRAP }), TRAP],
    [{ type: MESSAGE_TYPE.CONTACT, message: CARD.replace('Vera Lind', TRAP) }, TRAP],
    [{ type: MESSAGE_TYPE.NERLODOCUMENT, nerloDocument: { ...DOCUMENT, name: TRAP } }, TRAP],
    [quoting(messageAt(0, { message: TRAP })), TRAP],
    [{ ...FORWARDED, forwardFromUser: user }, `Forwarded from: ${TRAP}`],
    [{ message: 'w'.repeat(16_000), entities: [{ type: 8, offset: 20_000, length: 5 }] }, 'w'.repeat(16_000)],
    [{ senderType: 3, repliedMessageId: null }, 'Deleted message'],
    [quoting(messageAt(0, { type: 99 })), 'This message is not supported'],
    [quoting(messageAt(0, withFile('audio/ogg'))), 'Name of benAudio'],
    [{ type: 99 }, 'This message is not supported'],
    [{ user: undefined, created: undefined }, 'Failed to load message'],
  ];
  // Numbering starts at 1 because the quoted messages use 0.
  const shown = await show(cases.map(([fields], index) => messageAt(index + 1, fields)));
  for (const [index, [, text]] of cases.entries()) expect(shown[index]?.textContent).toContain(text);
  // An exact match: a record without user and date shows this text and nothing else, no name or
  // time.
  expect(shown.at(-1)?.textContent).toBe('Failed to load message');
  expect(stage.page.querySelector('img[src="x"]')).toBeNull();
  // A word of 16,000 letters has no place to break. If it were not wrapped, the content would be
  // wider than the list.
  const list = document.getElementById('message-list') as HTMLElement;
  expect(list.scrollWidth).toBe(list.clientWidth);
});

test('names, quotes, chips and the arrow ask the screen; only the first of a run is named', async () => {
  const context = { openUserProfile: vi.fn(), onGoToMessage: vi.fn(), toggleMessageReaction: vi.fn() };
  const reactions = [{ id: 'up', type: 'emoji', emoji: '👍', path: null, count: 2, myReaction: true }];
  const quoted = messageAt(0, { userID: 'vera' });
  // The first two are from Ben and form a run; the third is from Anna, the active user.
  const [, second] = await show(
    [messageAt(1, quoting(quoted)), messageAt(2, { reactions, seenByCount: 1 }), messageAt(3, { userID: 'anna' })],
    { context },
  );
  // A click needs exactly one match, so this also shows that Ben's second message does not repeat
  // his name. Of the three, his alone opens a profile: Anna's is the user's own, and Vera's stands
  // in the quote and leads to the quoted message.
  for (const id of ['ben', 'anna', 'vera']) await page.getByText(`Name of ${id}`).click();
  await button('👍 2').click();
  // The arrow stands beside the bubble, as a direct child of the row. The chip is a button too,
  // but deeper inside.
  second?.closest('.message')?.querySelector<HTMLElement>(':scope > button')?.click();

  expect(context.openUserProfile.mock.calls).toEqual([['ben']]);
  expect(context.onGoToMessage.mock.calls).toEqual([[quoted._id], [idAt(2)]]);
  expect(context.toggleMessageReaction.mock.calls).toEqual([[true, 'up', idAt(2)]]);
  // The second message has been seen, but it is incoming, and the sign belongs to outgoing ones.
  expect(page.getByRole('img', { name: 'Read' }).query()).toBeNull();
});

test("the server's picture comes into the room kept for it, a missing one gives way, and the link saves the file", async () => {
  const [sent] = await stage.receive('photo', 'The lake');
  const { originMessage } = await queryClient.fetchQuery(messageQueries.singleMessageQuery(sent?._id ?? ''));
  // A thumb whose name the server does not know, so its request fails.
  const missing = withFile('image/png', {
    thumb: { id: 't', name: 'webdav/files/none', size: 1, mimeType: 'image/png', originalName: 'a' },
  });
  const shown = await show([originMessage, messageAt(1, missing)]);
  const heights = () => shown.map((bubble) => bubble.offsetHeight);
  // Taken before the pictures settle and compared once one has loaded and the other has given way.
  // Equal heights mean that neither moved the rows.
  const before = heights();

  await expect.poll(() => shown[0]?.querySelector<HTMLImageElement>('[alt="message-img"]')?.naturalWidth).toBeTruthy();
  await expect.poll(() => shown[1]?.querySelector('.ui-kit-icon__fallback-icon')).toBeTruthy();
  expect(heights()).toEqual(before);
  const address = shown[0]?.querySelector('a[download]')?.getAttribute('href');
  expect(address).toBe(`${stage.server.address}/api/v2/file/${sent?.file?.file?.name}##isfile##lake.jpg`);
});

test('maps and photos that were lost come when the line is back, also of a place without an address', async () => {
  // The call starts the listening and returns what ends it, which the stage runs at the close.
  stage.onClose(askAgainForLostPictures());
  const { knobs } = stage.server;
  // An empty message is a place without an address.
  const place = messageAt(0, { type: MESSAGE_TYPE.LOCATION, location: { lat: 52.5, lng: 13.4 }, message: '' });
  const [photo] = await stage.receive('photo', 'The lake');
  // Twice, because the same place is drawn in the list and again through Rows. With one drop, one
  // of the two maps would load at once.
  await knobs.dropRequest({ path: '/600x300@2x', times: 2 });
  await knobs.dropRequest({ path: `/${photo?.file?.thumb?.name}` });
  const rows = new Rows(stage.page);
  stage.onClose(() => rows.clear());
  const bubbles = [...(await show([place, photo])), rows.show(place).el];
  const pictures = () =>
    bubbles.map((bubble) => {
      const picture = bubble.querySelector<HTMLImageElement>('a > img, [alt="message-img"]');
      // A picture can be loaded and still transparent, so both its natural width and its
      // visibility count.
      return Boolean(
        picture?.naturalWidth && picture.checkVisibility({ visibilityProperty: true, opacityProperty: true }),
      );
    });
  const fallbacks = () => stage.page.querySelectorAll('.ui-kit-icon__fallback-icon').length;
  // Two fallbacks for the two rows of the list. The map drawn by Rows has none and is left
  // transparent, which the next check covers.
  await expect.poll(fallbacks).toBe(2);
  await expect.poll(() => rows.views[0]?.$('img').css('opacity')).toBe('0');
  expect(pictures()).toEqual([false, false, false]);

  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(pictures).toEqual([true, true, true]);
  expect(fallbacks()).toBe(0);
});

test('a linked photo that was lost takes no room, and comes when the line is back', async () => {
  stage.onClose(askAgainForLostPictures());
  injector.register(linkPreviewServices);
  const { knobs, requests } = stage.server;
  const pictures = ['/previews/hills', '/previews/film'];
  // Dropped once each, so the first request fails and the second is answered.
  for (const path of pictures) await knobs.dropRequest({ path });
  const rows = new Rows(stage.page);
  stage.onClose(() => rows.clear());
  const [bubble] = await show([messageAt(0, saying('https://example.com/photos/hills'))]);
  const { el } = rows.show(messageAt(1, saying('https://example.com/films/paper')));
  // The two drawings hide a lost photo differently: the list has no such element, hence undefined,
  // while Rows keeps it at height 0.
  const heights = () => [bubble, el].map((row) => row?.querySelector<HTMLElement>('.link-card__photo')?.offsetHeight);
  // Waits for both requests. Before them the heights would be empty just because nothing had been
  // asked for.
  for (const path of pictures) await expect.poll(() => requests(path)).toHaveLength(1);
  await expect.poll(heights).toEqual([undefined, 0]);

  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(heights).toEqual([180, 180]);
  // One lost request and one repeated: the reconnect must not ask more often than needed.
  for (const path of pictures) expect(await requests(path)).toHaveLength(2);
});

test('a picture too tall for its bubble fills it, instead of standing there as a thread', async () => {
  const [tall, wide] = await show([
    ...(await stage.receive('screenshot', 'a')),
    ...(await stage.receive('photo', 'b')),
  ]);
  // With "cover" the picture fills its box and loses its edges; with "scale-down" it is shown
  // whole and not enlarged.
  const fitOf = (bubble?: Element) => {
    const picture = bubble?.querySelector('[alt="message-img"]');
    return picture && getComputedStyle(picture).objectFit;
  };
  await expect.poll(() => [fitOf(tall), fitOf(wide)]).toEqual(['cover', 'scale-down']);
});

test.each([
  ['photo', 'Photo 1 of 1'],
  ['video', 'Video 1 of 1'],
] as const)('a click on a %s opens its viewer', async (kind, counter) => {
  await show(await stage.receive(kind, 'The lake'));
  await page.getByRole('button', { name: /^(Photo|Video) / }).click();
  await expect.element(page.getByText(counter)).toBeVisible();
});

test('a safe chat has no download links', async () => {
  const records = [...(await stage.receive('photo', 'a.png')), messageAt(1, withFile('application/pdf'))];
  await show(records, { chat: { ...GROUP, room: { safeChat: 1 } } });
  // Shows first that the file's row is there, since a missing row would have no link either.
  expect(page.getByText('Plan.bin').query()).not.toBeNull();
  expect(stage.page.querySelector('a[download]')).toBeNull();
});

test('a second clip takes the player from the first', async () => {
  // The player is one for the whole app, and a clip left playing would reach into the next test.
  stage.onClose(() => SoundPlayerStore.getState().stop());
  const shown = await show(await stage.receive('audio', 'A', 'B'));
  // A clip counts as playing when it shows both the pause button and the slider.
  const sights = () =>
    shown.map((clip) => Boolean(clip.querySelector('[aria-label="Pause"]') && clip.querySelector('[role="slider"]')));
  await button('Play').first().click();
  await expect.poll(sights).toEqual([true, false]);
  await button('Play').last().click();
  await expect.poll(sights).toEqual([false, true]);
});

test('a card opens whole, and only a full number can be called', async () => {
  const calls = recordCalls(stage);
  // The email is typed "cell", which has no label of its own and must read plain "Email". The
  // other number, 112, stays without a type.
  const card = CARD.replace('TEL:79161234567', 'EMAIL;TYPE=cell:v@example.com\nTEL;TYPE=cell:+7 916 123-45-67');
  await show([messageAt(1, { type: MESSAGE_TYPE.CONTACT, message: card })]);
  await button('More details').click();
  const modal = page.getByRole('dialog');
  expect(
    modal
      .getByRole('listitem')
      .elements()
      .map((row) => row.textContent),
  ).toEqual(['NameVera Lind', 'Emailv@example.com', 'Cell phone number+7 (916) 123-45-67', 'Phone number112']);
  await modal.getByText('Vera Lind').click({ button: 'right' });
  expect(page.getByRole('menu').query()).toBeNull();
  // Finds one button though the card has two numbers: 112 is too short to be offered a call.
  await modal.getByRole('button', { name: 'Call' }).click();
  expect(calls.asked).toMatchObject([{ targetID: '+7 916 123-45-67', isExternal: true }]);
  // The sign of a call that takes its time has such a button, too.
  await modal.getByRole('button', { name: 'Close', exact: true }).click();
  await expect.element(modal).not.toBeInTheDocument();
});

test('the menu unpins with the drawer open, and closes it for a reply', async () => {
  const replies = heardOnBus('REPLY_MESSAGE') as MessageModel[];
  // This toggles, so it opens the drawer just because it is closed at the start.
  ActiveChatStore.getState().togglePinnedMessageDrawer();
  await show([messageAt(1, { pinnedForAll: 1 })]);
  const choose = async (name: string) => {
    await page.getByText('Hello').click({ button: 'right' });
    // Waits until the menu has its reactions as well, so that the click meets the finished menu.
    await expect.poll(() => document.querySelector('[data-context-menu] [class*="reactions-select"]')).toBeTruthy();
    await page.getByRole('menuitem', { name }).click();
    return ActiveChatStore.getState().isPinnedMessagesDrawerOpen;
  };

  // Unpinning leaves the drawer open, while a reply goes to the composer behind it and so closes
  // it.
  expect(await choose('Unpin')).toBe(true);
  expect(MessageUnpinModalStore.getState().message).toEqual({ id: idAt(1), isPinnedForAll: true });
  expect(await choose('Reply')).toBe(false);
  expect(replies.map((message) => message.get('_id'))).toEqual([idAt(1)]);
});
