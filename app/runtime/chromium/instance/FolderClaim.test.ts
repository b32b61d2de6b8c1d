/*
 * Plays other computers through hand-made links, whose text, such as `office-pc-0a1b`, holds the
 * name that `take` answers. The pause between two looks is replaced by a call of `onLook`, where a
 * test does what the other computer would do meanwhile; twelve looks without a change count as
 * silence. Claims made by `claimHere` are released after each test, which stops their timers
 * before the folder goes.
 */
import {
  closeSync,
  existsSync,
  lutimesSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  readFileSync,
  readlinkSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { hostname, tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FolderClaim } from './FolderClaim';

let onLook = () => {};
// Vitest lifts this above the imports. It works because `onLook` is read only when a pause is
// called.
vi.mock('node:timers/promises', () => ({ setTimeout: async () => onLook() }));

let folder: string;
let path: string;
const claims: FolderClaim[] = [];

function claimHere(onLost = () => {}) {
  const claim = new FolderClaim(folder, onLost);
  claims.push(claim);
  return claim;
}

/**
 * Sets the time of the link itself, as its target does not exist. A negative age lies in the
 * future.
 */
const stir = (ageS = 0) => lutimesSync(path, Date.now() / 1000 - ageS, Date.now() / 1000 - ageS);

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'claim-'));
  path = join(folder, 'running-on');
  onLook = () => {};
});
afterEach(() => {
  for (const claim of claims.splice(0)) claim.release();
  rmSync(folder, { recursive: true });
});

test('a folder that nobody has is taken, and free again afterwards, also when the last run was killed', async () => {
  expect(await claimHere().take()).toBeUndefined();
  expect(readlinkSync(path)).toContain(hostname());
  expect(await claimHere().take()).toBeUndefined();
  // Both claims wrote the same text, so releasing the first removes the link that the second made.
  claims[0]?.release();
  expect(existsSync(path)).toBe(false);
});

test('another computer that is alive keeps the folder until it has quit', async () => {
  symlinkSync('office-pc-0a1b', path);
  stir(60);
  onLook = () => stir();
  expect(await claimHere().take()).toEqual({ name: 'office-pc', isSilent: false });
  expect(readlinkSync(path)).toBe('office-pc-0a1b');

  // The link vanishes during the watch, so `take` tries again and finds nobody.
  onLook = () => rmSync(path, { force: true });
  expect(await claimHere().take()).toBeUndefined();
});

test('a silent computer loses the folder only to an answer, and not when it has stirred meanwhile', async () => {
  symlinkSync('office-pc-0a1b', path);
  const claim = claimHere();
  expect(await claim.take()).toEqual({ name: 'office-pc', isSilent: true });
  // This claim wrote no link, so releasing it leaves the other computer's alone.
  claim.release();
  stir(-1);
  claim.forgetSilent();
  expect(readlinkSync(path)).toBe('office-pc-0a1b');

  expect(await claim.take()).toEqual({ name: 'office-pc', isSilent: true });
  claim.forgetSilent();
  expect(await claimHere().take()).toBeUndefined();
});

test('a computer that wakes after it has lost the folder writes into no file of the new one, and locks none', async () => {
  symlinkSync('office-pc-0a1b', path);
  mkdirSync(join(folder, 'engine'));
  const stored = join(folder, 'engine/storage');
  writeFileSync(stored, 'See you at nine');
  const stillOpen = openSync(stored, 'a');
  const claim = claimHere();
  await claim.take();
  claim.forgetSilent();

  // The descriptor still belongs to the old file, which `forgetSilent` has replaced by a copy.
  writeSync(stillOpen, ', or not');
  closeSync(stillOpen);
  expect(readFileSync(stored, 'utf8')).toBe('See you at nine');
});

test('after a power cut nobody is asked, but a computer that has the same name and lives is heeded', async () => {
  symlinkSync(`${hostname()}-0a1b`, path);
  stir();
  onLook = () => stir(-1);
  expect(await claimHere().take()).toEqual({ name: hostname(), isSilent: false });

  // Ten years ago is before this system started, so the link counts as a leftover and is not
  // watched.
  stir(10 * 365 * 86_400);
  expect(await claimHere().take()).toBeUndefined();
});

test.each([
  ['this computer, whose clock went back after a power cut', () => `${hostname()}-0a1b`],
  ['whoever had the folder of which this one is a copy', () => `office-pc-0a1b.${statSync(folder).ino + 1}`],
])('nobody is asked about %s', async (_, leftBehind) => {
  symlinkSync(leftBehind(), path);
  // An hour ahead is later than the system's start, so the link is watched first and found silent.
  stir(-3600);
  expect(await claimHere().take()).toBeUndefined();
});

test('the browser of a killed run keeps its lock, by which the next one waits for it', async () => {
  await claimHere().take();
  mkdirSync(join(folder, 'engine'));
  symlinkSync(`${hostname()}-1234`, join(folder, 'engine/SingletonLock'));
  await claimHere().take();
  expect(readlinkSync(join(folder, 'engine/SingletonLock'))).toBe(`${hostname()}-1234`);
});

test("an earlier version on another computer is known by its browser's lock, and lives while it touches the reserve", async () => {
  mkdirSync(join(folder, 'engine'));
  symlinkSync('office-pc-1234', join(folder, 'engine/SingletonLock'));
  let size = 0;
  // There is no link to touch here; the changing time of the reserve is the only sign of life.
  onLook = () => writeFileSync(join(folder, 'reserve'), 'x'.repeat(++size));
  expect(await claimHere().take()).toEqual({ name: 'office-pc', isSilent: false });

  onLook = () => {};
  const claim = claimHere();
  expect(await claim.take()).toEqual({ name: 'office-pc', isSilent: true });
  // Removes the browser's lock too, by which the next `take` would find the same computer again.
  claim.forgetSilent();
  expect(await claim.take()).toBeUndefined();
});

test.each<[string, () => void]>([
  ['taken', () => symlinkSync('home-pc-0a1b', path)],
  ['taken and left again', () => {}],
])('who has slept while the folder was %s hears of it', async (_, change) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  const onLost = vi.fn();
  await claimHere(onLost).take();
  rmSync(path);
  change();
  // Moves the clock without firing the beat, as sleep does. The gap is far above the twelve
  // seconds within which a missing link would be put back.
  vi.setSystemTime(Date.now() + 3_600_000);
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  await expect.poll(() => onLost.mock.calls).toHaveLength(1);
});

test('a link that somebody has cleaned away is put back, and the application runs on', async () => {
  // `Date` stays real, so the beat sees a gap of moments and writes the link again.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const onLost = vi.fn();
  await claimHere(onLost).take();
  rmSync(path);
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  await expect.poll(() => readlinkSync(path)).toContain(hostname());
  expect(onLost).not.toHaveBeenCalled();
});
