import { decodeBeside } from './decodeBeside';
import { pixelsOf } from './takeTurns';

/** A busy machine must lose nobody's photo: an idle one needs a small part of it. */
const USUAL_MS = 2000;
const MS_PER_MEGAPIXEL = 50;

/**
 * The engine keeps what it has decoded for a moment. Of a picture that has no room beside that, it says at once that it is
 * decoded, and then a frame waits for it. A machine with more than 4 GB has room for twice as many as others.
 */
const mostPixelsKept = () =>
  ((navigator as { deviceMemory?: number }).deviceMemory ?? 0) > 4 ? 56_000_000 : 28_000_000;
const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
let keptPixels = 0;

/** By address. The engine decodes a picture anew for each size in which it is drawn, and then a frame waits for it. */
const outcomes = new Map<string, boolean>();
let lastTrial: Promise<unknown> = Promise.resolve();

/** Undefined until it has been tried. */
export const isQuick = ({ src }: HTMLImageElement): boolean | undefined => outcomes.get(src);

const decode = (picture: HTMLImageElement) => picture.decode().catch(() => {});
const decodeDot = () => decode(Object.assign(new Image(), { src: DOT }));

/**
 * In a page that stands still, the engine lets go of nothing until it has been asked for something else, often enough; in a
 * hidden one not even then.
 */
async function makeRoom(isAwaited: boolean): Promise<void> {
  for (let request = 0; request < 30; request++) {
    if (document.hidden) {
      // What comes meanwhile may have room.
      if (!isAwaited) return;
      await new Promise(requestAnimationFrame);
      request = 0;
    }
    await decodeDot();
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  keptPixels = 0;
}

async function fetchFile(src: string): Promise<Blob> {
  const answer = await fetch(src);
  // Its text would pass for a picture that is decoded at once.
  if (!answer.ok) throw new Error('The server has no picture');
  return answer.blob();
}

async function decodeFile(picture: HTMLImageElement, file: Blob): Promise<void> {
  const decoded = await decodeBeside(picture, file);
  // Several of 200 MB would pile up before the engine lets go of them.
  if (decoded instanceof ImageBitmap) decoded.close();
}

/**
 * Decodes a loaded picture beside the page, one after the other. Measured: a photo of 400 KB can be stored in so many layers
 * that each time takes half a minute. Fails when a file that it needs does not come, as on a line that has just been cut.
 */
export async function tryDecoding(picture: HTMLImageElement): Promise<void> {
  const { src } = picture;
  const pixels = pixelsOf(picture);
  const mostMs = USUAL_MS + (MS_PER_MEGAPIXEL * pixels) / 1e6;
  // One that is larger than all that room is decoded apart from it, out of its file. No other picture waits for that.
  const file = pixels > mostPixelsKept() ? await fetchFile(src) : undefined;
  const trial = lastTrial.then(async () => {
    if (outcomes.has(src) || picture.src !== src) return;
    if (keptPixels && keptPixels + pixels > mostPixelsKept()) await makeRoom(true);
    keptPixels += pixels;
    // In a page that has not been in sight yet, the engine decodes nothing until it is.
    if (document.hidden) await decodeDot();
    // Another picture may have followed it meanwhile.
    if (picture.src !== src) return;
    const start = performance.now();
    // What is damaged is drawn as far as it goes.
    await (file ? decodeFile(picture, file) : picture.decode()).catch(() => {});
    const tookMs = performance.now() - start;
    if (picture.src === src) outcomes.set(src, tookMs < mostMs);
  });
  lastTrial = trial;
  // While nobody waits for it.
  void trial.then(() => {
    if (lastTrial === trial && keptPixels > mostPixelsKept() / 2 && !document.hidden) lastTrial = makeRoom(false);
  });
  return trial;
}
