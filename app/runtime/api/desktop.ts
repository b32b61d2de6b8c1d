import type { Events, Image, MenuItem, Rect } from './basics';
import type { AppWindow } from './windows';

export interface MessageBox {
  parent?: AppWindow;
  kind?: 'info' | 'question' | 'warning' | 'error';
  title: string;
  message: string;
  detail?: string;
  buttons: string[];
  /** The button that has the focus at first; the first unless given. */
  defaultButton?: number;
  /** The answer when the box is closed or Escape is pressed; the last button unless given. */
  cancelButton?: number;
  /** Nobody waits for it: the keyboard stays where it is, and presses a button only once Tab has led there. */
  isUnasked?: boolean;
  /** Closes the box, as the user could: what it asks about is over. */
  signal?: AbortSignal;
}

export interface FileDialog {
  parent?: AppWindow;
  title: string;
  buttonLabel?: string;
  /** For the runtime's own chooser, where the desktop has none; English unless given. */
  labels?: { cancel: string; replace: string; parentFolder: string; fileName: string };
  defaultPath?: string;
  filters?: { name: string; extensions: string[] }[];
}

export interface Dialogs {
  /** Answers the index of the chosen button. */
  message(box: MessageBox): Promise<number>;
  /** For what has to be said while the engine does not run, in whatever way the desktop has. Does not wait for the user. */
  tellPlainly(title: string, text: string): Promise<void>;
  /** These two answer nothing when the user cancels. */
  saveFile(dialog: FileDialog): Promise<string | undefined>;
  chooseFolder(dialog: FileDialog): Promise<string | undefined>;
}

/** The operating system's credential store. Calls fail where there is none, and may wait long while it is locked. */
export interface Secrets {
  get(service: string, account: string): Promise<string | undefined>;
  set(service: string, account: string, secret: string): Promise<void>;
}

/** Enciphers text under a key that only this user of this machine has. */
export interface Encryption {
  /** Fetches the key, or makes it at the first start. Waits as long as a locked store asks for its password. */
  prepare(): Promise<boolean>;
  /** Both throw before a successful `prepare`; `decrypt` also for bytes that this key does not open. */
  encrypt(text: string): Uint8Array;
  decrypt(bytes: Uint8Array): string;
}

export interface Display {
  id: number;
  bounds: Rect;
  workArea: Rect;
  scaleFactor: number;
}

/** Known once the application is ready. */
export interface Displays {
  all(): Display[];
  primary(): Display;
  /** The display that holds most of the rectangle, else the nearest. */
  matching(bounds: Rect): Display;
}

export interface Tray extends Events<{ click: [] }> {
  setIcon(icon: Image): void;
  setToolTip(text: string): void;
  setMenu(menu: MenuItem[]): void;
  destroy(): void;
}

export interface Notice {
  title: string;
  body: string;
  icon?: Image;
  isSilent?: boolean;
  /** Names what a click does. A desktop that takes a click for "close" shows a button with it instead. */
  clickLabel?: string;
  /** The labels of its buttons. */
  actions?: string[];
}

export interface ShownNotice extends Events<{ click: []; action: [index: number]; closed: [] }> {
  close(): void;
}
