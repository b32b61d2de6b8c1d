import { IpcApplicationStateEvent } from '../../shared/channels/names';
import { resetAllStores } from '../../shared/stores';
import { hostIpc } from '../core/host';
import { endSession, goToSignIn } from './endSession';
import type { AppRouter } from './router/AppRouter';

/** The server is not told: whoever wants that signs out there first. */
export function pageLogout(router: AppRouter): void {
  resetAllStores();
  hostIpc.send(IpcApplicationStateEvent.userLoggedOut);
  router.leaveSession();
  endSession();
  goToSignIn();
}
