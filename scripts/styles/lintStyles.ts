/*
 * Gathers the sources under `app` that can name colours or variables, and returns what styleFaults
 * finds wrong in them.
 */
import { readFileSync } from 'node:fs';
import { relative, sep } from 'node:path';
import { filesIn, projectFolder } from '../paths';
import { styleFaults } from './styleFaults';

export function lintStyles(): string[] {
  // The pattern leaves out tests: `view.ts` is read, `view.test.ts` is not. Forward slashes are
  // needed because styleFaults compares paths with that of the theme sheet.
  const files = filesIn('app', /(?<!\.test)\.(css|hbs|html|tsx?)$/).map((path) => ({
    path: relative(projectFolder, path).replaceAll(sep, '/'),
    text: readFileSync(path, 'utf8'),
  }));
  return styleFaults(files);
}
