import { IpcTemporaryStorageEvent } from '../../shared/channels/names';
import { isSignInAnswer, loginUserManager } from '../connection/session';
import { APP_EVENTS, eventBus } from '../core/bus';
import { PAGES, PREVIOUS_SESSION_KEY } from '../core/consts';
import { hostIpc } from '../core/host';
import { forceNavigate, navigate } from '../core/navigation';

/** Leaves a join page: for the session that its link replaced, or for the sign-in page when there was none. */
export function returnToPreviousSession(): void {
  const { server, token, ascKey, ...rest } = takePreviousSession();
  const session = { ...rest, newToken: token };
  if (typeof server !== 'string' || !isSignInAnswer(session)) {
    forceNavigate(PAGES.LOGIN);
    return;
  }
  // Only once the page points at their own server: until then the tokens would pass for the link's server's.
  eventBus.once(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, () => {
    if (loginUserManager.getServer() !== server) return;
    loginUserManager.acceptSignIn(session, { ascKey: typeof ascKey === 'string' ? ascKey : undefined });
    navigate(PAGES.CHATS);
  });
  loginUserManager.setServer(server);
}

function takePreviousSession(): Record<string, unknown> {
  const stored = hostIpc.sendSync(IpcTemporaryStorageEvent.getValue, PREVIOUS_SESSION_KEY);
  if (!stored) return {};
  hostIpc.sendSync(IpcTemporaryStorageEvent.removeValue, PREVIOUS_SESSION_KEY);
  try {
    return JSON.parse(String(stored)) ?? {};
  } catch {
    return {};
  }
}
