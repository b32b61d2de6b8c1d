import type { EditCommand, Events, Off } from './basics';
import type { Session } from './session';

/** Of a form that is sent ("submit"), a route learns the address, but not the content. */
export type NavigationKind = 'navigate' | 'submit' | 'redirect' | 'newWindow';

export interface NavigationState {
  url: string;
  title: string;
  canGoBack: boolean;
  canGoForward: boolean;
  isLoading: boolean;
}

export interface PageContextMenu {
  labels: { cut: string; copy: string; paste: string; copyImage: string; inspect: string; learnSpelling: string };
  canInspect: boolean;
}

/** A link of the DevTools protocol to one page. */
export interface DebugSession extends Events<{ event: [method: string, params: unknown]; detached: [] }> {
  readonly isAttached: boolean;
  send(method: string, params?: object): Promise<unknown>;
  detach(): Promise<void>;
}

export type ContentsEvents = {
  loading: [isLoading: boolean];
  /** The top document has been read, and can be shown; its pictures may still be on their way. */
  parsed: [];
  /** The top document shows its first picture; out of sight, as soon as it could. Also whenever it comes back into sight. */
  painted: [];
  /** After every completed load of the top document, reloads included. */
  loaded: [];
  /** `isPartial`: the server broke off in the middle of the document, and the page shows what has come. */
  failed: [failure: { url: string; code: string; description: string; isPartial: boolean }];
  navigated: [navigation: { url: string; isInPage: boolean; isTopFrame: boolean }];
  title: [title: string];
  crashed: [];
  /** The page was to be left and did not answer. Its process is ended, and the next document is on its way. */
  hung: [];
  destroyed: [];
};

/** The page inside a window or view. Once destroyed, its commands do nothing and its questions fail. */
export interface Contents extends Events<ContentsEvents> {
  readonly id: number;
  /** The name of its bridge script, if it has one. */
  readonly bridge: string | undefined;
  readonly session: Session;
  readonly isDestroyed: boolean;
  readonly navigation: NavigationState;

  /**
   * Settles when the page has loaded; fails with the load error, or with "closed". The default session shows only the
   * application's own pages, and a partition only outside ones.
   */
  load(url: string): Promise<void>;
  reload(): void;
  stop(): void;
  back(): void;
  forward(): void;
  /**
   * Asked when the page wants to leave its document, reloads and what the host itself began excepted, and for every
   * redirect of the top document. A new window never opens, whatever the answer: the route only learns its address.
   */
  routeNavigation(route: (url: string, kind: NavigationKind) => 'allow' | 'cancel'): Off;
  setUserAgent(userAgent: string): void;

  /** Runs `fn` in the page. It can use nothing but its arguments, which travel as data. */
  call<Args extends unknown[], Result>(fn: (...args: Args) => Result, ...args: Args): Promise<Awaited<Result>>;
  /** To the listeners of the page's bridge script, in the order of sending. */
  send(channel: string, ...args: unknown[]): void;
  /** Such as "CommandOrControl+R"; acts while this page has the keyboard. A held key acts once, unless it `repeats`. */
  onShortcut(accelerator: string, run: () => void, options?: { repeats?: boolean }): Off;
  /** The one spelling of all accelerators that mean the same keys; nothing for a text that names none. */
  chordOf(accelerator: string): string | undefined;
  /**
   * Answers a drawing (SVG) that holds nothing but the picture of this one; nothing if it takes too long. It is painted
   * elsewhere: a bad one stops every page that meets it. The longer side gets so many pixels as are wanted, or as its usual
   * places need.
   */
  paintDrawing(drawing: Buffer, wantedSide?: number): Promise<string | undefined>;
  /** Acts on the page's caret or selection, as the command's usual key does. */
  edit(command: EditCommand): void;
  /** Offered wherever the page does not show a menu of its own. */
  setContextMenu(menu: PageContextMenu): void;

  readonly devTools: { readonly isOpen: boolean; open(): void; close(): void };
  debug(): Promise<DebugSession>;
}
