/*
 * Fills a temporary folder with empty files, so that only their mode bits decide what counts as a
 * program.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { findChromium } from './findChromium.mjs';

test('takes a program from the path, unless the setting names one, even a wrong one', ({ onTestFinished }) => {
  const PATH = mkdtempSync(join(tmpdir(), 'programs-'));
  onTestFinished(() => rmSync(PATH, { recursive: true }));
  writeFileSync(join(PATH, 'chromium'), '', { mode: 0o644 });
  writeFileSync(join(PATH, 'chromium-browser'), '', { mode: 0o755 });

  expect(findChromium({ PATH })).toBe(join(PATH, 'chromium-browser'));
  expect(findChromium({ PATH, NERLO_CHROMIUM: process.execPath })).toBe(process.execPath);
  // A folder passes the execute check but is no file, and the search does not go on to the path.
  expect(findChromium({ PATH, NERLO_CHROMIUM: PATH })).toBeUndefined();
});
