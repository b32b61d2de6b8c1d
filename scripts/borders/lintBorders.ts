import { readFileSync } from 'node:fs';
import { relative, sep } from 'node:path';
import { filesIn, projectFolder } from '../paths';
import { borderFault } from './borderFault';

const importedName = /(?:\bfrom |^import |\bimport\()'([^']+)'/g;

/** One line for each import that crosses a border. */
export function lintBorders(): string[] {
  return filesIn('app', /\.tsx?$/).flatMap((path) => {
    const file = relative(projectFolder, path).replaceAll(sep, '/');
    return readFileSync(path, 'utf8')
      .split('\n')
      .flatMap((line, index) =>
        [...line.matchAll(importedName)].flatMap(([, specifier = '']) => {
          const fault = borderFault(file, specifier);
          return fault ? [`${file}:${index + 1} imports '${specifier}': ${fault}`] : [];
        }),
      );
  });
}
