import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

export const projectFolder = fileURLToPath(new URL('..', import.meta.url));

/** `NERLO_OUT` lets two builds of one checkout run side by side. */
export const outFolder = resolve(projectFolder, process.env.NERLO_OUT ?? 'out');

/** What this checkout made once and must keep: its random keys and the local server's state. Never in git. */
export const localFolder = join(projectFolder, '.local');
