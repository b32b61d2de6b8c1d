import { cpSync, existsSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { projectFolder } from '../paths';

/** As Node.js looks for it. */
function findPackage(name: string, from: string): string | undefined {
  const folder = join(from, 'node_modules', name);
  if (existsSync(folder)) return folder;
  return relative(projectFolder, from) === '' ? undefined : findPackage(name, dirname(from));
}

/** The folders of these packages and of all that they need. */
export function packageFolders(names: readonly string[]): string[] {
  const folders = new Set<string>();
  const collect = (name: string, from: string) => {
    // Optional packages of other systems are not installed.
    const folder = findPackage(name, from);
    if (!folder || folders.has(folder)) return;
    folders.add(folder);
    const { dependencies, optionalDependencies } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
    for (const needed of Object.keys({ ...dependencies, ...optionalDependencies })) collect(needed, folder);
  };
  for (const name of names) collect(name, projectFolder);
  return [...folders];
}

/** Copies packages with all that they need into `target`, in the checkout's own arrangement. */
export function copyPackages(names: readonly string[], target: string): void {
  for (const folder of packageFolders(names)) {
    cpSync(folder, join(target, relative(projectFolder, folder)), { recursive: true, dereference: true });
  }
}
