import type { DesktopParts } from '../common/DesktopParts';

export interface ChromiumRuntimeOptions {
  /** Holds "pages", the only folder that is served, and "bridge". */
  appFolder: string;
  /** The system's own unless given. */
  appDataFolder?: string;
  args?: string[];
  headless?: boolean;
  /** Framed windows and minimising for hiding, as on desktops without X11. */
  plainWindows?: boolean;
  /** The X11 display; the one in `DISPLAY` unless given. */
  display?: string;
  /** Lets pages find no host but the loopback address. */
  loopbackOnly?: boolean;
  /** The browser's program; `findChromium` decides unless given. */
  browser?: string;
  browserSwitches?: string[];
  desktop?: Partial<DesktopParts>;
  /** Takes the place of ending the process; the runtime then leaves the process's signals alone too. */
  exit?(exitCode: number): void;
  /** Takes the place of starting this process's command line again. */
  relaunch?(args: readonly string[]): void;
}
