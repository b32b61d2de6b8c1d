/*
 * Wires the main window to the rest of the host: page loads, navigation, reloads, closing, hiding
 * and downloads. The hooks have to be attached before the first load finishes, because that load
 * triggers the one-time setup of downloads, spell checking and remote control. Every load, the
 * first included, also sends the page its server and announces that it is there. Closing depends
 * on the shared quit flag.
 */
import type { AppWindow, Download } from '../../../runtime/api';
import { IpcApplicationStateEvent, IpcDeeplinkEvent, IpcEntryEvent } from '../../../shared/channels';
import { RENDERER_INITIALIZE, sendToPage } from '../channels';
import { container, TYPES } from '../container';
import type { CallRequestWindow } from '../windows/CallRequestWindow';
import { DesktopCaptureWindow } from '../windows/DesktopCaptureWindow';
import { reloadMessenger, reviveAfterCrash } from '../windows/messengerPage';
import { putAway } from '../windows/putAway';
import { rememberMainGeometry } from '../windows/rememberGeometry';
import { fileOfLink, namedFile } from './fileOfLink';
import { getQuitFlag } from './quitFlag';

export function attachMainWindowHooks(window: AppWindow, callRequest: CallRequestWindow): void {
  const logger = container.get(TYPES.Logger);
  const { contents } = window;
  contents.on('loaded', () => onEveryLoad(window));
  contents.once('loaded', () => onFirstLoad(window));
  contents.on('navigated', ({ url, isInPage, isTopFrame }) => {
    if (isInPage) logger.debug(`${url} - isMainFrame = ${isTopFrame}`);
    // A move within the page or in an embedded frame leaves the calls alive; only a new page in
    // the top frame goes on from here.
    if (isInPage || !isTopFrame) return;
    // The page that had the calls is gone.
    callRequest.close();
    container.get(TYPES.ApplicationStateService).isInCall = false;
    DesktopCaptureWindow.withdraw();
  });
  reviveAfterCrash(window);
  container.get(TYPES.Channels).on(IpcApplicationStateEvent.reload, () => reloadMessenger(window));
  const stopWaiting = container.get(TYPES.Channels).on(IpcDeeplinkEvent.signInByLinkReadyToHandle, () => {
    // Ends its own registration first, so link handling is set up once, however often the page
    // reports that it is ready.
    stopWaiting();
    container.get(TYPES.DeeplinkController).initializeHandler(window);
  });
  window.on('closing', (request) => {
    logger.debug(`App try to close. IS_APP_NEED_CLOSE ${getQuitFlag()}`);
    if (getQuitFlag() === true) {
      // The page can't tell its end from a reload, after which the user may join their call again.
      sendToPage(window.contents, IpcApplicationStateEvent.quitting);
    } else {
      // Outside a quit the window is kept, so its page lives on.
      request.refuse();
      putAway(window);
    }
  });
  window.on('hide', () => callRequest.showAgain());
  window.on('minimize', () => callRequest.showAgain());
  rememberMainGeometry(window, container.get(TYPES.PersistentStorage));
}

function onEveryLoad(window: AppWindow): void {
  const server = container.get(TYPES.PersistentStorage).get('APP_SERVER_ADDRESS');
  container.get(TYPES.Logger).debug(`did-finish-load server: ${server}`);
  // Sent at each load, because a reloaded page has lost what the one before it was told.
  sendToPage(window.contents, IpcEntryEvent.setServer, server);
  container.get(TYPES.Channels).emit(RENDERER_INITIALIZE);
}

function onFirstLoad(window: AppWindow): void {
  const { session } = window.contents;
  session.onDownload(handleWillDownload);
  session.setSpellCheckLanguages(['ru-RU', 'en-US']);
  container.get(TYPES.ServiceController);
  container.get(TYPES.RemoteControl)(window);
  // Resumes the debug mode that an earlier run left on. A failure is only logged and the stored
  // setting stays, so the next start tries again.
  if (container.get(TYPES.PersistentStorage).get('APP_DEBUGGING_MODE')) {
    const logger = container.get(TYPES.Logger);
    container
      .get(TYPES.CDTDebuggerService)
      .initialize(window)
      .catch((error) => logger.error(error));
  }
}

/** The runtime has cancelled the download already. The host saves a file's link, and a file that the page made. */
function handleWillDownload({ url, sizeBytes, fileName = '', content }: Download): void {
  // A download with content was made by the page and keeps its given name, once that is made
  // plain. Otherwise the link must hold the file marker; without it fileOfLink gives undefined and
  // nothing is saved.
  const file = content ? { ...namedFile(url, fileName), content } : fileOfLink(url);
  if (file) void container.get(TYPES.DownloadService).downloadSingle({ ...file, size: sizeBytes });
}
