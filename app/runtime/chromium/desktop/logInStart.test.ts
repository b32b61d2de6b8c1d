/*
 * Writes a log-in entry into a temporary folder, reads it back as text and removes it again.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { autostartEntry } from './logInStart';

test('the log-in entry passes odd arguments on as they are, and goes without a trace', async ({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), 'log-in-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const entry = autostartEntry(() => ({
    name: 'Trial',
    platform: 'linux',
    launcher: '/opt/trial',
    folder: () => folder,
  }));

  await entry.set(true, ['--hidden', '100% $HOME\nHidden=true']);
  expect(await entry.isEnabled()).toBe(true);
  const file = readFileSync(join(folder, 'autostart', 'Trial.desktop'), 'utf8');
  // `%` is doubled; `$` gets a backslash, which the file's own escaping doubles. The line break
  // becomes `\n`, so `Hidden=true` stays within the argument and cannot become a setting.
  expect(file).toContain(`${String.raw`"--hidden" "100%% \\$HOME\nHidden=true"`}\n`);

  await entry.set(false);
  expect([await entry.isEnabled(), readdirSync(join(folder, 'autostart'))]).toEqual([false, []]);
});
