import { appendFileSync, mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { appendFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { DiskReserve } from './DiskReserve';

vi.mock('node:fs', { spy: true });
vi.mock('node:fs/promises', { spy: true });

const MEGABYTE = 1024 * 1024;

function openDisk() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const folder = mkdtempSync(join(tmpdir(), 'disk-reserve-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  let freeMegabytes = 500;
  const onFull = vi.fn();
  const reserve = new DiskReserve(folder, onFull, () => freeMegabytes * MEGABYTE);
  onTestFinished(() => reserve.stop());
  /** How many reserves there are, and how often the user has been told. */
  const after = (megabytes: number) => {
    freeMegabytes = megabytes;
    return expect.poll(() => {
      vi.advanceTimersByTime(60_000);
      return [readdirSync(folder).length, onFull.mock.calls.length];
    });
  };
  return { folder, reserve, after };
}

test('keeps a file while there is room, and gives it up with one word when the disk is full', async () => {
  const { folder, reserve, after } = openDisk();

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

test('gives it up when the quota of its user is used up, of which the disk tells nothing', async () => {
  const { reserve, after } = openDisk();
  reserve.start();
  await after(500).toEqual([1, 0]);
  const refuse = () => {
    throw Object.assign(new Error('Disk quota exceeded'), { code: 'EDQUOT' });
  };
  vi.mocked(appendFileSync).mockImplementation(refuse);
  vi.mocked(appendFile).mockImplementation(async () => refuse());

  await after(500).toEqual([0, 1]);
  // The room that it took is free, but no more than that.
  const triedBefore = vi.mocked(appendFile).mock.calls.length;
  const tries = () => vi.advanceTimersByTime(60_000) && vi.mocked(appendFile).mock.calls.length - triedBefore;
  await expect.poll(tries).toBeGreaterThan(1);
  await after(500).toEqual([0, 1]);

  vi.mocked(appendFileSync).mockRestore();
  vi.mocked(appendFile).mockRestore();
  await after(500).toEqual([1, 1]);
});

test('makes way before the browser starts on a disk that is full already', () => {
  const onFull = vi.fn();
  const reserve = new DiskReserve('/nowhere', onFull, () => 0);
  reserve.start();
  reserve.stop();
  expect(onFull).toHaveBeenCalledOnce();
});
