import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import type { Readable } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import { promisify } from 'node:util';
import { imageOf } from '../chromium/pixels';
import { XConnection } from '../chromium/windows/x11/XConnection';
import { ignore } from '../common/promises';

const MANAGER_LIMIT_MS = 30_000;

export interface VirtualDisplay {
  /** For `DISPLAY`. */
  name: string;
  savePicture(path: string): Promise<void>;
  stop(): Promise<void>;
}

function failureOf(child: ChildProcess, program: string): Promise<never> {
  const failure = new Promise<never>((_, reject) => {
    const fail = () => reject(new Error(`The virtual display needs the program ${program}, which did not start.`));
    child.once('error', fail).once('exit', fail);
  });
  failure.catch(() => {});
  return failure;
}

async function end(child: ChildProcess | undefined): Promise<void> {
  if (child?.pid && child.exitCode === null && child.signalCode === null && child.kill()) await once(child, 'exit');
}

async function awaitManager(x: XConnection): Promise<void> {
  const deadline = Date.now() + MANAGER_LIMIT_MS;
  while ((await x.numbers(x.root, '_NET_WORKAREA')).length === 0) {
    if (Date.now() > deadline) throw new Error('The window manager of the virtual display did not start.');
    await pause(10);
  }
}

/**
 * With its first key a display announces a keyboard, and a manager that hears of it lets go of its own keys for a moment:
 * Alt+F4 would reach the page. Who has no xdotool presses none.
 */
async function pressFirstKey(env: NodeJS.ProcessEnv): Promise<void> {
  await promisify(execFile)('xdotool', ['key', 'Shift_L'], { env }).catch(ignore);
}

/** An X server without a screen (Xvfb) under a window manager (openbox), on a display number that is free. */
export async function startVirtualDisplay({ width = 1440, height = 900 } = {}): Promise<VirtualDisplay> {
  const args = ['-displayfd', '3', '-screen', '0', `${width}x${height}x24`, '-nolisten', 'tcp'];
  // The shell ends the server when its input closes, so it also goes when this process is killed.
  const watch = 'exec 4<&0; Xvfb "$@" & server=$!; (read _ <&4; kill $server) & wait $server';
  const server = spawn('sh', ['-c', watch, 'sh', ...args], {
    stdio: ['pipe', 'ignore', 'ignore', 'pipe'],
    detached: true,
  });
  const hasEnded = once(server, 'exit').catch(() => {});
  let manager: ChildProcess | undefined;
  let connection: XConnection | undefined;
  const stop = async () => {
    connection?.close();
    await end(manager);
    server.stdin?.destroy();
    await hasEnded;
    server.stdio[3]?.destroy();
  };
  try {
    const [number] = await Promise.race([once(server.stdio[3] as Readable, 'data'), failureOf(server, 'Xvfb')]);
    const name = `:${String(number).trim()}`;
    const x = await XConnection.open(name);
    connection = x;
    const env = { ...process.env, DISPLAY: name };
    await pressFirstKey(env);
    manager = spawn('openbox', ['--sm-disable'], { stdio: 'ignore', env, detached: true });
    await Promise.race([awaitManager(x), failureOf(manager, 'openbox')]);
    const savePicture = async (path: string) => {
      const { png } = await imageOf(await x.picture(x.root, { x: 0, y: 0, width, height }));
      await mkdir(dirname(path), { recursive: true });
      await writeFile(path, png);
    };
    return { name, savePicture, stop };
  } catch (error) {
    await stop();
    throw error;
  }
}
