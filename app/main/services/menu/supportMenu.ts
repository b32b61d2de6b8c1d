import type { AppWindow, MenuItem } from '../../../runtime/api';
import { Window } from '../../../shared/records';
import { container, TYPES } from '../../shell/container';
import { command, confirm, SEPARATOR, t } from './menuItems';
import { TopBarMenuItemId } from './TopBarMenuItemId';

export function getSupportMenu(window: AppWindow): MenuItem {
  const { app } = container.get(TYPES.Runtime);
  const openLogsFolder = () => app.openPath(app.folder('logs'));
  return {
    label: t('menu-support'),
    submenu: [
      command('menu-support-open-media-troubleshooting-window', openMediaTroubleshootingWindow),
      command('menu-support-open-logs-folder', openLogsFolder, { accelerator: 'Ctrl+Shift+F12' }),
      SEPARATOR,
      command('menu-support-enable-debug', () => toggleDebugMode(window), {
        id: TopBarMenuItemId.enableDebugMenuItem,
        type: 'checkbox',
        checked: container.get(TYPES.CDTDebuggerService).isAttached,
      }),
    ],
  };
}

async function openMediaTroubleshootingWindow(): Promise<void> {
  const windows = container.get(TYPES.WindowManagementService);
  await windows.createWindow(Window.MediaTroubleshooting);
  windows.showWindow(Window.MediaTroubleshooting);
}

/** The mark is the debug mode's to set, once it has really started or stopped. */
async function toggleDebugMode(window: AppWindow): Promise<void> {
  const debugMode = container.get(TYPES.CDTDebuggerService);
  if (debugMode.isDetached) {
    if (await confirm(window, 'menu-support-enable-debug')) await debugMode.initialize(window);
    return;
  }
  await container.get(TYPES.Runtime).dialogs.message({
    parent: window,
    kind: 'info',
    title: '',
    message: t('menu-support-disable-debug-message'),
    buttons: ['OK'],
  });
  await debugMode.terminate();
}
