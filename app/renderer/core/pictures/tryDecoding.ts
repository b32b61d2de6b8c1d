/** A busy machine must lose nobody's photo: an idle one needs a small part of it. */
const USUAL_MS = 2000;
const MS_PER_MEGAPIXEL = 50;

/** By address. The engine decodes a picture anew for each size in which it is drawn, and then a frame waits for it. */
const outcomes = new Map<string, boolean>();
let lastTrial: Promise<unknown> = Promise.resolve();
/** Nothing is decoded while the window is hidden. */
let visibleSince = 0;
document.addEventListener('visibilitychange', () => {
  visibleSince = performance.now();
});

/** Undefined until it has been tried. */
export const isQuick = ({ src }: HTMLImageElement): boolean | undefined => outcomes.get(src);

/**
 * Decodes a loaded picture beside the page, one after the other. Measured: a photo of 400 KB can be stored in so many layers
 * that each time takes half a minute.
 */
export function tryDecoding(picture: HTMLImageElement): Promise<void> {
  const { src, naturalWidth, naturalHeight } = picture;
  const mostMs = USUAL_MS + (MS_PER_MEGAPIXEL * naturalWidth * naturalHeight) / 1e6;
  const trial = lastTrial.then(async () => {
    if (outcomes.has(src) || picture.src !== src) return;
    const start = performance.now();
    // What is damaged is drawn as far as it goes.
    await picture.decode().catch(() => {});
    const tookMs = performance.now() - Math.max(start, visibleSince);
    if (picture.src === src) outcomes.set(src, tookMs < mostMs);
  });
  lastTrial = trial;
  return trial;
}
