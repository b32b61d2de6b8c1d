/*
 * Puts channel types on an untyped transport. Outgoing calls pass straight through with no check
 * of the page's list, while each incoming message is checked for `page` before a listener sees it.
 */
import {
  checkMessageToPage,
  type HostAnswer,
  type HostChannel,
  type PageArgs,
  type PageChannel,
  raisesInPage,
  type SentArgs,
} from '../channels';
import type { Page } from '../records/windows';

/** What carries messages between a page and the host. */
export interface Transport {
  send(channel: string, ...args: unknown[]): void;
  sendSync(channel: string, ...args: unknown[]): unknown;
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  on(channel: string, listener: (...args: unknown[]) => void): () => void;
}

/** A bridge script's own typed line to the host. It is never handed to the page. */
export class HostLine {
  constructor(
    readonly page: Page,
    private readonly transport: Transport,
  ) {}

  send<Channel extends HostChannel<'send'>>(channel: Channel, ...args: SentArgs<Channel>): void {
    this.transport.send(channel, ...args);
  }

  sendSync<Channel extends HostChannel<'sendSync'>>(
    channel: Channel,
    ...args: SentArgs<Channel>
  ): HostAnswer<Channel> | undefined {
    try {
      return this.transport.sendSync(channel, ...args) as HostAnswer<Channel>;
    } catch (error) {
      // A channel declared with `raises` lets the failure through to the caller; on the others the
      // caller gets undefined and must allow for it.
      if (raisesInPage(channel)) throw error;
      return undefined;
    }
  }

  invoke<Channel extends HostChannel<'invoke'>>(
    channel: Channel,
    ...args: SentArgs<Channel>
  ): Promise<HostAnswer<Channel>> {
    return this.transport.invoke(channel, ...args) as Promise<HostAnswer<Channel>>;
  }

  /**
   * The returned function is the transport's own and ends the subscription.
   */
  on<Channel extends PageChannel>(channel: Channel, listener: (...args: PageArgs<Channel>) => void): () => void {
    return this.transport.on(channel, (...args) => {
      const verdict = checkMessageToPage(this.page, channel, args);
      // The listener gets the parsed arguments, not the raw ones: if a channel declares one and
      // the host sends two, the second is dropped. A refused message is logged and never reaches
      // the listener.
      if (verdict.isAccepted) listener(...(verdict.args as PageArgs<Channel>));
      else console.error(`Refused "${channel}" from the host: ${verdict.reason}`);
    });
  }
}
