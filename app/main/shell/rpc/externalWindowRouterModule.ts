/*
 * Builds the external-window router around one page: back, forward and reload act on it, and the
 * state is read afresh for each query and each report of the stream.
 */
import type { Contents } from '../../../runtime/api';
import { type NavigationState, RPC_CHANNEL } from '../../../shared/rpc';
import { followNavigation } from './followNavigation';
import { Router } from './Router';

/** What the navigation bar of one external window can do with the outside page below it. */
export function externalWindowRouterModule(content: Contents): Router {
  function getNavigationState(): NavigationState {
    const { canGoBack, canGoForward, isLoading, url } = content.navigation;
    return { canGoBack, canGoForward, isLoading, url };
  }

  return new Router(RPC_CHANNEL.EXTERNAL_WINDOW, {
    invokeHistoryGoBack() {
      // A click may arrive after the history has changed; with nothing to go back to, it does
      // nothing.
      if (content.navigation.canGoBack) content.back();
    },
    invokeHistoryGoForward() {
      if (content.navigation.canGoForward) content.forward();
    },
    invokeReload: () => content.reload(),
    getNavigationState,
    onNavigationStateChanged: (_input, emit) => followNavigation(content, () => emit(getNavigationState())),
  });
}
