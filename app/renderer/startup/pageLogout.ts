import { IpcApplicationStateEvent, IpcTemporaryStorageEvent } from '../../shared/channels/names';
import { resetAllStores } from '../../shared/stores';
import { PREVIOUS_SESSION_KEY } from '../core/consts';
import { hostIpc } from '../core/host';
import { endSession } from './endSession';
import type { AppRouter } from './router/AppRouter';

/** The server is not told: whoever wants that signs out there first. */
export function pageLogout(router: AppRouter): void {
  resetAllStores();
  // Or the next person could go back from any join page into the session that a link once replaced.
  hostIpc.sendSync(IpcTemporaryStorageEvent.removeValue, PREVIOUS_SESSION_KEY);
  router.leaveSession();
  endSession();
  // Only now: the host may be waiting for this to relaunch.
  hostIpc.send(IpcApplicationStateEvent.userLoggedOut);
  router.showSignIn();
}
