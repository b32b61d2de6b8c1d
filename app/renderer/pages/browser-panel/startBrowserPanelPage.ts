import { type NavigationState, RPC_CHANNEL } from '../../../shared/rpc';
import { getRpcClient } from '../../core/host';
import { find, nameGlyphButtons } from '../common/dom';

function show({ canGoBack, canGoForward, isLoading, url }: NavigationState): void {
  find<HTMLButtonElement>('#back').disabled = isLoading || !canGoBack;
  find<HTMLButtonElement>('#forward').disabled = isLoading || !canGoForward;
  find<HTMLButtonElement>('#reload').disabled = isLoading;
  find('#address').textContent = url;
  // Covered by the outside page, it would still keep the processor busy.
  find('.spinner').hidden = !isLoading;
}

export async function startBrowserPanelPage(): Promise<void> {
  nameGlyphButtons();
  const rpc = await getRpcClient(RPC_CHANNEL.EXTERNAL_WINDOW);
  if (!rpc) return;

  rpc.onNavigationStateChanged.subscribe(undefined, {
    onData: show,
    onError: (error) => console.error('Navigation state subscription error', error),
  });
  const commands = [
    ['#back', 'goBack', rpc.invokeHistoryGoBack],
    ['#forward', 'goForward', rpc.invokeHistoryGoForward],
    ['#reload', 'reload', rpc.invokeReload],
  ] as const;
  for (const [selector, name, procedure] of commands) {
    find(selector).addEventListener('click', () => {
      procedure.mutate().catch((error) => console.warn(`Failed while trying to ${name}`, error));
    });
  }
}
