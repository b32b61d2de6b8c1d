/*
 * Drives the photo and video viewers in a real browser page. Messages are received from the
 * stage's server, shown as items and opened by a click on their link; the tests then judge visible
 * text, DOM elements, bus events and the requests the server recorded. The helpers picture, video
 * and scale query the document at each call, so they follow whatever the viewer shows at that
 * moment. Reconnects and calls are played by triggering their events on the buses, and room
 * changes go through the stage.
 */
import { page, userEvent } from '@vitest/browser/context';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { IpcPlatformEvent } from '../../../shared/channels';
import { apiClientFactory } from '../../connection/http';
import { offlineManager } from '../../connection/offline';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { I18nStore } from '../../core/i18n';
import { router } from '../../core/navigation';
import { CallHistoryChatModel } from '../../records/calls';
import type { MessageModel, MessageRecord } from '../../records/messages';
import { watchListeners } from '../../testing';
import { GroupMediaAudioService, ImageGalleryService, type MediaMessageView } from '..';
import { askedPopups, heardOnBus, mediaStageEachTest } from '../testing/mediaStage';

const stage = mediaStageEachTest();
const viewer = page.getByRole('dialog', { name: /^(Photo|Video)$/ });
const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const press = (name: string) => viewer.getByRole('button', { name, exact: true }).click();
const picture = () => document.querySelector<HTMLImageElement>('.media-gallery__image');
const video = () => document.querySelector('video') as HTMLVideoElement;
/**
 * Reads the zoom from the inline transform of the picture's parent. Without a picture or a scale
 * the result is the text "NaN", so a poll for a number goes on until the viewer has set one.
 */
const scale = () => Number(/scale\((.+?)\)/.exec(picture()?.parentElement?.style.transform ?? '')?.[1]).toFixed(2);
/**
 * The code tells the keys apart by keyCode on keyup: 107 is the keypad's plus, 109 its minus.
 */
const release = (keyCode: number) => document.dispatchEvent(new KeyboardEvent('keyup', { keyCode }));

/**
 * Waits until the dialog is visible and hands the item back, so that a test can remove it while
 * the viewer stays open.
 */
async function open(item: MediaMessageView): Promise<MediaMessageView> {
  await page.elementLocator(item.el).getByRole('link').click();
  await expect.element(viewer).toBeVisible();
  return item;
}

/**
 * The message names the uploaded drawing both as its file and as its thumb, so the content given
 * here decides markup, size and length of all that the viewer can load.
 */
async function openDrawing(content: string): Promise<void> {
  const { knobs, accounts, roomId } = stage.server;
  const [originalName, mimeType] = ['chart.svg', 'image/svg+xml'];
  const { name } = await knobs.addFile(originalName, content, mimeType);
  const file = { file: { name, originalName, mimeType }, thumb: { name } };
  await open(stage.showItem(await knobs.writeUnchecked(accounts[1].id, `3-${roomId}`, '', { type: 2, file })));
}

/**
 * Positions count from one in the order of sending, as in "Photo 3 of 8". asked gives the same
 * positions for the record requests the server saw, in their order; a request for a photo outside
 * the album would show up as 0.
 */
async function photos(count: number) {
  const records = await stage.receive('photo', ...Array(count).fill('lake'));
  const ids = records.map(({ _id }) => _id);
  return {
    ids,
    open: (position: number) => open(stage.showItem(records[position - 1])),
    asked: async () =>
      (await stage.server.record()).requests.flatMap(({ path, method }) =>
        method === 'GET' && path.includes('/media/image/') ? ids.indexOf(path.split('/').at(-1)) + 1 : [],
      ),
  };
}

