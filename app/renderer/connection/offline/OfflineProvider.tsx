import { type PropsWithChildren, useMemo, useSyncExternalStore } from 'react';
import { createStrictContext } from '../../components/islands';

export const offlineContext = createStrictContext<{ isOffline: boolean }>();

function subscribe(onChange: () => void): () => void {
  window.addEventListener('online', onChange);
  window.addEventListener('offline', onChange);
  return () => {
    window.removeEventListener('online', onChange);
    window.removeEventListener('offline', onChange);
  };
}

export function OfflineProvider({ children }: PropsWithChildren) {
  const isOffline = useSyncExternalStore(subscribe, () => !navigator.onLine);
  const value = useMemo(() => ({ isOffline }), [isOffline]);
  return <offlineContext.Provider value={value}>{children}</offlineContext.Provider>;
}
