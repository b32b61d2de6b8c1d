import { createHash, randomUUID } from 'node:crypto';
import { readFileSync, rmSync } from 'node:fs';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ignore } from '../../common/promises';
import { writeWhole } from '../../common/writeWhole';

/** For 25 s: a quit may wait ten for what a page still writes, and ten more for the browser. */
const ATTEMPTS = 500;
const ANSWER_LIMIT_MS = 10_000;
const MAX_MESSAGE_LENGTH = 100_000;

export interface InstanceLock {
  release(): void;
}

/** As long as a socket's name can be. Some versions of Node.js fill up a shorter one, and others would not meet it. */
const LINUX_NAME_LENGTH = 108;

/** On Linux and Windows a name without a file: taking it is one step, and it goes with the process. */
function addressOf(folder: string): string {
  const name = `instance-${createHash('sha256').update(resolve(folder)).digest('hex').slice(0, 24)}`;
  if (process.platform === 'linux') return `\0${name}`.padEnd(LINUX_NAME_LENGTH, '\0');
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name);
}

function listen(address: string): Promise<Server | undefined> {
  return new Promise((resolve, reject) => {
    const server = createServer({ allowHalfOpen: true });
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(undefined) : reject(error),
    );
    server.listen(address, () => resolve(server));
  });
}

/** Any user of the machine can reach the name, so arguments count only from one who can read the token's file. */
function hearSecondStart(socket: Socket, token: string, onSecondStart: (args: string[]) => boolean): void {
  let text = '';
  socket.setEncoding('utf8').on('error', ignore).write('?');
  socket.on('data', (part) => {
    text += part;
    if (text.length > MAX_MESSAGE_LENGTH) socket.destroy();
  });
  socket.on('end', () => {
    const [proof, ...args] = text.split('\0');
    socket.end(onSecondStart(proof === token ? args : []) ? '!' : '');
  });
}

function readToken(path: string): string {
  try {
    return readFileSync(path, 'utf8');
  } catch {
    return '';
  }
}

/** False when the other instance is gone or on its way out. */
function tellFirst(address: string, tokenPath: string, args: readonly string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address).setEncoding('utf8');
    socket.on('data', (answer: string) => {
      // Cut to what the first one takes: it hangs up on more, and this one would try again and again.
      if (answer === '?') socket.end([readToken(tokenPath), ...args].join('\0').slice(0, MAX_MESSAGE_LENGTH));
      else resolve(true);
    });
    // One that hangs still has the files.
    socket.setTimeout(ANSWER_LIMIT_MS, () => {
      resolve(true);
      socket.destroy();
    });
    socket.on('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'ECONNREFUSED' && address.startsWith('/')) rmSync(address, { force: true });
    });
    socket.on('close', () => resolve(false));
  });
}

/** `onSecondStart` answers false once this instance is ending; the newcomer then waits to take its place. */
export async function takeInstanceLock(
  folder: string,
  args: readonly string[],
  onSecondStart: (args: string[]) => boolean,
): Promise<InstanceLock | undefined> {
  const address = addressOf(folder);
  const tokenPath = join(folder, 'instance-token');
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const server = await listen(address);
    if (server) {
      const token = randomUUID();
      try {
        writeWhole(tokenPath, token);
      } catch {
        // On a full disk a second start still brings the window back, only without its arguments.
      }
      server.on('connection', (socket) => hearSecondStart(socket, token, onSecondStart));
      return { release: () => void server.close() };
    }
    if (await tellFirst(address, tokenPath, args)) break;
    await pause(50);
  }
  return undefined;
}
