import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { unsentMessages } from '../../message-actions';
import { MessageModel } from '../../records/messages';
import { messageAt, person, withFile } from '../../records/messages/messages.fixture';
import { visibleLines } from '../../testing';
import { MediaMessageView } from '..';
import { askedPopups, heardOnBus, mediaStageEachTest } from '../testing/mediaStage';

const { FILE, FILE_IMG, FILE_VIDEO, VIDEO_NOT_METADATA, LINK } = CHAT_MEDIA_TYPES;
const HOSTILE = `"'><img src=x onerror=alert(1)>`;
const stage = mediaStageEachTest();

const fileMessage = (originalName: string, mimeType = 'application/octet-stream', rest = {}, fields = {}) =>
  messageAt(1, { ...withFile(mimeType, rest, { originalName }), ...fields });
const textOf = ({ el }: { el: HTMLElement }) => visibleLines(el).join(' ');
const uploading = (mimeType: string, rest = {}) =>
  fileMessage('Plan', mimeType, rest, { _id: '_ 1', isFileUploading: true, fileUploadProgress: 35 });

test.each([
  ['photo.PNG', {}, {}, FILE_IMG],
  ['png', {}, {}, FILE_IMG],
  ['picture.webp', {}, {}, FILE],
  ['film.mkv', { metaData: { videoPreviewUri: null } }, {}, FILE_VIDEO],
  ['photo.PNG', {}, { isReplied: true }, FILE],
  ['photo.PNG', {}, { isChatMedia: true }, FILE],
])('the file %s with %j, placed as %j, is of kind %d', (name, rest, options, kind) => {
  expect(stage.showItem(fileMessage(name, undefined, rest), options).mediaType).toBe(kind);
});

test('a file is offered under exactly its name, but in a safe chat only a video sent as a file is', () => {
  const name = 'Отчёт 100% #1.pdf';
  const link = stage.showItem(fileMessage(name)).$('a');
  expect([link.attr('href'), link.attr('download')]).toEqual([
    `${stage.server.address}/api/v2/file/webdav/files/a##isfile##${encodeURIComponent(name)}`,
    name,
  ]);

  stage.changeRoom({ safeChat: 1 });
  const kinds = [FILE, FILE_IMG, VIDEO_NOT_METADATA, FILE_VIDEO];
  expect(kinds.map((mediaType) => textOf(stage.showItem(fileMessage('README'), { mediaType })))).toEqual([
    'README 2 KB',
    'README 2 KB',
    'README',
    'README 2 KB Download',
  ]);
});

test('a file that is shown follows its chat, when that turns safe and open again', () => {
  const item = stage.showItem(fileMessage('README'));
  const shown = [1, 0].map((safeChat) => {
    stage.changeRoom({ safeChat });
    return textOf(item);
  });
  expect(shown).toEqual(['README 2 KB', 'README 2 KB Download']);
});

test.each(['application/pdf', 'image/png', 'audio/mpeg', 'video/mp4'])(
  'a safe chat lets no %s be dragged into another chat',
  (mimeType) => {
    const carriers = () => {
      const { $el } = stage.showItem(fileMessage('a', mimeType, { metaData: { videoPreviewUri: 'p' } }));
      return $el.find('[data-drag-drop]').addBack('[data-drag-drop]').get();
    };
    expect(carriers().map(({ draggable }) => draggable)).toEqual([true]);
    stage.changeRoom({ safeChat: 1 });
    expect(carriers().map(({ draggable }) => draggable)).toEqual([false]);
  },
);

test.each(['application/pdf', 'audio/mpeg', 'image/png', 'video/mp4'])(
  'hostile names stay text in an item and a quote of %s',
  (mimeType) => {
    const name = HOSTILE.padEnd(255, 'w');
    const metaData = { videoPreviewUri: HOSTILE };
    const record = fileMessage(name, mimeType, { metaData }, { user: { ...person('ben'), name: HOSTILE } });
    stage.page.style.width = '320px';
    const [item, quote] = [stage.showItem(record), stage.showItem(record, { isReplied: true })];

    expect(stage.page.querySelector('[onerror]')).toBeNull();
    expect(stage.page.scrollWidth).toBe(320);
    expect(textOf(quote)).toContain(HOSTILE);
    const dragged = item.$el.find('[data-drag-drop]').addBack('[data-drag-drop]').attr('data-drag-drop');
    expect(JSON.parse(dragged ?? '')).toEqual({
      fileOriginalName: name,
      url: '/api/v2/file/webdav/files/a',
      mimeType,
      fileSize: '2 KB',
      size: 2048,
    });
  },
);

