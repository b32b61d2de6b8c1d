import { readFileSync } from 'node:fs';
import { relative, sep } from 'node:path';
import { filesIn, projectFolder } from '../paths';
import { borderFault } from './borderFault';
import { importsIn } from './importsIn';

/** One line for each import that crosses a border. */
export function lintBorders(): string[] {
  return filesIn('app', /\.(tsx?|css)$/).flatMap((path) => {
    const file = relative(projectFolder, path).replaceAll(sep, '/');
    return importsIn(readFileSync(path, 'utf8')).flatMap(({ specifier, line }) => {
      const fault = borderFault(file, specifier);
      return fault ? [`${file}:${line} imports '${specifier}': ${fault}`] : [];
    });
  });
}