test('a new photo asks for three ahead, one after the other; steps and a second opening ask only for what is unknown', async () => {
  const album = await photos(8);
  // With the answer for photo 4 held back, the requests must stop at [3, 4]: 5 and 6 may be asked
  // for only after 4 has come.
  await stage.server.knobs.hold(`/image/${album.ids[3]}`);
  await album.open(3);
  await sees('Photo 3 of 8');
  await expect.poll(album.asked).toEqual([3, 4]);
  // Both presses come while photo 4 is still unknown. They count as one step, so the viewer is at
  // 4 after the release, not at 5.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}');
  await stage.server.knobs.release();
  await sees('Photo 4 of 8');
  // Photo 6 is the last of the three ahead of 3. Waiting for it makes sure that the steps below
  // meet only known photos.
  await expect.poll(() => ImageGalleryService.getImageID(album.ids[5] ?? '')?.get('fetched')).toBe(true);

  await press('Next photo');
  await press('Next photo');
  await sees('Photo 6 of 8');
  await userEvent.keyboard('{Escape}');
  await album.open(4);
  await sees('Photo 4 of 8');
  // Neither the steps to 5 and 6 nor the second opening at 4 adds a request; 7 and 8 are not asked
  // for at all.
  expect(await album.asked()).toEqual([3, 4, 5, 6]);
});

test('a small picture keeps its size; only the keypad zooms, up to five; a new photo only raises the total', async () => {
  await open(stage.showItem((await stage.receive('tinyPhoto', 'a'))[0]));
  await expect.poll(scale).toBe('1.00');
  expect(picture()?.getBoundingClientRect().width).toBe(96);
  // A photo that is alone in its chat has no neighbours, hence no arrows.
  expect(viewer.getByRole('button', { name: /photo/ }).elements()).toEqual([]);

  // The plus of the main keys must do nothing: together with the one keypad press after it the
  // scale is 1.35, a single step.
  await userEvent.keyboard('+');
  release(107);
  await expect.poll(scale).toBe('1.35');
  // Even if each press added only 0.35, twenty more would lead from 1.35 to 8.35, so 5.00 shows
  // the upper limit at work.
  for (let count = 0; count < 20; count++) release(107);
  await expect.poll(scale).toBe('5.00');
  expect(getComputedStyle(picture() as Element).cursor).toBe('grab');

  await stage.receive('photo', 'b');
  eventBus.trigger(APP_EVENTS.UPDATE_DIALOG_GALLERY);
  await sees('Photo 1 of 2');
  await expect.element(viewer.getByRole('button', { name: 'Next photo' })).toBeVisible();
  // The new total and the arrow must appear without resetting the zoom of the photo being looked
  // at.
  expect(scale()).toBe('5.00');
});

test.each(['tinyPhoto', 'photo'] as const)('no %s is lost from sight, wherever the wheel enlarges it', async (kind) => {
  // The page is made smaller further down, so its size is put back for the tests that follow.
  onTestFinished(() => page.viewport(800, 650));
  await open(stage.showItem((await stage.receive(kind, 'a'))[0]));
  await expect.poll(scale).toBe('1.00');
  const boxOf = (selector: string) => (document.querySelector(selector) as Element).getBoundingClientRect();
  /** In the middle where it fits in, and else without a gap. Five times a rounded half pixel may show. */
  const gaps = () => {
    const [view, shown] = [boxOf('.media-gallery__view'), boxOf('.media-gallery__image')];
    const sides = [
      [shown.left - view.left, view.right - shown.right],
      [shown.top - view.top, view.bottom - shown.bottom],
    ] as const;
    // If the two gaps of an axis add up to more than zero, the picture fits in and they must be
    // equal: 100 and 100 give 0. Otherwise it is larger than the view, and the greater gap counts:
    // -300 and -20 give -20, nothing bare, while -320 and 15 give 15, a visible strip.
    return Math.max(
      ...sides.map(([before, after]) => (before + after > 0 ? Math.abs(before - after) : Math.max(before, after))),
    );
  };
  // The pointer sits one pixel inside the lower right corner, as far from the middle as the view
  // allows.
  const { right, bottom } = boxOf('.media-gallery__view');
  const corner = { clientX: right - 1, clientY: bottom - 1, deltaY: -1, bubbles: true, cancelable: true };
  for (let count = 0; count < 30; count++) picture()?.dispatchEvent(new WheelEvent('wheel', corner));
  await expect.poll(scale).toBe('5.00');
  expect(gaps()).toBeLessThan(2);

  // A smaller window changes what fits in, so the picture has to be placed anew without another
  // turn of the wheel.
  await page.viewport(420, 360);
  await expect.poll(gaps).toBeLessThan(2);
});

