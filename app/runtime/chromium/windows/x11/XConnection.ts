import type { XClient } from 'x11';
import type { Rect } from '../../../api';
import { Emitter } from '../../../common/Emitter';
import { type Deferred, deferred, ignore, withinTime } from '../../../common/promises';
import type { Pixels } from '../../pixels';

const OPEN_LIMIT_MS = 10_000;
const WHOLE_PROPERTY = 1 << 20;
const Z_PIXMAP = 2;

export const EVENT_MASK = {
  buttonPress: 1 << 2,
  structure: 1 << 17,
  substructure: 1 << 19,
  redirect: 1 << 20,
  focus: 1 << 21,
  property: 1 << 22,
};

const TO_CREATOR = 0;
const TO_MANAGER = EVENT_MASK.redirect | EVENT_MASK.substructure;

const ATOMS = [
  'ATOM',
  'CARDINAL',
  'RESOURCE_MANAGER',
  'STRING',
  'UTF8_STRING',
  'WINDOW',
  'WM_CHANGE_STATE',
  'WM_CLASS',
  'WM_NAME',
  'WM_NORMAL_HINTS',
  'WM_PROTOCOLS',
  'WM_SIZE_HINTS',
  'WM_STATE',
  'WM_TRANSIENT_FOR',
  '_MOTIF_WM_HINTS',
  '_NET_ACTIVE_WINDOW',
  '_NET_CLIENT_LIST',
  '_NET_CLIENT_LIST_STACKING',
  '_NET_CURRENT_DESKTOP',
  '_NET_DESKTOP_VIEWPORT',
  '_NET_RESTACK_WINDOW',
  '_NET_SUPPORTED',
  '_NET_SUPPORTING_WM_CHECK',
  '_NET_WM_DESKTOP',
  '_NET_WM_ICON',
  '_NET_WM_MOVERESIZE',
  '_NET_WM_NAME',
  '_NET_WM_PING',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_FULLSCREEN',
  '_NET_WM_STATE_HIDDEN',
  '_NET_WM_STATE_MAXIMIZED_HORZ',
  '_NET_WM_STATE_MAXIMIZED_VERT',
  '_NET_WM_STATE_MODAL',
  '_NET_WM_USER_TIME',
  '_NET_WM_WINDOW_TYPE',
  '_NET_WM_WINDOW_TYPE_DIALOG',
  '_NET_WM_WINDOW_TYPE_NORMAL',
  '_NET_WM_XAPP_PROGRESS',
  '_NET_WORKAREA',
] as const;

export type Atom = (typeof ATOMS)[number];

/** `window` is the one that the event is about, `parent` its new parent. */
type XEvents = {
  created: [window: number, size: { width: number; height: number }];
  configured: [window: number];
  reparented: [window: number, parent: number];
  mapped: [window: number];
  property: [window: number, atom: number];
  focused: [window: number];
  buttonPressed: [window: number, press: { button: number; rootX: number; rootY: number }];
  pingAnswered: [mark: number];
  /** From the window system: screens or panels have changed, and the browser knows them, too. */
  displaysRead: [];
  closed: [];
};

export function words(...values: number[]): Buffer {
  return Buffer.from(Uint32Array.from(values).buffer);
}

type Requests = Record<string, (...args: unknown[]) => void>;

/** The X server, in the few words that windows need. A request about a window that has just gone fails quietly. */
export class XConnection extends Emitter<XEvents> {
  readonly atoms = {} as Record<Atom, number>;
  private readonly waiting = new Set<Deferred<never>>();
  private isClosed = false;

  private constructor(
    private readonly client: XClient,
    readonly root: number,
  ) {
    super();
    // The library shares its table of atoms between connections, although their numbers differ from server to server.
    client.atoms = {};
    client.on('event', ({ rawData }: { rawData: Buffer }) => this.hear(rawData));
    client.on('end', () => this.close());
  }

  static async open(display: string): Promise<XConnection> {
    const { default: x11 } = await import('x11');
    const opened = deferred<XConnection>();
    const client: XClient = x11.createClient({ display, shm: false }, (error, facts) => {
      const screen = facts?.screen[Number(client.screenNum)];
      if (screen) opened.resolve(new XConnection(client, screen.root));
      else opened.reject(error ?? new Error('There is no such screen'));
    });
    client.on('error', opened.reject);
    const x = await withinTime(opened.promise, OPEN_LIMIT_MS, 'The display does not answer');
    const intern = async (name: Atom) => {
      x.atoms[name] = await x.ask<number>('InternAtom', false, name);
    };
    await Promise.all(ATOMS.map(intern));
    return x;
  }

  private hear(event: Buffer): void {
    const word = (at: number) => event.readUInt32LE(at);
    const short = (at: number) => event.readInt16LE(at);
    const type = event.readUInt8(0) & 0x7f;
    if (type === 4)
      this.emit('buttonPressed', word(12), { button: event.readUInt8(1), rootX: short(20), rootY: short(22) });
    else if (type === 9) this.emit('focused', word(4));
    else if (type === 16) this.emit('created', word(8), { width: short(16), height: short(18) });
    else if (type === 19) this.emit('mapped', word(8));
    else if (type === 21) this.emit('reparented', word(8), word(12));
    else if (type === 22) this.emit('configured', word(8));
    else if (type === 28) this.emit('property', word(4), word(8));
    else if (type === 33 && word(12) === this.atoms._NET_WM_PING) this.emit('pingAnswered', word(16));
  }

