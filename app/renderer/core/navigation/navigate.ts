import Backbone from 'backbone';
import { IpcApplicationStateEvent } from '../../../shared/channels';
import { PAGES } from '../consts';
import { getHostBridge, hostIpc } from '../host';

const RUN_AND_REPLACE = { trigger: true, replace: true };

/** By default the route runs and takes the place of the current history entry. */
export function navigate(fragment: string, options: Backbone.NavigateOptions = RUN_AND_REPLACE): void {
  Backbone.history.navigate(fragment, options);
}

/** Runs the route even when it is the current one. */
export function forceNavigate(fragment: string, options: Backbone.NavigateOptions = RUN_AND_REPLACE): void {
  const target = Backbone.history.getFragment(fragment);
  if (options.trigger && Backbone.history.getFragment() === target) Backbone.history.loadUrl(target);
  else navigate(fragment, options);
}

export function isSignInFragment(fragment = location.hash): boolean {
  return fragment.includes(PAGES.LOGIN) || fragment.includes(PAGES.JOIN);
}

/** The document's own address and the one door out of it. Tests replace its members, which the engine's own `location` doesn't allow. */
export const pageAddress = {
  isSecure: () => isSecureContext,
  /** The host waits for what the page is still storing. */
  reload: () => (getHostBridge() ? hostIpc.send(IpcApplicationStateEvent.reload) : location.reload()),
  replace: (address: string) => location.replace(address),
};
