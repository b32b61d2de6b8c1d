/*
 * Registers what pages may ask of the host, in three groups: settings and start facts, conference
 * calls, and platform services. Handlers that need the main window look it up afresh and do
 * without it when there is none. The call handlers share one request window, and an answer or a
 * refusal counts only if that window is showing the call to its sender. Registering already
 * fetches services, so the container has to be ready by then.
 */
import type { CaptureSource } from '../../../runtime/api';
import { IpcCaptureEvent, IpcConferenceEvent, IpcEntryEvent, IpcPlatformEvent } from '../../../shared/channels';
import type { Theme } from '../../../shared/records';
import { dataUrlOf } from '../../services/pictures/dataUrlOf';
import { sendToPage } from '../channels';
import { container, TYPES } from '../container';
import { bringToFront } from '../windows/buildWindow';
import type { CallRequestWindow } from '../windows/CallRequestWindow';
import { passThemeOn } from '../windows/loadPage';
import { handleRendererCommand } from './handleRendererCommand';

const mainWindow = () => container.get(TYPES.ApplicationStateService).findMainWindow();

export function raiseMainWindow(): void {
  const window = mainWindow();
  if (window) bringToFront(window);
}

/** The chat or the call that the user has just chosen would lie under an embedded service. */
function uncoverMessenger(): void {
  container.get(TYPES.SuperAppService).returnToMessenger();
}

export function registerEntryChannels(): void {
  const channels = container.get(TYPES.Channels);
  const settings = container.get(TYPES.PersistentStorage);
  channels.on(IpcEntryEvent.changeServer, (_from, address) => {
    settings.set('APP_SERVER_ADDRESS', address);
    // Read back from the settings, so the page learns the address that is stored now, whatever
    // became of the one it sent.
    sendToPage(mainWindow()?.contents, IpcEntryEvent.setUpdateSettings, settings.get('APP_SERVER_ADDRESS'));
  });
  channels.on(IpcEntryEvent.setInitialTheme, (from, theme) => {
    // The settings refuse any text that is not a theme.
    settings.set('APP_THEME', theme as Theme);
    passThemeOn(from.contents);
  });
  channels.on(IpcEntryEvent.appFocus, () => {
    uncoverMessenger();
    raiseMainWindow();
  });
  channels.on(IpcEntryEvent.getStartFacts, () => ({
    theme: settings.get('APP_THEME'),
    language: container.get(TYPES.I18n).i18n.language,
    server: settings.get('APP_SERVER_ADDRESS'),
  }));
  channels.on(IpcEntryEvent.getAppData, () => container.get(TYPES.ConfigService).applicationVersionData);
  channels.on(IpcCaptureEvent.toMain, handleRendererCommand);
}

export function registerCallChannels(callRequest: CallRequestWindow): void {
  const channels = container.get(TYPES.Channels);
  const logger = container.get(TYPES.Logger);
  channels.on(IpcConferenceEvent.startCall, async (_from, request) => {
    logger.debug('conference-start-call');
    // Only an incoming call puts a question to the user, and without a main window there would be
    // no page to take the answer.
    if (mainWindow() && request.confIsIncoming) await callRequest.open(request);
  });
  channels.on(IpcConferenceEvent.answerVoice, ({ contents }, _, confId) => {
    // Checks the sender and the call together, so a late message about another call can't close
    // the present request.
    if (!callRequest.isShownIn(contents, confId)) return;
    // Answering brings the messenger forward, as the call goes on there; discarding leaves the
    // main window as it is.
    uncoverMessenger();
    mainWindow()?.show();
    callRequest.close();
    sendToPage(mainWindow()?.contents, IpcConferenceEvent.answerVoice, 'true', confId);
    logger.debug('answer voice');
  });
  channels.on(IpcConferenceEvent.discard, ({ contents }, _, confId) => {
    if (!callRequest.isShownIn(contents, confId)) return;
    callRequest.close();
    sendToPage(mainWindow()?.contents, IpcConferenceEvent.discard, 'true', confId);
    logger.debug('discard conference');
  });
  channels.on(IpcConferenceEvent.endCall, () => {
    callRequest.end();
    logger.debug('conference-end-call');
  });
  channels.on(IpcConferenceEvent.underWay, (_from, isInCall) => {
    // A page that goes away in mid-call can't report false, so the main window's navigation
    // handler resets this flag as well.
    container.get(TYPES.ApplicationStateService).isInCall = isInCall;
  });
}

/** A window bears its own title, but the runtime knows no language to name a screen in. */
function withNamedScreens(sources: CaptureSource[]): CaptureSource[] {
  const { t } = container.get(TYPES.I18n).i18n;
  const screens = sources.filter(({ id }) => id.startsWith('screen:'));
  // A single screen gets a name without a number; two are numbered 1 and 2 in the order of the
  // sources. Windows listed between them don't count, since the position is taken in the filtered
  // list.
  const nameOf = (screen: CaptureSource) =>
    screens.length === 1 ? t('entire_screen') : `${t('screen_number')} ${screens.indexOf(screen) + 1}`;
  return sources.map((source) => (screens.includes(source) ? { ...source, name: nameOf(source) } : source));
}

export function registerPlatformIpcHandlers(): void {
  const channels = container.get(TYPES.Channels);
  const encryption = container.get(TYPES.PageEncryptionService);
  const { capture, displays } = container.get(TYPES.Runtime);
  channels.on(IpcPlatformEvent.isEncryptionAvailable, () => encryption.isAvailable);
  channels.on(IpcPlatformEvent.encrypt, (_from, text) => encryption.encrypt(text));
  channels.on(IpcPlatformEvent.decrypt, (_from, enciphered) => encryption.decrypt(enciphered));
  channels.on(IpcPlatformEvent.decryptAll, (_from, list) => list.map((enciphered) => encryption.decrypt(enciphered)));
  channels.on(IpcPlatformEvent.getPrimaryDisplay, () => displays.primary());
  channels.on(IpcPlatformEvent.getMediaAccessStatus, (_from, kind) => capture.accessStatus(kind));
  // The drawing travels as Base64 text and is turned back into bytes here.
  channels.handle(IpcPlatformEvent.paintDrawing, ({ contents }, drawing, wantedSide) =>
    contents.paintDrawing(Buffer.from(drawing, 'base64'), wantedSide),
  );
  // Screens are named while the whole list is at hand, because the name depends on how many there
  // are. Only then is each source cut down to the fields that the page gets.
  channels.handle(IpcPlatformEvent.getCaptureSources, async (_from, options) =>
    withNamedScreens(await capture.sources(options)).map(({ id, name, displayId, thumbnail }) => ({
      id,
      name,
      display_id: displayId,
      thumbnailDataUrl: dataUrlOf(thumbnail),
    })),
  );
}
