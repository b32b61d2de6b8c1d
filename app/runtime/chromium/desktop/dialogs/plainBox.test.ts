import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showPlainBox } from './plainBox';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'boxes-'));
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
  // A locale without UTF-8, so the second test passes only if the programs are given another one.
  vi.stubEnv('LC_ALL', 'C');
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

/** The programs of a desktop, each with what it does once it has noted its last argument. */
function install(programs: Record<string, string>): void {
  // All three are written, and those that a test does not name exit with 1, so no real program of
  // the machine opens a box.
  for (const name of ['zenity', 'kdialog', 'xmessage']) {
    const script = `for text; do :; done\nprintf %s "$text" > ${join(folder, 'shown')}-${name}\n${programs[name] ?? 'exit 1'}`;
    writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  }
}

const textIn = (name: string) => {
  const path = join(folder, `shown-${name}`);
  return existsSync(path) ? readFileSync(path, 'utf8') : undefined;
};

test('a box that its program refuses is shown by the next one, and none twice', async () => {
  install({ zenity: 'exit 255', kdialog: 'exit 0' });
  expect(await showPlainBox('Title', 'Не удалось')).toBe(true);
  expect([textIn('zenity'), textIn('kdialog'), textIn('xmessage')]).toEqual([
    '--text=Не удалось',
    'Не удалось',
    undefined,
  ]);

  install({});
  expect(await showPlainBox('Title', 'Text')).toBe(false);
});

test('programs that read text by the locale get one with UTF-8', async () => {
  // As the real one, which takes its arguments for broken text else.
  install({ zenity: '[ "$(locale charmap)" = UTF-8 ] || exit 255' });
  expect(await showPlainBox('Title', 'Не удалось')).toBe(true);
  // No note from the second program means that the first one took the text.
  expect(textIn('kdialog')).toBeUndefined();
});
