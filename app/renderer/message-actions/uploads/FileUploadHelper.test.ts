import { page } from '@vitest/browser/context';
import { describe, expect, test, vi } from 'vitest';
import { recordClip } from '../../components/kit/samples/recordClip';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { decryptText } from '../../core/cipher';
import { pageReload } from '../../core/connectivity';
import { fileAddress, type MessageAttributes, MessageModel, MessagesCollection } from '../../records/messages';
import { closeAlert } from '../../testing';
import { isRevoked, pictureFile, sendingStageEachTest, setOnline } from '../../testing/sendingStage';
import { FileUploadHelper, repeatMessage, resumeUploads, type SendOptions, unsentMessages } from '..';

const stage = sendingStageEachTest();

const SIZE = 600_000;
const HALF = SIZE / 2;
const STORED = expect.stringMatching(/^webdav\/files\/\w+$/);

const bytesOf = (seed: number) => Uint8Array.from({ length: SIZE }, (_zero, index) => (index * seed) % 251);
const plainFile = (seed = 1) => new File([bytesOf(seed)], `${seed}.bin`, { type: 'application/zip' });
const clipFile = async () =>
  new File([await (await fetch(await recordClip())).blob()], 'a.b.webm', { type: 'video/webm' });
const drawing = (size: string) =>
  new File([`<svg xmlns="http://www.w3.org/2000/svg" ${size}/>`], 'a.svg', { type: 'image/svg+xml' });
const copies = () => unsentMessages.inRoom(stage.roomID);
const download = async (name = '') => (await fetch(fileAddress(name))).blob();
const digestOf = async (content: Blob) =>
  new Uint8Array(await crypto.subtle.digest('SHA-256', await content.arrayBuffer())).join();

async function pick(...files: File[]): Promise<MessageAttributes[]> {
  const previews = stage.hear(APP_EVENTS.NEW_MESSAGE_REVIEW);
  await FileUploadHelper.handleUpload(files);
  return [...previews];
}

async function send(files: File[], more: MessageAttributes = {}, reply?: MessageModel, options?: SendOptions) {
  for (const preview of await pick(...files)) FileUploadHelper.handleSend({ ...preview, ...more }, reply, options);
}

async function requests(method: string) {
  const all = (await stage.server.record()).requests;
  return all.filter((request) => request.method === method && request.path.startsWith('/api/upload'));
}

const offsets = async () => (await requests('PATCH')).map(({ headers }) => Number(headers['upload-offset']));
const notices = async () =>
  (await stage.server.requests(`/history/${stage.roomID}/action`)).map(({ body }) =>
    Object.values(Object(body)).join(),
  );

/** Each has brought half of its bytes to the server's disk. */
async function sendHalves(files: File[]): Promise<void> {
  for (const _file of files) await stage.server.knobs.spoilNextUpload({ by: 'stall', afterBytes: HALF });
  await send(files);
  await expect.poll(offsets).toHaveLength(files.length);
  const headers = { Authorization: `Bearer ${loginUserManager.getToken()}`, 'Tus-Resumable': '1.0.0' };
  for (const { path } of await requests('PATCH')) {
    const ask = () => fetch(stage.server.address + path, { method: 'HEAD', headers });
    await expect.poll(async () => (await ask()).headers.get('Upload-Offset')).toBe(String(HALF));
  }
}

async function expectArrived(...files: File[]): Promise<void> {
  await expect.poll(copies).toEqual([]);
  const arrived = (await stage.payloads()).map(({ file }) => file?.file ?? {});
  expect(arrived.map(({ originalName }) => originalName).sort()).toEqual(files.map(({ name }) => name));
  for (const file of files) {
    const { name } = arrived.find(({ originalName }) => originalName === file.name) ?? {};
    expect(await digestOf(await download(name))).toBe(await digestOf(file));
  }
}

