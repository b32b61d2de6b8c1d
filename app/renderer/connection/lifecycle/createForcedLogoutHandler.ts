import { USER_TYPES } from '../../core/consts';
import { OUTDATED, webApiHolder } from '../rest';
import { loginUserManager } from '../session';

const MIN_MS_BETWEEN_RELOGINS = 60_000;

/** An inner user whom the server throws out signs in again, unless it happens twice in a minute: then it is meant. */
export function createForcedLogoutHandler(logout: () => void): () => void {
  let lastReloginAt = Number.NEGATIVE_INFINITY;
  return () => {
    const isRepeated = Date.now() - lastReloginAt < MIN_MS_BETWEEN_RELOGINS;
    if (isRepeated || loginUserManager.getUserType() !== USER_TYPES.DEFAULT) {
      logout();
      return;
    }
    lastReloginAt = Date.now();
    webApiHolder.requireClient().authApiService.relogin(undefined, (failure) => {
      if (failure !== OUTDATED) logout();
    });
  };
}
