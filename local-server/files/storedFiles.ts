import { createHash } from 'node:crypto';
import { linkSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ServerState } from '../core';

export const FILES_TABLE = 'CREATE TABLE files (name TEXT PRIMARY KEY, contentType TEXT NOT NULL);';

export interface StoredFile {
  /** Such as "webdav/files/abc". */
  name: string;
  /** What a message holds, and what stands behind the server's address in a link. */
  path: string;
  contentType: string;
  sizeBytes: number;
}

/** By a hash, so that no name from outside chooses a place on the disk. */
export function placeOnDisk(state: ServerState, name: string): string {
  return join(state.filesFolder, createHash('sha256').update(name).digest('hex'));
}

export function findFile(state: ServerState, name: string): StoredFile | undefined {
  const contentType = state.store.value<string>('SELECT contentType FROM files WHERE name = ?', name);
  const facts = contentType && statSync(placeOnDisk(state, name), { throwIfNoEntry: false });
  return facts ? { name, path: `/api/v2/file/${name}`, contentType, sizeBytes: facts.size } : undefined;
}

export function storeFile(
  state: ServerState,
  name: string,
  content: string | Uint8Array,
  contentType?: string,
): StoredFile {
  writeFileSync(placeOnDisk(state, name), content);
  return register(state, name, contentType);
}

/** For a file that lies on the same disk already. It stays where it is too, and takes no room twice. */
export function adoptFile(state: ServerState, name: string, path: string, contentType?: string): StoredFile {
  rmSync(placeOnDisk(state, name), { force: true });
  linkSync(path, placeOnDisk(state, name));
  return register(state, name, contentType);
}

function register(state: ServerState, name: string, contentType = 'application/octet-stream'): StoredFile {
  state.store.run('INSERT OR REPLACE INTO files VALUES (?, ?)', name, contentType);
  return findFile(state, name) as StoredFile;
}
