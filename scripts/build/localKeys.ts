import { randomBytes } from 'node:crypto';
import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { localFolder } from '../paths';

export interface Keys {
  AESPassword: string;
  DEFAULT_ENCRYPTION_KEY: string;
}

/** The keys of this checkout, made at first use. They must last: stored texts and files are enciphered with them. */
export function localKeys(): Keys {
  return madeOnce('keys.json', () => ({
    AESPassword: randomBytes(15).toString('base64url'),
    DEFAULT_ENCRYPTION_KEY: randomBytes(24).toString('base64url'),
  }));
}

export function madeOnce<Secret>(name: string, make: () => Secret): Secret {
  const file = join(localFolder, name);
  if (!existsSync(file)) create(file, make());
  return JSON.parse(readFileSync(file, 'utf8'));
}

function create(file: string, secret: unknown): void {
  const draft = `${file}.${process.pid}`;
  mkdirSync(localFolder, { recursive: true });
  try {
    writeFileSync(draft, JSON.stringify(secret, null, 2), { mode: 0o600 });
    // Unlike a rename, a link never replaces the keys that a second process made a moment earlier.
    linkSync(draft, file);
  } catch (error) {
    if (!existsSync(file)) throw error;
  } finally {
    rmSync(draft, { force: true });
  }
}
