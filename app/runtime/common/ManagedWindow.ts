/*
 * Keeps the state, place, menu and views of one window and hands its commands to a surface. A
 * command runs on the surface first and then reports the facts it expects; the surface can use the
 * same report for what the desktop did, and whatever differs from the old state becomes events.
 * Views are only attached and detached here, not destroyed. A listener can refuse a close but not
 * a destroy, and after that commands no longer reach the surface.
 */
import type {
  AppWindow,
  Contents,
  Displays,
  Image,
  MenuItem,
  Rect,
  View,
  WindowEvents,
  WindowOptions,
  WindowState,
} from '../api';
import type { PageWindowState } from '../api/page';
import type { BaseContents } from './BaseContents';
import { Emitter } from './Emitter';
import { centered } from './geometry';
import type { ManagedView } from './ManagedView';
import { describeMenu, usableItems } from './menus';
import type { Surface, SurfaceFacts } from './Surface';

/**
 * Each row holds a state field, the event for its turning true and the event for its turning
 * false. When one report changes several fields, the events follow this order, so show comes
 * before focus.
 */
const STATE_EVENTS = [
  ['isVisible', 'show', 'hide'],
  ['isMinimized', 'minimize', 'restore'],
  ['isMaximized', 'maximize', 'unmaximize'],
  ['isFullScreen', 'enterFullScreen', 'leaveFullScreen'],
  ['isFocused', 'focus', 'blur'],
] as const;

