/*
 * Runs the photo and video viewers in a browser against a test server, from opening a message to
 * the closing of the viewer. `open` logs in, receives the messages, renders both viewers with the
 * pinned messages drawer toggled, and waits for the counter, so each test starts from a loaded
 * record. The tests then step, send, delete or make requests fail, and check the counter, the
 * buttons and the stores.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { ActiveChat, ActiveChatStore } from '../../records/chats';
import { GroupMediaAudioService, MediaImageModalContext, MediaVideoModalContext } from '..';
import { mediaStageEachTest } from '../testing/mediaStage';
import { type FileMessage, MediaImageModalStore, MediaVideoModalStore } from './viewerStores';

const stage = mediaStageEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Gives undefined while no viewer is shown, so a poll goes on waiting instead of throwing.
 */
const counter = () => page.getByRole('status').query()?.textContent;
/**
 * The dialog is named after its kind, which tells it from other dialogs.
 */
const isOpen = () => page.getByRole('dialog', { name: /^(Photo|Video)$/ }).query() !== null;
/**
 * Counts the requests for one photo's record, not those for its file.
 */
const timesAsked = async (id: unknown) => (await stage.server.requests(`/user/media/image/${id}`)).length;

async function open(kind: 'photo' | 'video', count: number, shown: number) {
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  const messages = await stage.receive(kind, ...Array.from({ length: count }, (_, index) => `${kind} ${index}`));
  const island = stage.render(
    <ActiveChat chat={stage.chat}>
      <MediaImageModalContext />
      <MediaVideoModalContext />
    </ActiveChat>,
  );
  ActiveChatStore.getState().togglePinnedMessageDrawer();
  const store = kind === 'photo' ? MediaImageModalStore : MediaVideoModalStore;
  // `shown` counts from 1 like the positions do, hence the subtraction for the array.
  store.getState().openModal(messages[shown - 1] as FileMessage);
  await expect.poll(counter).toContain(`${shown} of ${count}`);
  return { island, ids: messages.map(({ _id }) => _id), files: messages.map(({ file }) => file?.file?.name) };
}

/**
 * The deletion goes through the server under its second account, so the page learns of it from an
 * event.
 */
function remove(id: unknown) {
  return stage.server.knobs.emitAs(stage.server.accounts[1].id, 'deleteMessage', { messageID: [id], delForAll: true });
}

test('steps through the photos, and follows those that come and go without asking for the others again', async () => {
  const { ids } = await open('photo', 3, 1);
  await expect.element(page.getByRole('img', { name: 'media-image' })).toBeVisible();
  expect(button('Previous').query()).toBeNull();
  // The footer asks for the full time format, so seconds are expected too.
  expect(document.querySelector('.media-view__date')?.textContent).toMatch(/ \d\d:\d\d:\d\d$/);
  const icons = [...document.querySelectorAll('.media-view__tool svg')];
  // Five tools for an ordinary chat: go to, reply, download, forward and delete.
  expect(icons.map((icon) => icon.getBoundingClientRect().width)).toEqual(Array(5).fill(24));
  for (const position of [2, 3]) {
    await button('Next').click();
    await expect.poll(counter).toBe(`Photo ${position} of 3`);
  }

  await stage.receive('photo', 'newer');
  await expect.element(button('Next')).toBeVisible();
  // The total grew from 3 to 4, and the next button shows that the former last photo has been
  // loaded again and knows its new neighbour.
  expect(counter()).toBe('Photo 3 of 4');
  await remove(ids[0]);
  await expect.poll(counter).toBe('Photo 2 of 3');
  // Once on stepping to it and once when the newer photo arrived. Deleting the first photo changed
  // its position in the cache without a third request.
  expect(await timesAsked(ids[2])).toBe(2);

  // A further event must not make the deleted photo's neighbour look fresh again.
  await stage.receive('photo', 'newest');
  await expect.poll(counter).toBe('Photo 2 of 4');
  await button('Previous').click();
  // Had the second photo's record passed for fresh, its link to the deleted first photo would
  // still show a previous button.
  await expect.poll(() => [counter(), button('Previous').query()]).toEqual(['Photo 1 of 4', null]);
  await remove(ids[1]);
  // Deleting the photo on screen closes the viewer instead of moving to another one.
  await expect.poll(isOpen).toBe(false);
});

