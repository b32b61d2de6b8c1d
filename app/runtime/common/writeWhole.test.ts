/*
 * Checks what writeWhole leaves in the folder when the disk is full, by making the draft file a
 * link to a device that refuses every write.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writeWhole } from './writeWhole';

test.runIf(process.platform === 'linux')('on a full disk the old file stays, and no other', ({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), 'whole-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const path = join(folder, 'file');
  writeWhole(path, 'old');
  // The name must match the draft's name in writeWhole exactly; otherwise the write would miss the
  // link and succeed.
  symlinkSync('/dev/full', `${path}.${process.pid}.new`);

  expect(() => writeWhole(path, 'new')).toThrow('ENOSPC');

  expect([readFileSync(path, 'utf8'), readdirSync(folder)]).toEqual(['old', ['file']]);
});