/** The state of a window answers the host's last command at once; the surface corrects it when the desktop differs. */
export class ManagedWindow<Page extends BaseContents & Contents = BaseContents & Contents>
  extends Emitter<WindowEvents & { pageStateChanged: []; menuChanged: [] }>
  implements AppWindow
{
  state: WindowState = {
    isVisible: false,
    isMinimized: false,
    isMaximized: false,
    isFullScreen: false,
    isFocused: false,
    isClosed: false,
  };
  title = '';
  icon: Image | undefined;
  progress: number | null = null;
  menu: MenuItem[] = [];
  /** From the lowest to the topmost. */
  views: ManagedView[] = [];

  constructor(
    readonly contents: Page,
    readonly surface: Surface,
    readonly options: WindowOptions,
    private place: Rect,
    private readonly displays: Displays,
  ) {
    super();
    // Has to come before the title and icon, which already run commands on the surface.
    surface.bind(this);
    if (options.title !== undefined) this.setTitle(options.title);
    if (options.icon) this.setIcon(options.icon);
    contents.once('painted', () => this.emit('readyToShow'));
    // An empty page title leaves the window's title as it was.
    contents.on('title', (title) => title && this.setTitle(title));
    // Tab out of the window's own page leads into the topmost view, in either direction; without
    // views nothing happens.
    contents.on('tabbedOut', (key) => {
      this.views.at(-1)?.focus();
      this.views.at(-1)?.contents.enterBy(key);
    });
    // Page and window end each other. Both mark themselves as ended before telling anyone, so the
    // call that comes back returns at once.
    contents.once('destroyed', () => this.destroy());
  }

  /**
   * State and place are stored before the first event, so listeners already read the new values. A
   * fact that repeats the present state emits nothing: a window reported visible twice emits show
   * once.
   */
  report({ bounds, ...facts }: SurfaceFacts): void {
    if (this.state.isClosed) return;
    const before = this.state;
    const oldPlace = this.place;
    const state = { ...before, ...facts };
    this.state = state;
    this.place = bounds ?? oldPlace;
    const changes = STATE_EVENTS.filter(([name]) => before[name] !== state[name]);
    // Reads this call's own state, since a listener may have changed the current one through a
    // nested report.
    for (const [name, on, off] of changes) this.emit(state[name] ? on : off);
    if (changes.length) this.emit('pageStateChanged');
    if (!bounds) return;
    if (bounds.width !== oldPlace.width || bounds.height !== oldPlace.height) this.emit('resize');
    if (bounds.x !== oldPlace.x || bounds.y !== oldPlace.y) this.emit('move');
  }

  private command(run: (surface: Surface) => void, facts: SurfaceFacts = {}): void {
    if (this.state.isClosed) return;
    // If the surface reports the same facts by itself during the call, the report that follows
    // finds no difference and stays silent.
    run(this.surface);
    this.report(facts);
  }

  private focusFacts(isFocused: boolean): SurfaceFacts {
    // Where the surface reports the focus, a command claims nothing about it and the state waits
    // for that report.
    return this.surface.reportsFocus ? {} : { isFocused };
  }

  show(): void {
    this.command((surface) => surface.show(), { isVisible: true, isMinimized: false, ...this.focusFacts(true) });
  }

  showAside(): void {
    // Says nothing about the focus, so the window does not count as focused through this command.
    this.command((surface) => surface.showAside(), { isVisible: true, isMinimized: false });
  }

  hide(): void {
    // A hidden window loses the focus in the state at once, even where the surface reports focus
    // itself.
    if (this.state.isVisible) this.command((surface) => surface.hide(), { isVisible: false, isFocused: false });
  }

  focus(): void {
    if (this.state.isVisible && !this.state.isMinimized) {
      this.command((surface) => surface.focus(), this.focusFacts(true));
    }
  }

  minimize(): void {
    if (!this.state.isVisible || this.options.minimizable === false) return;
    this.command((surface) => surface.minimize(), { isMinimized: true, ...this.focusFacts(false) });
  }

  restore(): void {
    if (this.state.isMinimized) this.show();
  }

  private get canMaximize(): boolean {
    // An option left out counts as allowed. Only maximize asks this, so a window that is already
    // maximized can still be taken back.
    return this.options.maximizable !== false && this.options.resizable !== false;
  }

  maximize(): void {
    if (this.canMaximize) this.command((surface) => surface.setMaximized(true), { isMaximized: true });
  }

  unmaximize(): void {
    this.command((surface) => surface.setMaximized(false), { isMaximized: false });
  }

  toggleMaximize(): void {
    if (this.state.isMaximized) this.unmaximize();
    else this.maximize();
  }

  setFullScreen(isFullScreen: boolean): void {
    this.command((surface) => surface.setFullScreen(isFullScreen), { isFullScreen });
  }

  center(): void {
    this.setBounds(centered(this.place, this.displays.matching(this.place).workArea));
  }

  bounds(): Rect {
    // A copy, so that callers cannot move the window by changing the result.
    return { ...this.place };
  }

  /** A system frame lies outside of what `bounds` measures. */
  contentBounds(): Rect {
    return this.bounds();
  }

  setBounds(change: Partial<Rect>): void {
    // Sides that are left out keep their value. With a least width of 400, a change of only the
    // width to 300 gives 400 and leaves the rest; without a least size the limit is 1.
    const bounds = { ...this.place, ...change };
    bounds.width = Math.max(bounds.width, this.options.minSize?.width ?? 1);
    bounds.height = Math.max(bounds.height, this.options.minSize?.height ?? 1);
    this.command((surface) => surface.setBounds(bounds), { bounds });
  }

  setTitle(title: string): void {
    this.title = title;
    this.command((surface) => surface.setTitle(title));
  }

  setIcon(icon: Image): void {
    this.icon = icon;
    this.command((surface) => surface.setIcon(icon));
  }

  setProgress(fraction: number | null): void {
    this.progress = fraction;
    this.command((surface) => surface.setProgress(fraction));
  }

  setMenu(menu: MenuItem[]): void {
    this.menu = menu;
    // The first event lets the menu's shortcuts be registered anew, the second announces a page
    // state that contains the menu.
    this.emit('menuChanged');
    this.emit('pageStateChanged');
  }

  /** The page draws the menu, and knows its key. */
  openMenu(): void {
    this.show();
    // The views must give up the keyboard first, since the key is meant for the window's own page.
    this.surface.focusPage();
    this.contents.pressKey('F10');
  }

  activateMenuItem(key: string): void {
    const item = usableItems(this.menu).get(key);
    // A role wins over a click handler, and a key that is not among the usable items does nothing.
    if (item?.role) this.contents.edit(item.role);
    else item?.click?.();
  }

  get pageState(): PageWindowState {
    const { isMaximized, isFocused, isFullScreen } = this.state;
    return {
      isMaximized,
      isFocused,
      isFullScreen,
      canMinimize: this.options.minimizable !== false,
      canMaximize: this.canMaximize,
      hasFrame: this.surface.hasFrame,
      menu: describeMenu(this.menu),
    };
  }

  attach(view: View, bounds: Rect, under?: View): void {
    const managed = view as ManagedView;
    if (this.state.isClosed || managed.contents.isDestroyed) return;
    // A view from another window leaves that one first; one that is already here is only put in a
    // new order.
    if (!this.views.includes(managed)) managed.leaveWindow?.();
    const others = this.views.filter((other) => other !== managed);
    const cover = others.find((other) => other === under);
    // With views A and B, attaching C under B gives A, C, B. If the other view is left out or is
    // not in this window, C goes on top.
    this.views = others.toSpliced(cover ? others.indexOf(cover) : others.length, 0, managed);
    managed.leaveWindow = () => this.detach(managed);
    managed.leavePage = (key) => {
      this.surface.focusPage();
      this.contents.enterBy(key);
    };
    // The bounds are set before the move, so the view has its place when it enters the window.
    managed.setBounds(bounds);
    managed.surface.moveTo(this.surface, cover?.surface);
  }

  detach(view: View): void {
    const managed = this.views.find((other) => other === view);
    if (!managed) return;
    // Makes a new array, so the loop in destroy can go on through the old one while views leave
    // it.
    this.views = this.views.filter((other) => other !== managed);
    managed.leaveWindow = undefined;
    managed.leavePage = undefined;
    managed.surface.moveTo(undefined);
  }

  close(): void {
    if (this.state.isClosed) return;
    let isRefused = false;
    // Listeners run during this call, so a refusal that comes later has no effect.
    this.emit('closing', {
      refuse: () => {
        isRefused = true;
      },
    });
    if (!isRefused) this.destroy();
  }

  destroy(): void {
    if (this.state.isClosed) return;
    // Views belong to whoever made them, and would be lost with the window around them.
    for (const view of this.views) this.detach(view);
    // Set directly and not through a report, so closing emits neither hide nor blur. It must
    // precede the end of the page, whose event calls destroy again.
    this.state = { ...this.state, isVisible: false, isFocused: false, isClosed: true };
    this.contents.destroy();
    this.emit('closed');
    // Comes last, or nobody would hear that the window has closed.
    this.forgetListeners();
  }
}
