import { on, once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { RECORD_BYTES, RemoteControlPipeMessage } from './RemoteControlPipeMessage';

const ANNOUNCEMENT_PIPE = 'nerloRemoteControl';
const ATTEMPTS = 10;
const INPUT_PIPE_WAIT_MS = 100;

export function windowsPipePath(name: string): string {
  return `\\\\.\\pipe\\${name}`;
}

async function attempt<Value>(times: number, signal: AbortSignal, work: () => Promise<Value>): Promise<Value> {
  try {
    return await work();
  } catch (error) {
    if (times === 1 || signal.aborted) throw error;
    return attempt(times - 1, signal, work);
  }
}

/** The workstation's own part is missing, whatever the line to the server does. */
export class InputServiceError extends Error {}

/** The host's line to the input service. Once closed it stays so, also in the middle of being opened. */
export class InputPipes {
  private readonly closing = new AbortController();
  private readonly pipes = new Set<Socket>();
  private pipeOut?: Socket;

  constructor(private readonly pathOf: (name: string) => string) {}

  async configRemoteControl(onRecord: (record: RemoteControlPipeMessage) => void): Promise<void> {
    const { signal } = this.closing;
    const [inputName, outputName] = await attempt(ATTEMPTS, signal, () => this.getPipeGuids()).catch((cause) => {
      throw new InputServiceError('Service not running', { cause });
    });
    const pipeIn = await attempt(ATTEMPTS, signal, () => pause(INPUT_PIPE_WAIT_MS).then(() => this.open(inputName)));
    this.pipeOut = await this.open(outputName);

    // A pipe cuts and joins what was written as it likes.
    let unread = Buffer.alloc(0);
    pipeIn.on('data', (chunk) => {
      unread = Buffer.concat([unread, chunk]);
      while (unread.length >= RECORD_BYTES) {
        const bytes = unread.subarray(0, RECORD_BYTES);
        unread = unread.subarray(RECORD_BYTES);
        onRecord(new RemoteControlPipeMessage(bytes));
      }
    });
  }

  write(record: RemoteControlPipeMessage): void {
    if (this.pipeOut?.writable) this.pipeOut.write(record.bytes);
  }

  close(): void {
    this.closing.abort();
    for (const pipe of this.pipes) {
      // What was written last may be the release of a held key.
      if (pipe === this.pipeOut) pipe.destroySoon();
      else pipe.destroy();
    }
    this.pipes.clear();
  }

  private async getPipeGuids(): Promise<[input: string, output: string]> {
    const pipe = await this.open(ANNOUNCEMENT_PIPE);
    const reads: string[] = [];
    try {
      for await (const [chunk] of on(pipe, 'data', { close: ['close'] })) {
        if (reads.push(chunk.toString('hex')) === 2) break;
      }
    } finally {
      pipe.destroy();
    }
    const [first, second] = reads;
    if (!first) throw new Error('The service announced no pipes');
    // A service that hangs up after one read has had both its writes joined.
    return second ? [second, first] : [first.slice(first.length / 2), first.slice(0, first.length / 2)];
  }

  private async open(name: string): Promise<Socket> {
    const { signal } = this.closing;
    signal.throwIfAborted();
    // Errors of an open pipe end nothing: the peer can still stop, and the user too.
    const pipe = connect(this.pathOf(name)).on('error', () => {});
    this.pipes.add(pipe);
    await once(pipe, 'connect', { signal }).catch((cause) => {
      throw new InputServiceError('Connection error with remote control module', { cause });
    });
    return pipe;
  }
}
