/*
 * Keeps the desktop's log-in entry and the stored setting in step. At construction the setting
 * decides and the entry is made to match; later requests start from the entry. The registration
 * object exists in a packaged application alone, and while it is missing, queries answer false and
 * changes do nothing.
 */
import type { DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import type { PersistentStorageService } from '../../shell/settings/PersistentStorageService';
import type { AutoLaunchFactory } from './AutoLaunchFactory';
import type { BaseAutoLaunch } from './BaseAutoLaunch';

/** The setting is stored only after the registration has followed it. A checkout registers nothing. */
@injectable()
export class AutoLaunchService {
  private autoLaunch?: BaseAutoLaunch;

  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.AutoLaunchFactory) private readonly factory: AutoLaunchFactory,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.Runtime) { app }: DesktopRuntime,
  ) {
    if (!app.isPackaged) return;
    // A constructor cannot await, so a failure is caught here and logged, and the start goes on.
    this.createPlatformDependentAutoLaunchInstance().catch((error) =>
      logger.error('The log-in entry cannot follow its setting:', error),
    );
  }

  get isEnabledInSettings(): boolean {
    return this.settings.get('APP_AUTO_LAUNCH');
  }

  /**
   * Asks the desktop each time, so an entry removed by other means is noticed.
   */
  get isEnabledInService(): Promise<boolean> {
    return this.autoLaunch?.isEnabled() ?? Promise.resolve(false);
  }

  get wasAutoLaunched(): boolean {
    return this.autoLaunch?.wasAutoLaunched ?? false;
  }

  get wasManuallyLaunched(): boolean {
    return !this.wasAutoLaunched;
  }

  /**
   * Both must agree: a true setting whose entry has been removed gives false. With a false setting
   * the desktop is not asked.
   */
  async isAutoLoginEnabled(): Promise<boolean> {
    return this.isEnabledInSettings && this.isEnabledInService;
  }

  @loggable
  async createPlatformDependentAutoLaunchInstance(): Promise<void> {
    // Assigned before the await, so that later requests can try again even if this first
    // registration fails.
    this.autoLaunch = this.factory.createPlatformDependentAutoLaunch();
    await (this.isEnabledInSettings ? this.autoLaunch.enable() : this.autoLaunch.disable());
  }

  @loggable
  async enableAutoLaunch(): Promise<void> {
    if (!this.autoLaunch) return;
    await this.autoLaunch.enable();
    this.settings.set('APP_AUTO_LAUNCH', true);
  }

  @loggable
  async disableAutoLaunch(): Promise<void> {
    if (!this.autoLaunch) return;
    await this.autoLaunch.disable();
    this.settings.set('APP_AUTO_LAUNCH', false);
  }

  @loggable
  async toggleAutoLaunch(): Promise<boolean> {
    if (await this.isEnabledInService) await this.disableAutoLaunch();
    else await this.enableAutoLaunch();
    // Asked anew instead of negating the first answer, because the change may have been skipped.
    return this.isEnabledInService;
  }
}
