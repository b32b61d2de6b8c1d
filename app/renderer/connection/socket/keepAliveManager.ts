import { IpcApplicationStateEvent } from '../../../shared/channels/names';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { keepAliveInterval } from '../../core/consts';
import { hostIpc } from '../../core/host';
import { loginUserManager } from '../session';
import { socketIOManager } from './socketIOManager';

/** Tells the host that a user has signed in, and the server, again and again, that the user is still there. */
class KeepAliveManager {
  private keepAliveUpdateInterval?: ReturnType<typeof setInterval>;

  init(): void {
    this.removeEventListeners();
    eventBus.on(APP_EVENTS.USER_LOGIN, this.keepAlive);
  }

  readonly keepAlive = (): void => {
    hostIpc.send(IpcApplicationStateEvent.userLoggedIn, loginUserManager.getUserId());
    // Each change of section comes here, too. Beginning anew every time, it would never get to the end.
    this.keepAliveUpdateInterval ??= setInterval(() => {
      const userId = loginUserManager.getUserId();
      if (userId) socketIOManager.emit('keepalive', { userId });
    }, keepAliveInterval);
  };

  handleUserLogout(): void {
    clearInterval(this.keepAliveUpdateInterval);
    this.keepAliveUpdateInterval = undefined;
  }

  removeEventListeners(): void {
    eventBus.findAndRemoveRegisteredEvents([{ events: APP_EVENTS.USER_LOGIN, callback: this.keepAlive }]);
  }

  stopListening(): void {
    this.removeEventListeners();
  }
}

export const keepAliveManager = new KeepAliveManager();
