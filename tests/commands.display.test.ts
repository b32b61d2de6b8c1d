import { spawn } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { PNG } from 'pngjs';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { findChromium } from '../app/runtime/chromium/engine/findChromium.mjs';
import { processesNaming } from '../app/runtime/testing/processes';
import { IpcApplicationStateEvent } from '../app/shared/channels/names';
import type { HostBridge } from '../app/shared/HostBridge';
import { projectFolder } from '../scripts/paths';

declare const hostBridge: HostBridge;

/** The first start has to build: a minute's work for the processor, and nine minutes on a machine with load 70. */
const BUILD_LIMIT_MS = 600_000;
vi.setConfig({ testTimeout: BUILD_LIMIT_MS });
const SHOWN = 'Ctrl+C here quits';

const folder = mkdtempSync(join(tmpdir(), 'nerlo-commands-'));
const browser = join(folder, 'browser');
const hosts = () => processesNaming(join(folder, 'out/app/main.js'));
const nothingIsLeft = () => expect.poll(() => processesNaming(folder)).toEqual([]);
/** Below those that the system gives away, or another program could get it between two commands. */
const port = randomInt(20_000, 32_000);

async function occupyPort() {
  const server = createServer((socket) => socket.destroy());
  await once(server.listen(port, '127.0.0.1'), 'listening');
  return server;
}

/** A command as a person types it, on a machine without a display, a session bus or a credential store. */
function npm(command: string, ...args: string[]) {
  const { DISPLAY, WAYLAND_DISPLAY, ...inherited } = process.env;
  const env = {
    ...inherited,
    DBUS_SESSION_BUS_ADDRESS: `unix:path=${join(folder, 'no-bus')}`,
    NERLO_APP_DATA: join(folder, 'data'),
    NERLO_CHROMIUM: browser,
    NERLO_OUT: join(folder, 'out'),
    NERLO_PORT: String(port),
  };
  const child = spawn('npm', ['run', '--silent', command, ...args], { cwd: projectFolder, env });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream.on('data', (text) => {
      output += text;
    });
  }
  // "close" comes only when every process that shares the output has gone.
  const ended = once(child, 'close').then(([code]) => ({ code, lastLine: output.trim().split('\n').at(-1) }));
  onTestFinished(() => void child.kill());
  const says = (text: string) => expect.poll(() => output, { timeout: BUILD_LIMIT_MS }).toContain(text);
  return { child, ended, says };
}

beforeAll(() => {
  writeFileSync(browser, `#!/bin/sh\nexec "${findChromium()}" --remote-debugging-port=0 "$@"`, { mode: 0o755 });
});
afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));

test('npm start builds, names an account and a picture, turns a second start away, and ends with npm', async () => {
  const first = npm('start');
  await first.says('password');
  await first.says('A picture of the window is in');
  const { data } = PNG.sync.read(readFileSync(join(folder, 'out/window.png')));
  expect(new Set(data).size, 'shades in the picture').toBeGreaterThan(50);

  expect(await npm('start').ended).toEqual({ code: 0, lastLine: expect.stringContaining('is running already, and') });

  first.child.kill('SIGKILL');
  await first.ended;
  await nothingIsLeft();
});

test('the host that follows a reset stays with its command, which says so when that host is killed', async () => {
  const command = npm('start');
  await command.says(SHOWN);
  const [before] = hosts();
  const [debuggingPort] = readFileSync(join(folder, 'data/Nerlo-Cordo/engine/DevToolsActivePort'), 'utf8').split('\n');
  const [context] = (await chromium.connectOverCDP(`http://127.0.0.1:${debuggingPort}`)).contexts();
  context?.on('dialog', () => {});
  await context
    ?.pages()
    .find((page) => page.url().includes('index.html'))
    ?.evaluate(
      (channel) => hostBridge.ipc.send(channel),
      IpcApplicationStateEvent.resetApplicationDataToDefaultAndRelaunch,
    );

  // A process that the old host is about to start bears its name for a moment, too.
  await expect.poll(hosts).not.toContain(before);
  await expect.poll(hosts).toHaveLength(1);
  process.kill(Number(hosts()[0]), 'SIGKILL');

  expect(await command.ended).toEqual({ code: 1, lastLine: 'The messenger was ended by the signal SIGKILL.' });
  await nothingIsLeft();
});

test.each(['start', 'server'])('npm run %s says so when another program has the port', async (command) => {
  const other = await occupyPort();
  onTestFinished(() => void other.close());

  expect(await npm(command).ended).toEqual({ code: 1, lastLine: expect.stringMatching(/^Another program listens/) });
});

test('npm run server answers until npm is ended', async () => {
  const command = npm('server');
  await command.says('Ctrl+C ends the server');
  expect((await fetch(`http://127.0.0.1:${port}/api/v2/test`)).status).toBe(200);

  command.child.kill();
  await command.ended;
});

test('npm test breaks off when npm is killed, and leaves no browser behind', async () => {
  // What the browsers are started with names their own folder in there.
  vi.stubEnv('TMPDIR', folder);
  onTestFinished(() => void vi.unstubAllEnvs());
  const command = npm('test', 'navigation.engine');
  await expect.poll(() => processesNaming(folder), { timeout: BUILD_LIMIT_MS }).not.toEqual([]);

  command.child.kill('SIGKILL');
  // The runner's last line, when it gets to its end.
  expect((await command.ended).lastLine).not.toContain('Duration');
  await nothingIsLeft();
});
