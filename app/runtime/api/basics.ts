/** Ends what the call that returned it began. */
export type Off = () => void;

export type EventMap = Record<string, unknown[]>;

export interface Events<Map extends EventMap> {
  on<Name extends keyof Map>(event: Name, listener: (...args: Map[Name]) => void): Off;
  once<Name extends keyof Map>(event: Name, listener: (...args: Map[Name]) => void): Off;
}

export interface Size {
  width: number;
  height: number;
}

/** In CSS pixels, whatever the display's scale. */
export interface Rect extends Size {
  x: number;
  y: number;
}

/** The bytes of a PNG file; no bytes is the empty image. */
export interface Image {
  readonly png: Uint8Array;
  /** Pixels to a point, 1 unless given. A desktop that scales icons to its own size has no use for it. */
  readonly scaleFactor?: number;
}

export type EditCommand = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll';

export interface MenuItem {
  id?: string;
  label?: string;
  type?: 'normal' | 'separator' | 'checkbox' | 'radio';
  checked?: boolean;
  enabled?: boolean;
  visible?: boolean;
  /** Such as "CmdOrCtrl+Q". */
  accelerator?: string;
  submenu?: MenuItem[];
  /** In place of `click`, in a window's menu. Its accelerator is only shown: the page keeps those keys. */
  role?: EditCommand;
  click?(): void;
}