test('a link item leads only to safe addresses', () => {
  const model = new MessageModel(messageAt(1));
  const urls = ['javascript:alert(1)', 'https://larkfield.example/'].map((href) => ({ text: href, href }));
  model.toJSON = () => ({ title: HOSTILE, image: 'javascript:alert(2)', urls }) as never;
  const item = stage.show(new MediaMessageView({ model, mediaType: LINK, isChatMedia: true }));
  expect(textOf(item)).toBe(`${HOSTILE} javascript:alert(1) https://larkfield.example/`);
  expect([...item.$('[href], [src]')].map((link) => link.getAttribute('href'))).toEqual([urls[1]?.href]);
});

test.each([
  ['no file', { file: undefined }, 'Failed to load message'],
  ['no author', { user: undefined }, 'Failed to load message'],
  ['an unknown type', { type: 99 }, 'This message is not supported in your version of the app'],
])('a message with %s says that it cannot be shown', (_, fields, text) => {
  expect(textOf(stage.showItem(fileMessage('a.png', 'image/png', {}, fields)))).toBe(text);
});

test.each([
  ['image/png', { thumb: { name: 'gone', frame: { width: 640, height: 400 } } }, 200],
  ['image/png', {}, 180],
  ['video/mp4', { metaData: { videoPreviewUri: 'gone', frame: { width: 640, height: 400 } } }, 200],
])('a %s with %j has its height at once, and keeps it when its preview fails', async (mimeType, rest, height) => {
  const item = stage.showItem(fileMessage('a', mimeType, rest));
  expect(item.el.offsetHeight).toBe(height);
  await expect.poll(() => item.$('.media-frame__placeholder').is(':visible')).toBe(true);
  expect([item.el.offsetHeight, textOf(item), item.$('img, .media-videos__icon--play:visible').length]).toEqual([
    height,
    '',
    0,
  ]);
});

test('a preview that a cut line has kept away comes when the line is back', async () => {
  const [record] = await stage.receive('photo', 'a');
  await stage.server.knobs.dropRequest({ path: `/${record?.file?.thumb?.name}` });
  const item = stage.showItem(record);
  const isPlaceholderShown = () => item.$('.media-frame__placeholder').is(':visible');
  await expect.poll(isPlaceholderShown).toBe(true);

  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(() => item.el.querySelector('img')?.naturalWidth).toBeGreaterThan(0);
  expect(isPlaceholderShown()).toBe(false);
});

test('a GIF, a preview in the composer, an unsent picture and a picture during a selection open no viewer', async () => {
  const [[gif], [photo, last]] = [await stage.receive('gif', 'a.gif'), await stage.receive('photo', 'a', 'b')];
  const selection = new Backbone.Collection([{}]);
  const items = [
    stage.showItem(gif),
    stage.showItem(photo, { isLocal: true }),
    stage.showItem({ ...photo, _id: photo?.localID }),
    stage.showItem(last, { selectedMessagesCollection: selection }),
  ];
  for (const item of items) item.$('.media-photos__link')[0]?.click();
  await import('../viewers/viewers');
  expect(await stage.server.requests(`/image/${last?._id}`)).toEqual([]);
  expect(page.getByRole('dialog').query()).toBeNull();

  selection.reset();
  items[3]?.$('.media-photos__link')[0]?.click();
  await expect.element(page.getByText('Photo 3 of 3')).toBeVisible();
});

