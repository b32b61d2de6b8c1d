import type { Off } from './basics';
import type { Contents } from './contents';

/**
 * Who sent a message, as the runtime knows it; a page cannot choose any of it. Only the bridge script of an
 * application page's top frame can send at all: inner frames and outside pages reach nothing.
 */
export interface Sender {
  readonly contents: Contents;
  readonly bridge: string;
}

/** `send` is one-way, `sendSync` blocks the page until it is answered, `invoke` gives the page a promise. */
export type MessageMode = 'send' | 'sendSync' | 'invoke';

export interface PageMessage {
  readonly from: Sender;
  readonly mode: MessageMode;
  readonly channel: string;
  readonly args: unknown[];
}

export interface HostBridge {
  /**
   * The one door for all that pages say, in the order in which each page said it. What `receiver` returns (or
   * promises) answers `sendSync` and `invoke`; what it throws is thrown in the page, with the message only.
   * Arguments and answers are plain data; undefined, dates, errors, maps, sets and bytes survive the trip.
   */
  receive(receiver: (message: PageMessage) => unknown): Off;
}
