export const ApplicationStateServiceEvent = {
  userLoggedIn: 'user-logged-in',
  userLoggedOut: 'user-logged-out',
} as const;

/** The messenger page has loaded, for the first time or anew. */
export const RENDERER_INITIALIZE = 'renderer-initialize';

/** What the updater reports. The update mediator raises a result anew inside the host, once the service has reacted. */
export const UpdaterEvent = {
  Error: 'error',
  CheckingForUpdate: 'checking-for-update',
  UpdateNotAvailable: 'update-not-available',
  UpdateAvailable: 'update-available',
  UpdateDownloaded: 'update-downloaded',
  DownloadProgress: 'download-progress',
  UpdateCancelled: 'update-cancelled',
} as const;

/** An update command has been given. */
export const UpdateServiceEvent = {
  CheckUpdate: 'check-update',
  DownloadUpdate: 'download-update',
  DoUpdate: 'do-update',
} as const;

type ValueOf<Table> = Table[keyof Table];

/** The steps of an update that the menu follows. */
export type UpdateState =
  | ValueOf<typeof UpdateServiceEvent>
  | (typeof UpdaterEvent)['Error' | 'UpdateNotAvailable' | 'UpdateAvailable' | 'UpdateDownloaded'];

/** Raised and heard inside the host. No page can send these, as they are not declared as channels. */
export type HostEvent = ValueOf<typeof ApplicationStateServiceEvent> | typeof RENDERER_INITIALIZE | UpdateState;
