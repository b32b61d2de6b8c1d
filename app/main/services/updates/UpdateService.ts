/*
 * Decides when an update is checked for, what the user is asked and how progress and failures are
 * shown. Commands go to the updater, whose promises say nothing of the outcome; that comes back
 * through the mediator to the methods beginning with "on". A flag shared by both sides keeps a
 * silent check from opening boxes for a missing update or an error. Without a packaged application
 * and a feed address file the commands return at once.
 */
import type { DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { ProgressBarState } from '../../../shared/records';
import { UpdateServiceEvent } from '../../shell/channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import type { ApplicationUpdater, DownloadProgress } from './ApplicationUpdater';
import { type Release, UpdateFailure } from './release';

/** What the user sees of an update. Nothing is downloaded or installed without their command. */
@injectable()
export class UpdateService {
  /** The delay of the one silent check of a run. */
  static readonly automaticUpdateCheckInterval = 30_000;

  /**
   * The services below are resolved on first use; this one and the mediator refer to each other,
   * so neither could be built first otherwise.
   */
  @lazyInject(TYPES.UpdateMediator) private readonly mediator!: HostServices['UpdateMediator'];
  @lazyInject(TYPES.ProgressService) private readonly progress!: HostServices['ProgressService'];
  @lazyInject(TYPES.AutoLaunchService) private readonly autoLaunch!: HostServices['AutoLaunchService'];
  @lazyInject(TYPES.FileService) private readonly files!: HostServices['FileService'];
  @lazyInject(TYPES.I18n) private readonly translations!: HostServices['I18n'];
  @lazyInject(TYPES.ApplicationStateService)
  private readonly applicationState!: HostServices['ApplicationStateService'];
  private isUpdateServiceInitialized = false;
  /** Of the step under way: the user hears only of what they have asked for. */
  private isSilentUpdateCheck = false;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
    @inject(TYPES.ApplicationUpdater) private readonly updater: ApplicationUpdater,
  ) {
    if (!runtime.app.isPackaged) {
      logger.debug('The update function is not available because the application is not packaged');
    } else if (!this.isUpdateFeatureAvailable) {
      logger.debug('Update feature not available, skipping updater initialization');
    } else {
      // Listeners have to be in place before the first check, or its events would be lost.
      this.mediator.initialize();
      this.isUpdateServiceInitialized = true;
      const check = setTimeout(() => this.manualCheckUpdate(true), UpdateService.automaticUpdateCheckInterval);
      // A run that ends before the delay is over must not start a check while exiting.
      runtime.app.once('willExit', () => clearTimeout(check));
    }
  }

  get isUpdateFeatureAvailable(): boolean {
    return this.files.existsSync(this.updater.feedAddressFile);
  }

  @loggable
  async manualCheckUpdate(isSilent = false): Promise<void> {
    if (!this.isUpdateServiceInitialized) return;
    // Set before the check starts, because the event handlers read it while the check is still
    // running.
    this.isSilentUpdateCheck = isSilent;
    this.mediator.emitUpdateServiceEvent(UpdateServiceEvent.CheckUpdate);
    await this.updater.checkForUpdates();
  }

  @loggable
  async manualDownloadUpdate(): Promise<void> {
    if (!this.isUpdateServiceInitialized) return;
    // The user has asked for this step, so a failure must be shown even if the check before it was
    // silent.
    this.isSilentUpdateCheck = false;
    this.mediator.emitUpdateServiceEvent(UpdateServiceEvent.DownloadUpdate);
    await this.updater.downloadUpdate();
  }

  @loggable
  async manualUpdate(): Promise<void> {
    // Whether a release is ready is not tested here: the updater throws inside attempt if there is
    // none, and the user gets an error box.
    if (!this.isUpdateServiceInitialized) return;
    this.mediator.emitUpdateServiceEvent(UpdateServiceEvent.DoUpdate);
    await this.updater.quitAndInstall();
  }

  /** Only the log line is wanted. */
  @loggable
  onCheckingForUpdate(): void {}

  @loggable({ withArguments: true })
  async onUpdateNotAvailable(_info: Release): Promise<void> {
    if (this.isSilentUpdateCheck) return;
    await this.ask('', this.translations.i18n.t('app_update_available_to_version'), ['Ok']);
  }

  @loggable({ withArguments: true })
  async onUpdateAvailable({ version }: Release): Promise<void> {
    // If the application was not launched manually no box is opened. The mediator has raised the
    // event by then, so others on the channels still know of the update.
    if (!this.autoLaunch.wasManuallyLaunched) return;
    const { t } = this.translations.i18n;
    const news = t('new_version_available');
    // Cancel or a closed box ends here; the updater keeps the release, so it can still be
    // downloaded by a later command.
    if (!(await this.ask(news, `${news} ${version}.`, [t('loading'), t('cancel')]))) return;
    // An automatic check is silent, but this answer makes the download the user's own, so its
    // errors are shown.
    this.isSilentUpdateCheck = false;
    await this.updater.downloadUpdate();
  }

  onDownloadProgress({ bytesPerSecond, percent, transferred, total }: DownloadProgress): void {
    this.logger.debug(`Download speed: ${bytesPerSecond} - ${percent}% (${transferred}/${total})`);
    this.progress.setState(percent);
  }

  @loggable({ withArguments: true })
  async onUpdateDownloaded(_info: Release): Promise<void> {
    this.progress.setState(ProgressBarState.finished);
    const { t } = this.translations.i18n;
    // With "later" the file stays where it is, and manualUpdate can install it afterwards without
    // another download.
    if (await this.ask('', t('update_loaded_reload_now'), [t('reload'), t('later')]))
      await this.updater.quitAndInstall();
  }

  @loggable({ withArguments: true })
  onUpdateCancelled(_info: Release): void {
    // Takes the progress display away without a box, since a cancellation comes from the
    // application exiting.
    this.progress.setState(ProgressBarState.disabled);
  }

  /** The old version is back, and would offer the update again as if nothing had happened. */
  async onMessengerLoaded(): Promise<void> {
    const refusal = this.updater.takeRefusal();
    // Compared with undefined, so a refusal with an empty reason is still reported. Without an
    // error object the box shows the reason alone.
    if (refusal !== undefined) await this.onError(undefined, refusal);
  }

  @loggable({ withArguments: true })
  async onError(error: unknown, message: string): Promise<void> {
    // Logged before the silent flag is looked at, so a failed automatic check leaves a trace
    // though the user sees nothing.
    this.logger.error(`The update failed: ${message}`);
    this.progress.setState(ProgressBarState.disabled);
    if (this.isSilentUpdateCheck) return;
    const { t } = this.translations.i18n;
    // An UpdateFailure has a translated sentence for the user above the technical message; other
    // errors show the message alone.
    const detail = error instanceof UpdateFailure ? `${t(error.reason)}\n${message}` : message;
    await this.ask(t('update_failed'), detail, ['Ok']);
  }

  /** True for the first button. Closing the box counts as the last. */
  private async ask(message: string, detail: string, buttons: string[]): Promise<boolean> {
    const title = this.translations.i18n.t('update');
    const parent = this.applicationState.findMainWindow();
    // It comes when the server has answered or the download is whole.
    const box = { parent, kind: 'info', title, message, detail, buttons, isUnasked: true } as const;
    // The answer is the index of the button: for reload and later, 0 gives true and 1 gives false.
    // Callers with a single Ok button ignore the result.
    return (await this.runtime.dialogs.message(box)) === 0;
  }
}
