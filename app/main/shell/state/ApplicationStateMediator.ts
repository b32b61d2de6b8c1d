/*
 * Connects the pages' sign-in, sign-out and reset messages with the state service, and sends that
 * service's own events and questions the other way. Incoming messages end in calls to the service.
 * In return, the class offers methods that emit internal events, ask a page to log out, or turn a
 * single answer into a promise.
 */
import type { Contents, Off } from '../../../runtime/api';
import { IpcApplicationStateEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { ApplicationStateServiceEvent, EventMediator, sendToPage } from '../channels';
import { inject, injectable, TYPES } from '../container';
import type { ApplicationStateService } from './ApplicationStateService';

@injectable()
export class ApplicationStateMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.ApplicationStateService) private readonly service: ApplicationStateService,
  ) {
    super(logger, 'Application state');
    this.initialize();
  }

  protected listen(): Off[] {
    return [
      this.channels.on(IpcApplicationStateEvent.userLoggedIn, (_from, userId) => this.handleUserLoggedIn(userId)),
      this.channels.on(IpcApplicationStateEvent.userLoggedOut, () => this.handleUserLoggedOut()),
      this.channels.on(IpcApplicationStateEvent.resetApplicationDataToDefaultAndRelaunch, () =>
        this.handleResetApplicationDataToDefaultAndRelaunch(),
      ),
      this.channels.on(IpcApplicationStateEvent.encipheredDataOutOfReach, () => this.service.askToQuitOrReset()),
    ];
  }

  emitUserLoggedIn(): void {
    this.channels.emit(ApplicationStateServiceEvent.userLoggedIn);
  }

  /**
   * The signed-in state is set before the first `await`, so it holds at once, while handing over
   * the partition may take longer. Without a user id, or with an empty one, the partition is left
   * alone.
   */
  async handleUserLoggedIn(userId?: string | null): Promise<void> {
    this.service.setIsUserLoggedIn(true);
    if (userId) await this.service.handPartitionTo(userId);
  }

  emitUserLoggedOut(): void {
    this.channels.emit(ApplicationStateServiceEvent.userLoggedOut);
  }

  /**
   * Resolves at the next sign-out event and then stops listening. Earlier events are not
   * remembered, so call this before starting the logout that it should wait for.
   */
  whenUserLoggedOut(): Promise<void> {
    return new Promise((resolve) => {
      const stopListening = this.channels.on(ApplicationStateServiceEvent.userLoggedOut, () => {
        stopListening();
        resolve();
      });
    });
  }

  emitLogout(page: Contents): void {
    sendToPage(page, IpcApplicationStateEvent.logout);
  }

  askResetWarning(page: Contents): Promise<string> {
    return new Promise((resolve) => {
      // The listener is in place before the page is asked, so even an immediate answer is caught.
      // It removes itself on the first answer, whichever page sent it.
      const stopListening = this.channels.on(IpcApplicationStateEvent.resetWarning, (_from, warning) => {
        stopListening();
        resolve(warning);
      });
      sendToPage(page, IpcApplicationStateEvent.askResetWarning);
    });
  }

  handleUserLoggedOut(): void {
    this.service.setIsUserLoggedIn(false);
  }

  handleResetApplicationDataToDefaultAndRelaunch(): Promise<void> {
    return this.service.handleResetApplicationDataToDefaultAndRelaunch();
  }
}