describe('a picked file', () => {
  test.each<[string, () => File | Promise<File>, string, [number, number]?]>([
    ['a small picture', () => pictureFile(100, 50), 'image/jpeg', [256, 128]],
    ['a picture of one line', () => pictureFile(10_000, 1), 'image/jpeg', [256, 1]],
    ['a picture without type', () => pictureFile(9, 9, 'a.JPG', ''), 'multipart/*'],
    ['a video without type', async () => new File([await clipFile()], 'a.MOV'), 'video/quicktime'],
    ['a text named as a picture', () => new File(['text'], 'a.png', { type: 'image/png' }), 'multipart/*'],
    ['a drawing', () => drawing('width="10" height="20"'), 'image/svg+xml', [128, 256]],
    ['a drawing without size', () => drawing('width="0" height="0"'), 'multipart/*'],
    ['a damaged video', () => new File(['text'], 'a.mp4', { type: 'video/mp4' }), 'multipart/*'],
    ['a damaged clip', () => new File(['text'], 'a.mp3', { type: 'audio/mpeg' }), 'multipart/*'],
  ])('%s gets its type and its preview', async (_name, make, mimeType, size) => {
    const [preview] = await pick(await make());
    expect(preview).toMatchObject({ roomID: stage.roomID, type: 2, file: { file: { mimeType } } });
    expect(preview?.file?.thumb?.frame).toEqual(size && { width: size[0], height: size[1] });
  });

  test('a video that never loads is a plain file after 10 s, and keeps its place', async () => {
    const loading = vi.spyOn(HTMLMediaElement.prototype, 'src', 'set').mockImplementation(() => {});
    const picked = pick(new File(['…'], 'a.mp4', { type: 'video/mp4' }), plainFile());
    await expect.poll(() => loading.mock.calls).toHaveLength(1);
    vi.advanceTimersByTime(10_000);
    expect((await picked).map(({ file }) => file?.file?.mimeType)).toEqual(['multipart/*', 'application/zip']);
  });

  test('too large, empty and unreadable ones are refused with one alert each', async () => {
    const ofSize = (value: number) => Object.defineProperty(plainFile(), 'size', { value });
    const folder = Object.assign(plainFile(), { slice: () => ({ arrayBuffer: () => Promise.reject(new Error()) }) });
    const previews = await pick(ofSize(157_286_401), ofSize(157_286_402), ofSize(0), folder, ofSize(157_286_400));

    expect(previews.map(({ file }) => file?.file?.size)).toEqual([157_286_400]);
    expect([...document.querySelectorAll('#main-modal .popup__message')].map((text) => text.textContent)).toEqual([
      'File size cannot exceed 150 MB',
      'The file is empty and cannot be sent',
      'This file type is not supported',
    ]);
  });

  test('never lands in a chat that was opened meanwhile', async () => {
    const picked = pick(await pictureFile(9, 9));
    appStateManager.updateCurrentChatID('3-other');
    expect(await picked).toEqual([]);
  });
});

describe('files that are sent in one go', () => {
  const NOTES = ['a.txt', 'b.txt', 'c.txt'];
  const notes = () => NOTES.map((name) => new File([name], name, { type: 'text/plain' }));
  const arrived = async () => (await stage.payloads()).map(({ file }) => file?.file?.originalName);
  const isSent = () => copies().map(({ isFileUploading }) => !isFileUploading);

  /** The first gets stuck half way, and the notes behind it are on the server. */
  async function sendBehind(first: File): Promise<void> {
    await stage.server.knobs.spoilNextUpload({ by: 'stall', afterBytes: HALF });
    await send([first, ...notes()]);
    await expect.poll(async () => (await requests('PATCH')).filter(({ status }) => status === 204)).toHaveLength(3);
  }

  test('leave in that order, whichever is up first, also after a pause', async () => {
    await sendBehind(plainFile());
    await send([new File(['Later'], 'later.txt')]);
    await expect.poll(arrived).toEqual(['later.txt']);

    eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_PAUSE);
    eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_RESUME);
    await expect.poll(arrived).toEqual(['later.txt', '1.bin', ...NOTES]);
    await expect.poll(copies).toEqual([]);
  });

  test.each<[string, () => unknown]>([
    ['is stuck', () => vi.advanceTimersByTime(10_000)],
    ['is deleted', () => eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: copies()[0]?._id })],
  ])('wait no longer for one that %s', async (_name, happen) => {
    await sendBehind(plainFile());
    expect(isSent()).toEqual([false, false, false, false]);
    happen();
    await expect.poll(arrived).toEqual(NOTES);
  });

  test('never wait for a video', async () => {
    await sendBehind(new File([bytesOf(1)], 'a.mp4', { type: 'video/mp4' }));
    await expect.poll(arrived).toEqual(NOTES);
  });
});

