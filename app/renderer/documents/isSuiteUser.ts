import { loginUserManager } from '../connection/session';
import { PROVIDERS, USER_TYPES } from '../core/consts';

/** Only a member who signed in through the corporate server has the suite's documents and modules. */
export function isSuiteUser(): boolean {
  return (
    loginUserManager.getUserType() === USER_TYPES.DEFAULT &&
    loginUserManager.getUserProvider() === PROVIDERS.NERLO_OMBRA
  );
}
