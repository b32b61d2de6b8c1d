import {
  createSelectorsModule,
  createSharedStoreModule,
  type PersistStore,
  type StoreInitializer,
} from '../../../shared/stores';
import { LocalStorageKeyToken } from '../../core/consts';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';
import { tokenIssuer } from './tokenIssuer';

export interface SessionState {
  token: string | null;
  isAuthorized: boolean;
  setToken(token: string | null | undefined): void;
  setIsAuthorized(isAuthorized: boolean): void;
  /** Takes over a token that an older version left under a key of its own. */
  hydrate(): void;
}

export const sessionStoreName = 'session';

export const sesstionStoreInitializer: StoreInitializer<SessionState> = (set, get) => ({
  token: null,
  isAuthorized: false,
  setToken(token) {
    if (token) tokenIssuer.becomeCurrentServer();
    set({ token: token ?? null, isAuthorized: Boolean(token) });
  },
  setIsAuthorized: (isAuthorized) => set({ isAuthorized }),
  hydrate() {
    const legacyToken = localStorageManager.get(LocalStorageKeyToken);
    const token = legacyToken || get().token;
    set({ token, isAuthorized: Boolean(token) });
    if (legacyToken) localStorageManager.del(LocalStorageKeyToken);
  },
});

/** Empty until `loginUserManager.init` reads it: page storage is not ready when this module loads. */
export const sessionStore = createSelectorsModule(
  createSharedStoreModule(sesstionStoreInitializer, {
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