describe('a sent file', () => {
  test('a picture arrives with caption and preview, and is announced in its own room', async () => {
    const picture = await pictureFile(4000, 3000);
    const shown = stage.hear(APP_EVENTS.NEW_LOCAL_MESSAGE);
    await send([picture], { message: 'The view' }, undefined, { type: 1 });
    appStateManager.updateCurrentChatID('3-other');
    await expectArrived(picture);

    const [payload] = await stage.payloads();
    const named = { originalName: 'view.jpg', mimeType: 'image/jpeg', name: STORED };
    expect(payload?.file).toEqual({
      file: { ...named, size: picture.size, frame: { width: 4000, height: 3000 } },
      thumb: { ...named, size: expect.any(Number), frame: { width: 256, height: 192 } },
    });
    expect([decryptText(payload?.message ?? ''), payload?.silent]).toEqual(['The view', 1]);
    expect(await createImageBitmap(await download(payload?.file?.thumb?.name))).toMatchObject({ width: 256 });
    expect(
      shown.map(({ fileUploadProgress, isFileUploading, silent }) => [fileUploadProgress, isFileUploading, silent]),
    ).toEqual([
      [0, true, undefined],
      [100, false, undefined],
    ]);
    await expect.poll(notices).toEqual(['send_image,start', 'send_image,stop']);
    expect(await isRevoked(shown[0]?.file?.tempURL)).toBe(true);
  });

  test('a large photo is drawn from its small preview as long as it is on its way', async () => {
    const photo = await pictureFile(4000, 3000);
    await send([photo]);
    const [copy = {}] = copies();
    const { thumbUrl = '' } = new MessageModel(copy).toJSON();
    expect(await createImageBitmap(await (await fetch(thumbUrl ?? '')).blob())).toMatchObject({ width: 256 });

    await expectArrived(photo);
    expect(await isRevoked(thumbUrl ?? '')).toBe(true);
  });

  test('a video arrives with a picture of its first frame, and a clip with its length', async () => {
    const melody = await (await fetch('/local-server/samples/media/melody.mp3')).blob();
    const files = [await clipFile(), new File([melody], 'm.mp3', { type: 'audio/mpeg' })];
    // As happens now and then while the machine is busy.
    vi.spyOn(CanvasRenderingContext2D.prototype, 'drawImage').mockImplementationOnce(() => {});
    await send(files);
    await expectArrived(...files);

    const sent = (await stage.payloads()).map(({ file }) => file?.metaData ?? {});
    const length = { duration: expect.stringMatching(/^00:\d\d$/), totalSeconds: expect.any(Number) };
    expect(sent).toContainEqual({ ...length, mimeType: 'audio/mpeg' });
    expect(sent).toContainEqual({
      ...length,
      mimeType: 'video/webm',
      frame: { width: 256, height: 144 },
      videoPreviewUri: STORED,
    });
    const pen = new OffscreenCanvas(1, 1).getContext('2d');
    pen?.drawImage(
      await createImageBitmap(await download(sent.find(({ frame }) => frame)?.videoPreviewUri ?? '')),
      0,
      0,
    );
    expect(pen?.getImageData(0, 0, 1, 1).data[3]).toBeGreaterThan(200);
  });

  test('progress comes once for each whole percent, and stays below 100', async () => {
    const steps = stage.hear(APP_EVENTS.UPDATE_PREVIEW_MESSAGE);
    await send([plainFile()]);
    await expectArrived(plainFile());
    const percents = steps.map(({ fileUploadProgress }) => fileUploadProgress);
    expect(percents).toEqual([...new Set(percents)]);
    expect(percents.at(-1)).toBe(99);
  });

  test('many large ones leave room for opening a chat, and all arrive', async () => {
    const files = [1, 2, 3, 4, 5, 6, 7].map(plainFile);
    await stage.server.knobs.slowUploads(40_000);
    await send(files);
    await expect.poll(async () => (await offsets()).length).toBeGreaterThan(3);
    await new MessagesCollection(null, { roomID: stage.roomID }).fetch();
    expect((await requests('PATCH')).filter(({ status }) => status === 204)).toEqual([]);
    await stage.server.knobs.slowUploads();
    await expectArrived(...files);
  });

  test('a document does not wait for the end of four videos', async () => {
    const size = 21_000_000;
    for (let count = 0; count < 4; count++) {
      await stage.server.knobs.spoilNextUpload({ by: 'stall', afterBytes: size - 1 });
    }
    await send([1, 2, 3, 4].map((number) => new File([new Uint8Array(size)], `${number}.raw`)));
    await expect.poll(async () => (await offsets()).length).toBeGreaterThan(2);
    await send([plainFile()]);
    await expect.poll(stage.payloads).toMatchObject([{ file: { file: { originalName: '1.bin' } } }]);
  });

  test('all go on from their offsets when the network is back, whose token has expired meanwhile', async () => {
    const files = [1, 2, 3].map(plainFile);
    await sendHalves(files);
    setOnline(false);
    await stage.server.knobs.cutLine();
    await expect.poll(copies).toMatchObject(Array(3).fill({ isFailed: true, isFileUploading: false }));
    expect(page.getByText('There is no Internet').all()).toHaveLength(1);
    closeAlert();
    pageReload.request();

    await stage.server.knobs.expireTokens();
    await stage.server.knobs.restoreLine();
    expect(stage.reload).not.toHaveBeenCalled();
    setOnline(true);
    expect(copies()).toMatchObject(Array(3).fill({ isFailed: false, isFileUploading: true }));
    await expectArrived(...files);
    expect(await requests('POST')).toHaveLength(3);
    expect((await requests('PATCH')).filter(({ status }) => status === 204)).toMatchObject(
      Array(3).fill({ headers: { 'upload-offset': String(HALF) } }),
    );
    await expect.poll(() => stage.reload.mock.calls).toHaveLength(1);
  });

  test('stopping one of two paused uploads ends it for good, and the other goes on', async () => {
    await sendHalves([plainFile(1), plainFile(2)]);
    const [stopped] = copies();
    eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_PAUSE);
    await expect.poll(async () => (await notices()).filter((notice) => notice.endsWith('stop'))).toHaveLength(2);

    eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: stopped?._id, roomID: stage.roomID });
    eventBus.trigger(APP_EVENTS.HANDLE_UPLOAD_RESUME);
    await expectArrived(plainFile(2));
    expect(await offsets()).toEqual([0, 0, HALF]);
    expect(await isRevoked(stopped?.file?.tempURL)).toBe(true);
  });

  test.each<[string, () => Promise<unknown>]>([
    ['that the server refuses', () => stage.server.knobs.spoilNextUpload({ by: 'refuse', afterBytes: 10 })],
    ['whose new token is refused too', () => stage.server.knobs.answer401('/api/upload', 2)],
    [
      'whose refresh breaks down',
      async () => {
        await stage.server.knobs.answer401('/api/upload');
        await stage.server.knobs.answerWith({ path: '/signin/refresh', status: 500 });
      },
    ],
    [
      'whose preview is refused',
      async () => {
        await stage.server.knobs.spoilNextUpload({ by: 'cut', afterBytes: 10 });
        await stage.server.knobs.spoilNextUpload({ by: 'refuse', afterBytes: 10 });
      },
    ],
  ])('one %s shows failed, and "Redo" delivers it as the same reply', async (_name, spoil) => {
    const reply = await stage.hearFromBen('Well?');
    const picture = await pictureFile(900, 900);
    await spoil();
    await send([picture], {}, reply);
    await expect.poll(copies).toMatchObject([{ isFailed: true, isSending: false }]);
    const [attributes = {}] = copies();
    expect(await isRevoked(attributes.file?.tempURL)).toBe(false);

    repeatMessage({ attributes });
    await expectArrived(picture);
    expect(await stage.payloads()).toMatchObject([{ localID: attributes.localID, repliedMessageId: reply.id }]);
  });

  test('one that lacks only its echo is not uploaded again', async () => {
    await stage.server.knobs.swallowNext('sendMessage');
    await send([plainFile()]);
    await expect.poll(stage.payloads).toHaveLength(1);
    vi.advanceTimersByTime(15_000);
    repeatMessage({ attributes: copies()[0] ?? {} });

    await expect.poll(copies).toEqual([]);
    const [first, second] = await stage.payloads();
    expect([second, await offsets()]).toEqual([first, [0]]);
  });

  test('one that has vanished leaves as it was picked; one too long to copy fails without a request, also at its repeat', async () => {
    const folder = await navigator.storage.getDirectory();
    const pickVanishing = async (sizeBytes: number) => {
      const handle = await folder.getFileHandle('gone.bin', { create: true });
      await new Blob([new Uint8Array(sizeBytes)]).stream().pipeTo(await handle.createWritable());
      const [preview = {}] = await pick(await handle.getFile());
      await folder.removeEntry('gone.bin');
      return preview;
    };
    FileUploadHelper.handleSend(await pickVanishing(SIZE));
    await expect.poll(stage.payloads).toMatchObject([{ file: { file: { size: SIZE } } }]);
    await expect.poll(copies).toEqual([]);

    FileUploadHelper.handleSend(await pickVanishing(21 * 1024 * 1024));
    await expect.poll(copies).toMatchObject([{ isFailed: true }]);
    repeatMessage({ attributes: copies()[0] ?? {} });
    await expect.poll(copies).toMatchObject([{ isFailed: true }]);
    expect(await requests('POST')).toHaveLength(1);
    expect(page.getByText('There is no Internet').all()).toEqual([]);
    await expect.element(page.getByText('The file has changed since you attached it').first()).toBeVisible();
  });

  test('one whose page went away goes up anew, with its text and preview, and once', async () => {
    const picture = await pictureFile(900, 900);
    await stage.server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 10 });
    await send([picture], { message: 'The view' });
    const [before] = copies();
    await expect.poll(offsets).toHaveLength(1);
    // Only what lies on disk is left.
    unsentMessages.start()();
    stage.onClose(unsentMessages.start());
    expect(copies()).toEqual([]);

    await resumeUploads();
    expect(copies()).toMatchObject([{ _id: before?._id, message: before?.message, isFileUploading: true }]);
    await expectArrived(picture);
    const [payload, ...others] = await stage.payloads();
    expect(payload).toMatchObject({ localID: before?._id, file: { thumb: { frame: { width: 256 }, name: STORED } } });
    await resumeUploads();
    expect([others, copies()]).toEqual([[], []]);
  });

  test('several come back in the order of their sending', async () => {
    await sendHalves([1, 2, 3, 4].map(plainFile));
    const names = () => copies().map(({ file }) => file?.file?.originalName);
    const before = names();
    unsentMessages.start()();
    stage.onClose(unsentMessages.start());
    await resumeUploads();
    expect([before.length, names()]).toEqual([4, before]);
  });

  test('the end of the session ends it, and it begins anew for the same user alone', async () => {
    await sendHalves([plainFile()]);
    const [copy] = copies();
    const abort = vi.spyOn(XMLHttpRequest.prototype, 'abort');
    loginUserManager.clear();
    pageReload.request();

    expect([abort.mock.calls.length, stage.reload.mock.calls.length]).toEqual([1, 1]);
    expect(await isRevoked(copy?.file?.tempURL)).toBe(true);
    await stage.signIn(stage.server.accounts[1]);
    await resumeUploads();
    expect(copies()).toEqual([]);
    await stage.signIn();
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    await resumeUploads();
    await expectArrived(plainFile());
  });
});
