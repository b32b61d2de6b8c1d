import type { Capture, CaptureSource, Display, Off, Rect, WindowOptions } from '../../api';
import type { Surface, ViewSurface } from '../../common/Surface';
import type { Engine, Page } from '../engine/Engine';
import type { ChromiumContents } from '../pages/ChromiumContents';

/** A browser window that nobody sees yet, about to become either a window or a view. */
export interface Opened {
  page: Page;
  asWindow(contents: ChromiumContents, options: WindowOptions, bounds: Rect): Surface;
  asView(contents: ChromiumContents): ViewSurface;
}

/** All that differs between a desktop with X11 and any other, or none. */
export interface WindowSystem {
  readonly isHeadless: boolean;
  /** For the command line of a browser process; only the application's own may capture without asking. */
  switches(isApplications: boolean): string[];
  /** Once, with the default session's engine. */
  prepare(engine: Engine): Promise<void>;
  displays(): Display[];
  open(engine: Engine, isWindow: boolean): Promise<Opened>;
  /** A window that the desktop alone looks after, for developers. */
  openFramed(engine: Engine): Promise<Page>;
  captureSources: Capture['sources'];
  /** Makes the source the one that the browser takes without asking, until the answer is called. */
  offerForCapture(source: CaptureSource): Promise<Off>;
  close(): void;
}
