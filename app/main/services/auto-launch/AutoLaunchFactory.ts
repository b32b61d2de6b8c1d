/*
 * Turns the platform name into the matching log-in registration, built around the runtime's
 * application object.
 */
import type { DesktopRuntime } from '../../../runtime/api';
import { inject, injectable, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import { type BaseAutoLaunch, DarwinAutoLaunch, LinuxAutoLaunch, WindowsAutoLaunch } from './BaseAutoLaunch';

const REGISTRATIONS: Record<string, typeof LinuxAutoLaunch> = {
  win32: WindowsAutoLaunch,
  linux: LinuxAutoLaunch,
  darwin: DarwinAutoLaunch,
};

@injectable()
export class AutoLaunchFactory {
  constructor(
    @inject(TYPES.PlatformTarget) private readonly platform: string,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  @loggable
  createPlatformDependentAutoLaunch(): BaseAutoLaunch {
    const Registration = REGISTRATIONS[this.platform];
    // A name outside the table, such as "freebsd", ends here. AutoLaunchService calls this from an
    // async method, so it meets the error as a rejected promise.
    if (!Registration) throw new Error(`Auto launch is not supported on the ${this.platform} platform`);
    return new Registration(this.runtime.app);
  }
}
