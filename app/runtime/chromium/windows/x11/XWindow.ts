import type { Display, Off, Rect, Size } from '../../../api';
import { deferred, ignore, withinTime } from '../../../common/promises';
import { type Atom, EVENT_MASK, words, type XConnection } from './XConnection';

const MANAGER_LIMIT_MS = 3000;
const BROWSER_LIMIT_MS = 3000;
const FAR_AWAY = -16_000;
const EVERY_DESKTOP = 0xffffffff;
const VIEWABLE = 2;
const NO_PIXMAP = 0;
/** As a pager would: a wish from a plain application may be refused as stealing the focus. */
export const FROM_PAGER = 2;

/** The X server as the runtime found it. */
export interface XDesktop {
  x: XConnection;
  /** Device pixels to a CSS pixel. */
  scale: number;
  hasManager: boolean;
  screenSize: Size;
  displays: Display[];
  appName: string;
}

/** One of the browser's windows, worked from outside. All measures are device pixels. */
export class XWindow {
  readonly x: XConnection;
  private readonly kept = new Map<number, () => Promise<void>>();
  private readonly offs: Off[] = [];
  private isReleased = false;

  constructor(
    readonly desktop: XDesktop,
    readonly id: number,
    /** Only a view has one: see `openNest`. */
    private readonly nest?: number,
  ) {
    this.x = desktop.x;
    const eventMask = EVENT_MASK.structure | EVENT_MASK.property | EVENT_MASK.focus;
    // The browser has the X server fill a window with a light grey whenever it appears, until the page is drawn.
    this.x.tell('ChangeWindowAttributes', id, { eventMask, backgroundPixmap: NO_PIXMAP });
    this.listen(this.x.on('property', (window, atom) => window === id && void this.kept.get(atom)?.()));
  }

  /** Ends the listening when the window is released. */
  listen(off: Off): void {
    this.offs.push(off);
  }

  onChange(listener: () => void): Off {
    const events = ['configured', 'reparented', 'mapped', 'property', 'focused'] as const;
    const offs = events.map((event) =>
      this.x.on(event, (window: number, ..._: number[]) => window === this.id && listener()),
    );
    return () => {
      for (const off of offs) off();
    };
  }

  /** A manager may refuse a wish without a word, so the wait has a limit and never fails. */
  async until(isSo: () => Promise<boolean>): Promise<void> {
    const reached = deferred();
    const check = () => void isSo().then((is) => (is || this.isReleased) && reached.resolve(), reached.reject);
    const off = this.onChange(check);
    check();
    await withinTime(reached.promise, MANAGER_LIMIT_MS, 'refused').catch(ignore);
    off();
  }

  /** The browser writes its own title, icon and hints again whenever the page changes; these are then put back. */
  keep(name: Atom, type: Atom, data: Buffer): void {
    const write = () => this.x.setProperty(this.id, name, type, data);
    const restore = async () => {
      const present = await this.x.property(this.id, name);
      if (this.kept.get(this.x.atoms[name]) === restore && !present.equals(data)) write();
    };
    this.kept.set(this.x.atoms[name], restore);
    write();
  }

  /** The browser speaks to the X server on a line of its own. Afterwards all that it has asked for so far is there. */
  async hearBrowserOut(): Promise<void> {
    const { x, id } = this;
    const mark = x.newId();
    const answered = deferred();
    const off = x.on('pingAnswered', (answer) => answer === mark && answered.resolve());
    x.ping(id, mark);
    await withinTime(answered.promise, BROWSER_LIMIT_MS, 'hangs').catch(ignore);
    off();
  }

  /** 0 while no manager has the window, 1 when it is shown, 3 when it is minimised. */
  async managedState(): Promise<number> {
    return (await this.x.numbers(this.id, 'WM_STATE'))[0] ?? 0;
  }

  private async mapState(): Promise<number> {
    return (await this.x.ask<{ mapState: number }>('GetWindowAttributes', this.id)).mapState;
  }

  async isMapped(): Promise<boolean> {
    return (await this.mapState()) !== 0;
  }

