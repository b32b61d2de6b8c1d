import { apiClientFactory } from '../../../connection/http';
import { channel, SOCKET_IS_BACK } from '../../../core/bus';
import { toLoadable } from '../../../core/pictures';

/** In pixels, of a square one. That makes letters of 8 readable in a plan that is 1,600 wide. */
const READABLE_SIDE = 3000;
/** No canvas can be much longer. */
const LONGEST_SIDE = 32_000;
/** No longer drawing is painted, and what only its sender calls one may be as long as a film. */
const MOST_BYTES = 100_000;

/** A long chart needs its pixels across, too. The time to paint it grows with all of them, and they stay as many. */
function readableSide({ naturalWidth, naturalHeight }: HTMLImageElement): number {
  const [short = 1, long = 1] = [naturalWidth, naturalHeight].sort((one, other) => one - other);
  return Math.min(LONGEST_SIDE, Math.round(READABLE_SIDE * Math.sqrt(long / short)));
}

async function sharpen(picture: HTMLImageElement, attempt: AbortController): Promise<void> {
  const { signal } = attempt;
  const { data } = await apiClientFactory.baseInstance.get<Blob>(picture.src, {
    responseType: 'blob',
    signal,
    onDownloadProgress: ({ loaded, total = loaded }) => total > MOST_BYTES && attempt.abort(),
  });
  const side = readableSide(picture);
  // A quarter of the pixels can also be painted in time during a call, and shows more than the picture that came.
  const content = await toLoadable(data, side).catch(() => toLoadable(data, Math.round(side / 2)));
  if (signal.aborted) return;
  const address = URL.createObjectURL(content);
  signal.addEventListener('abort', () => URL.revokeObjectURL(address));
  // Loaded before it is shown, so that no frame is without a picture.
  await Object.assign(new Image(), { src: address }).decode();
  // The viewers know the picture by its "src".
  if (!signal.aborted) picture.srcset = address;
}

/**
 * For a loaded picture that is shown. A drawing (SVG) comes with as many pixels as a message needs; here it gets enough for
 * its small letters, in place. Until then, and where that fails, it stays as it came. Answers the way to stop.
 */
export function sharpenDrawing(picture: HTMLImageElement, mimeType = ''): () => void {
  if (!/svg/i.test(mimeType)) return () => {};
  let attempt = new AbortController();
  const begin = () => {
    if (picture.srcset) return;
    attempt.abort();
    attempt = new AbortController();
    sharpen(picture, attempt).catch(() => {});
  };
  begin();
  channel('socket-channel').on(SOCKET_IS_BACK, begin);
  return () => {
    channel('socket-channel').off(SOCKET_IS_BACK, begin);
    attempt.abort();
  };
}
