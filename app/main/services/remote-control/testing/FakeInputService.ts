import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type Server, type Socket } from 'node:net';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { temporaryFolder } from '../../../testing/startHost';

type Fields = number[];

export function recordOf(fields: Fields): Buffer {
  return Buffer.from(BigInt64Array.from({ length: 5 }, (_, position) => BigInt(fields[position] ?? 0)).buffer);
}

export function fieldsOf(bytes: ArrayLike<number>): Fields {
  return Array.from(new BigInt64Array(Uint8Array.from(bytes).buffer), Number);
}

export const RELEASE = [0, 0, 0, 0, 0];
export const RUNNING = [0, 1, 0, 0, 0];
export const click = (x: number, y: number): Fields => [2, 513, x, y, 0];
export const keyDown = (code: number): Fields => [1, 256, code, 0, 0];

/** Stands for the input service of one workstation, on local sockets in `folder`. */
export class FakeInputService {
  readonly folder = temporaryFolder();
  isConnected = false;
  private readonly servers: Server[] = [];
  private input?: Socket;
  private written = Buffer.alloc(0);

  static async start(): Promise<FakeInputService> {
    const service = new FakeInputService();
    const [first, second] = [randomBytes(16), randomBytes(16)];
    await service.offer('nerloRemoteControl', (pipe) => pipe.write(first, () => pipe.end(second)));
    await service.offer(second.toString('hex'), (pipe) => {
      service.input = pipe;
    });
    await service.offer(first.toString('hex'), (pipe) => {
      service.isConnected = true;
      pipe.on('close', () => {
        service.isConnected = false;
      });
      pipe.on('data', (chunk) => {
        service.written = Buffer.concat([service.written, chunk]);
      });
    });
    onTestFinished(() => service.stop());
    return service;
  }

  /** Every record that the host has handed over. */
  get injected(): Fields[] {
    const count = Math.floor(this.written.length / 40);
    return Array.from({ length: count }, (_, index) => fieldsOf(this.written.subarray(index * 40, index * 40 + 40)));
  }

  /** Local input, in two pieces that end in the middle of a record. */
  async report(...records: Fields[]): Promise<void> {
    const bytes = Buffer.concat(records.map(recordOf));
    for (const piece of [bytes.subarray(0, 13), bytes.subarray(13)]) {
      await new Promise((resolve) => this.input?.write(piece, resolve));
      await new Promise(setImmediate);
    }
  }

  stop(): void {
    for (const server of this.servers) server.close();
  }

  private async offer(name: string, serve: (pipe: Socket) => void): Promise<void> {
    const server = createServer((pipe) => serve(pipe.on('error', () => {})));
    this.servers.push(server);
    await once(server.listen(join(this.folder, name)), 'listening');
  }
}
