import type { Image, Off, Rect, WindowOptions } from '../../../api';
import { Emitter } from '../../../common/Emitter';
import { fitted, scaled } from '../../../common/geometry';
import type { ManagedWindow } from '../../../common/ManagedWindow';
import { ignore } from '../../../common/promises';
import type { Surface, SurfaceOwner } from '../../../common/Surface';
import type { ChromiumContents } from '../../pages/ChromiumContents';
import { argbOf, pixelsOf, shrunkTo } from '../../pixels';
import { dragWindow } from './dragWindow';
import { expectDialog } from './expectDialog';
import { frameHints, sizeHints } from './hints';
import { ResizeEdges } from './ResizeEdges';
import { type Atom, words } from './XConnection';
import { FROM_PAGER, type XWindow } from './XWindow';

const SHOWN = 1;
const MINIMIZED = 3;
const MAXIMIZED: Atom[] = ['_NET_WM_STATE_MAXIMIZED_VERT', '_NET_WM_STATE_MAXIMIZED_HORZ'];
/** The manager changes a window's state and its size in separate steps. */
const SETTLE_MS = 15;
/** Of a hidden window, in case that it is shown right after its first paint. */
const PAINT_ON_MS = 3000;

/**
 * Runs in the page. With `--kiosk` the browser takes every window for a full screen, and such a one for never minimised;
 * of other desktops it knows nothing. The page would count as seen, and mark as read what comes.
 */
function setOutOfSight(isOutOfSight: boolean): void {
  const facts = { hidden: true, visibilityState: 'hidden' };
  for (const [name, value] of Object.entries(facts)) {
    if (isOutOfSight) Object.defineProperty(document, name, { value, configurable: true });
    else Reflect.deleteProperty(document, name);
  }
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
}

/**
 * A browser window that the window manager has only while it is shown. Commands run one after the other, each until
 * the manager has obeyed; only then is what the X server says taken as the user's doing.
 */
export class X11Surface extends Emitter<{ placed: [Rect] }> implements Surface {
  readonly reportsFocus: boolean;
  readonly hasFrame: boolean;
  private owner: SurfaceOwner | undefined;
  private readonly edges: ResizeEdges | undefined;
  /** In device pixels: where the window is when it is neither maximised nor full screen. */
  private normalBounds: Rect;
  private isShown = false;
  private keepsPainting = true;
  private isMaximized = false;
  private isFullScreen = false;
  private isFilledByPage = false;
  private isOutOfSight = false;
  private isDragging = false;
  /** Screens have changed since the window had its normal place. */
  private mayBeOutOfReach = false;
  private icon: Image | undefined;
  private work: Promise<unknown> = Promise.resolve();
  private commands = { given: 0, done: 0 };
  /** The view that has the keyboard whenever this window is the active one. */
  private keyboardView: XWindow | undefined;
  private lookTimer: NodeJS.Timeout | undefined;

  constructor(
    readonly window: XWindow,
    private readonly contents: ChromiumContents,
    private readonly options: WindowOptions,
    bounds: Rect,
  ) {
    super();
    const { x, desktop } = window;
    this.reportsFocus = desktop.hasManager;
    this.hasFrame = options.frame !== false;
    this.normalBounds = scaled(bounds, desktop.scale);
    this.edges = this.hasFrame || options.resizable === false ? undefined : new ResizeEdges(window);
    this.describe();
    window.park(this.normalBounds, true);
    window.listen(window.onChange(() => this.lookSoon()));
    const news = [x.atoms._NET_ACTIVE_WINDOW, x.atoms._NET_CURRENT_DESKTOP];
    window.listen(x.on('property', (_, atom) => news.includes(atom) && this.lookSoon()));
    window.listen(
      x.on('displaysRead', () => {
        this.mayBeOutOfReach = true;
        this.lookSoon();
      }),
    );
    contents.agent.on('fullScreen', (isOn) => this.fillForPage(isOn));
    contents.agent.on('ready', () => {
      this.fillForPage(false);
      if (this.isOutOfSight) this.tellPage(true);
    });
    contents.agent.on('drag', (gripX, gripY) => void this.drag(gripX, gripY));
    // As with a frame of the system, whoever presses it writes on where they were.
    contents.agent.on('pressed', (isOnFrame) => (isOnFrame && this.keyboardView ? this.lookSoon() : this.focusPage()));
    contents.once('painted', () => {
      if (options.paintsUntilShown) return;
      const timer = setTimeout(() => this.stopPainting(), PAINT_ON_MS);
      window.listen(() => clearTimeout(timer));
    });
    contents.once('destroyed', () => {
      this.owner = undefined;
      window.release();
    });
  }

