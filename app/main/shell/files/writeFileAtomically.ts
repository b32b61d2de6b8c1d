import { closeSync, fsyncSync, mkdirSync, openSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

const OWNER_MAY_WRITE = 0o200;

/** Readers, a second process among them, see the old content or the new, also after a crash or on a full disk. */
export function writeFileAtomically(path: string, data: string | Uint8Array): void {
  const mode = statSync(path, { throwIfNoEntry: false })?.mode ?? 0o600;
  // A rename asks only the folder for leave, and would replace a file that somebody has locked on purpose.
  if (!(mode & OWNER_MAY_WRITE)) throw new Error(`${path} is write-protected`);
  const draft = `${path}.${process.pid}.tmp`;
  try {
    const file = openSync(draft, 'w', mode & 0o777);
    try {
      writeFileSync(file, data);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    renameSync(draft, path);
  } catch (error) {
    rmSync(draft, { force: true });
    throw error;
  }
}

/** For the application's own files, whose folder may not exist yet. */
export function saveOwnFile(path: string, data: string | Uint8Array): void {
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
  writeFileAtomically(path, data);
}
