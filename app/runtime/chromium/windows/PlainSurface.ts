import type { Protocol } from 'devtools-protocol';
import type { Rect } from '../../api';
import { Emitter } from '../../common/Emitter';
import { ignore } from '../../common/promises';
import type { Surface, SurfaceOwner, ViewSurface } from '../../common/Surface';
import type { ChromiumContents } from '../pages/ChromiumContents';

/** The browser makes no window smaller than this; without a screen the page can be smaller all the same. */
const SMALLEST = { width: 500, height: 300 };

/** On Wayland only the user can bring a minimised window back. */
export type PlainDesktop = 'headless' | 'wayland' | 'other';

/** A window worked through the protocol alone: it keeps the system's frame, and hiding minimises it. */
export class PlainSurface extends Emitter<{ changed: [] }> implements Surface {
  readonly reportsFocus = false;
  readonly hasFrame: boolean;
  isOnScreen = false;
  /** Raises the window's views one after the other, so that the last to ask ends on top. */
  stacking: Promise<unknown> = Promise.resolve();
  private hasPainted = false;
  private wasHidden = false;
  private isMaximized = false;
  private isFullScreen = false;
  private isEmulated = false;
  private applied = { state: 'normal', bounds: undefined as Rect | undefined };
  private owner: SurfaceOwner | undefined;
  private work: Promise<unknown> = Promise.resolve();
  private pending = 0;

  constructor(
    private readonly contents: ChromiumContents,
    private readonly windowId: number,
    public bounds: Rect,
    private readonly desktop: PlainDesktop,
    wantsFrame: boolean,
  ) {
    super();
    this.hasFrame = wantsFrame || desktop !== 'headless';
    contents.once('painted', () => {
      this.hasPainted = true;
      this.update();
    });
    if (desktop !== 'headless') contents.agent.on('windowChanged', () => void this.readBack().catch(ignore));
    this.update();
  }

  /** Settles when the browser has done all that was asked so far. */
  get settled(): Promise<unknown> {
    return this.work;
  }

  bind(owner: SurfaceOwner): void {
    this.owner = owner;
  }

  private get wantedState(): Protocol.Browser.WindowState {
    // A minimised page does not paint. One that was never shown is in nobody's way without a screen, and on Wayland
    // it had better come early than never.
    const isPutAway = !this.isOnScreen && (this.wasHidden || (this.hasPainted && this.desktop === 'other'));
    if (isPutAway) return 'minimized';
    if (this.isFullScreen) return 'fullscreen';
    return this.isMaximized ? 'maximized' : 'normal';
  }

  private update(): void {
    this.pending++;
    this.work = this.work
      .then(() => this.apply())
      .catch(ignore)
      .finally(() => this.pending--);
    this.emit('changed');
  }

  private async apply(): Promise<void> {
    const { windowId, bounds, wantedState, applied } = this;
    const { browser } = this.contents.engine;
    const setState = async (windowState: Protocol.Browser.WindowState) => {
      if (applied.state !== windowState)
        await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
      applied.state = windowState;
    };
    if (applied.state !== wantedState && wantedState !== 'minimized') await setState('normal');
    if (applied.state === 'normal' && applied.bounds !== bounds) {
      applied.bounds = bounds;
      const { x: left, y: top, width, height } = bounds;
      await browser.send('Browser.setWindowBounds', { windowId, bounds: { left, top } });
      await browser.send('Browser.setContentsSize', { windowId, width, height });
      if (this.desktop === 'headless') await this.emulateSize(bounds);
    }
    await setState(wantedState);
  }

  private async emulateSize({ width, height }: Rect): Promise<void> {
    const { link } = this.contents;
    const wasEmulated = this.isEmulated;
    this.isEmulated = width < SMALLEST.width || height < SMALLEST.height;
    if (this.isEmulated) {
      await link.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 0, mobile: false });
    } else if (wasEmulated) {
      await link.send('Emulation.clearDeviceMetricsOverride');
    }
  }

  /** The browser tells nothing of what the user does to a window; the page's events are the cue to ask. */
  private async readBack(): Promise<void> {
    const [{ bounds }, page] = await Promise.all([
      this.contents.engine.browser.send('Browser.getWindowBounds', { windowId: this.windowId }),
      this.contents.call(() => ({ width: innerWidth, height: innerHeight, isFocused: document.hasFocus() })),
    ]);
    const { left: x = 0, top: y = 0, windowState = 'normal' } = bounds;
    const isMinimized = windowState === 'minimized';
    if (this.pending > 0 || !this.owner || (!this.isOnScreen && (isMinimized || !page.isFocused))) return;
    this.applied.state = windowState;
    this.isOnScreen = !isMinimized;
    this.wasHidden = true;
    if (!isMinimized) this.isMaximized = windowState === 'maximized';
    if (!isMinimized) this.bounds = { x, y, width: page.width, height: page.height };
    if (windowState === 'normal') this.applied.bounds = this.bounds;
    const { isMaximized } = this;
    this.owner.report({ isVisible: true, isMinimized, isMaximized, isFocused: page.isFocused, bounds: this.bounds });
    this.emit('changed');
  }

  show(): void {
    this.showAside();
    this.focus();
  }

  /** Some desktops give the keyboard to a window that was minimised all the same. */
  showAside(): void {
    this.isOnScreen = true;
    this.update();
  }

  hide(): void {
    this.isOnScreen = false;
    this.wasHidden = true;
    this.update();
  }

  minimize(): void {
    this.hide();
  }

  focus(): void {
    void this.work.then(() => this.isOnScreen && this.contents.link.tell('Page.bringToFront'));
  }

  setMaximized(isOn: boolean): void {
    this.isMaximized = isOn;
    this.update();
  }

  setFullScreen(isOn: boolean): void {
    this.isFullScreen = isOn;
    this.update();
  }

  setBounds(bounds: Rect): void {
    this.bounds = bounds;
    this.update();
  }

  // It would come forward, over the views that are windows of their own.
  focusPage = ignore;
  // The browser takes title and icon from the page, and offers no way to its entry in the task bar.
  setTitle = ignore;
  setIcon = ignore;
  setProgress = ignore;
}

/** Without X11 a view cannot be part of a window; it is a window of its own that keeps to its rectangle. */
export class PlainViewSurface implements ViewSurface {
  private parent: PlainSurface | undefined;
  private leaveParent: (() => void) | undefined;
  private bounds: Rect;

  constructor(private readonly own: PlainSurface) {
    this.bounds = own.bounds;
  }

  moveTo(parent: Surface | undefined, under?: ViewSurface): void {
    this.leaveParent?.();
    this.parent = parent as PlainSurface | undefined;
    this.leaveParent = this.parent?.on('changed', () => this.follow());
    this.follow();
    // Such a window can only be shown on top, so the other one has to come forward again.
    if (!under) return;
    this.focus();
    under.focus();
  }

  setBounds(bounds: Rect): void {
    this.bounds = bounds;
    this.follow();
  }

  focus(): void {
    const { parent, own } = this;
    if (parent) parent.stacking = parent.stacking.then(() => own.settled).then(() => own.focus());
  }

  private follow(): void {
    const { parent, bounds, own } = this;
    own.setBounds({ ...bounds, x: bounds.x + (parent?.bounds.x ?? 0), y: bounds.y + (parent?.bounds.y ?? 0) });
    if (parent?.isOnScreen && !own.isOnScreen) own.show();
    else if (!parent?.isOnScreen && own.isOnScreen) own.hide();
  }
}
