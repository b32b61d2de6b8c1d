import Backbone from 'backbone';
import $ from 'jquery';
import { IpcApplicationStateEvent, IpcEntryEvent } from '../../shared/channels/names';
import { LANGUAGES } from '../../shared/records';
import { keptAttachments, roomDrafts, warnOfReset } from '../composer';
import { createForcedLogoutHandler, followSessionAndServer } from '../connection/lifecycle';
import { offlineManager } from '../connection/offline';
import { loginUserManager } from '../connection/session';
import { keepAliveManager, socketIOManager } from '../connection/socket';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, eventBus } from '../core/bus';
import { config } from '../core/config';
import { askAgainForLostPictures, connectivityChecker, pageReload } from '../core/connectivity';
import { APP_TYPE } from '../core/consts';
import { getHostBridge, hostIpc, listenToHost } from '../core/host';
import { localizationManager } from '../core/i18n';
import { injector } from '../core/injector';
import { log } from '../core/logging';
import { loseVastPictures } from '../core/pictures';
import { soundManager } from '../core/sounds';
import { localStorageManager } from '../core/storage';
import { resumeInEachSession, unsentMessages } from '../message-actions';
import { bookmarkService, notificationManager } from '../notifications';
import { followServer } from '../records';
import { targetChoice } from '../records/chats';
import { startSettings } from '../records/settings';
import * as signIn from '../sign-in';
import { changeServer, connectToServer } from './connectToServer';
import { leaveCall } from './endSession';
import { mountPageFrame } from './mountPageFrame';
import { pageLogout } from './pageLogout';
import { prepareViews } from './prepareViews';
import { registerServices } from './registerServices';
import { AppRouter } from './router/AppRouter';
import { startCalls } from './startCalls';
import { startConferenceLibrary } from './startConferenceLibrary';
import { startWindowChannel } from './startWindowChannel';

export async function pageStartup(): Promise<void> {
  registerServices();
  prepareViews();
  $.ajaxSetup({ cache: false });
  localStorageManager.init();
  startSettings();
  injector.get('remote.control.socket.mediator').initialize();

  // Before the frame is mounted: its providers ask the server and speak the language from their first render on.
  startConnection();
  appStateManager.init(APP_TYPE.NERLO);
  const router = new AppRouter(signIn);
  router.askAhead();
  startConferenceLibrary(router.firstPage);
  // Loading them would hold up the first page, which is painted only after this promise.
  void router.firstPage.then(() => requestIdleCallback(() => soundManager.init(log), { timeout: 1000 }));
  // Before the title, which names the running call.
  startCalls();
  bookmarkService.init();
  startLanguage();
  notificationManager.init(socketIOManager, localizationManager, bookmarkService, localStorageManager, appStateManager);
  startWindowChannel();

  followLogouts(router);
  await mountPageFrame();
  Backbone.history.start();
  resumeInEachSession(() => keptAttachments.dropSent());
}

function startConnection(): void {
  loginUserManager.init();
  keepAliveManager.init();
  connectToServer(getHostBridge()?.persistentStorage.getServer() ?? config.APIHost);
  offlineManager.init();
  followSessionAndServer();
  followServer();
  unsentMessages.start();
  roomDrafts.start();
  targetChoice.start();
  listenToHost(IpcEntryEvent.setUpdateSettings, changeServer);
  listenToHost(IpcApplicationStateEvent.reloading, () => pageReload.saveAll());
  listenToHost(IpcApplicationStateEvent.quitting, () => {
    pageReload.saveAll();
    leaveCall();
  });
  listenToHost(IpcApplicationStateEvent.askResetWarning, async () =>
    hostIpc.send(IpcApplicationStateEvent.resetWarning, await warnOfReset()),
  );
  pageReload.followUser();
  loseVastPictures();
  askAgainForLostPictures();
  // Whatever happened while the server was away, a fresh start catches up with all of it.
  connectivityChecker.events.on('up', () => pageReload.request()).on('down', () => pageReload.cancel());
}

function startLanguage(): void {
  const page = document.documentElement;
  // The bridge has written it there, as the host said.
  const language = LANGUAGES.find(({ code }) => code === page.lang) ?? LANGUAGES[0];
  page.lang = language.code;
  localizationManager.init(language);
}

function followLogouts(router: AppRouter): void {
  const logout = () => pageLogout(router);
  // By the bus, because open dialogs end with the session too.
  listenToHost(IpcApplicationStateEvent.logout, () => eventBus.trigger(APP_EVENTS.USER_LOGOUT));
  eventBus.on(APP_EVENTS.USER_LOGOUT, logout);
  eventBus.on(APP_EVENTS.FORCED_LOGOUT, createForcedLogoutHandler(logout));
}
