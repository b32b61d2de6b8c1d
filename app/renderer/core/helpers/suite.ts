/*
 * Connects the page with the corporate suite: it looks up access to modules and starts the sign-in
 * in an external window. The sign-in is marked as pending before the window is requested, and the
 * mark is taken back if the request fails.
 */
import { DeeplinkEvent, ExternalWindow, protocol } from '../../../shared/records';
import { RPC_CHANNEL } from '../../../shared/rpc';
import { appStateManager } from '../app-state';
import { config } from '../config';
import { PAGES } from '../consts';
import { getRpcClient } from '../host';
import { log } from '../logging';
import { pendingCorporateSignIn } from '../navigation';
import { getSession } from './session';

const RETURN_LINK = `${protocol}://${DeeplinkEvent.redirect}`;

/** Nothing while the suite has not sent its list of modules. */
export function checkAvailabilityOmbraModules(moduleName: string): boolean | undefined {
  return appStateManager.getNerloModules()?.some(({ Name, HasAccess }) => Name === moduleName && HasAccess);
}

/**
 * Being async, it turns a malformed server address into a rejection too, so the caller's catch
 * covers each step.
 */
async function openSignInWindow(): Promise<void> {
  const route = location.search + location.hash;
  const address = new URL(getSession().getServer() + config.AuthNerloOmbraEndpoint);
  // Setting it as a parameter encodes the route; a bare "#" in it would otherwise end the query.
  // From "#login" the plain return link is sent.
  address.searchParams.set('redirect_uri', route.includes(PAGES.JOIN) ? RETURN_LINK + route : RETURN_LINK);

  const host = await getRpcClient(RPC_CHANNEL.DEFAULT);
  if (!host) throw new Error('Only the desktop host can open a window');
  await host.windowManagement.createExternalWindow.query({
    token: ExternalWindow.SignInByNerlo,
    options: { url: address.href },
  });
}

/** Opens the window of the corporate sign-in. Its result reaches the router later, as a redirect link. */
export function signinByNerloOmbra(): void {
  // Has to come before the request, so that a quick result already finds the sign-in awaited.
  pendingCorporateSignIn.begin();
  openSignInWindow().catch((error: unknown) => {
    pendingCorporateSignIn.finish();
    log.error('Failed to open the corporate sign-in window', error);
  });
}