test('a page photographed from top to end opens as wide as it is, scrolls, and can be enlarged', async () => {
  await open(stage.showItem((await stage.receive('screenshot', 'page.svg'))[0]));
  await expect.poll(() => picture()?.isConnected).toBe(true);
  const frame = picture()?.parentElement as HTMLElement;
  const width = () => Math.round(picture()?.getBoundingClientRect().width ?? 0);
  const openedWidth = Math.min(720, frame.clientWidth);
  expect(width()).toBe(openedWidth);
  frame.scrollTop = 5000;
  // A browser cuts scrollTop down to what can be scrolled, so reading 5000 back proves that the
  // picture is at least that much taller than the frame.
  expect(frame.scrollTop).toBe(5000);
  await stage.receive('photo', 'b');
  eventBus.trigger(APP_EVENTS.UPDATE_DIALOG_GALLERY);
  await sees('Photo 1 of 2');
  // The frame must be the same element after the total rises; a new one would start at the top and
  // lose the reader's place.
  expect([frame.isConnected, frame.scrollTop]).toEqual([true, 5000]);

  // The key is pressed again at each poll, so a press that has no effect yet does no harm.
  const zoomIn = () => {
    release(107);
    return width();
  };
  await expect.poll(zoomIn).toBeGreaterThan(openedWidth);
  for (let count = 0; count < 20; count++) release(107);
  // Enlarged five times and centred in a frame of its opened width, the picture would begin two
  // widths left of the frame. Scrolled to 0 its edge must meet the frame's exactly, or part of it
  // would be out of reach.
  const leftEdge = () => (picture()?.getBoundingClientRect().left ?? 0) - frame.getBoundingClientRect().left;
  expect(leftEdge()).toBeLessThan(-openedWidth);
  frame.scrollLeft = 0;
  expect(leftEdge()).toBe(0);

  await userEvent.keyboard('{Home}');
  expect(frame.scrollTop).toBe(0);
  await userEvent.keyboard('{PageDown}');
  expect(frame.scrollTop).toBeGreaterThan(frame.clientHeight / 2);
  // Twenty steps down must stop at the width the page opened with.
  for (let count = 0; count < 20; count++) release(109);
  expect(width()).toBe(openedWidth);
});

test('a drawing that fills the window gets more pixels in place, though the first tries fail, and gives them back', async () => {
  const sides: unknown[] = [];
  // The host refuses the first two requests by answering undefined. From the third on it returns
  // the decoded bytes of the drawing itself, so the natural size stays the same and look can ask
  // for full equality.
  stage.host.answer(IpcPlatformEvent.paintDrawing, (drawing, side) => {
    sides.push(side);
    return sides.length > 2 ? atob(drawing) : undefined;
  });
  await open(stage.showItem((await stage.receive('screenshot', 'page.svg'))[0]));
  // As many pixels as a square of 3,000 has, 424 of them across; then a quarter of them.
  await expect.poll(() => sides).toEqual([21_213, 10_607]);
  const shown = picture() as HTMLImageElement;
  const frame = shown.parentElement as HTMLElement;
  const openedWidth = shown.offsetWidth;
  const zoomIn = () => {
    release(107);
    return shown.offsetWidth;
  };
  await expect.poll(zoomIn).toBeGreaterThan(openedWidth);
  frame.scrollTop = 5000;
  // Covers what a reader would notice if the source were exchanged carelessly: another element,
  // another size, another scroll position.
  const look = () => [picture() === shown, shown.naturalWidth, shown.offsetWidth, frame.scrollTop];
  const before = look();

  // Both sizes have been refused by now; the reconnect sets off the third request, the first to
  // succeed.
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(() => shown.currentSrc).toMatch(/^blob:/);
  await expect.poll(() => shown.complete).toBe(true);
  expect(look()).toEqual(before);
  await press('Close');
  // A blob address can no longer be fetched once it is revoked, so the rejection shows that
  // closing has released the pixels.
  await expect(fetch(shown.currentSrc)).rejects.toThrow();
});

