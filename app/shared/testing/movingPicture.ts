import { blankPicture } from './blankPicture';

const HEADER_BYTES = 19;
const FOR_EVER = [0x21, 0xff, 11, ...new TextEncoder().encode('NETSCAPE2.0'), 3, 1, 0, 0, 0];

/** Of a blank picture: one white pixel for 20 ms, which goes when the next frame comes. */
function blink(frame: Uint8Array): Uint8Array {
  frame.set([0x09, 2], 3);
  frame.set([0x4c], 20);
  return frame;
}

/** A GIF of 2 KB in which one pixel blinks, however many it has. */
export function movingPicture(width: number, height: number): Uint8Array<ArrayBuffer> {
  const still = blankPicture(width, height);
  const frame = still.subarray(HEADER_BYTES, -1);
  const frames = Array.from({ length: 50 }, () => [...frame, ...blink(frame.slice())]).flat();
  return new Uint8Array([...still.subarray(0, HEADER_BYTES), ...FOR_EVER, ...frames, 0x3b]);
}
