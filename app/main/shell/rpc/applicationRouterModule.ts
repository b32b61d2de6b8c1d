/*
 * Builds the router for the default channel by mapping three groups of procedures onto services
 * taken from the container. Document settings are passed straight through, service pages are
 * looked up by name, and windows are opened by token. Navigation state is reduced to plain fields
 * before it leaves, both for a single query and for the stream.
 */
import type { Contents } from '../../../runtime/api';
import { RPC_CHANNEL, type ServiceNavigationState } from '../../../shared/rpc';
import { container, TYPES } from '../container';
import { followNavigation } from './followNavigation';
import { Router } from './Router';

function stateOf({ navigation }: Contents): ServiceNavigationState {
  return { canGoBack: navigation.canGoBack, isLoading: navigation.isLoading };
}

/** What the messenger page can ask beyond the named channels. */
export function applicationRouterModule(): Router {
  const documentSettings = container.get(TYPES.DocumentSettingsCaller);
  const services = container.get(TYPES.SuperAppService);
  const windows = container.get(TYPES.WindowManagementService);

  // Gives undefined for a name with no active service and for a page already destroyed, so
  // getNavigationState answers with no data instead of failing.
  function livePageOf(name: string): Contents | undefined {
    const page = services.activeServices.get(name)?.instance.contents;
    return page?.isDestroyed ? undefined : page;
  }

  return new Router(RPC_CHANNEL.DEFAULT, {
    documentSettings: {
      request: () => documentSettings.request(),
      submit: (settings) => documentSettings.submit(settings),
      onRequest: (_input, emit) => documentSettings.onRequest(emit),
    },
    superApp: {
      invokeHistoryGoBack: ({ name }) => services.invokeServiceHistoryGoBack(name),
      invokeReload: ({ name }) => services.invokeServiceReload(name),
      getNavigationState({ name }) {
        const page = livePageOf(name);
        return page && stateOf(page);
      },
      async onNavigationStateChanged({ name }, emit) {
        const page = (await services.whenMade(name))?.contents;
        // The binding keeps the result as its stop function, so a service without a page still
        // needs one that does nothing.
        return page ? followNavigation(page, () => emit(stateOf(page))) : () => {};
      },
    },
    windowManagement: {
      async createExternalWindow({ token, options }) {
        await windows.createExternalWindow(token, options);
      },
      async createDocumentWindow({ token, options }) {
        const { content } = await windows.createExternalWindow(token, options);
        services.attachSuperAppLikeNavigatorHandler(content.view.contents);
      },
    },
  });
}
