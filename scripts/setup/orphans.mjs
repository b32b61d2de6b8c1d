import { existsSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { isRunning } from './isRunning.mjs';

/** Removes what killed commands have left in `parent`. Their folders are called "NAME.", with the number of the process. */
export function removeOrphans(/** @type {string} */ parent, /** @type {string} */ name) {
  for (const entry of existsSync(parent) ? readdirSync(parent) : []) {
    const [entryName, pid] = entry.split('.');
    if (entryName === name && Number(pid) && !isRunning(Number(pid))) removeIfQuiet(join(parent, entry));
  }
}

/** A program that has outlived its command may still write there. A later command finds it done. */
export function removeIfQuiet(/** @type {string} */ folder) {
  try {
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  } catch {}
}
