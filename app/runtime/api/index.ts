import type { Application } from './application';
import type { Image } from './basics';
import type { HostBridge } from './bridge';
import type { Capture } from './capture';
import type { Dialogs, Displays, Encryption, Notice, Secrets, ShownNotice, Tray } from './desktop';
import type { Sessions } from './session';
import type { Windows } from './windows';

export * from './application';
export type * from './basics';
export type * from './bridge';
export type * from './capture';
export type * from './contents';
export type * from './desktop';
export type * from './session';
export type * from './windows';

/** All that the host may ask of the desktop. Whatever needs the page engine waits for `app.start` by itself. */
export interface DesktopRuntime {
  readonly app: Application;
  readonly windows: Windows;
  readonly bridge: HostBridge;
  readonly sessions: Sessions;
  readonly dialogs: Dialogs;
  readonly secrets: Secrets;
  readonly encryption: Encryption;
  readonly displays: Displays;
  readonly capture: Capture;
  /** Fails where the desktop cannot have a tray. A panel that is not there yet is a `trouble`, and gets it later. */
  createTray(icon: Image): Promise<Tray>;
  /** Fails where the desktop shows no notifications. */
  notify(notice: Notice): Promise<ShownNotice>;
}
