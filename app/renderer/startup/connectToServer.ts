import { pointAtServer } from '../connection/lifecycle';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, eventBus } from '../core/bus';
import { config } from '../core/config';
import { connectivityChecker } from '../core/connectivity';
import { localStorageManager } from '../core/storage';

export function connectToServer(address: string): void {
  pointAtServer(address);
  connectivityChecker.start(`${config.APIEndpoint}/test`);
}

/** The host has stored another address. The session is left to the flow that asked for the change. */
export function changeServer(address: string): void {
  if (address !== config.APIHost) {
    localStorageManager.deleteSignInSecrets();
    appStateManager.forgetServer();
  }
  connectToServer(address);
  eventBus.trigger(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED);
}
