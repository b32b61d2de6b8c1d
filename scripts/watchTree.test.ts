/*
 * Checks on a real temporary folder that watchTree goes on reporting files, by their path from the
 * root, after the tree itself has changed.
 */
import { appendFileSync, mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { watchTree } from './watchTree';

test('hears a file again after it was saved by renaming, and the files of a new folder', async () => {
  const root = mkdtempSync(join(tmpdir(), 'watch-tree-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  mkdirSync(join(root, 'old'));
  writeFileSync(join(root, 'old/view.ts'), '');
  const heard: string[] = [];
  // What watchTree returns is called when the test ends.
  onTestFinished(watchTree(root, (file) => heard.push(file)));
  // Earlier reports are cleared first, so that only this change can satisfy the wait. Reports come
  // with a delay, hence the polling.
  async function hears(file: string, change: (path: string) => void) {
    heard.length = 0;
    change(join(root, file));
    await expect.poll(() => heard, { timeout: 15_000 }).toContain(file);
  }

  // The rename puts another file in the place of the first. The later append shows whether that
  // one is heard too.
  await hears('old/view.ts', (path) => {
    writeFileSync(`${path}~`, 'saved');
    renameSync(`${path}~`, path);
  });
  await hears('new', (path) => mkdirSync(path));
  await hears('old/view.ts', (path) => appendFileSync(path, ' again'));
  await hears('new/model.ts', (path) => writeFileSync(path, ''));
});