test.each([
  ['application/pdf', {}, 'Plan '],
  ['audio/mpeg', {}, 'Plan '],
  ['image/png', {}, ''],
  ['video/mp4', { metaData: { videoPreviewUri: 'p' } }, ''],
])('an upload of %s shows its progress, and its failure offers the repeat', (mimeType, rest, name) => {
  const item = stage.showItem(uploading(mimeType, rest));
  const buttons = () => [...item.$('button:visible')].map(({ ariaLabel }) => ariaLabel);
  expect([textOf(item), buttons()]).toEqual([`${name}35% uploaded`, ['Cancel loading']]);

  eventBus.trigger(APP_EVENTS.UPDATE_PREVIEW_MESSAGE, { localID: '_ 1', fileUploadProgress: 70 });
  expect(textOf(item)).toBe(`${name}70% uploaded`);
  expect(item.$('.loader-icon-upload')[0]?.style.strokeDasharray).toBe('40, 500');

  item.model.set({ isFailed: true });
  expect(buttons()).toEqual(['Send again']);
  const repeat = vi.spyOn(unsentMessages, 'repeat');
  item.$('button:visible')[0]?.click();
  expect(repeat.mock.calls).toEqual([['_ 1']]);
  repeat.mockRestore();
});

test.each(['application/pdf', 'audio/mpeg', 'image/png', 'video/mp4'])(
  'an upload of %s that has ended leaves no sign',
  (mimeType) => {
    const record = uploading(mimeType, { metaData: { videoPreviewUri: 'p' } });
    const [item, sent] = [record, { ...record, isFileUploading: false }].map((each) => stage.showItem(each));
    item?.model.set({ isFileUploading: false, fileUploadProgress: 99 });
    const look = ({ $el }: { $el: JQuery }) => [...$el.find('button:visible')].map(({ ariaLabel }) => ariaLabel);
    expect(item && [look(item), textOf(item)]).toEqual(sent && [look(sent), textOf(sent)]);
  },
);

test.each<[string, () => unknown, number]>([
  ['Continue', () => page.getByRole('button', { name: 'Continue' }).click(), 0],
  ['Stop', () => page.getByRole('button', { name: 'Stop' }).click(), 1],
  ['Escape', () => userEvent.keyboard('{Escape}'), 0],
  ['another chat', () => appStateManager.updateCurrentChatID('3-other'), 0],
  ['a loss of access', () => stage.changeRoom({ mobileOnlyMessageAccess: 1 }), 0],
  ['the echo', () => eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, { _id: '_ 1', localID: 'sent' }), 0],
])('the question about an upload outlives its item, and after %s the uploads go on', async (_, end, deletions) => {
  const [paused, resumed] = [heardOnBus('HANDLE_UPLOAD_PAUSE'), heardOnBus('HANDLE_UPLOAD_RESUME')];
  const deleted = heardOnBus('DELETE_MESSAGE');
  const item = stage.showItem(uploading('application/pdf'));
  await page.getByRole('button', { name: 'Cancel loading' }).click();
  item.remove();
  expect([paused.length, resumed.length]).toEqual([1, 0]);

  await end();
  expect([page.getByRole('dialog').query(), resumed.length]).toEqual([null, 1]);
  expect(deleted).toEqual(Array(deletions).fill({ messageID: '_ 1', roomID: '3-weekly' }));
});

test('a box shows whether the selection holds its record, also after a redraw', async () => {
  const selectedCollection = new Backbone.Collection<MessageModel>([], { model: MessageModel });
  const item = stage.showItem(fileMessage('a.pdf'), { isChatMedia: true, selectedCollection });
  const box = page.getByRole('checkbox');
  const state = () => [(box.element() as HTMLInputElement).checked, selectedCollection.length];

  await box.click();
  item.model.set({ seenByCount: 1 });
  expect(state()).toEqual([true, 1]);
  await box.click();
  expect(state()).toEqual([false, 0]);
  await box.click();
  selectedCollection.reset();
  expect(state()).toEqual([false, 0]);
});

test('a request for a message that three views show is answered once', () => {
  const [replies, questions] = [heardOnBus('REPLY_MESSAGE'), askedPopups()];
  const record = fileMessage('a.pdf');
  const items = [{ isReplied: true }, {}, { isChatMedia: true }].map((options) => stage.showItem(record, options));
  for (const _id of [record._id, 'another']) eventBus.trigger(APP_EVENTS.REPLY_MESSAGE_MEDIA, { _id });
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE_MEDIA, { _id: record._id });

  expect(replies).toEqual([items[1]?.model]);
  expect(questions).toHaveLength(1);
  expect(new Set(items.map(({ el }) => el.dataset.mediaId)).size).toBe(3);
});
