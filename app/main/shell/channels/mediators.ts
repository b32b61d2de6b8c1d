/*
 * Ties groups of handlers to the channel layer and releases each group as a whole. Two of the
 * bases take a table and register it from their constructors, while `EventMediator` keeps the
 * `Off` functions that its `listen` returns.
 */
import type { Off } from '../../../runtime/api';
import type { HostChannel } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { lazyInject, TYPES } from '../container';
import type { ChannelLayer, Handler, MessageChannel, RequestChannel } from './ChannelLayer';
import type { HostEvent } from './hostEvents';

/**
 * The condition is always true, but it splits the union: each name gets its own entry type, so a
 * handler can't be paired with another channel's name.
 */
type EntryOf<Name extends HostChannel | HostEvent> = Name extends unknown
  ? { name: Name; handler: Handler<Name> }
  : never;
export type MessageEntry = EntryOf<MessageChannel | HostEvent>;
export type RequestEntry = EntryOf<RequestChannel>;

/** Registers a table of handlers. Subclasses do so while they are being built, so their tables are static. */
export abstract class Mediator<Entry> {
  /**
   * Already read while the table mediators are being constructed, so the container must be able to
   * yield the channels by then.
   */
  @lazyInject(TYPES.Channels) protected readonly channels!: ChannelLayer;

  constructor(
    protected readonly logger: Logger,
    private readonly handlers: readonly Entry[],
  ) {}

  initialize(): void {
    this.logger.debug(`${this.constructor.name} mediator has been initialized`);
    for (const entry of this.handlers) this.registerEventHandler(entry);
  }

  terminate(): void {
    this.logger.debug(`${this.constructor.name} mediator has been terminated`);
    for (const entry of this.handlers) this.unregisterEventHandler(entry);
  }

  abstract registerEventHandler(entry: Entry): void;
  abstract unregisterEventHandler(entry: Entry): void;
}

export abstract class IpcMainMediator extends Mediator<MessageEntry> {
  constructor(logger: Logger, handlers: readonly MessageEntry[]) {
    super(logger, handlers);
    this.initialize();
  }

  registerEventHandler({ name, handler }: MessageEntry): void {
    this.channels.on(name, handler);
  }

  unregisterEventHandler({ name, handler }: MessageEntry): void {
    // Listeners are removed by identity, which works because the table still holds the very
    // function that was registered.
    this.channels.off(name, handler);
  }
}

export abstract class IpcMainInvokeMediator extends Mediator<RequestEntry> {
  constructor(logger: Logger, handlers: readonly RequestEntry[]) {
    super(logger, handlers);
    this.initialize();
  }

  registerEventHandler({ name, handler }: RequestEntry): void {
    this.channels.handle(name, handler);
  }

  unregisterEventHandler({ name }: RequestEntry): void {
    this.channels.removeHandler(name);
  }
}

/** A mediator without a table: its handlers use the instance, so the subclass calls `initialize` once it is built. */
export abstract class EventMediator {
  @lazyInject(TYPES.Channels) protected readonly channels!: ChannelLayer;
  private registrations: Off[] = [];

  constructor(
    private readonly logger: Logger,
    private readonly area: string,
  ) {}

  initialize(): void {
    this.logger.debug(`${this.area} event mediator has been initialized`);
    // Replaces the list, so `terminate` has to come before another `initialize`, or the earlier
    // registrations can no longer be undone.
    this.registrations = this.listen();
  }

  terminate(): void {
    this.logger.debug(`${this.area} event mediator has been terminated`);
    // Empties the list while reading it, so a second call does nothing.
    for (const off of this.registrations.splice(0)) off();
  }

  /**
   * Must return an `Off` for everything it registers, as `terminate` knows of nothing else.
   */
  protected abstract listen(): Off[];
}
