/*
 * Takes messages from pages and events from the host to the functions registered for them. The
 * constructor hooks `receive` to the runtime's bridge; each message is checked there and then
 * routed by its mode. One-way messages, synchronous requests and host events share the `listeners`
 * table, whereas invoked requests have a table of their own with one handler per name.
 */
import type { DesktopRuntime, Off, PageMessage, Sender } from '../../../runtime/api';
import {
  checkMessageToHost,
  type HostAnswer,
  type HostArgs,
  type HostChannel,
  pageOfBridge,
  raisesInPage,
} from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../container';
import type { HostEvent } from './hostEvents';

export type MessageChannel = HostChannel<'send' | 'sendSync'>;
export type RequestChannel = HostChannel<'invoke'>;

/** What a handler returns is the page's answer. A synchronous request blocks its page, so it can't be a promise. */
export type Handler<Name extends HostChannel | HostEvent> = Name extends HostChannel
  ? (
      from: Sender,
      ...args: HostArgs<Name>
    ) => Name extends HostChannel<'send'>
      ? unknown
      : Name extends RequestChannel
        ? HostAnswer<Name> | Promise<HostAnswer<Name>>
        : HostAnswer<Name>
  : () => unknown;

/**
 * The tables hold handlers of many signatures, so their argument types are dropped here. What
 * keeps them right is the typing of `on` and `handle` together with the check in `receive`.
 */
type AnyHandler = (...args: unknown[]) => unknown;

/**
 * A page can send a name of any length; of one with 250 characters, the log and the error show the
 * first 100.
 */
const LONGEST_LOGGED_NAME = 100;

/**
 * The one door between pages and host. A handler only ever sees a message that its sender may send, in the declared
 * mode and with valid arguments; and whatever a handler does, the page gets an answer or a failure.
 */
@injectable()
export class ChannelLayer {
  /**
   * A set keeps the order of registration, which decides who answers a synchronous request, and
   * holds the same function only once.
   */
  private readonly listeners = new Map<string, Set<AnyHandler>>();
  private readonly requestHandlers = new Map<string, AnyHandler>();

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.Runtime) runtime: DesktopRuntime,
  ) {
    runtime.bridge.receive((message) => this.receive(message));
  }

  /** Listens to a one-way message, a synchronous request or an event of the host itself. */
  on<Name extends MessageChannel | HostEvent>(name: Name, listener: Handler<Name>): Off {
    this.listeners.set(name, (this.listeners.get(name) ?? new Set()).add(listener as AnyHandler));
    return () => this.off(name, listener);
  }

  off<Name extends MessageChannel | HostEvent>(name: Name, listener: Handler<Name>): void {
    this.listeners.get(name)?.delete(listener as AnyHandler);
  }

  handle<Name extends RequestChannel>(name: Name, handler: Handler<Name>): Off {
    // A request has one answer, so a second handler is refused instead of silently replacing the
    // first.
    if (this.requestHandlers.has(name)) throw new Error(`"${name}" already has a handler`);
    this.requestHandlers.set(name, handler as AnyHandler);
    return () => this.removeHandler(name);
  }

  removeHandler(name: RequestChannel): void {
    this.requestHandlers.delete(name);
  }

  emit(event: HostEvent): void {
    this.notify(event, []);
  }

  private receive({ from, mode, channel, args }: PageMessage): unknown {
    const verdict = checkMessageToHost(pageOfBridge(from.bridge), mode, channel, args);
    if (!verdict.isAccepted) {
      const refusal = `Refused "${channel.slice(0, LONGEST_LOGGED_NAME)}" from ${from.bridge}: ${verdict.reason}`;
      this.logger.warn(refusal);
      // An invoked request always learns of its refusal. A synchronous one does so only on
      // channels that raise in the page and otherwise gets `undefined`; a one-way message is just
      // dropped.
      if (mode === 'invoke' || (mode === 'sendSync' && raisesInPage(channel))) throw new Error(refusal);
      return undefined;
    }
    // Handlers get the arguments that the check returned, not the raw ones, with the sender in
    // front.
    const handlerArgs = [from, ...verdict.args];
    if (mode === 'invoke') return this.answerLater(channel, handlerArgs);
    return mode === 'sendSync' ? this.answerNow(channel, handlerArgs) : this.notify(channel, handlerArgs);
  }

  private notify(name: string, args: unknown[]): void {
    // Goes through a copy, so a listener that adds or removes others while it runs doesn't change
    // this round.
    for (const listener of [...(this.listeners.get(name) ?? [])]) {
      // The listener runs at once, inside the promise. A throw becomes a rejection and a returned
      // promise is followed, so both kinds of failure end in the same `catch`, and the loop goes
      // on.
      new Promise((resolve) => resolve(listener(...args))).catch((error) => this.logFailure(name, error));
    }
  }

  private answerNow(channel: string, args: unknown[]): unknown {
    // Only the earliest listener answers; without one the page gets `undefined`.
    const [handler] = this.listeners.get(channel) ?? [];
    try {
      return handler?.(...args);
    } catch (error) {
      this.logFailure(channel, error);
      if (raisesInPage(channel)) throw error;
      return undefined;
    }
  }

  private async answerLater(channel: string, args: unknown[]): Promise<unknown> {
    try {
      const handler = this.requestHandlers.get(channel);
      if (!handler) throw new Error(`No handler registered for "${channel}"`);
      // The `await` matters: without it a later rejection would leave the method without passing
      // through `catch`, and so unlogged.
      return await handler(...args);
    } catch (error) {
      this.logFailure(channel, error);
      throw error;
    }
  }

  private logFailure(name: string, error: unknown): void {
    this.logger.error(`Failed to handle "${name}":`, error);
  }
}
