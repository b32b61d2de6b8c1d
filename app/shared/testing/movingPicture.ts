import { blankPicture } from './blankPicture';

const HEADER_BYTES = 19;
const FOR_EVER = [0x21, 0xff, 11, ...new TextEncoder().encode('NETSCAPE2.0'), 3, 1, 0, 0, 0];

/** Of a blank picture, for a while: its pixel, or a white one. It goes when the next frame comes. */
function frameOf(blank: Uint8Array, frameMs: number, isWhite: boolean): Uint8Array {
  const frame = blank.slice();
  frame.set([0x09, frameMs / 10], 3);
  if (isWhite) frame.set([0x4c], 20);
  return frame;
}

/** A GIF of 2 KB in which one pixel blinks, however many it has. Who wants to see that takes frames of some length. */
export function movingPicture(width: number, height: number, frameMs = 20): Uint8Array<ArrayBuffer> {
  const still = blankPicture(width, height);
  const blank = still.subarray(HEADER_BYTES, -1);
  const frames = Array.from({ length: 100 }, (_, index) => [...frameOf(blank, frameMs, index % 2 === 1)]).flat();
  return new Uint8Array([...still.subarray(0, HEADER_BYTES), ...FOR_EVER, ...frames, 0x3b]);
}