test('what is too long to be painted as a drawing is not loaded a second time', async () => {
  const asked = vi.spyOn(apiClientFactory.baseInstance, 'get');
  onTestFinished(() => asked.mockRestore());
  // The 200,000 trailing blanks make the file long without changing what it draws.
  await openDrawing(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>${' '.repeat(200_000)}`);
  await expect.poll(() => asked.mock.results).toHaveLength(1);
  // The single request is broken off and rejects with "canceled", so the content is not fetched to
  // its end beside the picture's own loading.
  await expect(asked.mock.results[0]?.value).rejects.toThrow('canceled');
});

test('a long chart that has no size of its own is as wide as the view', async () => {
  await openDrawing('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 4000"/>');
  // This wait gives the comparison below its meaning: without a picture both of its sides would be
  // undefined, and so equal.
  await expect.poll(() => picture()?.isConnected).toBe(true);
  expect(picture()?.offsetWidth).toBe(picture()?.parentElement?.clientWidth);
});

test('a failed request says so and is asked again; a failed prefetch says nothing; a failed picture keeps the arrows', async () => {
  const alerts = askedPopups();
  const album = await photos(2);
  // Each of these answers serves one request. Photo 1 therefore fails at the first opening and
  // loads at the second, where the failure of photo 2 meets the prefetch.
  for (const id of album.ids) await stage.server.knobs.answerWith({ path: `/image/${id}`, method: 'GET', status: 500 });
  await album.open(1);
  await sees('Failed to load image');
  await press('Close');

  await album.open(1);
  await sees('Photo 1 of 2');
  // After the failed prefetch only the entry of photo 1 is left, so the step to photo 2 has to ask
  // for its record again.
  await expect.poll(() => ImageGalleryService.collections.size).toBe(1);
  expect(viewer.getByRole('alert').query()).toBeNull();
  // The record is complete but names a file that cannot be loaded. Position and arrows come from
  // the record, so they must outlast the failed picture.
  const message = { _id: album.ids[1], file: { file: { name: 'gone' } } };
  const data = { message, prevImageMessageId: album.ids[0], position: 2, totalCount: 2 };
  await stage.server.knobs.answerWith({ path: `/image/${album.ids[1]}`, method: 'GET', body: { code: 1, data } });
  await press('Next photo');
  await sees('Photo 2 of 2');
  await sees('Failed to load image');
  await press('Previous photo');
  await expect.poll(() => picture()?.naturalWidth).toBe(1280);
  // The failures are told inside the viewer; none may raise a popup.
  expect(alerts).toEqual([]);
});

test.each([
  ['picture', ({ file }: MessageRecord) => `/file/${file?.file?.name}`],
  ['record', ({ _id }: MessageRecord) => `/image/${_id}`],
])('a photo whose %s did not come is asked for again when the line is back', async (_name, pathOf) => {
  const [record = {}] = await stage.receive('photo', 'lake');
  // Only one request gets the 503, for the file or for the record, depending on the row. The
  // reconnect alone must bring the next one, as the test presses nothing.
  await stage.server.knobs.answerWith({ path: pathOf(record), method: 'GET', status: 503 });
  await open(stage.showItem(record));
  await sees('Failed to load image');
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(() => picture()?.naturalWidth).toBe(1280);
});

test('photos that came and went in an outage are known once it is over, though the first answer is lost', async () => {
  const alerts = askedPopups();
  const album = await photos(2);
  const comesBack = () => channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  const remove = (id: unknown) =>
    stage.server.knobs.emitAs(stage.server.accounts[1].id, 'deleteMessage', { messageID: [id], delForAll: true });
  await album.open(1);
  await sees('Photo 1 of 2');
  await expect.poll(() => ImageGalleryService.getImageID(album.ids[1] ?? '')?.get('fetched')).toBe(true);

  // Photo 2 goes and another comes without a gallery event from the test, while the viewer has
  // already fetched the old photo 2 as its neighbour.
  await remove(album.ids[1]);
  const [fresh] = await stage.receive('photo', 'new');
  // The first request after the reconnect is lost as well, so the new neighbour can be known only
  // through a further one.
  await stage.server.knobs.answerWith({ path: `/image/${album.ids[0]}`, method: 'GET', status: 502 });
  comesBack();
  await press('Next photo');
  await sees('Photo 2 of 2');
  expect(ImageGalleryService.currentImageID).toBe(fresh?._id);

  // Now the photo on show is the deleted one. The reconnect has to close the viewer, and without
  // an alert.
  await remove(fresh?._id);
  comesBack();
  await expect.element(viewer).not.toBeInTheDocument();
  expect(alerts).toEqual([]);
});

test('an answer without a message closes the viewer with an alert, even for a prefetch', async () => {
  const alerts = askedPopups();
  const album = await photos(2);
  // The prefetch of photo 2 is held until its message is deleted, so that it is answered without a
  // message, not with an error.
  await stage.server.knobs.hold(`/image/${album.ids[1]}`);
  await album.open(1);
  await sees('Photo 1 of 2');
  await stage.server.knobs.emitAs(stage.server.accounts[1].id, 'deleteMessage', {
    messageID: [album.ids[1]],
    delForAll: true,
  });
  await stage.server.knobs.release();
  // A failed prefetch is passed over in silence, but this answer closes the viewer although photo
  // 1 itself is in order.
  await expect.element(viewer).not.toBeInTheDocument();
  expect(alerts).toMatchObject([{ message: 'An error occurred while getting photo', duration: 20_000 }]);
});

test('the tools act once on a photo that no view shows', async () => {
  const [replies, jumps] = [heardOnBus('REPLY_MESSAGE'), heardOnBus('GO_TO_MESSAGE')];
  const forwarded: unknown[] = [];
  const questions = askedPopups();
  const shownPage = vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage: 'chats' });
  onTestFinished(() => shownPage.mockRestore());
  channel('chats-channel').once(APP_EVENTS.MESSAGE_FORWARD_START, (list) =>
    forwarded.push(...list.map(({ id }) => id)),
  );
  const album = await photos(2);
  for (const tool of ['Reply to message', 'Forward message', 'Go to source message', 'Delete']) {
    await album.open(2);
    // The viewer opens at photo 2 and goes back to photo 1, for which no item was ever shown. The
    // tool must act on the photo in sight, not on the one that was clicked.
    await press('Previous photo');
    await sees('Photo 1 of 2');
    await press(tool);
    expect(viewer.query()).toBeNull();
  }
  const [id] = album.ids;
  // Arrays have to agree in length here too, so a second reply or jump would fail the test.
  expect([replies, forwarded, jumps]).toMatchObject([[{ id }], [id], [{ _id: id }]]);
  expect(questions).toHaveLength(1);

  // Without a network the delete tool brings up a notice in place of the question.
  offlineManager.handleOffline();
  onTestFinished(offlineManager.handleOnline);
  await album.open(2);
  await press('Delete');
  expect(questions[1]).toMatchObject({ title: 'API error', message: 'Try again later' });
});

test('a reply from the calls page opens the chat first', async () => {
  const [replies, selected] = [heardOnBus('REPLY_MESSAGE'), vi.fn()];
  eventBus.once(APP_EVENTS.CHAT_SELECTED, selected);
  const [record] = await stage.receive('video', 'a.webm');
  // A call history model stands for the chat, as on the calls page, where the chat itself is not
  // open yet.
  const chatModel = new CallHistoryChatModel(
    { ...stage.chat.pick('_id', 'chatId', 'chatType', 'room') },
    { parse: true },
  );
  await open(stage.showItem(record, { chatModel }));
  await press('Reply to message');
  await expect.poll(() => selected).toHaveBeenCalledOnce();
  // The chat is already the current one, but no reply has been announced.
  expect([appStateManager.getCurrentChatID(), replies]).toEqual([record?.roomID, []]);
  // CHAT_SELECTED carries a callback as its second argument; the reply goes out only when that is
  // called.
  selected.mock.calls[0]?.[1]();
  expect((replies as MessageModel[]).map(({ id }) => id)).toEqual([record?._id]);
});

describe.each(['photo', 'video'] as const)('the %s viewer', (kind) => {
  const openOne = async () => {
    const item = await open(stage.showItem((await stage.receive(kind, 'a.webm'))[0]));
    // The dialog can be visible before its content, so the tests start only when a picture or a
    // video is there.
    await expect.poll(() => picture() ?? video()).toBeTruthy();
    return item;
  };

  test.each([
    [{}, ['Go to source message', 'Reply to message', 'Download', 'Forward message', 'Delete'], true],
    [{ safeChat: 1 }, ['Go to source message', 'Reply to message', 'Delete'], false],
    [{ readOnly: 1 }, ['Go to source message', 'Download', 'Forward message'], true],
  ] as const)('in a room with %j offers %j', async (room, tools, hasMenu) => {
    stage.changeRoom(room);
    await openOne();
    expect([...document.querySelectorAll('.media-view__tool')].map(({ ariaLabel }) => ariaLabel)).toEqual(tools);
    const wish = new MouseEvent('contextmenu', { bubbles: true, cancelable: true });
    // dispatchEvent returns false when a listener has prevented the default. In a safe chat that
    // means no browser menu, which would offer to save the file.
    expect((picture() ?? video()).dispatchEvent(wish)).toBe(hasMenu);
  });

  test('follows its room, when that turns safe and open again, and goes on', async () => {
    await openOne();
    const shown = picture() ?? video();
    const download = viewer.getByRole('link', { name: 'Download' });
    stage.changeRoom({ safeChat: 1 });
    await expect.element(download).not.toBeInTheDocument();
    stage.changeRoom({ safeChat: 0 });
    await expect.element(download).toBeVisible();
    // The very same element must survive both changes of the tools; a new video would start from
    // the beginning.
    expect(picture() ?? video()).toBe(shown);
  });

  test('outlives its item, goes with its message, its access or its chat, and leaves nothing behind', async () => {
    // One full round comes before the listeners are watched, so that those set up once and kept
    // are not counted as left behind.
    (await openOne()).remove();
    await press('Close');
    const listenersLeft = watchListeners();
    const endings = [
      (messageID: unknown) => eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: String(messageID) }),
      () => stage.changeRoom({ mobileOnlyMessageAccess: 1 }),
      () => appStateManager.updateCurrentChatID('3-other'),
      () => viewer.click({ position: { x: 5, y: 5 } }),
      () => ImageGalleryService.destroy(),
    ];
    for (const end of endings) {
      // The item is removed before each ending, so the viewer has to learn of it without help from
      // the item's view.
      const { model } = (await openOne()).remove();
      expect([viewer.elements().length, appStateManager.getCurrentContainer()]).toEqual([1, true]);
      await end(model.id);
      expect([viewer.elements().length, appStateManager.getCurrentContainer()]).toEqual([0, false]);
    }
    await expect.poll(listenersLeft).toEqual([]);
  });
});

test.each(['a.webm', 'a.mp4'])(
  '%s plays by itself, its controls speak Russian, it gives way to a call, and a click beside it silences it at once',
  async (name) => {
    I18nStore.setState({ language: 'ru' });
    await open(stage.showItem((await stage.receive('video', name))[0]));
    await expect.poll(() => video()?.currentTime).toBeGreaterThan(0);
    // Looping keeps the clip from ending by itself, so each pause below has its cause in the test.
    const played = Object.assign(video(), { loop: true });
    await viewer.hover();
    await press('пауза');
    await expect.poll(() => played.paused).toBe(true);
    await press('воспроизвести');
    await expect.poll(() => played.paused).toBe(false);
    // The service has to be listening before the call is announced; the pause is then expected at
    // once, without polling.
    GroupMediaAudioService.init();
    stage.onClose(() => GroupMediaAudioService.destroy());
    eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, {});
    expect(played.paused).toBe(true);
    // Playing again makes sure that the last pause comes from the click and not from the call.
    await played.play();

    // Clicking the gallery element itself makes target and currentTarget the same, the case in
    // which VideoModalView closes.
    document.querySelector<HTMLElement>('.media-view__gallery')?.click();
    expect([played.paused, viewer.query()]).toEqual([true, null]);
  },
);

test('whoever takes a call sees it: the photo over it closes', async () => {
  GroupMediaAudioService.init();
  stage.onClose(() => GroupMediaAudioService.destroy());
  await (await photos(1)).open(1);
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, {});
  // A ringing call alone leaves the photo open; it closes only when the call is answered.
  await expect.element(viewer).toBeVisible();
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE, {});
  expect(viewer.query()).toBeNull();
});

test('a damaged video says so', async () => {
  const [record] = await stage.receive('video', 'a.webm');
  // The type claims a video but the bytes are plain text, so the file arrives and fails only in
  // the player.
  const { name } = await stage.server.knobs.addFile('damaged', 'no video', 'video/webm');
  await open(stage.showItem({ ...record, file: { ...record?.file, file: { name, mimeType: 'video/webm' } } }));
  await sees('Failed to load video');
});
