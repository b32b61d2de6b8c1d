import type { Application, AppWindow } from '../../../runtime/api';
import { container, TYPES } from '../container';
import { raiseMainWindow } from './entryChannels';
import { setQuitFlag } from './quitFlag';

export function followApplicationLifecycle(app: Application): void {
  const logger = container.get(TYPES.Logger);
  app.on('beforeQuit', () => {
    logger.debug('Before quit. IS_APP_NEED_CLOSE as true');
    setQuitFlag();
  });
  app.on('shutdown', () => {
    logger.debug('Started shutdown, adding exit flag');
    setQuitFlag();
  });
  app.on('engineLost', () => container.get(TYPES.ApplicationStateService).handleEngineLost());
  app.on('folderLost', () => container.get(TYPES.ApplicationStateService).startAgainAsItWas());
  app.on('diskFull', () => {
    logger.warn('The disk is full');
    // Noticed at the start, it waits for the window that would else bury it.
    container.get(TYPES.ApplicationStateService).withMainWindow(tellOfFullDisk);
  });
}

function tellOfFullDisk(parent: AppWindow): void {
  const text = (name: string) => container.get(TYPES.I18n).i18n.t(`disk-full-${name}`);
  container
    .get(TYPES.Runtime)
    .dialogs.message({
      parent,
      kind: 'warning',
      title: text('title'),
      message: text('message'),
      detail: text('detail'),
      buttons: ['OK'],
      isUnasked: true,
    })
    .catch((error) => container.get(TYPES.Logger).error('Nobody could be told of the full disk', error));
}

/** Not before the main window has painted: it would come up empty, and one that fails to load is no quit. */
export function followMainWindowLifecycle(app: Application): void {
  app.on('secondStart', raiseMainWindow);
  app.on('activate', raiseMainWindow);
  app.on('allWindowsClosed', () => {
    if (app.platform !== 'darwin') void app.quit();
  });
}