  bind(owner: SurfaceOwner): void {
    this.owner = owner;
  }

  private describe(): void {
    const { window, options } = this;
    const { appName } = window.desktop;
    const parent = (options.parent as ManagedWindow | undefined)?.surface;
    window.keep('WM_CLASS', 'STRING', Buffer.from(`${appName.toLowerCase()}\0${appName}\0`));
    window.keep('_NET_WM_WINDOW_TYPE', 'ATOM', words(window.x.atoms._NET_WM_WINDOW_TYPE_NORMAL));
    window.keep('_MOTIF_WM_HINTS', '_MOTIF_WM_HINTS', frameHints(options));
    if (parent instanceof X11Surface) window.keep('WM_TRANSIENT_FOR', 'WINDOW', words(parent.window.id));
    this.setTitle(appName);
  }

  private command(run: () => void | Promise<void>): Promise<unknown> {
    this.commands.given++;
    this.work = this.work
      .then(() => this.owner && run())
      .catch(ignore)
      .then(() => {
        this.commands.done++;
        this.lookSoon();
      });
    return this.work;
  }

  private untilManager(isSo: () => Promise<boolean>): Promise<void> | undefined {
    return this.window.desktop.hasManager ? this.window.until(isSo) : undefined;
  }

  private lookSoon(): void {
    this.lookTimer ??= setTimeout(() => {
      this.lookTimer = undefined;
      this.look().catch(ignore);
    }, SETTLE_MS);
  }

  private async look(): Promise<void> {
    const { window, commands } = this;
    const { x, id, desktop } = window;
    const { given } = commands;
    if (!this.owner || !this.isShown || commands.done < given) return;
    const [place, states, [active], otherDesktop] = await Promise.all([
      x.boundsOf(id),
      x.numbers(id, '_NET_WM_STATE'),
      x.numbers(x.root, '_NET_ACTIVE_WINDOW'),
      window.otherDesktop(),
    ]);
    if (commands.given > given) return;
    const has = (state: Atom) => states.includes(x.atoms[state]);
    this.isMaximized = MAXIMIZED.every(has);
    this.isFullScreen = has('_NET_WM_STATE_FULLSCREEN');
    const { isMaximized, isFullScreen } = this;
    const isMinimized = has('_NET_WM_STATE_HIDDEN');
    const isNormal = !isMaximized && !isFullScreen;
    const focus = this.reportsFocus ? { isFocused: active === id } : {};
    const isOutOfSight = isMinimized || otherDesktop !== undefined;
    if (isOutOfSight !== this.isOutOfSight) this.tellPage(isOutOfSight);
    // Some managers slide a minimised window away.
    if (isMinimized) return this.owner?.report({ isMinimized, ...focus });
    if (active === id || !desktop.hasManager) this.keyboardView?.takeKeyboard();
    if (active === id) void window.passToModalDialog();
    if (isNormal) {
      this.normalBounds = place;
      if (this.mayBeOutOfReach && this.comeInReach()) this.command(() => this.place());
      this.mayBeOutOfReach = false;
    }
    this.edges?.layOut(isNormal ? place : undefined);
    this.emit('placed', place);
    this.owner?.report({ isMinimized, isMaximized, isFullScreen, ...focus, bounds: scaled(place, 1 / desktop.scale) });
  }

  private tellPage(isOutOfSight: boolean): void {
    this.isOutOfSight = isOutOfSight;
    this.contents.call(setOutOfSight, isOutOfSight).catch(ignore);
  }

  /** For a view that has just been laid over the window's edges. */
  liftEdges(): void {
    this.lookSoon();
  }

  /** The manager knows nothing of a view, and gives the keyboard only to the window around it. */
  passKeyboardTo(view: XWindow): void {
    this.keyboardView = view;
    this.lookSoon();
  }

  focusPage(): void {
    this.keyboardView = undefined;
    if (this.isShown) this.window.takeKeyboard();
  }