test('a neighbour that cannot be had shows the error instead of the loader', async () => {
  const { ids } = await open('photo', 2, 1);
  // Refuses the second photo's record, so the step fails before there is any picture to load.
  await stage.server.knobs.answerWith({ path: `/user/media/image/${ids[1]}`, status: 403 });
  await button('Next').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Failed to load image');
});

test('a picture that did not come is asked for again when the line is back', async () => {
  const { files } = await open('photo', 2, 1);
  // Here the record arrives and the file does not, so the error comes from loading the picture.
  await stage.server.knobs.answerWith({ path: `/file/${files[1]}`, method: 'GET', status: 404 });
  await button('Next').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Failed to load image');
  // Stands in for a restored connection, after which the picture must appear without any click.
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.element(page.getByRole('img', { name: 'media-image' })).toBeVisible();
});

// The last column follows each viewer's list of tools that close the drawer: replying is in the
// photo list, deleting is in the video list.
test.each([
  ['photo', 'Reply to message', false],
  ['photo', 'Delete message', true],
  ['video', 'Reply to message', true],
  ['video', 'Delete message', false],
] as const)('in the %s viewer, "%s" closes it; the drawer stays: %s', async (kind, tool, staysOpen) => {
  await open(kind, 1, 1);
  await button(tool).click();
  await expect.poll(isOpen).toBe(false);
  expect(ActiveChatStore.getState().isPinnedMessagesDrawerOpen).toBe(staysOpen);
});

test('a video plays until Escape; a safe channel offers only the way to the message', async () => {
  await open('video', 2, 1);
  await expect.poll(() => document.querySelector('video')?.currentTime).toBeGreaterThan(0);
  const video = document.querySelector('video');
  // Looping keeps a short clip from ending by itself, so a later pause can be put down to the key
  // or the call.
  await Object.assign(video as HTMLVideoElement, { loop: true }).play();
  await expect.element(page.getByRole('button', { name: 'pause' })).toBeInTheDocument();
  await userEvent.keyboard(' ');
  await expect.poll(() => video?.paused).toBe(true);
  await video?.play();
  GroupMediaAudioService.init();
  stage.onClose(() => GroupMediaAudioService.destroy());
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, {});
  // Checked without polling: the video has to be paused by the time the trigger returns.
  expect(video?.paused).toBe(true);
  await video?.play();
  const tools = () => [...document.querySelectorAll('.media-view__tool')].map((tool) => tool.ariaLabel);
  expect(page.getByRole('link', { name: 'Download' }).element().getAttribute('href')).toContain('##isfile##video');
  // Both flags together take away every tool but the first, as each of the others depends on one
  // of them.
  stage.changeRoom({ safeChat: 1, readOnly: 1, userStatus: 0 });
  await expect.poll(tools).toEqual(['Go to message']);

  appStateManager.handleKeyPressed(new KeyboardEvent('keydown', { keyCode: 27 }));
  // The element was kept from before, so it can still be asked whether it stopped once the dialog
  // has gone.
  await expect.poll(() => [isOpen(), video?.paused]).toEqual([false, true]);
});

test('a viewer goes with its chat, and for a call that the user takes', async () => {
  const { island } = await open('photo', 1, 1);
  GroupMediaAudioService.init();
  stage.onClose(() => GroupMediaAudioService.destroy());
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE, {});
  await expect.poll(isOpen).toBe(false);

  // Reopened through the store alone, so that unmounting is what sets it back. The store is
  // checked because the dialog would be gone from the page either way.
  MediaImageModalStore.setState({ isOpen: true });
  island.unmount();
  await expect.poll(() => MediaImageModalStore.getState().isOpen).toBe(false);
});
