import type { Off } from './basics';

/** A menu item as a page sees it: `key` stands for its action in the host. */
export interface PageMenuItem {
  key: string;
  label: string;
  type: 'normal' | 'separator' | 'checkbox' | 'radio';
  checked: boolean;
  enabled: boolean;
  accelerator?: string;
  submenu?: PageMenuItem[];
}

export interface PageWindowState {
  isMaximized: boolean;
  isFocused: boolean;
  isFullScreen: boolean;
  canMinimize: boolean;
  canMaximize: boolean;
  /** The system draws a frame with buttons of its own, as it does where frameless windows can't be had. */
  hasFrame: boolean;
  menu: PageMenuItem[];
}

/** The window around the page, for a title bar that the page draws itself. */
export interface PageWindow {
  /** Calls the listener soon with the present state, then on every change. */
  watch(listener: (state: PageWindowState) => void): Off;
  minimize(): void;
  toggleMaximize(): void;
  /** As the system's close button: the host may refuse. `window.close()` does the same in every application page. */
  close(): void;
  reportMenuShown(): void;
  activateMenuItem(key: string): void;
}

/**
 * What a bridge script gets, as the free name `pageRuntime`: `declare const pageRuntime: PageRuntime`. The name lives
 * in a closure around the script, so the page itself reaches only what the script exposes. The script runs in the
 * top frame, before the page's own scripts and before the document has a root element.
 *
 * A window is dragged by any element whose style has `--window-drag: drag` (inherited; `no-drag` ends it), and a
 * double click there maximises it. A press there, or on what has `--window-drag: button`, leaves the keyboard to the view
 * that has it. The edges of a frameless, resizable window resize it.
 */
export interface PageRuntime {
  readonly platform: string;
  readonly arch: string;
  send(channel: string, ...args: unknown[]): void;
  /**
   * Throws what the host threw, and an error named "HostUnreachableError" when the call did not arrive, as while the
   * page is being left. Never overtakes an earlier `send` or `invoke`.
   */
  sendSync(channel: string, ...args: unknown[]): unknown;
  invoke(channel: string, ...args: unknown[]): Promise<unknown>;
  on(channel: string, listener: (...args: unknown[]) => void): Off;
  /** Gives the page a global that it can neither replace nor change. */
  expose(name: string, value: object): void;
  readonly window: PageWindow;
}
