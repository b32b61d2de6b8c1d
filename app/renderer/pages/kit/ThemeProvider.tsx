/*
 * Keeps the page's theme: reads the stored one from the host, writes it to the document's
 * `data-theme` and offers it with a setter through a context. A choice made here wins over the
 * stored value and is sent to the host to be kept.
 */
import { createContext, type PropsWithChildren, useEffect, useMemo, useState } from 'react';
import { IpcPersistentStorageEvent } from '../../../shared/channels/names';
import { PersistentStorage, Theme } from '../../../shared/records/settings';
import { hostIpc } from '../../core/host/hostIpc';
import { useIpcSendSync } from './ipcHooks';

export const ThemeContext = createContext<{ theme: Theme; setTheme(theme: Theme): void } | null>(null);

export function ThemeProvider({ children }: PropsWithChildren) {
  const stored = useIpcSendSync(IpcPersistentStorageEvent.getValue, PersistentStorage.APP_THEME) as Theme | null;
  const [chosen, setChosen] = useState<Theme>();
  const known = chosen ?? stored;

  useEffect(() => {
    // Nothing is known at the first rendering, so the attribute stays as it was, while the context
    // already says Light.
    if (known) document.documentElement.dataset.theme = known;
  }, [known]);

  const value = useMemo(
    () => ({
      theme: known ?? Theme.Light,
      setTheme(theme: Theme) {
        setChosen(theme);
        hostIpc.send(IpcPersistentStorageEvent.setValue, PersistentStorage.APP_THEME, theme);
      },
    }),
    [known],
  );
  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>;
}
