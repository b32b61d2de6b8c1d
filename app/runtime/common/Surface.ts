import type { Image, Off, Rect, WindowState } from '../api';

export type SurfaceFacts = Partial<Omit<WindowState, 'isClosed'> & { bounds: Rect }>;

/** What the user or the window manager did, told to the window. */
export interface SurfaceOwner {
  report(facts: SurfaceFacts): void;
  close(): void;
}

/** What puts a window on a screen. The window keeps the state; a surface only carries it out. */
export interface Surface {
  /** Without a window manager nobody hands the focus round, and the windows do it among themselves. */
  readonly reportsFocus: boolean;
  readonly hasFrame: boolean;
  /** For the desktop's own dialogs above it. */
  readonly portalName?: string;
  bind(owner: SurfaceOwner): void;
  show(): void;
  showAside(): void;
  hide(): void;
  focus(): void;
  /** Takes the window's keyboard from its views. */
  focusPage(): void;
  minimize(): void;
  setMaximized(isOn: boolean): void;
  setFullScreen(isOn: boolean): void;
  setBounds(bounds: Rect): void;
  setTitle(title: string): void;
  setIcon(icon: Image): void;
  setProgress(fraction: number | null): void;
  /** The user waits in this window for a dialog of another program: it gets the keyboard as soon as it shows. */
  expectDialog?(title: string): Off;
}

export interface ViewSurface {
  /** Puts the view above the parent's other views, or `under` one; without a parent it is kept out of sight. */
  moveTo(parent: Surface | undefined, under?: ViewSurface): void;
  focus(): void;
  setBounds(bounds: Rect): void;
}
