import type { ContentsEvents, NavigationKind, NavigationState, Off, PageContextMenu, Session } from '../api';
import { chordOf, isAccelerator } from './accelerators';
import { Emitter } from './Emitter';

type Route = (url: string, kind: NavigationKind) => 'allow' | 'cancel';
/** `tabbedOut`: Tab has led beyond the last part of the page, or Shift+Tab beyond the first. */
type InnerEvents = { shortcutsChanged: []; tabbedOut: [key: TabKey] };
export type TabKey = 'Tab' | 'Shift+Tab';

let lastId = 0;

/** What a page is to the host, whichever engine draws it. */
export abstract class BaseContents extends Emitter<ContentsEvents & InnerEvents> {
  readonly id = ++lastId;
  isDestroyed = false;
  navigation: NavigationState = { url: '', title: '', canGoBack: false, canGoForward: false, isLoading: false };
  contextMenu: PageContextMenu | undefined;
  private route: Route | undefined;
  private readonly shortcuts = new Set<{ chord: string; repeats: boolean; run(): void }>();

  constructor(
    readonly bridge: string | undefined,
    readonly session: Session,
    private readonly platform: string,
  ) {
    super();
  }

  routeNavigation(route: Route): Off {
    this.route = route;
    return () => {
      if (this.route === route) this.route = undefined;
    };
  }

  allows(url: string, kind: NavigationKind): boolean {
    return (this.route?.(url, kind) ?? 'allow') === 'allow' && kind !== 'newWindow';
  }

  setContextMenu(menu: PageContextMenu): void {
    this.contextMenu = menu;
  }

  chordOf(accelerator: string): string | undefined {
    return isAccelerator(accelerator) ? chordOf(accelerator, this.platform) : undefined;
  }

  onShortcut(accelerator: string, run: () => void, { repeats = false } = {}): Off {
    const shortcut = { chord: this.chordOf(accelerator) ?? accelerator, repeats, run };
    this.shortcuts.add(shortcut);
    this.emit('shortcutsChanged');
    return () => {
      if (this.shortcuts.delete(shortcut)) this.emit('shortcutsChanged');
    };
  }

  /** As if the user had pressed it while this page had the keyboard. */
  abstract pressKey(key: 'F10' | TabKey): void;

  /** The keyboard has come by Tab, which leads on as long as nothing in here has the focus. */
  abstract enterBy(key: TabKey): void;

  get chords(): string[] {
    return [...this.shortcuts].map(({ chord }) => chord);
  }

  /** A key does one thing: where two claim it, the earlier one has it. */
  pressShortcut(accelerator: string, { isRepeat = false } = {}): void {
    const pressed = chordOf(accelerator, this.platform);
    const shortcut = [...this.shortcuts].find(({ chord }) => chord === pressed);
    if (!isRepeat || shortcut?.repeats) shortcut?.run();
  }

  protected setLoading(isLoading: boolean): void {
    if (this.navigation.isLoading === isLoading) return;
    this.navigation = { ...this.navigation, isLoading };
    this.emit('loading', isLoading);
  }

  setTitle(title: string): void {
    if (this.navigation.title === title) return;
    this.navigation = { ...this.navigation, title };
    this.emit('title', title);
  }

  destroy(): void {
    if (this.isDestroyed) return;
    this.isDestroyed = true;
    this.emit('destroyed');
    this.forgetListeners();
  }
}
