import type Backbone from 'backbone';
import { isEqual } from 'underscore';
import { createEvents } from '../../core/bus';
import { attempt } from '../../core/logging';
import { takeIn } from '../takeIn';
import { createWire, type Wire } from './createWire';
import { type ClientEvent, outbox } from './outbox';
import { RetryTimer } from './RetryTimer';

const CLOSED_BY_SERVER = 'io server disconnect';

/** The client's own, and the server's confirmation, which carries nothing. */
const LINE_EVENTS = ['connect', 'connect_error', 'disconnect', 'logined'];

/** A line that was dead when an event was written to it has been noticed by then. */
export const PROOF_OF_LIFE_MS = 60_000;

/**
 * A server that has just started may take a login and never answer. An answer that comes 10 s late still counts, and whoever
 * meets a slower server waits twice as long each time: else nobody would ever get in.
 */
const LOGIN_PATIENCE_MS = 12_000;
const MOST_PATIENCE_MS = 96_000;

/** Raises each client event, under its name, when it has left on a logged-in line. */
export const sentEvents = createEvents();

/** Likewise each that will never leave: there was no line, and late it would be wrong. */
export const droppedEvents = createEvents();

/**
 * The connection to one address, the same for both generations of the realtime client.
 * Nothing but the login leaves before the server has confirmed it: all else waits in the outbox.
 * It comes back by itself however it was lost, and then reports "reconnect" before "connect".
 */
export class SocketConnection {
  isLoggedIn = false;
  private loginCount = 0;
  /** Runs while the server owes the answer to a login. */
  private loginWait?: ReturnType<typeof setTimeout>;
  private patienceMs = LOGIN_PATIENCE_MS;
  private wire?: Wire;
  private isWanted = false;
  private isCreatingWire = false;
  private hasEverConnected = false;
  private readonly events = createEvents();
  private readonly heardNames = new Set(LINE_EVENTS);
  private readonly reopening = new RetryTimer();

  constructor(readonly address: string) {}

  get connected(): boolean {
    return this.wire?.connected ?? false;
  }

  on(name: string, listener: Backbone.EventHandler): this {
    if (this.wire && !this.heardNames.has(name)) this.listenOn(this.wire, name);
    this.heardNames.add(name);
    this.events.on(name, listener);
    return this;
  }

  off(name: string, listener: Backbone.EventHandler): this {
    this.events.off(name, listener);
    return this;
  }

  emit(name: string, payload?: unknown): void {
    const event = { name, payload };
    const hasLeft = this.isLoggedIn && !outbox.isHeldBack(event) && this.deliver(event);
    if (hasLeft && !outbox.mustKeep(event)) return;
    if (!outbox.add(event) && !hasLeft) droppedEvents.trigger(name, payload);
  }

  /** What the outbox holds, or only some of it. */
  sendWaiting(isMeant?: (event: ClientEvent) => boolean): void {
    if (this.isLoggedIn) outbox.flush((event) => this.deliver(event), isMeant);
  }

  get isLoggingIn(): boolean {
    return this.loginWait !== undefined;
  }

  logIn(payload: object): void {
    this.endLoginWait();
    if (this.send({ name: 'login', payload })) this.loginWait = setTimeout(() => this.giveUpLogin(), this.patienceMs);
  }

  /** On a new line, as nobody knows whether every server takes a second login on the old one. */
  startAnew(): void {
    this.wire?.close();
    this.reopenLater();
  }

  /** The server has dropped or refused it. All else waits until the next one is confirmed. */
  loseLogin(): void {
    this.isLoggedIn = false;
    this.endLoginWait();
  }

  private giveUpLogin(): void {
    this.patienceMs = Math.min(this.patienceMs * 2, MOST_PATIENCE_MS);
    this.startAnew();
  }

  private endLoginWait(): void {
    clearTimeout(this.loginWait);
    this.loginWait = undefined;
  }

  open(): void {
    this.isWanted = true;
    this.reopening.cancel();
    if (this.wire) this.openAgain(this.wire);
    else if (!this.isCreatingWire) void this.openFirstWire();
  }

  /** A client that is just connecting would join a second time, and leave the server with a line that never logs in. */
  private openAgain(wire: Wire): void {
    // The older client says it only by the list of what it listens to.
    const { active, subs } = wire as Wire & { subs?: unknown[] | null };
    if (!(active ?? subs)) wire.open();
  }

  close(): void {
    this.isWanted = false;
    this.loseLogin();
    this.reopening.cancel();
    this.wire?.close();
  }

  private async openFirstWire(): Promise<void> {
    this.isCreatingWire = true;
    try {
      this.wire = await createWire(this.address);
      for (const name of this.heardNames) this.listenOn(this.wire, name);
      if (this.isWanted) this.wire.open();
    } catch (error) {
      if (this.isWanted) this.receive('connect_error', [error]);
    } finally {
      this.isCreatingWire = false;
    }
  }

  private listenOn(wire: Wire, name: string): void {
    if (name === 'reconnect') return;
    const isOfLine = LINE_EVENTS.includes(name);
    wire.on(name, (...values) => {
      // A refused payload must not pass for none: some events then mean everything.
      if (isOfLine || values.every((value) => takeIn(value, `the event ${name}`))) this.receive(name, values);
    });
  }

  private receive(name: string, values: unknown[]): void {
    if (name === 'connect') {
      if (this.hasEverConnected) this.receive('reconnect', []);
      this.hasEverConnected = true;
    } else if (name === 'logined') {
      this.isLoggedIn = true;
      this.loginCount += 1;
      this.endLoginWait();
      this.patienceMs = LOGIN_PATIENCE_MS;
      this.reopening.reset();
      this.sendWaiting();
    } else if (name === 'disconnect') {
      this.loseLogin();
      if (values[0] === CLOSED_BY_SERVER) this.reopenLater();
    } else if (name === 'connect_error' && (!this.wire || this.wire.active === false)) {
      this.reopenLater();
    }
    attempt(`The socket event ${name} was not handled`, () => this.events.trigger(name, ...values));
  }

  private reopenLater(): void {
    if (this.isWanted) this.reopening.schedule(() => this.open());
  }

  private deliver(event: ClientEvent): boolean {
    const hasLeft = this.send(event);
    if (hasLeft) sentEvents.trigger(event.name, event.payload);
    if (hasLeft && outbox.mustKeep(event)) this.forgetWhenProven(event);
    return hasLeft;
  }

  private forgetWhenProven({ name, payload }: ClientEvent): void {
    const { loginCount } = this;
    setTimeout(() => {
      const hasStayed = this.isLoggedIn && this.loginCount === loginCount;
      if (hasStayed) outbox.remove((event) => event.name === name && isEqual(event.payload, payload));
    }, PROOF_OF_LIFE_MS);
  }

  private send({ name, payload }: ClientEvent): boolean {
    if (!this.wire?.connected) return false;
    this.wire.emit(name, ...(payload === undefined ? [] : [payload]));
    // After a sleep the client finds its line dead only now, and keeps the packet back.
    return this.wire.sendBuffer.splice(0).length === 0;
  }
}
