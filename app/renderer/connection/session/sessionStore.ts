import {
  createSelectorsModule,
  createSharedStoreModule,
  type PersistStore,
  type StoreInitializer,
} from '../../../shared/stores';
import { type SessionState, sessionStoreName, sesstionStoreInitializer } from '../../../shared/stores/sessionState';
import { LocalStorageKeyToken } from '../../core/consts';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';
import { tokenIssuer } from './tokenIssuer';

export { type SessionState, sessionStoreName, sesstionStoreInitializer };

/** The shared state, with what only the page can do. */
const withPageStorage: StoreInitializer<SessionState> = (set, get, store) => {
  const state = sesstionStoreInitializer(set, get, store);
  return {
    ...state,
    setToken(token) {
      if (token) tokenIssuer.becomeCurrentServer();
      state.setToken(token);
    },
    hydrate() {
      const legacyToken = localStorageManager.get(LocalStorageKeyToken);
      if (!legacyToken) return state.hydrate();
      state.setToken(legacyToken);
      localStorageManager.del(LocalStorageKeyToken);
    },
  };
};

/** Empty until `loginUserManager.init` reads it: page storage is not ready when this module loads. */
export const sessionStore = createSelectorsModule(
  createSharedStoreModule(withPageStorage, {
    name: sessionStoreName,
    persist: { version: 0, skipHydration: true },
  }) as PersistStore<SessionState>,
);

export function followSessionOfOtherWindow(newValue: string | null): void {
  try {
    if (JSON.stringify(JSON.parse(newValue ?? '').state) === JSON.stringify(sessionStore.getState())) return;
    log.debug('[SessionStore] storage event received, triggering rehydration');
    void sessionStore.persist.rehydrate();
  } catch (error) {
    // Only the error's name: its message quotes the text, which holds a token.
    log.error('[SessionStore] Error while syncing from storage →', (error as Error).name);
  }
}
