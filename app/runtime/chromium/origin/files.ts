import { type FileHandle, open } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, sep } from 'node:path';
import type { OpenFiles } from './OpenFiles';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.wasm': 'application/wasm',
};

/** The bundler names these after their content. */
const NAMED_BY_CONTENT = /[/\\]assets[/\\][^/\\]+-[\w-]{8}\.\w+$/;
/** An installer may still be writing a younger file, and half of it would stay for good. */
const SETTLED_MS = 10_000;

/** Otherwise each start would ask for every script, sheet and font whether it is still the same. */
function lifetimeOf(path: string, ctimeMs: number): string {
  const lasts = NAMED_BY_CONTENT.test(path) && Date.now() - ctimeMs > SETTLED_MS;
  return lasts ? 'max-age=31536000, immutable' : 'no-cache';
}

/** Fails for whatever is not a file inside the folder, or was not when the application started. */
export async function serveFile(
  folder: string,
  openFiles: OpenFiles,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const path = join(folder, decodeURIComponent(request.url?.split('?')[0] ?? ''));
  if (!path.startsWith(folder + sep)) throw new Error('Outside the folder');
  const present = await open(path).catch(() => undefined);
  const file = present ?? openFiles.get(path);
  if (!file) throw new Error('No such file');
  await answer(file, path, request, response).finally(() => present?.close());
}

async function answer(
  file: FileHandle,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { size, ino, ctimeMs } = await file.stat();
  // The browser keeps the compiled form of a script for as long as its tag stays the same. Not the file's date:
  // an installer sets that, and two versions of a page may share it and their size.
  const headers = {
    'Content-Type': TYPES[extname(path)] ?? 'application/octet-stream',
    'Cache-Control': lifetimeOf(path, ctimeMs),
    'Accept-Ranges': 'bytes',
    'Permissions-Policy': 'display-capture=(self)',
    'X-Content-Type-Options': 'nosniff',
    'X-Frame-Options': 'SAMEORIGIN',
    ETag: `"${size}-${ino}-${ctimeMs}"`,
  };
  if (request.headers['if-none-match'] === headers.ETag) return void response.writeHead(304, headers).end();
  const content = Buffer.alloc(size);
  await file.read(content, 0, size, 0);
  const range = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '');
  const start = Number(range?.[1]);
  const last = Math.min(range?.[2] ? Number(range[2]) : size, size - 1);
  if (!range || start > last) return void response.writeHead(200, { ...headers, 'Content-Length': size }).end(content);
  const part = content.subarray(start, last + 1);
  response.writeHead(206, {
    ...headers,
    'Content-Length': part.length,
    'Content-Range': `bytes ${start}-${last}/${size}`,
  });
  response.end(part);
}
