import { loggable } from '../../connection/logging';
import { FILE_TYPE_MULTIPART, IMAGE_FILTER } from '../../core/consts';
import { prettifyTime } from '../../core/helpers';
import { log } from '../../core/logging';
import { decodeBeside, isVast, toLoadable } from '../../core/pictures';
import type { FileFrame, FileMetadata } from '../../records/messages';
import { capture, type ReducedPicture, toReducedPicture } from './reducePicture';

const LOAD_TIMEOUT_MS = 10_000;
const PNG = 'image/png';
const FRAME_WAIT_MS = 50;
const MAX_FRAME_WAITS = 20;

/** What a picked file has turned out to be. */
export interface FileFacts {
  mimeType: string;
  frame?: FileFrame;
  tempThumb?: ReducedPicture;
  metaData?: FileMetadata & { mimeType?: string };
}

/** A decoded photo takes some 50 MB, and a hundred may be picked at once. */
let lastPicture: Promise<unknown> = Promise.resolve();

/** Never fails: what cannot be read as the picture, video or clip that it claims to be is a plain file. */
export async function examineFile(file: File, mimeType: string): Promise<FileFacts> {
  const examine = examinerOf(file, mimeType);
  if (!examine) return { mimeType };
  let address = '';
  try {
    address = URL.createObjectURL(await toLoadable(file));
    return { mimeType, ...(await examine(file, address)) };
  } catch (error) {
    log.error('A file is attached without a preview:', loggable(error));
    return { mimeType: FILE_TYPE_MULTIPART };
  } finally {
    URL.revokeObjectURL(address);
  }
}

function examinerOf({ name }: File, mimeType: string) {
  if (mimeType.includes('image') || IMAGE_FILTER.test(`image/${name.split('.').at(-1)}`)) return examineInTurn;
  if (mimeType.includes('video')) return examineVideo;
  return mimeType.includes('audio') ? examineAudio : undefined;
}

function examineInTurn(file: File, address: string) {
  const facts = lastPicture.then(() => examinePicture(file, address));
  lastPicture = facts.catch(() => {});
  return facts;
}

async function examinePicture(file: File, address: string) {
  const picture = new Image();
  await load(picture, address, 'load');
  if (isVast(picture)) throw new Error('No client would show it');
  const frame = { width: picture.naturalWidth, height: picture.naturalHeight };
  // Viewers look at the bytes of every other kind, but take a drawing's type at its word.
  const type = file.type.includes('svg') ? PNG : file.type;
  return {
    frame,
    tempThumb: await toReducedPicture(capture(await decodeBeside(picture, file), frame), file.name, type),
  };
}

function examineVideo(file: File, address: string) {
  const video = document.createElement('video');
  return withLoaded(video, address, async () => {
    const canvas = await captureFrame(video);
    const tempThumb = await toReducedPicture(canvas, `${file.name.replace(/\.[^.]*$/, '')}.png`, PNG);
    return { tempThumb, metaData: { ...lengthOf(video), frame: tempThumb.frame } };
  });
}

/** A frame that has been loaded is not always ready to be drawn yet, and would leave an empty picture. */
async function captureFrame(video: HTMLVideoElement): Promise<HTMLCanvasElement> {
  for (let waits = 0; ; waits++) {
    const canvas = capture(video, { width: video.videoWidth, height: video.videoHeight });
    const pixels = canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height).data;
    if (waits === MAX_FRAME_WAITS || pixels?.some(Boolean)) return canvas;
    await new Promise((resolve) => setTimeout(resolve, FRAME_WAIT_MS));
  }
}

function examineAudio(file: File, address: string) {
  const audio = new Audio();
  return withLoaded(audio, address, async () => ({ metaData: { ...lengthOf(audio), mimeType: file.type } }));
}

async function withLoaded<Facts>(player: HTMLMediaElement, address: string, read: () => Promise<Facts>) {
  player.muted = true;
  player.preload = 'auto';
  try {
    await load(player, address, 'loadeddata');
    return await read();
  } finally {
    // Frees the decoder, of which the engine has only so many.
    player.removeAttribute('src');
    player.load();
  }
}

function load(element: HTMLImageElement | HTMLMediaElement, address: string, readyEvent: string): Promise<unknown> {
  let timer: ReturnType<typeof setTimeout>;
  return new Promise((resolve, reject) => {
    timer = setTimeout(() => reject(new Error('It did not load in time')), LOAD_TIMEOUT_MS);
    element.addEventListener(readyEvent, resolve);
    element.addEventListener('error', () => reject(new Error('It is not what its type says')));
    element.src = address;
  }).finally(() => clearTimeout(timer));
}

function lengthOf({ duration }: HTMLMediaElement) {
  const totalSeconds = Number.isFinite(duration) ? Math.round(duration) : 0;
  return { duration: prettifyTime(totalSeconds), totalSeconds };
}
