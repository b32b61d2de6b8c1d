/*
 * Ties the application's events to the code that answers them. One function covers quitting, a
 * lost engine or folder, a full disk and outside pages that fail; the other, which is to be called
 * later, raises the main window and quits once no window is left. Services other than the logger
 * are fetched when an event arrives. Both notices go through one helper, which logs a box that
 * could not be shown.
 */
import type { Application, AppWindow, MessageBox } from '../../../runtime/api';
import { container, TYPES } from '../container';
import { raiseMainWindow } from './entryChannels';
import { setQuitFlag } from './quitFlag';

export function followApplicationLifecycle(app: Application): void {
  const logger = container.get(TYPES.Logger);
  app.on('beforeQuit', () => {
    logger.debug('Before quit. IS_APP_NEED_CLOSE as true');
    // The main window's closing handler reads this flag: without it, closing is refused and the
    // window is only put away.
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
  let isTelling = false;
  app.on('outsidePagesFailed', async (reason) => {
    logger.error(`No outside page can show: ${reason}`);
    // Who gets no answer at once clicks again.
    if (isTelling) return;
    // Set before the wait, so a second failure during it is logged but opens no second box. A
    // rejected box ends as a log entry in the helper, so the flag is cleared then too.
    isTelling = true;
    await tellOfMissingPages(reason);
    isTelling = false;
  });
}

function tell(box: Omit<MessageBox, 'buttons'>): Promise<unknown> {
  return container
    .get(TYPES.Runtime)
    .dialogs.message({ ...box, buttons: ['OK'] })
    .catch((error) => container.get(TYPES.Logger).error(`Nobody could be told: ${box.message}`, error));
}

function tellOfFullDisk(parent: AppWindow): void {
  const text = (name: string) => container.get(TYPES.I18n).i18n.t(`disk-full-${name}`);
  void tell({
    parent,
    kind: 'warning',
    title: text('title'),
    message: text('message'),
    detail: text('detail'),
    isUnasked: true,
  });
}

function tellOfMissingPages(reason: string): Promise<unknown> {
  const { t } = container.get(TYPES.I18n).i18n;
  const parent = container.get(TYPES.ApplicationStateService).findMainWindow();
  return tell({ parent, kind: 'error', title: t('app-full-name'), message: t('page-unavailable'), detail: reason });
}

/** Not before the main window has painted: it would come up empty, and one that fails to load is no quit. */
export function followMainWindowLifecycle(app: Application): void {
  app.on('secondStart', raiseMainWindow);
  app.on('activate', raiseMainWindow);
  app.on('allWindowsClosed', () => {
    // On macOS an application customarily stays open without windows.
    if (app.platform !== 'darwin') void app.quit();
  });
}
