/*
 * Plays a page for tests. What the host sends, calls, edits or presses is noted in public arrays,
 * while `page` speaks in the other direction through the world's BridgeDoor. Loads and history
 * steps all end in visit, which waits for the world's loadPage and then tells the events of a
 * finished load in a fixed order. Values that pass between page and host are copied by
 * structuredClone, so neither side can change the other's objects.
 */
import type { Contents, DebugSession, EditCommand, MessageMode, Session } from '../api';
import { BaseContents } from '../common/BaseContents';
import type { BridgeDoor } from '../common/BridgeDoor';
import { Emitter } from '../common/Emitter';
import { messageOf } from '../common/promises';

class MemoryDebugSession
  extends Emitter<{ event: [method: string, params: unknown]; detached: [] }>
  implements DebugSession
{
  isAttached = true;
  readonly commands: string[] = [];

  async send(method: string): Promise<unknown> {
    // The method is async, so the caller gets a rejected promise, and the refused command isn't
    // noted.
    if (!this.isAttached) throw new Error('closed');
    this.commands.push(method);
    return {};
  }

  async detach(): Promise<void> {
    // Cleared before the event, so a listener of `detached` that sends again is already refused.
    this.isAttached = false;
    this.emit('detached');
  }
}

export interface MemoryPageWorld {
  platform: string;
  door: BridgeDoor;
  loadPage(url: string, contents: MemoryContents): void | Promise<void>;
}

/** A page without an engine: it notes what the host does to it, and the test speaks for it through `page`. */
export class MemoryContents extends BaseContents implements Contents {
  readonly sent: { channel: string; args: unknown[] }[] = [];
  /** Nothing is run: there is no document to run it in. */
  readonly calls: { fn: (...args: never[]) => unknown; args: unknown[] }[] = [];
  readonly debugSessions: MemoryDebugSession[] = [];
  readonly edits: EditCommand[] = [];
  readonly pressedKeys: string[] = [];
  userAgent: string | undefined;
  /**
   * Kept apart from the events of the contents themselves, so a channel called "loaded" can't be
   * mistaken for the event of that name.
   */
  private readonly messages = new Emitter<Record<string, unknown[]>>();
  private history: string[] = [];
  private position = -1;

  readonly page = {
    send: (channel: string, ...args: unknown[]): void => void this.say('send', channel, args),
    // The answer is copied as well as the arguments. A value that structuredClone can't copy, such
    // as a function, throws here.
    sendSync: (channel: string, ...args: unknown[]): unknown => structuredClone(this.say('sendSync', channel, args)),
    invoke: async (channel: string, ...args: unknown[]): Promise<unknown> =>
      structuredClone(await this.say('invoke', channel, args)),
    on: (channel: string, listener: (...args: unknown[]) => void) => this.messages.on(channel, listener),
  };

  /**
   * Both methods write through `this`, so they have to be called on the object and not taken out
   * of it.
   */
  readonly devTools = {
    isOpen: false,
    open() {
      this.isOpen = true;
    },
    close() {
      this.isOpen = false;
    },
  };

  constructor(
    bridge: string | undefined,
    session: Session,
    private readonly world: MemoryPageWorld,
  ) {
    super(bridge, session, world.platform);
  }

  private say(mode: MessageMode, channel: string, args: unknown[]): unknown {
    // `send` and `sendSync` throw this at once, while `invoke`, being async, turns it into a
    // rejection.
    if (!this.bridge || this.isDestroyed) throw new Error('Only a living page with a bridge script can send');
    const from = { contents: this, bridge: this.bridge };
    return this.world.door.deliver({ from, mode, channel, args: structuredClone(args) });
  }

  load(url: string): Promise<void> {
    // Drops whatever lay ahead of the present position, as a browser does: with [a, b, c] at
    // position 0, loading d gives [a, d]. On the first load the position is -1, so the slice is
    // empty and the history becomes [url].
    this.history = [...this.history.slice(0, this.position + 1), url];
    return this.visit(this.history.length - 1);
  }

  private async visit(position: number): Promise<void> {
    const url = this.history[position];
    if (this.isDestroyed) throw new Error('closed');
    // A step beyond either end finds no address and ends without an event. Going back from
    // position 0 looks up history[-1], and so does a reload before the first load.
    if (url === undefined) return;
    // Moved before the load is awaited, so after a failure a reload tries the failed address
    // again. `navigation` changes only on success and until then still names the earlier page.
    this.position = position;
    this.setLoading(true);
    try {
      await this.world.loadPage(url, this);
    } catch (error) {
      this.emit('failed', { url, code: 'net::ERR_FAILED', description: messageOf(error), isPartial: false });
      this.setLoading(false);
      throw error;
    }
    // The page may have been destroyed while loadPage was held. The load then rejects and tells
    // none of the events below.
    if (this.isDestroyed) throw new Error('closed');
    // Worked out after the wait, from the history as it is now. At position 1 of three entries the
    // page can go both back and forward.
    const canGoForward = position < this.history.length - 1;
    this.navigation = { ...this.navigation, url, canGoBack: position > 0, canGoForward };
    this.emit('navigated', { url, isInPage: false, isTopFrame: true });
    this.emit('parsed');
    this.emit('painted');
    this.emit('loaded');
    this.setLoading(false);
  }

  private step(offset: number): void {
    // A failure has been told as `failed`.
    this.visit(this.position + offset).catch(() => {});
  }

  reload(): void {
    this.step(0);
  }

  back(): void {
    this.step(-1);
  }

  forward(): void {
    this.step(1);
  }

  stop(): void {
    this.setLoading(false);
  }

  edit(command: EditCommand): void {
    this.edits.push(command);
  }

  pressKey(key: string): void {
    this.pressedKeys.push(key);
  }

  enterBy(key: string): void {
    this.pressKey(key);
  }

  /** Without an engine nothing stops. */
  async paintDrawing(drawing: Buffer): Promise<string> {
    return drawing.toString();
  }

  setUserAgent(userAgent: string): void {
    this.userAgent = userAgent;
  }

  async call<Args extends unknown[], Result>(fn: (...args: Args) => Result, ...args: Args): Promise<Awaited<Result>> {
    if (this.isDestroyed) throw new Error('closed');
    // The function is kept but not run, so a test can look at which function was passed and with
    // which arguments. The copy holds the arguments as they were at the time of the call.
    this.calls.push({ fn: fn as unknown as (...args: never[]) => unknown, args: structuredClone(args) });
    return undefined as Awaited<Result>;
  }

  send(channel: string, ...args: unknown[]): void {
    // A message to a destroyed page is dropped silently and not noted, whereas `call` rejects.
    if (this.isDestroyed) return;
    const copy = structuredClone(args);
    this.sent.push({ channel, args: copy });
    // Listeners hear the message after `send` has returned, so the host can't come to rely on an
    // answer within the same call. The copy was made before, so changes the caller makes in
    // between don't reach them.
    queueMicrotask(() => this.messages.emit(channel, ...copy));
  }

  async debug(): Promise<MemoryDebugSession> {
    // Each call gives a session of its own; detaching one leaves the others attached.
    const session = new MemoryDebugSession();
    this.debugSessions.push(session);
    return session;
  }
}
