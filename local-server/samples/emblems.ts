import type { Avatar, ServerState } from '../core';
import { storeAvatar } from '../people/avatars';

/** A colour, and lines around the middle of a square of 64. */
const EMBLEMS = {
  sprout: ['3fb68b', 'M0 15V0M0 4c-11 0-15-6-15-14C-5-10 0-5 0 4zM0 0c0-10 6-15 15-15C15-6 10 0 0 0z'],
  cup: ['d9a03f', 'M-13-5H9V6a9 9 0 0 1-9 9h-4a9 9 0 0 1-9-9zM9-2h2a5 5 0 0 1 0 10H9M-6-15v4M2-15v4'],
  letter: ['3fa9c9', 'M-15-10h30v21h-30zM-15-10 0 3l15-13'],
  horn: ['e8825a', 'M-15-4h7L8-13v26L-8 4h-7zM-8 4l2 10M14-3v6'],
  star: ['9b7be8', 'M0-15 4.5-5 15-4 7 3l2.5 11L0 8.5-9.5 14-7 3l-8-7 10.5-1z'],
  bars: ['6f86a8', 'M-11 13V3M0 13v-26M11 13V-4'],
  pencil: ['e56b8f', 'M-13 13l2-9L6-13l7 7-17 17zM2-9l7 7'],
  flag: ['e8825a', 'M-10 15v-29h23l-6 8 6 8h-23'],
  book: ['5b8def', 'M0-8c-4-4-10-4-15-3v21c5-1 11-1 15 3 4-4 10-4 15-3v-21c-5-1-11-1-15 3zv21'],
  lock: ['55627a', 'M-11-3h22v17h-22zM-7-3v-5a7 7 0 0 1 14 0v5'],
} as const;

/** A sample room's picture. */
export function emblem(state: ServerState, name: keyof typeof EMBLEMS): Avatar {
  const [color, lines] = EMBLEMS[name];
  const pen = 'fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" stroke-linejoin="round"';
  const shapes = `<path fill="#${color}" d="M-32-32h64v64h-64z"/><path ${pen} d="${lines}"/>`;
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="-32 -32 64 64">${shapes}</svg>`;
  return storeAvatar(state, { mimeType: 'image/svg+xml', base64: Buffer.from(drawing).toString('base64') });
}
