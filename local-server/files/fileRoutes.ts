import { createReadStream } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { type Answer, found, open, perServer, type ServerState } from '../core';
import { findFile, placeOnDisk, type StoredFile } from './storedFiles';

/** "cut" and "silent" send the first half of the file, and then break the line or say no more. */
export type FileMishap = 'cut' | 'silent' | 'withoutLength';

export const plannedMishaps = perServer((): FileMishap[] => []);

/** No token: pictures and videos are loaded by elements, which can send none. */
export const fileRoutes = [
  open('GET /api/v2/file/*name', ({ state, params, headers }) =>
    answerWithFile(state, found(findFile(state, params.name), 'File'), headers.range),
  ),

  // Sounds are asked for by their stored name alone.
  open('GET /webdav/files/:id', ({ state, params, headers }) =>
    answerWithFile(state, found(findFile(state, `webdav/files/${params.id}`), 'File'), headers.range),
  ),
];

/** One range; any other wish gets the whole file, as HTTP allows. The end is included. */
function rangeOf(header: string | undefined, sizeBytes: number): { start: number; end: number } | undefined {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (first) return { start: Number(first), end: Math.min(last ? Number(last) : sizeBytes, sizeBytes - 1) };
  return last ? { start: Math.max(sizeBytes - Number(last), 0), end: sizeBytes - 1 } : undefined;
}

function answerWithFile(state: ServerState, { name, contentType, sizeBytes }: StoredFile, wish?: string): Answer {
  const range = rangeOf(wish, sizeBytes);
  if (range && range.start > range.end) {
    return { status: 416, body: '', headers: { 'Content-Range': `bytes */${sizeBytes}` } };
  }
  const { start, end } = range ?? { start: 0, end: sizeBytes - 1 };
  const mishap = plannedMishaps(state).shift();
  const headers = {
    'Accept-Ranges': 'bytes',
    // Anybody may have uploaded it: opened as a page, it must not run as one of this server.
    'Content-Security-Policy': 'sandbox',
    ...(mishap !== 'withoutLength' && { 'Content-Length': end - start + 1 }),
    ...(range && { 'Content-Range': `bytes ${start}-${end}/${sizeBytes}` }),
  };
  const isWhole = mishap !== 'cut' && mishap !== 'silent';
  const body = (response: ServerResponse) => {
    const lastSent = isWhole ? end : Math.floor((start + end - 1) / 2);
    const content = createReadStream(placeOnDisk(state, name), { start, end: Math.max(start, lastSent) });
    content.on('error', () => response.destroy()).pipe(response, { end: isWhole });
    if (mishap === 'cut') content.on('end', () => response.socket?.end());
    response.on('close', () => content.destroy());
  };
  return { status: range ? 206 : 200, contentType, headers, body };
}
