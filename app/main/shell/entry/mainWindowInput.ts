/*
 * Wires keyboard shortcuts and the context menu to the contents of one window. The services come
 * from the shared container, some while registering and others only when a shortcut fires, so the
 * latter need not exist earlier.
 */
import type { AppWindow } from '../../../runtime/api';
import { container, TYPES } from '../container';
import { reloadMessenger } from '../windows/messengerPage';

export function registerLocalShortcuts(window: AppWindow): void {
  const { contents } = window;
  const logger = container.get(TYPES.Logger);
  contents.onShortcut('Alt+F4', () => {
    logger.debug('You pressed Alt & F4');
    // The handler returns nothing, so the promise of the quit is dropped; a rejection would
    // surface only as an unhandled one.
    void container.get(TYPES.ApplicationStateService).handleApplicationQuit();
  });
  contents.onShortcut('CommandOrControl+F12', () => {
    logger.debug('You pressed CommandOrControl+F12');
    if (contents.devTools.isOpen) contents.devTools.close();
    else contents.devTools.open();
  });
  contents.onShortcut('CommandOrControl+R', () => {
    logger.debug('CommandOrControl+R is pressed');
    reloadMessenger(window);
  });
  // The build type is read once, at registration, so the shortcut neither appears nor disappears
  // while the window lives.
  if (container.get(TYPES.ConfigService).isDevelopmentDesktopBuildType) {
    contents.onShortcut('Ctrl+Shift+F1', () => container.get(TYPES.AutoLoginService).createConfigFile());
  }
}

export function registerContextMenu({ contents }: AppWindow): void {
  const { t } = container.get(TYPES.I18n).i18n;
  contents.setContextMenu({
    canInspect: container.get(TYPES.ConfigService).isDevelopmentDesktopBuildType,
    labels: {
      learnSpelling: t('context-menu-learn-spelling'),
      copyImage: t('context-menu-copy-image'),
      inspect: t('context-menu-inspect'),
      cut: t('context-menu-cut'),
      copy: t('context-menu-copy'),
      paste: t('context-menu-paste'),
    },
  });
}
