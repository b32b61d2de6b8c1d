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
  const file = join(localFolder, 'keys.json');
  if (!existsSync(file)) createKeys(file);
  return JSON.parse(readFileSync(file, 'utf8'));
}

function createKeys(file: string): void {
  const keys: Keys = {
    AESPassword: randomBytes(15).toString('base64url'),
    DEFAULT_ENCRYPTION_KEY: randomBytes(24).toString('base64url'),
  };
  const draft = `${file}.${process.pid}`;
  mkdirSync(localFolder, { recursive: true });
  try {
    writeFileSync(draft, JSON.stringify(keys, null, 2), { mode: 0o600 });
    // Unlike a rename, a link never replaces the keys that a second process made a moment earlier.
    linkSync(draft, file);
  } catch (error) {
    if (!existsSync(file)) throw error;
  } finally {
    rmSync(draft, { force: true });
  }
}
