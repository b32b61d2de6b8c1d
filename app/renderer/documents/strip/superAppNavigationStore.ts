/*
 * Keeps whether the shown service can go back and whether it is loading, and passes the back and
 * reload commands to the desktop host. Reports come in through one subscription at a time:
 * starting the next one ends the one before and clears both flags. Each command and each
 * subscription asks for the host's client anew.
 */
import { throttle } from 'underscore';
import { RPC_CHANNEL, type ServiceNavigationState } from '../../../shared/rpc';
import { createStoreModule } from '../../../shared/stores';
import { getRpcClient, limitLoading } from '../../core/host';

/** A page that loads its frames one by one would make the buttons flicker. */
const THROTTLE_MS = 500;

interface SuperAppNavigation extends ServiceNavigationState {
  unsubscribe?: () => void;
  subscribeToService(name: string): () => void;
  goBack(name: string): Promise<void>;
  reload(name: string): Promise<void>;
}

async function connect() {
  const host = await getRpcClient(RPC_CHANNEL.DEFAULT);
  if (!host) throw new Error('There is no desktop host');
  return host;
}

/** What the view of the shown service is doing. */
export const superAppNavigationStore = createStoreModule<SuperAppNavigation>(
  (set, get) => {
    // Failures are logged and not passed on, so the promises of goBack and reload resolve even
    // then, and callers have nothing to catch.
    async function take(step: string, procedure: 'invokeHistoryGoBack' | 'invokeReload', name: string) {
      set({ isLoading: true });
      try {
        await (await connect()).superApp[procedure].mutate({ name });
      } catch (error) {
        console.error(`Super app ${name} ${step} failed`, error);
      }
    }

    function subscribeToService(name: string): () => void {
      get().unsubscribe?.();
      // The first report passes at once. Those that follow within the 500 ms are held back, and
      // the latest of them is set when the time is up.
      const onData = throttle(
        ({ canGoBack, isLoading }: ServiceNavigationState) => set({ canGoBack, isLoading }),
        THROTTLE_MS,
      );
      const onError = (error: unknown) => console.error(`Super app ${name} navigation subscription error`, error);
      let subscription: { unsubscribe(): void } | undefined;
      // The host answers later, and the caller may have unsubscribed by then. This flag keeps a
      // subscription from being opened that nobody would end.
      let hasEnded = false;
      connect().then(({ superApp }) => {
        if (!hasEnded) subscription = superApp.onNavigationStateChanged.subscribe({ name }, { onData, onError });
      }, onError);

      function unsubscribe(): void {
        // Both the caller and the next subscribeToService may call this, so a second call does
        // nothing.
        if (hasEnded) return;
        hasEnded = true;
        subscription?.unsubscribe();
        // What the throttle holds back is about this service, not the next.
        onData.cancel();
      }
      set({ canGoBack: false, isLoading: false, unsubscribe });
      return unsubscribe;
    }

    return {
      canGoBack: false,
      isLoading: false,
      subscribeToService,
      goBack: (name) => take('goBack', 'invokeHistoryGoBack', name),
      reload: (name) => take('reload', 'invokeReload', name),
    };
  },
  { name: 'superAppNavigationStore' },
);
limitLoading(superAppNavigationStore);
