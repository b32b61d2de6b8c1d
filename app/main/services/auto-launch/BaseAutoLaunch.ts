import type { Application } from '../../../runtime/api';

/** The only sign by which a start at log-in is known. */
export const HIDDEN_SWITCH = '--hidden';

/** The application's entry among the programs that start when the user logs in. */
export abstract class BaseAutoLaunch {
  constructor(private readonly app: Application) {}

  get wasAutoLaunched(): boolean {
    return this.app.args.includes(HIDDEN_SWITCH);
  }

  isEnabled(): Promise<boolean> {
    return this.app.logInStart.isEnabled();
  }

  async isDisabled(): Promise<boolean> {
    return !(await this.isEnabled());
  }

  async enable(): Promise<void> {
    if (await this.isDisabled()) await this.app.logInStart.set(true, [HIDDEN_SWITCH]);
  }

  async disable(): Promise<void> {
    if (await this.isEnabled()) await this.app.logInStart.set(false);
  }
}

export class WindowsAutoLaunch extends BaseAutoLaunch {}
export class LinuxAutoLaunch extends BaseAutoLaunch {}
export class DarwinAutoLaunch extends BaseAutoLaunch {}
