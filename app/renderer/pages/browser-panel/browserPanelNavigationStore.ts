/*
 * Holds the navigation state of the outside page and the three steps the bar can take. The state
 * comes from the host through a subscription opened on creation; the steps go the other way, as
 * calls to the host. A step does not return the new state, which arrives by the subscription like
 * any other.
 */
import { throttle } from 'underscore';
import { type NavigationState, RPC_CHANNEL } from '../../../shared/rpc';
import { createStoreModule } from '../../../shared/stores';
import { getRpcClient, limitLoading, type RpcClientOf } from '../../core/host';

/** A page that loads its frames one by one would make the buttons flicker. */
const THROTTLE_MS = 500;

type Step = 'goBack' | 'goForward' | 'reload';
type Flags = Omit<NavigationState, 'url'>;

interface BrowserPanelNavigation extends Flags, Record<Step, () => Promise<void>> {
  url?: string;
}

/**
 * Rejects without a host, so callers need no check of their own.
 */
async function connect(): Promise<RpcClientOf<typeof RPC_CHANNEL.EXTERNAL_WINDOW>> {
  const host = await getRpcClient(RPC_CHANNEL.EXTERNAL_WINDOW);
  if (!host) throw new Error('There is no desktop host');
  return host;
}

/** What the outside page below the bar is doing. The store follows it from its creation on. */
export function createBrowserPanelNavigationStore() {
  const store = createStoreModule<BrowserPanelNavigation>(
    (set) => {
      // The first flags of a burst pass at once, then at most one set every 500 ms, ending with
      // the latest.
      const setFlagsSoon = throttle((flags: Flags) => set(flags), THROTTLE_MS);
      const onData = ({ url, ...flags }: NavigationState) => {
        // The address skips the throttle and is never held back.
        set({ url });
        setFlagsSoon(flags);
      };
      const onError = (error: unknown) => console.error('Navigation state subscription error', error);
      connect().then((host) => host.onNavigationStateChanged.subscribe(undefined, { onData, onError }), onError);

      async function take(step: Step, procedure: 'invokeHistoryGoBack' | 'invokeHistoryGoForward' | 'invokeReload') {
        // Set before the host answers, which disables the buttons right after the click.
        set({ isLoading: true });
        try {
          // A failed step is only logged, so the promise given to a click listener does not
          // reject.
          await (await connect())[procedure].mutate();
        } catch (error) {
          console.warn(`Failed while trying to ${step}`, error);
        }
      }

      return {
        canGoBack: false,
        canGoForward: false,
        isLoading: true,
        goBack: () => take('goBack', 'invokeHistoryGoBack'),
        goForward: () => take('goForward', 'invokeHistoryGoForward'),
        reload: () => take('reload', 'invokeReload'),
      };
    },
    { name: 'browserPanelNavigationStore' },
  );
  limitLoading(store);
  return store;
}
