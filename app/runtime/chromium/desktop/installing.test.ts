import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { installPackage } from './installing';

// Code 126 is a closed password prompt and leaves no reason behind. Code 2 is a failure, of which
// only the error output is kept, without "Unpacking".
test.for([
  [126, undefined],
  [2, 'The lock is held'],
])(
  'an installation that ends with %d still starts the application again, and leaves the reason "%s"; odd names stay names',
  async ([code, reason], { onTestFinished }) => {
    const folder = mkdtempSync(join(tmpdir(), 'installing-'));
    const notes = join(folder, 'notes');
    for (const name of ['pkexec', 'launcher']) {
      writeFileSync(
        join(folder, name),
        `#!/bin/sh\nprintf '[%s]' ${name} "$@" >> "${notes}"\necho Unpacking\necho The lock is held >&2\nexit ${code}\n`,
        {
          mode: 0o755,
        },
      );
    }
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
    onTestFinished(() => {
      vi.unstubAllEnvs();
      rmSync(folder, { recursive: true });
    });

    const file = join(folder, 'a b $(c).deb');
    installPackage(file, [join(folder, 'launcher'), 'd; e']);

    // The script runs on after the call. The launcher's note comes last, after any reason was
    // written, so the file can then be read without waiting.
    await expect
      .poll(() => existsSync(notes) && readFileSync(notes, 'utf8'))
      .toBe(`[pkexec][dpkg][-i][${file}][launcher][d; e]`);
    const refusal = `${file}.refused`;
    expect(existsSync(refusal) ? readFileSync(refusal, 'utf8') : undefined).toBe(reason);
  },
);
