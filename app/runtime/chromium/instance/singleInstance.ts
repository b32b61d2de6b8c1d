import { createHash, randomUUID } from 'node:crypto';
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ignore } from '../../common/promises';
import { writeWhole } from '../../common/writeWhole';
import { ownerOfSocket } from './ownerOfSocket';

/** For 25 s: a quit may wait ten for what a page still writes, and ten more for the browser. */
const ATTEMPTS = 500;
const ANSWER_LIMIT_MS = 10_000;
const MAX_MESSAGE_LENGTH = 100_000;

export interface InstanceLock {
  release(): void;
}

/** As long as a socket's name can be. Some versions of Node.js fill up a shorter one, and others would not meet it. */
const LINUX_NAME_LENGTH = 108;

/** Everybody can work it out, until somebody else has taken it: then a secret of the folder goes into it. */
export function nameOf(folder: string, secret = ''): string {
  const hash = createHash('sha256').update(resolve(folder) + secret);
  return `instance-${hash.digest('hex').slice(0, 24)}`;
}

/** On Linux and Windows a name without a file: taking it is one step, and it goes with the process. */
function addressOf(name: string): string {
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

/** Answers false once this instance is ending; the newcomer then waits to take its place. */
type OnSecondStart = (args: string[]) => boolean;

/** Any user of the machine can reach the name, so arguments count only from one who can read the token's file. */
function hearSecondStart(socket: Socket, token: string, screen: string, onSecondStart: OnSecondStart): void {
  let text = '';
  socket.setEncoding('utf8').on('error', ignore).write('?');
  socket.on('data', (part) => {
    text += part;
    if (text.length > MAX_MESSAGE_LENGTH) socket.destroy();
  });
  socket.on('end', () => {
    const [proof, ...args] = text.split('\0');
    socket.end(onSecondStart(proof === token ? args : []) ? `!${screen}` : '');
  });
}

function readText(path: string): string {
  try {
    return readFileSync(path, 'utf8');
  } catch {
    return '';
  }
}

/** Answers on which screen the other instance shows; nothing when it is gone or on its way out. */
function tellFirst(address: string, tokenPath: string, args: readonly string[]): Promise<string | undefined> {
  return new Promise((resolve) => {
    const socket = connect(address).setEncoding('utf8');
    socket.on('data', (answer: string) => {
      // Cut to what the first one takes: it hangs up on more, and this one would try again and again.
      if (answer === '?') socket.end([readText(tokenPath), ...args].join('\0').slice(0, MAX_MESSAGE_LENGTH));
      else resolve(answer.slice(1));
    });
    // One that hangs still has the files.
    socket.setTimeout(ANSWER_LIMIT_MS, () => {
      resolve('');
      socket.destroy();
    });
    socket.on('error', (error: NodeJS.ErrnoException) => {
      if (error.code === 'ECONNREFUSED' && address.startsWith('/')) rmSync(address, { force: true });
    });
    socket.on('close', () => resolve(undefined));
  });
}

/** Of two that find the same stranger, one chooses for both. */
function chooseSecret(path: string, oldSecret: string): void {
  if (readText(path) !== oldSecret) return;
  try {
    mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
    rmSync(path, { force: true });
    writeFileSync(path, randomUUID(), { flag: 'wx', mode: 0o600 });
  } catch {
    // The other one was faster.
  }
}

/** Whether another instance of this user has the name. Else a stranger may have it, who is given a wide berth. */
function isOwnInstance(name: string, secretPath: string, secret: string): boolean {
  if (process.platform !== 'linux') return true;
  const owner = ownerOfSocket(name);
  if (owner === 'stranger') chooseSecret(secretPath, secret);
  return owner === 'user';
}

/** `onFirst` hears on which screen the running instance shows, if there is one. */
export async function takeInstanceLock(
  folder: string,
  args: readonly string[],
  onSecondStart: OnSecondStart,
  screen = '',
  onFirst: (screen: string) => void = ignore,
): Promise<InstanceLock | undefined> {
  const tokenPath = join(folder, 'instance-token');
  const secretPath = join(folder, 'instance-secret');
  let ownName: string | undefined;
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const secret = readText(secretPath);
    const name = nameOf(folder, secret);
    const address = addressOf(name);
    const server = await listen(address);
    if (server && readText(secretPath) !== secret) {
      server.close();
      continue;
    }
    if (server) {
      // Another computer that shares the folder may have written it, and still tells it to its own second starts.
      const token = readText(tokenPath) || randomUUID();
      try {
        writeWhole(tokenPath, token);
      } catch {
        // On a full disk a second start still brings the window back, only without its arguments.
      }
      server.on('connection', (socket) => hearSecondStart(socket, token, screen, onSecondStart));
      return { release: () => void server.close() };
    }
    if (name === ownName || isOwnInstance(name, secretPath, secret)) {
      ownName = name;
      const firstScreen = await tellFirst(address, tokenPath, args);
      if (firstScreen !== undefined) {
        onFirst(firstScreen);
        break;
      }
    }
    await pause(50);
  }
  return undefined;
}
