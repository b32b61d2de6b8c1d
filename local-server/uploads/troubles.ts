import type { IncomingMessage } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { forbidden, perServer, type ServerState } from '../core';

export interface UploadMishap {
  /** "cut" breaks the line, "refuse" answers 403, "stall" reads and says no more. */
  by: 'cut' | 'refuse' | 'stall';
  afterBytes: number;
}

export const troublesOf = perServer((): { planned: UploadMishap[]; bytesPerSecond?: number } => ({ planned: [] }));

export function takeMishap(state: ServerState, { headers }: IncomingMessage): UploadMishap | undefined {
  const { planned } = troublesOf(state);
  return Number(headers['content-length']) > (planned[0]?.afterBytes ?? Infinity) ? planned.shift() : undefined;
}

/** A broken line only ends the bytes: what has come is written, and the client goes on from there. */
export async function* bytesOf(state: ServerState, request: IncomingMessage, limitBytes = Infinity) {
  let leftBytes = limitBytes;
  try {
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      const { bytesPerSecond } = troublesOf(state);
      if (bytesPerSecond) await sleep((1000 * chunk.length) / bytesPerSecond);
      yield (chunk as Buffer).subarray(0, Math.min(leftBytes, chunk.length));
      leftBytes -= chunk.length;
      if (leftBytes <= 0) return;
    }
  } catch {
    return;
  }
}

export async function befall({ socket }: IncomingMessage, { by }: UploadMishap): Promise<never> {
  if (by === 'cut') socket.destroy();
  if (by === 'stall' && !socket.destroyed) await new Promise((resolve) => socket.once('close', resolve));
  throw forbidden('The upload is refused');
}
