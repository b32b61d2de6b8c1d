import { readFileSync } from 'node:fs';
import { imageSize } from 'image-size';
import { invalid, type ServerState } from '../core';
import { findFile, placeOnDisk } from './storedFiles';

const MOST_PIXELS = 64_000_000;
const MOST_DRAWING_BYTES = 100_000;
const MOST_DRAWING_REFERENCES = 20;

function sizeOf(content: Uint8Array) {
  try {
    return imageSize(content);
  } catch {
    // Whatever it is, no client takes it for a picture.
    return { width: 0, height: 0, type: undefined };
  }
}

/** Pictures of few bytes can keep every client busy that draws them. */
export function refuseTrap(content: Uint8Array): void {
  const { width, height, type } = sizeOf(content);
  if (width * height > MOST_PIXELS) throw invalid('The picture is too large');
  if (type !== 'svg') return;
  const references =
    Buffer.from(content)
      .toString()
      .match(/\bhref\s*=|url\(/gi) ?? [];
  if (content.length > MOST_DRAWING_BYTES || references.length > MOST_DRAWING_REFERENCES) {
    throw invalid('The drawing is too intricate');
  }
}

export function refuseStoredTrap(state: ServerState, name: string): void {
  if (findFile(state, name)) refuseTrap(readFileSync(placeOnDisk(state, name)));
}