  forgetView(view: XWindow): void {
    if (this.keyboardView === view) this.keyboardView = undefined;
  }

  private place(): void {
    const { window, normalBounds } = this;
    window.keep('WM_NORMAL_HINTS', 'WM_SIZE_HINTS', sizeHints(normalBounds, this.options, window.desktop.scale));
    window.configure(normalBounds);
  }

  /** Tells whether the place had to change. */
  private comeInReach(): boolean {
    const { scale, displays } = this.window.desktop;
    const place = scaled(this.normalBounds, 1 / scale);
    const reachable = fitted(place, this.options.minSize, displays);
    if (reachable !== place) this.normalBounds = scaled(reachable, scale);
    return reachable !== place;
  }

  private stopPainting(): void {
    this.command(() => {
      this.keepsPainting = false;
      if (!this.isShown) this.window.park(this.normalBounds, false);
    });
  }

  show(): void {
    this.command(async () => {
      if (this.isShown) {
        await this.turnToDesktop();
        // Mutter keeps a minimised window mapped, and so never hears the wish to map it.
        this.activate();
      }
      await this.appear();
      this.activate();
    });
  }

  showAside(): void {
    this.command(async () => {
      const { window } = this;
      // A manager gives the keyboard to whatever it brings back, but not to a new window that says so.
      if (this.isShown && (await this.hasState('_NET_WM_STATE_HIDDEN'))) {
        await window.takeFromManager();
        this.isShown = false;
      }
      window.x.setProperty(window.id, '_NET_WM_USER_TIME', 'CARDINAL', words(0));
      await this.appear();
      await this.raiseAside();
    });
  }

  private async appear(): Promise<void> {
    const { window } = this;
    const { x, id } = window;
    const wishes = this.isShown ? [] : this.stateWishes();
    if (!this.isShown) {
      this.isShown = true;
      x.tell('UnmapWindow', id);
      x.tell('ChangeWindowAttributes', id, { overrideRedirect: 0 });
      this.comeInReach();
      this.place();
      // The manager forgets a window's states when it lets go of it.
      x.setProperty(id, '_NET_WM_STATE', 'ATOM', words(...wishes.flat().map((state) => x.atoms[state])));
    }
    x.tell('MapWindow', id);
    await this.untilManager(async () => (await window.managedState()) === SHOWN && (await window.isMapped()));
    // A compositing manager follows a parked window too, and wipes these states when it hears of the unmapping.
    for (const states of wishes) await this.switchStates(states, true);
  }

  private stateWishes(): Atom[][] {
    const wishes: Atom[][] = this.isMaximized ? [MAXIMIZED] : [];
    if (this.isFullScreen) wishes.push(['_NET_WM_STATE_FULLSCREEN']);
    if (this.options.alwaysOnTop) wishes.push(['_NET_WM_STATE_ABOVE']);
    return wishes;
  }

  hide(): void {
    this.command(async () => {
      this.isShown = false;
      this.keepsPainting = false;
      // A browser window that is unmapped with the keyboard never tells its page that it lost it.
      this.window.x.announceFocusLoss(this.window.id);
      await this.window.takeFromManager();
      this.window.park(this.normalBounds, false);
    });
  }

  private activate(): void {
    const { window } = this;
    if (this.reportsFocus) return void window.x.askManager(window.id, '_NET_ACTIVE_WINDOW', FROM_PAGER, 0);
    this.raise();
    window.takeKeyboard();
  }

  private raise(): void {
    this.window.x.tell('ConfigureWindow', this.window.id, { stackMode: 0 });
  }

  private async raiseAside(): Promise<void> {
    const { x, id } = this.window;
    if (!this.reportsFocus) return this.raise();
    const [wishes, [active = 0], stack] = await Promise.all([
      x.numbers(x.root, '_NET_SUPPORTED'),
      x.numbers(x.root, '_NET_ACTIVE_WINDOW'),
      x.numbers(x.root, '_NET_CLIENT_LIST_STACKING'),
    ]);
    const [NO_SIBLING, ABOVE] = [0, 0];
    if (wishes.includes(x.atoms._NET_RESTACK_WINDOW))
      x.askManager(id, '_NET_RESTACK_WINDOW', FROM_PAGER, NO_SIBLING, ABOVE);
    // Other managers give the keyboard to what is raised above everything, but not above a certain window.
    else if (stack.indexOf(active) > stack.indexOf(id)) x.askToStackAbove(id, active);
  }

