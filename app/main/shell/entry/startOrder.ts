import type { Identifier } from '../../../shared/container';
import { container, TYPES } from '../container';

// The logger exists before anything logs, the settings before anything reads one, and every channel that a page
// uses at its start before that page loads.
export const BEFORE_THE_LOCK = [
  TYPES.Logger,
  TYPES.ApplicationStateService,
  TYPES.ApplicationStateMediator,
  TYPES.I18n,
  TYPES.I18nMediator,
  TYPES.FileService,
  TYPES.ConfigService,
  TYPES.PersistentStorageMediator,
  TYPES.TemporaryStorageMediator,
  TYPES.AutoLoginMediator,
  // A second start may bring a link as soon as the lock is ours.
  TYPES.DeeplinkController,
  TYPES.TrayMediator,
  TYPES.TrayMenu,
  TYPES.DownloadService,
  TYPES.DownloadIpcMainMediator,
];

export const WHEN_READY = [
  TYPES.AutoLaunchIpcMainInvokeMediator,
  TYPES.AutoLaunchFactory,
  TYPES.AutoLaunchService,
  TYPES.CDTDebuggerService,
  TYPES.WindowFactory,
  TYPES.WindowManagementService,
  TYPES.WindowManagementIpcMainMediator,
  TYPES.NotificationMediator,
];

/** These address the main window's page. */
export const WITH_THE_MAIN_WINDOW = [TYPES.SuperAppStoreProxyMediator, TYPES.SuperAppFactory, TYPES.SuperAppService];

export function buildServices(ids: readonly Identifier[]): void {
  for (const id of ids) container.get(id);
}
