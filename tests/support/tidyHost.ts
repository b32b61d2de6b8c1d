import type { EventEmitter } from 'node:events';
import type { SettingKey } from '../../app/shared/records';
import type { HostScope } from './storyHost';

/**
 * Runs in the host, and can use nothing but its scope. False when a running host cannot be made to forget what the story
 * has done: it reads some settings only as it starts.
 */
export async function tidyHost({ container, TYPES, runtime, desktop }: HostScope): Promise<boolean> {
  const settings = container.get(TYPES.PersistentStorage);
  const state = container.get(TYPES.ApplicationStateService);
  const mainWindow = state.getMainWindow();
  const chosen: SettingKey[] = [
    'APP_DEBUGGING_MODE',
    'APP_AUTO_LAUNCH',
    'APP_BADGE_INFO_TYPE',
    'APP_TRAY_BADGE_STYLE',
    'APP_TASKBAR_BADGE_STYLE',
    'APP_MAXIMIZED',
  ];
  const isAsInstalled =
    settings.get('APP_LANGUAGE').code === 'en' &&
    chosen.every((key) => JSON.stringify(settings.get(key)) === JSON.stringify(settings.getDefault(key)));
  if (!isAsInstalled || mainWindow.state.isClosed) return false;

  for (const window of runtime.windows.all()) if (window !== mainWindow) window.destroy();
  // A picture of the application's own: the messenger must be gone before its data is, or it would write some anew.
  await mainWindow.contents.load(runtime.app.pageUrl('assets/images/icon.png'));
  state.isInCall = false;
  state.setIsUserLoggedIn(false);
  container.get(TYPES.SuperAppService).shutdownActiveServices();
  // The page that answered is gone, and a sample suite that stood in for it would answer with closed addresses.
  const settingsEvents: EventEmitter = Reflect.get(container.get(TYPES.DocumentSettingsCaller), 'events');
  settingsEvents.removeAllListeners();
  settings.reset([
    'APP_SERVER_ADDRESS',
    'APP_THEME',
    'APP_PARTITION_USERS',
    'APP_EXTERNAL_WINDOW_WIDTH',
    'APP_EXTERNAL_WINDOW_HEIGHT',
    'APP_EXTERNAL_WINDOW_MAXIMIZED',
  ]);
  settings.set('APP_HAS_USER_EVER_LOGGED_IN', true);
  container.get(TYPES.TemporaryStorage).clear();
  await Promise.all(
    runtime.sessions.all().map(async (session) => {
      await session.clearData();
      // The application's own pages are the same for each story.
      if (session !== runtime.sessions.default) await session.clearCache();
    }),
  );
  // Nobody else on its display may come upon it until it is used again.
  mainWindow.hide();

  for (const list of [desktop.notices, desktop.opened, desktop.dialogs.messages, desktop.dialogs.fileDialogs]) {
    list.length = 0;
  }
  desktop.dialogs.script = {};
  return true;
}
