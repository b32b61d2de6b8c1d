import { readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';

export const projectFolder = fileURLToPath(new URL('..', import.meta.url));

/** `NERLO_OUT` lets two builds of one checkout run side by side. An empty one would put the build over the sources. */
export const outFolder = resolve(projectFolder, process.env.NERLO_OUT || 'out');

export const packagesFolder = join(outFolder, 'packages');

/** What this checkout made once and must keep: its random keys and the local server's state. Never in git. */
export const localFolder = join(projectFolder, '.local');

/** For `node`: the process ends when its parent does. */
export const endWithParent = ['--require', join(projectFolder, 'scripts/endWithParent.cjs')];

/** Full paths of the files below a folder of the project whose names match. */
export function filesIn(folder: string, pattern = /./): string[] {
  return readdirSync(join(projectFolder, folder), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && pattern.test(entry.name))
    .map((entry) => join(entry.parentPath, entry.name))
    .sort();
}
