import { readFileSync } from 'node:fs';
import { relative, sep } from 'node:path';
import { filesIn, projectFolder } from '../paths';
import { borderFault } from './borderFault';
import { focusFaults } from './focusFaults';
import { importsIn } from './importsIn';

/** One line for each import that crosses a border, and for each place that takes the keyboard by itself. */
export function lintBorders(): string[] {
  return filesIn('app', /\.(tsx?|css)$/).flatMap((path) => {
    const file = relative(projectFolder, path).replaceAll(sep, '/');
    const source = readFileSync(path, 'utf8');
    const importFaults = importsIn(source).flatMap(({ specifier, line }) => {
      const fault = borderFault(file, specifier);
      return fault ? [`${file}:${line} imports '${specifier}': ${fault}`] : [];
    });
    return [...importFaults, ...focusFaults(file, source)];
  });
}
