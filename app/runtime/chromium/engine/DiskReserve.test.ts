import { mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { DiskReserve } from './DiskReserve';

const MEGABYTE = 1024 * 1024;

test('keeps a file while there is room, and gives it up with one word when the disk is full', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const folder = mkdtempSync(join(tmpdir(), 'disk-reserve-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  let freeMegabytes = 500;
  const onFull = vi.fn();
  const reserve = new DiskReserve(folder, onFull, () => freeMegabytes * MEGABYTE);
  onTestFinished(() => reserve.stop());
  const after = (megabytes: number) => {
    freeMegabytes = megabytes;
    return expect.poll(() => {
      vi.advanceTimersByTime(60_000);
      return [readdirSync(folder).length, onFull.mock.calls.length];
    });
  };

  const path = join(folder, 'reserve');
  writeFileSync(path, 'of a host that was killed while it wrote');
  reserve.start();
  await after(500).toEqual([1, 0]);
  await expect.poll(() => statSync(path).size).toBe(8 * MEGABYTE);
  await after(50).toEqual([1, 0]);
  await after(0).toEqual([0, 1]);
  // Its own room, which is used up again.
  await after(8).toEqual([0, 1]);
  await after(0).toEqual([0, 1]);
  await after(500).toEqual([1, 1]);
  await after(0).toEqual([0, 2]);
});

test('makes way before the browser starts on a disk that is full already', () => {
  const onFull = vi.fn();
  const reserve = new DiskReserve('/nowhere', onFull, () => 0);
  reserve.start();
  reserve.stop();
  expect(onFull).toHaveBeenCalledOnce();
});
