import { randomBytes } from 'node:crypto';
import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { localFolder } from '../paths';

export interface Keys {
  AESPassword: string;
  DEFAULT_ENCRYPTION_KEY: string;
}

/**
 * A deployment's keys where the environment names them, else those that this checkout made at first use. The latter must
 * last: stored texts and files are enciphered with them.
 */
export function keysFor({ NERLO_AES_PASSWORD, NERLO_DEFAULT_ENCRYPTION_KEY }: NodeJS.ProcessEnv): Keys {
  const made = () =>
    madeOnce('keys.json', () => ({
      AESPassword: randomBytes(15).toString('base64url'),
      DEFAULT_ENCRYPTION_KEY: randomBytes(24).toString('base64url'),
    }));
  return {
    AESPassword: NERLO_AES_PASSWORD || made().AESPassword,
    DEFAULT_ENCRYPTION_KEY: NERLO_DEFAULT_ENCRYPTION_KEY || made().DEFAULT_ENCRYPTION_KEY,
  };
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
