import type { Application, DesktopRuntime } from '../api';

/** What lies outside both the process and the page engine; tests replace it. */
export interface DesktopParts extends Pick<DesktopRuntime, 'dialogs' | 'secrets' | 'createTray' | 'notify'> {
  /** Hands a checked address or an absolute path to the system. */
  open(target: string): Promise<void>;
  /** Goes on after this process has ended. */
  install(packageFile: string, thenRun: readonly string[]): void;
  logInStart: Application['logInStart'];
}
