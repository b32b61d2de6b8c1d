import type { Events, Image, MenuItem, Rect, Size } from './basics';
import type { Contents } from './contents';

export interface WindowOptions {
  /** The name of a script in the application's "bridge" folder, without ".js". */
  bridge?: string;
  /** 800 x 600 and centred unless given. */
  bounds?: Partial<Rect>;
  minSize?: Size;
  title?: string;
  icon?: Image;
  /** A window stays above its parent and closes with it. */
  parent?: AppWindow;
  /** This and the next four are true unless given. */
  frame?: boolean;
  resizable?: boolean;
  movable?: boolean;
  minimizable?: boolean;
  maximizable?: boolean;
  alwaysOnTop?: boolean;
  /** For a window that is shown as soon as it is filled. Others rest while they are hidden. */
  paintsUntilShown?: boolean;
  /** A hex colour, shown until the page paints its own. */
  backgroundColor?: string;
}

export interface ViewOptions {
  bridge?: string;
  /** Needed for an outside page; the default session unless given. */
  partition?: string;
}

export interface WindowState {
  isVisible: boolean;
  isMinimized: boolean;
  isMaximized: boolean;
  isFullScreen: boolean;
  isFocused: boolean;
  isClosed: boolean;
}

export type WindowEvents = {
  /** Once: the first page that was loaded into the window has painted. */
  readyToShow: [];
  show: [];
  hide: [];
  minimize: [];
  restore: [];
  maximize: [];
  unmaximize: [];
  enterFullScreen: [];
  leaveFullScreen: [];
  resize: [];
  move: [];
  focus: [];
  blur: [];
  /** The title bar opens one of the menu's lists. */
  menuWillShow: [];
  closing: [request: { refuse(): void }];
  closed: [];
};

/** Once closed, a window's commands do nothing. */
export interface AppWindow extends Events<WindowEvents> {
  readonly contents: Contents;
  readonly state: Readonly<WindowState>;

  /** Also restores a minimised window, and takes the focus. */
  show(): void;
  /** For what nobody has asked for: it comes into sight, and the keyboard stays where it is. */
  showAside(): void;
  hide(): void;
  focus(): void;
  minimize(): void;
  restore(): void;
  /** A hidden window stays hidden and is maximised when it is shown. */
  maximize(): void;
  unmaximize(): void;
  setFullScreen(isOn: boolean): void;
  /** On the display that holds most of the window. */
  center(): void;
  /** Raises `closing`, whose listeners may refuse. */
  close(): void;
  /** Closes without asking. */
  destroy(): void;

  bounds(): Rect;
  contentBounds(): Rect;
  setBounds(bounds: Partial<Rect>): void;
  setTitle(title: string): void;
  setIcon(icon: Image): void;
  /** From 0 to 1 in the task bar; null for none. */
  setProgress(fraction: number | null): void;
  /** The menu that the page's title bar shows; its accelerators act in this window. */
  setMenu(menu: MenuItem[]): void;

  /** Lays the view over a rectangle of the window's content, above its other views or directly `under` one of them. */
  attach(view: View, bounds: Rect, under?: View): void;
  detach(view: View): void;
}

export interface View {
  readonly contents: Contents;
  setBounds(bounds: Rect): void;
  /** Gives an attached view its window's keyboard. It never takes the keyboard from another window. */
  focus(): void;
  destroy(): void;
}

export interface Windows {
  /** A hidden window with an empty page: `contents.load` fills it. */
  create(options?: WindowOptions): Promise<AppWindow>;
  createView(options?: ViewOptions): Promise<View>;
  all(): AppWindow[];
  /** The window that shows this page, itself or in an attached view. */
  holding(contents: Contents): AppWindow | undefined;
}