  /** The number of the desktop that has the window, unless that one is on a screen. */
  async otherDesktop(): Promise<number | undefined> {
    const { x, id } = this;
    const [[own], [present], places, mapState] = await Promise.all([
      x.numbers(id, '_NET_WM_DESKTOP'),
      x.numbers(x.root, '_NET_CURRENT_DESKTOP'),
      x.numbers(x.root, '_NET_DESKTOP_VIEWPORT'),
      this.mapState(),
    ]);
    if (present === undefined || own === present || own === EVERY_DESKTOP) return undefined;
    // Some managers give each screen desktops of its own, which then lie side by side; the present one has the keyboard.
    return places.some(Boolean) && mapState === VIEWABLE ? undefined : own;
  }

  /**
   * When a modal dialog has asked something ("Replace the file?"), some managers give the keyboard to the window beneath
   * both. What the user then writes into the dialog would be sent from there.
   */
  async passToModalDialog(): Promise<void> {
    const { x, id } = this;
    for (const window of await x.numbers(x.root, '_NET_CLIENT_LIST')) {
      const [[parent], states] = await Promise.all([
        x.numbers(window, 'WM_TRANSIENT_FOR'),
        x.numbers(window, '_NET_WM_STATE'),
      ]);
      if (parent === id && states.includes(x.atoms._NET_WM_STATE_MODAL))
        return x.askManager(window, '_NET_ACTIVE_WINDOW', FROM_PAGER, 0);
    }
  }

  async takeFromManager(): Promise<void> {
    this.x.withdraw(this.id);
    await this.until(async () => {
      const [state, tree] = await Promise.all([
        this.managedState(),
        this.x.ask<{ parent: number }>('QueryTree', this.id),
      ]);
      return state === 0 && [this.x.root, this.nest].includes(tree.parent);
    });
    this.x.tell('ChangeWindowAttributes', this.id, { overrideRedirect: 1 });
  }

  /**
   * Merely unmapped, a page would still count as visible. Far off the screen it counts as hidden; with one pixel in
   * the screen's corner it is not seen either, but goes on painting.
   */
  park({ width, height }: Size, keepsPainting: boolean): void {
    const { screenSize } = this.desktop;
    const x = keepsPainting ? screenSize.width - 1 : FAR_AWAY;
    const y = keepsPainting ? screenSize.height - 1 : FAR_AWAY;
    this.x.tell('ConfigureWindow', this.nest ?? this.id, { x, y, width, height, stackMode: 0 });
    if (this.nest) {
      this.configure({ x: 0, y: 0, width, height });
      this.x.tell('MapWindow', this.nest);
    }
    this.x.tell('MapWindow', this.id);
  }

  /** For a view: into a window, or back to where it waits. */
  moveInto(window: XWindow | undefined, { x, y }: Rect): void {
    this.x.tell('UnmapWindow', this.id);
    this.x.tell('ReparentWindow', this.id, window?.id ?? this.nest, x, y);
    this.x.tell('UnmapWindow', this.nest);
  }

  configure({ x, y, width, height }: Rect): void {
    this.x.tell('ConfigureWindow', this.id, { x, y, width, height });
  }

  takeKeyboard(): void {
    const REVERT_TO_PARENT = 2;
    this.x.tell('SetInputFocus', this.id, REVERT_TO_PARENT);
    // The server refuses whoever asks with an older time than this, and some managers know only that of the last event that
    // they saw: without news, XFCE's could not pass the keyboard on when the window is minimised.
    this.x.setProperty(this.x.root, '_NET_WM_USER_TIME', 'CARDINAL', words());
  }

  /** The window leaves the screen at once; the browser takes a moment longer to close it. */
  release(): void {
    this.isReleased = true;
    this.x.withdraw(this.id);
    if (this.nest) {
      // The view would be destroyed with it, before the browser has done so.
      this.x.tell('ReparentWindow', this.id, this.x.root, FAR_AWAY, FAR_AWAY);
      this.x.tell('DestroyWindow', this.nest);
    }
    for (const off of this.offs) off();
  }
}
