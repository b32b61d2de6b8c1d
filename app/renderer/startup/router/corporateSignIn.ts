import { userApiService } from '../../connection/rest';
import { loginUserManager, type UserRecord } from '../../connection/session';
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
    fail(router, `${localizationManager.get('sign-in-error')}: ${error}`);
    return;
  }

  localStorageManager.deleteSignInSecrets();
  if (access_token) loginUserManager.setToken(access_token);
  if (refresh_token) loginUserManager.setRefreshToken(refresh_token);
  if (expires_in) loginUserManager.setTokenExpirationDate(Number(expires_in));

  try {
    const user = await router.requests.send<UserRecord>((...on) => userApiService.getUserInfo(access_token, ...on));
    if (!user?._id) throw new Error('The answer holds no user');
    loginUserManager.setUser(user);
    if (user.organization) loginUserManager.setOrganization(user.organization);
  } catch (failure) {
    log.error("Can't get user information ", (failure as { status?: number }).status);
    fail(router, localizationManager.get('sign-in-error'));
    return;
  }

  loginUserManager.setLoginState({ isNotFirstLogin: true });
  appStateManager.setOAuthNerloOmbraInfo(true);
  broadcastChannelManager.sendContextMessage(BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024);
}

function fail(router: RouterHost, text: string): void {
  localStorageManager.set(LocalStorageSignInError, text);
  if (loginUserManager.isAuthorized()) router.handleUserLogout();
  appStateManager.setOAuthNerloOmbraInfo(false);
  broadcastChannelManager.sendContextMessage(BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024);
}
