/*
 * Runs several starts inside one process against real sockets, each test with a temporary folder
 * of its own, and checks who gets the lock and what the holder hears. `start` keeps every outcome
 * in `locks`, so `afterEach` can free the names before the folder goes. The pause between attempts
 * is replaced by a counter, so hundreds of attempts pass without real waiting and a test can act
 * at a chosen moment of that counted time.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type InstanceLock, nameOf, takeInstanceLock } from './singleInstance';

let waitedMs = 0;
vi.mock('node:timers/promises', () => ({
  setTimeout: async (ms: number) => {
    waitedMs += ms;
  },
}));

let folder: string;
const locks: (InstanceLock | undefined)[] = [];

async function start(args: string[], onSecondStart: (args: string[]) => boolean = () => true, on = folder) {
  const lock = await takeInstanceLock(on, args, onSecondStart);
  locks.push(lock);
  return lock;
}

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'instance-'));
});
afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so no lock is released again after the next
  // test.
  for (const lock of locks.splice(0)) lock?.release();
  rmSync(folder, { recursive: true });
});

test('of several starts at one moment one goes on, and hears the arguments of the others', async () => {
  const heard = vi.fn((_: string[]) => true);
  const taken = await Promise.all([[], ['a b', 'ü'], []].map((args) => start(args, heard)));

  // Each call runs as far as `listen` before it first waits, so the first in the list takes the
  // name.
  expect(taken.map(Boolean)).toEqual([true, false, false]);
  expect(heard.mock.calls).toEqual(expect.arrayContaining([[['a b', 'ü']], [[]]]));
  expect(await start([], heard, join(folder, 'other'))).toBeDefined();
});

test('a second start hears on which screen the first one shows', async () => {
  const onFirst = vi.fn();
  locks.push(await takeInstanceLock(folder, [], () => true, ':7'));
  await takeInstanceLock(folder, [], () => true, ':0', onFirst);
  expect(onFirst.mock.calls).toEqual([[':7']]);
});

test('drops the arguments of a caller that does not know the token', async () => {
  const heard = vi.fn((_: string[]) => true);
  await start([], heard);
  // The running instance keeps its token in memory; the second start reads the file and so sends a
  // proof that does not match.
  writeFileSync(join(folder, 'instance-token'), 'guessed');

  await start(['link']);

  expect(heard.mock.calls).toEqual([[[]]]);
});

test('hears the links of its second starts also after a start on another computer that shares the folder', async () => {
  const heard = vi.fn((_: string[]) => true);
  await start([], heard);
  // By another name it is another folder, as on another computer.
  const elsewhere = `${folder}-elsewhere`;
  // `resolve` does not follow links, so the two paths hash to different names while both lead to
  // the same token file.
  symlinkSync(folder, elsewhere);
  onTestFinished(() => rmSync(elsewhere));
  expect(await start([], () => true, elsewhere)).toBeDefined();

  await start(['link'], heard);
  expect(heard.mock.calls).toEqual([[['link']]]);
});

/** Takes the name as another user of the machine, and records what it is told. Only root can play that user. */
async function holdAsStranger(name: string) {
  const script = `
    const server = require('node:net').createServer((socket) => {
      socket.write('?');
      socket.on('data', (text) => console.log('heard ' + text));
    });
    server.listen('\\0${name}'.padEnd(108, '\\0'), () => console.log('ready'));`;
  const stranger = spawn(process.execPath, ['-e', script], { uid: 65_534, cwd: '/' });
  onTestFinished(() => void stranger.kill());
  let output = '';
  stranger.stdout.on('data', (text) => {
    output += text;
  });
  await once(stranger.stdout, 'data');
  return { stranger, output: () => output };
}

test.runIf(process.getuid?.() === 0)(
  'another user who has taken the name neither keeps it from starting nor hears its links',
  async () => {
    const { stranger, output } = await holdAsStranger(nameOf(folder));

    const heard = vi.fn((_: string[]) => true);
    const taken = await Promise.all([[], []].map((args) => start(args, heard)));
    expect(taken.filter(Boolean)).toHaveLength(1);
    expect(await start(['link'], heard)).toBeUndefined();
    expect(heard.mock.calls).toEqual([[[]], [['link']]]);

    stranger.kill();
    await once(stranger, 'exit');
    // The secret chosen because of the stranger stays in the folder, so this start still goes to
    // the running instance's name, not to the plain one that is free again.
    expect(await start([], heard)).toBeUndefined();
    expect(output()).toBe('ready\n');
  },
);

test('takes the place of an instance that is ending, also when its last writes take twenty seconds', async () => {
  const ending = await start([], () => {
    // At 50 ms a pause, 400 refused attempts bring the counter to 20 000, which leaves room within
    // the 500 attempts.
    if (waitedMs >= 20_000) ending?.release();
    return false;
  });
  waitedMs = 0;
  expect(await start([])).toBeDefined();
});

test('works on a folder that takes no file', async () => {
  writeFileSync(join(folder, 'file'), '');
  // The path leads through a plain file, so no token can be written: the proof fails to match, yet
  // the second start is still answered and gives way.
  const full = join(folder, 'file', 'inside');
  expect([await start([], () => true, full), await start([], () => true, full)].map(Boolean)).toEqual([true, false]);
});
