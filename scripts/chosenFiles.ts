import { basename } from 'node:path';
import { filesIn } from './paths';

export interface ChosenFile {
  name: string;
  path: string;
}

/** The "NAME.kind.ts" files below a folder whose NAME holds one of the wanted texts; all of them when none is wanted. */
export function chosenFiles(folder: string, kind: string, wanted: string[]): ChosenFile[] {
  return filesIn(folder, new RegExp(`\\.${kind}\\.tsx?$`))
    .map((path) => ({ path, name: basename(path).replace(/\..*/, '') }))
    .filter(
      ({ name }) => wanted.length === 0 || wanted.some((text) => name.toLowerCase().includes(text.toLowerCase())),
    );
}
