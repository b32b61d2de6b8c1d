import { callManager } from '../call-engine';
import { loginUserManager } from '../connection/session';
import { keepAliveManager, socketIOManager } from '../connection/socket';
import { appStateManager } from '../core/app-state';
import { PAGES } from '../core/consts';
import { isSignInFragment, navigate } from '../core/navigation';
import { localStorageManager } from '../core/storage';

/** Says so to the others, and therefore needs the line to the call's own server. */
export function leaveCall(): void {
  callManager.handleUserLogout();
}

/** What every kind of logout does on this side. The socket closes a turn later, so that its last words get out. */
export function endSession(onDisconnected?: () => void): void {
  appStateManager.handleUserLogout();
  leaveCall();
  keepAliveManager.handleUserLogout();
  localStorageManager.deleteCredentials();
  loginUserManager.clear();
  setTimeout(() => {
    socketIOManager.disconnect();
    onDisconnected?.();
  });
}

export function goToSignIn(): void {
  if (!isSignInFragment()) navigate(PAGES.LOGIN);
}
