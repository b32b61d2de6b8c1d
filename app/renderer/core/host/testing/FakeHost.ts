/*
 * Plays the host in memory, behind the same Transport interface the page's bridge talks to. A
 * message from the page is copied, checked, recorded and then handed to the handler registered for
 * its channel; traffic the other way goes from emit to the listeners the page added through the
 * transport. RPC uses the same two paths: the constructor registers handlers for subscribing,
 * unsubscribing and calling, and emitRpc sends its notices through emit.
 */
import type { Transport } from '../../../../shared/bridge';
import {
  checkMessageToHost,
  type HostAnswer,
  type HostArgs,
  type HostChannel,
  IpcRpcEvent,
  type Mode,
  type PageArgs,
  type PageChannel,
} from '../../../../shared/channels';
import type { Page } from '../../../../shared/records';

export interface SentMessage {
  mode: Mode;
  channel: string;
  args: unknown[];
}

type Handler<Channel extends HostChannel> = (
  ...args: HostArgs<Channel>
) => HostAnswer<Channel> | Promise<HostAnswer<Channel>>;

/** The host's end of one page's line, inside the page. It checks what arrives as the real host does. */
export class FakeHost {
  readonly sent: SentMessage[] = [];
  readonly rpcCalls: { path: string; input: unknown }[] = [];
  private readonly handlers = new Map<string, (...args: never[]) => unknown>();
  private readonly procedures = new Map<string, (input: unknown) => unknown>();
  /**
   * Subscription id to procedure path, so two subscriptions to one path each get a notice under
   * their own id.
   */
  private readonly subscriptions = new Map<string, string>();
  private readonly listeners = new Set<{ channel: string; listener: (...args: unknown[]) => void }>();

  readonly transport: Transport = {
    send: (channel, ...args) => void this.receive('send', channel, args),
    sendSync: (channel, ...args) => this.receive('sendSync', channel, args),
    // Being async, this turns a refusal or a throwing handler into a rejected promise, while send
    // and sendSync throw straight at the caller.
    invoke: async (channel, ...args) => this.receive('invoke', channel, args),
    on: (channel, listener) => {
      const entry = { channel, listener };
      this.listeners.add(entry);
      return () => this.listeners.delete(entry);
    },
  };

  constructor(readonly page: Page) {
    this.answer(IpcRpcEvent.subscribe, ({ id, path }) => void this.subscriptions.set(id, path));
    this.answer(IpcRpcEvent.unsubscribe, (id) => void this.subscriptions.delete(id));
    this.answer(IpcRpcEvent.call, async ({ path, input }) => {
      this.rpcCalls.push({ path, input });
      // A path without a procedure answers with undefined data instead of failing.
      return { data: await this.procedures.get(path)?.(input) };
    });
  }

  /** The arguments of each message that arrived on the channel. */
  sentOn(channel: HostChannel): unknown[][] {
    return this.sent.filter((message) => message.channel === channel).map((message) => message.args);
  }

  /**
   * A later handler for the same channel replaces the earlier one, so a test can override a
   * default answer.
   */
  answer<Channel extends HostChannel>(channel: Channel, handler: Handler<Channel>): void {
    this.handlers.set(channel, handler as (...args: never[]) => unknown);
  }

  answerRpc(path: string, procedure: (input: unknown) => unknown): void {
    this.procedures.set(path, procedure);
  }

  emit<Channel extends PageChannel>(channel: Channel, ...args: PageArgs<Channel>): void {
    // The copy fixes who is called in this round, even if a listener adds or removes others
    // meanwhile.
    for (const entry of [...this.listeners]) {
      if (entry.channel === channel) entry.listener(...structuredClone(args));
    }
  }

  /** Gives a value to every subscriber of the procedure. */
  emitRpc(path: string, data?: unknown): void {
    for (const [id, subscribed] of this.subscriptions) {
      if (subscribed === path) this.emit(IpcRpcEvent.notice, { id, data });
    }
  }

  private receive(mode: Mode, channel: string, args: unknown[]): unknown {
    const verdict = checkMessageToHost(this.page, mode, channel, structuredClone(args));
    if (!verdict.isAccepted) throw new Error(`Refused "${channel}": ${verdict.reason}`);
    // Recorded before the handler runs, so a message whose handler throws, or that has no handler,
    // still counts as sent; a refused one does not.
    this.sent.push({ mode, channel, args: verdict.args });
    return this.handlers.get(channel)?.(...(verdict.args as never[]));
  }
}
