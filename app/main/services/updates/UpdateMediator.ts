/*
 * Links the updater, the service that talks to the user and the channels inside the host. An
 * updater event calls the matching method of the service, and the steps that matter to others are
 * also raised on the channels, before or after the user is asked depending on whether another
 * command may come meanwhile. The service starts this mediator from its own constructor.
 */
import type { Off } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { EventMediator, RENDERER_INITIALIZE, UpdaterEvent, type UpdateState } from '../../shell/channels';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import type { ApplicationUpdater, UpdaterEvents } from './ApplicationUpdater';

/** Hands the updater's events to the service, and raises each step inside the host for the menu to follow. */
@injectable()
export class UpdateMediator extends EventMediator {
  /**
   * Resolved late and read only inside the callbacks, because the service is still under
   * construction when it starts this mediator.
   */
  @lazyInject(TYPES.UpdateService) private readonly service!: HostServices['UpdateService'];

  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.ApplicationUpdater) private readonly updater: ApplicationUpdater,
  ) {
    super(logger, 'Update');
  }

  emitUpdateServiceEvent(name: UpdateState): void {
    this.channels.emit(name);
  }

  protected listen(): Off[] {
    return [
      this.channels.on(RENDERER_INITIALIZE, () => this.service.onMessengerLoaded()),
      this.follow(UpdaterEvent.CheckingForUpdate, () => this.service.onCheckingForUpdate()),
      this.follow(UpdaterEvent.DownloadProgress, (progress) => this.service.onDownloadProgress(progress)),
      this.follow(UpdaterEvent.UpdateCancelled, (info) => this.service.onUpdateCancelled(info)),
      // Here and after an error not before the box is closed: another check would lay a second box over it.
      this.follow(UpdaterEvent.UpdateNotAvailable, (info) =>
        this.service
          .onUpdateNotAvailable(info)
          .finally(() => this.emitUpdateServiceEvent(UpdaterEvent.UpdateNotAvailable)),
      ),
      this.follow(UpdaterEvent.UpdateAvailable, (info) => {
        // Raised before the service asks, as its promise may stay open until the user answers and
        // even until the download ends.
        this.emitUpdateServiceEvent(UpdaterEvent.UpdateAvailable);
        return this.service.onUpdateAvailable(info);
      }),
      this.follow(UpdaterEvent.UpdateDownloaded, (info) => {
        // Raised first for the same reason: the service waits for the user's answer about the
        // restart.
        this.emitUpdateServiceEvent(UpdaterEvent.UpdateDownloaded);
        return this.service.onUpdateDownloaded(info);
      }),
      this.follow(UpdaterEvent.Error, (error, message) =>
        this.service.onError(error, message).finally(() => this.emitUpdateServiceEvent(UpdaterEvent.Error)),
      ),
    ];
  }

  /**
   * Ties the arguments of the callback to the event's name, so a wrong pair does not compile.
   */
  private follow<Name extends keyof UpdaterEvents>(name: Name, react: (...args: UpdaterEvents[Name]) => unknown): Off {
    // The cast affects types alone. The same function is passed to on and off, without which the
    // listener could not be removed.
    this.updater.on(name, react as never);
    return () => this.updater.off(name, react as never);
  }
}
