import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { installPackage } from './installing';

test('a refused password still starts the application again, and odd names stay names', async ({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), 'installing-'));
  const notes = join(folder, 'notes');
  for (const name of ['pkexec', 'launcher']) {
    writeFileSync(join(folder, name), `#!/bin/sh\nprintf '[%s]' ${name} "$@" >> "${notes}"\nexit 126\n`, {
      mode: 0o755,
    });
  }
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true });
  });

  installPackage('/a b/$(c).deb', [join(folder, 'launcher'), 'd; e']);

  await expect
    .poll(() => existsSync(notes) && readFileSync(notes, 'utf8'))
    .toBe('[pkexec][dpkg][-i][/a b/$(c).deb][launcher][d; e]');
});
