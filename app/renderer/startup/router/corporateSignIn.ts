import { type RequestFailure, userApiService } from '../../connection/rest';
import { loginUserManager, mediaCheck, type UserRecord } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { BROADCAST_CHANNEL_MESSAGE, LocalStorageSignInError } from '../../core/consts';
import { getUrlParameters } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { broadcastChannelManager, localStorageManager } from '../../core/storage';
import type { RouterHost } from './RouterHost';

/** Takes the result that the corporate server put into `address`, and reports it on the window channel. */
export async function signInByNerloOmbra(router: RouterHost, address: string): Promise<void> {
  const { access_token, refresh_token, expires_in, error } = getUrlParameters(address);
  if (error) {
    fail(`${localizationManager.get('sign-in-error')}: ${error}`, router);
    return;
  }

  if (access_token) {
    // All or nothing: with a leftover of the session before, a bad token would be renewed into that session.
    localStorageManager.deleteSignInSecrets();
    loginUserManager.setToken(access_token);
    loginUserManager.setRefreshToken(refresh_token);
    loginUserManager.setTokenExpirationDate(expires_in);
  }

  const isUnended = loginUserManager.watchSession();
  const userId = loginUserManager.getUserId();
  // Who signs in from a form meanwhile ends no session: there was no user yet.
  const isSameSession = () => isUnended() && loginUserManager.getUserId() === userId;
  const user = await loadUser();
  if (!user?._id) {
    fail(localizationManager.get('sign-in-error'), isSameSession() ? router : undefined);
    return;
  }
  if (!isSameSession()) return;

  loginUserManager.setUser(user);
  if (user.organization) loginUserManager.setOrganization(user.organization);
  mediaCheck.noteSignIn();
  appStateManager.setOAuthNerloOmbraInfo(true);
  broadcastChannelManager.sendContextMessage(BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024);
}

/** Through the promise, which also ends when a refused token has ended the session; the callbacks then stay silent. */
function loadUser(): Promise<UserRecord | undefined> {
  return new Promise((resolve) => {
    userApiService.getUserInfo(null, resolve).catch(({ status }: RequestFailure) => {
      log.error("Can't get user information ", status);
      resolve(undefined);
    });
  });
}

/** Given a router, it also ends the session. */
function fail(text: string, router?: RouterHost): void {
  localStorageManager.set(LocalStorageSignInError, text);
  if (loginUserManager.isAuthorized()) router?.handleUserLogout();
  appStateManager.setOAuthNerloOmbraInfo(false);
  broadcastChannelManager.sendContextMessage(BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024);
}