  tell(request: string, ...args: unknown[]): void {
    if (!this.isClosed) (this.client as unknown as Requests)[request]?.(...args);
  }

  ask<Answer>(request: string, ...args: unknown[]): Promise<Answer> {
    if (this.isClosed) return Promise.reject(new Error('closed'));
    const answer = deferred<never>();
    this.waiting.add(answer);
    this.tell(request, ...args, (error: Error | undefined, value: never) => {
      this.waiting.delete(answer);
      if (error) answer.reject(error);
      else answer.resolve(value);
      return true;
    });
    return answer.promise;
  }

  newId(): number {
    return this.client.AllocID();
  }

  async property(window: number, name: Atom): Promise<Buffer> {
    const asked = this.ask<{ data: Buffer }>('GetProperty', 0, window, this.atoms[name], 0, 0, WHOLE_PROPERTY);
    return (await asked.catch(ignore))?.data ?? Buffer.alloc(0);
  }

  async numbers(window: number, name: Atom): Promise<number[]> {
    const data = await this.property(window, name);
    return Array.from({ length: data.length >> 2 }, (_, index) => data.readUInt32LE(index * 4));
  }

  /** Numbers go out as 32 bits each, text as bytes. */
  setProperty(window: number, name: Atom, type: Atom, data: Buffer): void {
    this.tell('ChangeProperty', 0, window, this.atoms[name], this.atoms[type], type.endsWith('STRING') ? 8 : 32, data);
  }

  /** A wish about a window that only the window manager can grant. */
  askManager(window: number, wish: Atom, ...data: number[]): void {
    this.sendEvent(this.root, TO_MANAGER, [33, 32], [window, this.atoms[wish], ...data]);
  }

  /** A request like any other window's. The server refuses it for a window inside a manager's frame; sent so, it arrives. */
  askToStackAbove(window: number, lower: number): void {
    const [CONFIGURE_REQUEST, ABOVE, ITS_SIBLING_AND_STACKING] = [23, 0, 0x60];
    const body = [this.root, window, lower, 0, 0, ITS_SIBLING_AND_STACKING << 16];
    this.sendEvent(this.root, TO_MANAGER, [CONFIGURE_REQUEST, ABOVE], body);
  }

  /** Its program answers in its turn, with the mark. */
  ping(window: number, mark: number): void {
    this.sendEvent(
      window,
      TO_CREATOR,
      [33, 32],
      [window, this.atoms.WM_PROTOCOLS, this.atoms._NET_WM_PING, mark, window],
    );
  }

  /** Tells the manager to let go of a window, also of one that it has unmapped itself by minimising it. */
  withdraw(window: number): void {
    this.tell('UnmapWindow', window);
    this.sendEvent(this.root, TO_MANAGER, [18], [this.root, window]);
  }

  /** A window inside another hears nothing when that one moves, and would open its popups at the old place. */
  tellPlace(window: number, { x, y, width, height }: Rect): void {
    const pair = (low: number, high: number) => (low & 0xffff) | (high << 16);
    this.sendEvent(window, EVENT_MASK.structure, [22], [window, window, 0, pair(x, y), pair(width, height)]);
  }

  /** Only to the window's own program. Taken away for real, the focus would not be passed on by every manager. */
  announceFocusLoss(window: number): void {
    const [FOCUS_OUT, TO_UNRELATED_WINDOW] = [10, 3];
    this.sendEvent(window, TO_CREATOR, [FOCUS_OUT, TO_UNRELATED_WINDOW], [window]);
  }

  private sendEvent(to: number, mask: number, head: number[], body: number[]): void {
    const event = Buffer.alloc(32);
    event.set(head);
    event.set(words(...body), 4);
    this.tell('SendEvent', to, 0, mask, event);
  }

  /** On the screen, in device pixels. */
  async boundsOf(window: number): Promise<Rect> {
    const [{ width, height }, { destX, destY }] = await Promise.all([
      this.ask<Rect>('GetGeometry', window),
      this.ask<{ destX: number; destY: number }>('TranslateCoordinates', window, this.root, 0, 0),
    ]);
    return { x: destX, y: destY, width, height };
  }

  async picture(window: number, { x, y, width, height }: Rect): Promise<Pixels> {
    const image = await this.ask<{ data: Buffer }>('GetImage', Z_PIXMAP, window, x, y, width, height, 0xffffffff);
    if (image.data.length < width * height * 4) throw new Error('The display has fewer than 24 bits a pixel');
    const data = Buffer.alloc(width * height * 4);
    for (let at = 0; at < data.length; at += 4)
      data.writeUInt32BE(((image.data.readUInt32LE(at) << 8) | 0xff) >>> 0, at);
    return { width, height, data };
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    this.client.terminate();
    for (const answer of this.waiting) answer.reject(new Error('closed'));
    this.emit('closed');
  }
}
