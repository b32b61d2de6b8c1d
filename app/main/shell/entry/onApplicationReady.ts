import type { AppWindow } from '../../../runtime/api';
import { Window } from '../../../shared/records';
import type { PackageRecord } from '../config/packageRecord';
import { container, TYPES } from '../container';
import { applicationRouterModule } from '../rpc';
import { CallRequestWindow } from '../windows/CallRequestWindow';
import { followMainWindowLifecycle } from './applicationLifecycle';
import { registerCallChannels, registerEntryChannels, registerPlatformIpcHandlers } from './entryChannels';
import { attachMainWindowHooks } from './mainWindowHooks';
import { registerContextMenu, registerLocalShortcuts } from './mainWindowInput';
import { getQuitFlag } from './quitFlag';
import { buildServices, WHEN_READY, WITH_THE_MAIN_WINDOW } from './startOrder';

export interface ReadyStep {
  record: PackageRecord;
  splashMs: number;
  /** Whether the user has started the application once more meanwhile. */
  wasCalled(): boolean;
  /** The main page asks about encryption, and meets the server's certificate, as soon as it runs. */
  secretsSettled: Promise<unknown>;
}

export async function onApplicationReady({ record, splashMs, wasCalled, secretsSettled }: ReadyStep): Promise<void> {
  const logger = container.get(TYPES.Logger);
  const { app } = container.get(TYPES.Runtime);
  logger.info('Application started...');
  logger.info(`appId: ${record.appId}`);
  logger.info(`getAppPath: ${app.folder('app')}, execPath: ${app.execPath}`);

  const callRequest = new CallRequestWindow();
  registerEntryChannels();
  registerCallChannels(callRequest);
  registerPlatformIpcHandlers();
  buildServices(WHEN_READY);

  const { wasManuallyLaunched } = container.get(TYPES.AutoLaunchService);
  const creation = createMainWindow(callRequest, secretsSettled);
  const splash = wasManuallyLaunched && splashMs > 0 ? showSplash(splashMs, creation, secretsSettled) : undefined;
  const mainWindow = await creation;
  followMainWindowLifecycle(app);
  // Also behind the splash and after a start at log-in, so that it first shows as it was left.
  if (container.get(TYPES.PersistentStorage).get('APP_MAXIMIZED')) mainWindow.maximize();
  if (!wasManuallyLaunched && !wasCalled()) return;
  await splash;
  container.get(TYPES.WindowManagementService).showWindow(Window.Main);
}

function createMainWindow(callRequest: CallRequestWindow, secretsSettled: Promise<unknown>): Promise<AppWindow> {
  return container.get(TYPES.WindowManagementService).createWindow(Window.Main, (window) => {
    attachMainWindowHooks(window, callRequest);
    registerLocalShortcuts(window);
    registerContextMenu(window);
    buildServices(WITH_THE_MAIN_WINDOW);
    container.get(TYPES.RpcMediator).open(window.contents, applicationRouterModule());
    return secretsSettled;
  });
}

/** The main page loads behind the splash, so that the start takes the longer of the two waits and not their sum. */
async function showSplash(
  durationMs: number,
  mainWindow: Promise<AppWindow>,
  secrets: Promise<unknown>,
): Promise<void> {
  const windows = container.get(TYPES.WindowManagementService);
  try {
    const splash = await windows.createWindow(Window.Splash);
    splash.showAside();
    const isOver = new Promise<false>((resolve) => setTimeout(resolve, durationMs, false));
    const hasStoreAnswered = await Promise.race([Promise.allSettled([secrets]), isOver]);
    // A store that is still silent is asking for its password, and the splash stands on top of everything.
    if (hasStoreAnswered) await Promise.allSettled([mainWindow, isOver]);
    splash.destroy();
  } catch (error) {
    if (!getQuitFlag()) container.get(TYPES.Logger).error(`The splash failed: ${error}`);
  }
}
