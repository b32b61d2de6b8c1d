import { parse } from 'node:path';

/** Linux counts a name in bytes, Windows in letters: a sender's 130 Russian letters are already too many. */
const LONGEST_NAME_BYTES = 255;
/** What follows the dot of "1. Minutes of ..." is text, and is cut like any other. */
const LONGEST_EXTENSION_BYTES = 32;

/** The name with `mark` before its extension, its stem cut where the file system would refuse the whole. */
export function fittingName(name: string, mark = ''): string {
  const { name: stem, ext: extension } = parse(name);
  const whole = stem + mark + extension;
  if (Buffer.byteLength(whole) <= LONGEST_NAME_BYTES) return whole;
  const [start, end] = Buffer.byteLength(extension) > LONGEST_EXTENSION_BYTES ? [name, mark] : [stem, mark + extension];
  // The encoder writes whole characters only.
  const { read } = new TextEncoder().encodeInto(start, new Uint8Array(LONGEST_NAME_BYTES - Buffer.byteLength(end)));
  return start.slice(0, read) + end;
}
