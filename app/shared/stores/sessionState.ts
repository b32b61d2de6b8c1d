import type { StoreInitializer } from './types';

export interface SessionState {
  token: string | null;
  isAuthorized: boolean;
  setToken(token: string | null | undefined): void;
  setIsAuthorized(isAuthorized: boolean): void;
  /** Makes the flag follow the stored token. The page also takes over a token that an older version left. */
  hydrate(): void;
}

export const sessionStoreName = 'session';

/** The host runs this too, to learn the store's members. */
export const sesstionStoreInitializer: StoreInitializer<SessionState> = (set, get) => ({
  token: null,
  isAuthorized: false,
  setToken: (token) => set({ token: token ?? null, isAuthorized: Boolean(token) }),
  setIsAuthorized: (isAuthorized) => set({ isAuthorized }),
  hydrate: () => set({ isAuthorized: Boolean(get().token) }),
});