  focus(): void {
    this.command(async () => {
      await this.turnToDesktop();
      this.activate();
    });
  }

  /** Asked for a window on another desktop, a manager only marks it in the task bar. */
  private async turnToDesktop(): Promise<void> {
    const { x } = this.window;
    const desktop = await this.window.otherDesktop();
    if (desktop !== undefined) x.askManager(x.root, '_NET_CURRENT_DESKTOP', desktop, 0);
  }

  minimize(): void {
    this.command(async () => {
      const { window } = this;
      // The browser raises a window that the user closes. Coming later than this wish, that would bring it back.
      await window.hearBrowserOut();
      window.x.askManager(window.id, 'WM_CHANGE_STATE', MINIMIZED);
      await this.untilManager(() => this.hasState('_NET_WM_STATE_HIDDEN'));
    });
  }

  private async hasState(state: Atom): Promise<boolean> {
    const { x, id } = this.window;
    return (await x.numbers(id, '_NET_WM_STATE')).includes(x.atoms[state]);
  }

  private switchStates(states: Atom[], isOn: boolean): Promise<void> | undefined {
    const { x, id } = this.window;
    if (!this.isShown) return undefined;
    const [first = 0, second = 0] = states.map((state) => x.atoms[state]);
    x.askManager(id, '_NET_WM_STATE', Number(isOn), first, second, FROM_PAGER);
    return this.untilManager(async () =>
      (await Promise.all(states.map((state) => this.hasState(state)))).every((has) => has === isOn),
    );
  }

  setMaximized(isOn: boolean): Promise<unknown> {
    return this.command(() => {
      this.isMaximized = isOn;
      return this.switchStates(MAXIMIZED, isOn);
    });
  }

  setFullScreen(isOn: boolean): void {
    this.command(() => {
      this.isFullScreen = isOn;
      return this.switchStates(['_NET_WM_STATE_FULLSCREEN'], isOn);
    });
  }

  /** The browser lets a page fill no more than the window. One that the host has put in full screen stays so. */
  private fillForPage(isOn: boolean): void {
    if (isOn === this.isFilledByPage || (isOn && this.isFullScreen)) return;
    this.isFilledByPage = isOn;
    this.setFullScreen(isOn);
  }

  setBounds(bounds: Rect): void {
    this.command(async () => {
      const { window } = this;
      const wanted = scaled(bounds, window.desktop.scale);
      this.normalBounds = wanted;
      if (!this.isShown) return window.park(wanted, this.keepsPainting);
      if (this.isMaximized || this.isFullScreen) return;
      this.place();
      await window.until(async () => JSON.stringify(await window.x.boundsOf(window.id)) === JSON.stringify(wanted));
    });
  }

  private async drag(gripX: number, gripY: number): Promise<void> {
    if (this.isDragging || this.isFullScreen || !this.isShown || this.options.movable === false) return;
    const grip = { x: Math.round(gripX), y: Math.round(gripY) };
    this.isDragging = true;
    await dragWindow(this.window, grip, async () => {
      if (this.isMaximized) await this.setMaximized(false);
    }).catch(ignore);
    this.isDragging = false;
  }

  get portalName(): string {
    return `x11:${this.window.id.toString(16)}`;
  }

  expectDialog(title: string): Off {
    return expectDialog(this.window, title);
  }

  setTitle(title: string): void {
    this.window.keep('_NET_WM_NAME', 'UTF8_STRING', Buffer.from(title));
  }

  setIcon(icon: Image): void {
    this.icon = icon;
    void pixelsOf(icon).then((whole) => {
      const pixels = shrunkTo(whole, { width: 128, height: 128 });
      const data = Buffer.concat([words(pixels.width, pixels.height), argbOf(pixels).swap32()]);
      if (this.icon === icon && pixels.width > 0) this.window.keep('_NET_WM_ICON', 'CARDINAL', data);
    });
  }

  setProgress(fraction: number | null): void {
    const { x, id } = this.window;
    x.setProperty(id, '_NET_WM_XAPP_PROGRESS', 'CARDINAL', words(Math.round((fraction ?? 0) * 100)));
  }
}
