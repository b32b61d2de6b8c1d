/*
 * Checks the renderer's TypeScript sources for declared events that nobody raises; raising one
 * only in tests, galleries, benches, fixtures or a testing folder does not count.
 */
import { readFileSync } from 'node:fs';
import { relative, sep } from 'node:path';
import { filesIn, projectFolder } from '../paths';
import { unraisedEvents } from './unraisedEvents';

const DEVELOPMENT_ONLY = /\.(test|gallery|bench|fixture)\.tsx?$|\/testing\//;

export function lintEvents(): string[] {
  const files = filesIn('app/renderer', /\.tsx?$/).map((path) => ({
    path: relative(projectFolder, path).replaceAll(sep, '/'),
    text: readFileSync(path, 'utf8'),
  }));
  return unraisedEvents(files.filter(({ path }) => !DEVELOPMENT_ONLY.test(path)));
}
