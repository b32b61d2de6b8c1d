/*
 * Builds the first menu of the bar, with the windows about the app, the reload, the update
 * commands, the resets and the exit. An item's work is done by services from the container or by a
 * window class. The three resets share a wrapper that asks the user first, and the update items
 * start out hidden until `TopBarMenu` shows one by its id.
 */
import type { AppWindow, MenuItem } from '../../../runtime/api';
import { container, TYPES } from '../../shell/container';
import { AboutWindow } from '../../shell/windows/AboutWindow';
import { loadMessenger } from '../../shell/windows/messengerPage';
import { ReleaseNotesWindow } from '../../shell/windows/ReleaseNotesWindow';
import { command, confirm, SEPARATOR, t } from './menuItems';
import { TopBarMenuItemId } from './TopBarMenuItemId';

export function getFileMenu(window: AppWindow): MenuItem {
  const state = container.get(TYPES.ApplicationStateService);
  // The topic names both the label and the question: "reset-session-data" has the label key
  // "reset-session-data-submenu-item". The detail is awaited before the box opens, and `run` is
  // called only after a yes.
  const confirmed = (topic: string, run: () => Promise<void>, getDetail?: () => Promise<string>) =>
    command(`${topic}-submenu-item`, async () => (await confirm(window, topic, await getDetail?.())) && run());
  return {
    label: t(container.get(TYPES.PlatformTarget) === 'darwin' ? 'menu-file-mac' : 'menu-file'),
    submenu: [
      command('menu-file-about', () => AboutWindow.showAboutWindow(window)),
      command('menu-file-reload-application', () => startMessengerAnew(window)),
      command('menu-file-whats-new', () => ReleaseNotesWindow.showWindow(window)),
      ...getUpdateSubmenuItems(),
      confirmed(
        'reset-application-settings',
        () => state.handleResetApplicationDataToDefaultAndRelaunch(),
        () => state.getResetWarning(),
      ),
      confirmed('reset-trusted-certificates', () => {
        container.get(TYPES.CertificateStorageService).clearTrustedCertificates();
        return state.handleApplicationRelaunch();
      }),
      confirmed('reset-session-data', async () => {
        // Awaited, so that the relaunch does not overtake the clearing. If the clearing fails,
        // there is no relaunch.
        await state.handleClearCurrentSession();
        await state.handleApplicationRelaunch();
      }),
      SEPARATOR,
      command('menu-file-exit', () => state.handleApplicationQuit(), { accelerator: 'CmdOrCtrl+Q' }),
    ],
  };
}

/** Hidden until the first check has answered. */
function getUpdateSubmenuItems(): MenuItem[] {
  // Looked up when an item is chosen, not while the menu is being built.
  const updates = () => container.get(TYPES.UpdateService);
  // The id is what `changeMenuItem` searches for; an item without it would stay hidden.
  const hidden = (id: TopBarMenuItemId) => ({ id, visible: false });
  const { checkUpdateMenuItem, downloadUpdateMenuItem, updateAndRestartMenuItem } = TopBarMenuItemId;
  return [
    command('menu-file-check-update', () => updates().manualCheckUpdate(false), hidden(checkUpdateMenuItem)),
    command('menu-file-download-update', () => updates().manualDownloadUpdate(), hidden(downloadUpdateMenuItem)),
    command('menu-file-do-update', () => updates().manualUpdate(), hidden(updateAndRestartMenuItem)),
  ];
}

function startMessengerAnew(window: AppWindow): Promise<void> {
  container.get(TYPES.Logger).debug('Reload main window application state');
  // The services of the running page are told to shut down before the messenger is loaded again in
  // the same window.
  container.get(TYPES.SuperAppService).shutdownActiveServices();
  return loadMessenger(window);
}
