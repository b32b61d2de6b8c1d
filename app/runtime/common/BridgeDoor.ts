/*
 * Passes page messages to the one receiver that is registered; a second registration throws until
 * the first has been withdrawn.
 */
import type { HostBridge, Off, PageMessage } from '../api';

export class BridgeDoor implements HostBridge {
  private receiver: ((message: PageMessage) => unknown) | undefined;

  receive(receiver: (message: PageMessage) => unknown): Off {
    if (this.receiver) throw new Error('The bridge already has a receiver');
    this.receiver = receiver;
    return () => {
      if (this.receiver === receiver) this.receiver = undefined;
    };
  }

  deliver(message: PageMessage): unknown {
    // An invoke without a receiver fails, while a message of another mode is dropped and gives
    // undefined.
    if (!this.receiver && message.mode === 'invoke') throw new Error(`Nobody answers "${message.channel}"`);
    return this.receiver?.(message);
  }
}
