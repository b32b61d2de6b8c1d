export const IpcApplicationStateEvent = {
  logout: 'ipc-logout',
  quitting: 'ipc-quitting',
  /** The page wishes to be loaded anew. */
  reload: 'ipc-reload',
  /** It is about to be, and stores what it can. */
  reloading: 'ipc-reloading',
  userLoggedIn: 'ipc-user-logged-in',
  userLoggedOut: 'ipc-user-logged-out',
  resetApplicationDataToDefaultAndRelaunch: 'ipc-reset-application-data-to-default-and-relaunch',
  encipheredDataOutOfReach: 'ipc-enciphered-data-out-of-reach',
  /** What a reset would take: the host asks, and the page tells. */
  askResetWarning: 'ipc-ask-reset-warning',
  resetWarning: 'ipc-reset-warning',
} as const;

export const IpcConfigEvent = {
  getApplicationDescriptionData: 'ipc-config-get-application-description',
  getApplicationVersionData: 'ipc-config-get-application-version',
} as const;

export const IpcPersistentStorageEvent = {
  getValue: 'persistent-storage-get-value',
  setValue: 'persistent-storage-set-value',
} as const;

export const IpcTemporaryStorageEvent = {
  getValue: 'temporary-storage-get-value',
  setValue: 'temporary-storage-set-value',
  removeValue: 'temporary-storage-remove-value',
  clearAllData: 'temporary-storage-clear-all-data',
} as const;

export const IpcI18nEvent = {
  changeTranslation: 'i18n-event-change-translation',
  getLanguage: 'i18n-event-get-language',
  getTranslation: 'i18n-event-get-translation',
} as const;

export const IpcI18nMessageType = {
  LocalizationChanged: 'i18n-message-localization-changed',
  LanguageChanged: 'i18n-message-language-changed',
  DateChanged: 'i18n-message-date-changed',
} as const;

export const IpcWindowManagementEvent = {
  createAndShowWindow: 'ipc-create-and-show-window',
} as const;

export const IpcEntryEvent = {
  changeServer: 'change-server-message',
  setServer: 'set-server-message',
  setUpdateSettings: 'set-update-settings',
  setInitialTheme: 'set-initial-theme',
  appFocus: 'app-focus',
  getAppData: 'get-app-data',
  getStartFacts: 'get-start-facts',
  online: 'online',
  offline: 'offline',
} as const;

export const IpcConferenceEvent = {
  startCall: 'conference-start-call',
  answerVoice: 'conference-answer-voice',
  discard: 'conference-discard',
  endCall: 'conference-end-call',
  setConferenceData: 'set-conference-data',
  /** Whether the host's window for the call that rings is on the screen. */
  requestShown: 'conference-request-shown',
  /** Whether the user is in a call, or on the way into one of their own choice. */
  underWay: 'conference-under-way',
} as const;

export const IpcCaptureEvent = {
  toMain: 'to-main',
  capture: 'capture',
  pickerReady: 'desktop-capture-ready',
  pickerError: 'desktop-capture-error',
} as const;

export const IpcPlatformEvent = {
  isEncryptionAvailable: 'os-encryption-is-available',
  encrypt: 'os-encryption-encrypt',
  decrypt: 'os-encryption-decrypt',
  decryptAll: 'os-encryption-decrypt-all',
  getCaptureSources: 'capture-sources-get',
  getPrimaryDisplay: 'primary-display-get',
  getMediaAccessStatus: 'media-access-status-get',
  paintDrawing: 'drawing-paint',
} as const;

export const IpcTopBarEvent = {
  renderTopBar: 'ipc-render-top-bar',
  progressTopBar: 'ipc-progress-top-bar',
  updateTitle: 'ipc-update-title',
  debuggingState: 'ipc-debugging-state',
} as const;

export const IpcProgressEvent = {
  applicationProgress: 'ipc-application-progress',
} as const;

export const IpcStoreProxyEvent = {
  request: 'STORE_PROXY_REQUEST',
  response: 'STORE_PROXY_RESPONSE',
  stateChanged: 'STORE_STATE_CHANGED',
} as const;

export const IpcRpcEvent = {
  call: 'rpc-call',
  subscribe: 'rpc-subscribe',
  unsubscribe: 'rpc-unsubscribe',
  notice: 'rpc-notice',
} as const;

export const IpcBadgeEvent = {
  updateBadgeCount: 'ipc-update-badge-count',
  getTrayBadgeStyle: 'ipc-get-get-tray-badge-style',
  getTaskbarBadgeStyle: 'ipc-get-get-taskbar-badge-style',
  getDefaultTrayBadgeStyle: 'ipc-get-default-tray-badge-style',
  getDefaultTaskbarBadgeStyle: 'ipc-get-default-taskbar-badge-style',
  updateTrayBadgeStyle: 'ipc-update-tray-badge-style',
  updateTaskbarBadgeStyle: 'ipc-update-taskbar-badge-style',
  getTrayPreview: 'ipc-get-tray-preview',
  getTaskbarPreview: 'ipc-get-taskbar-preview',
  getBadgeInfoType: 'ipc-get-badge-info-type',
  setBadgeInfoType: 'ipc-set-badge-info-type',
} as const;

export const IpcAutoLoginEvent = {
  getAllAvailableMethods: 'auto-login-get-all-available-methods',
  getAllMethodErrors: 'auto-login-get-all-method-errors',
  getErrorDataByMethodKey: 'auto-login-get-error-data-by-method-key',
  getMethodDataByMethodKey: 'auto-login-get-data-by-method-key',
  getFirstAvailableMethodDataWithServerAndOrganization: 'auto-login-get-first-available-with-server-and-organization',
  useMethodByKey: 'use-method-by-key',
} as const;

export const IpcAutoLaunchEvent = {
  getIsAutoLaunchEnabled: 'ipc-is-auto-launch-enabled',
  enableAutoLaunch: 'ipc-enable-auto-launch',
  disableAutoLaunch: 'ipc-disable-auto-launch',
  toggleAutoLaunch: 'ipc-toggle-auto-launch',
} as const;

export const IpcDownloadEvent = {
  downloadMultiple: 'ipc-download-multiple',
} as const;

export const IpcNotificationEvent = {
  show: 'ipc-show-notification',
  close: 'ipc-close-notification',
  clicked: 'ipc-notification-clicked',
} as const;

export const IpcTrayMenuEvent = {
  setDoNotDisturb: 'set-do-not-disturb',
  toggleDoNotDisturb: 'toggle-do-not-disturb',
} as const;

export const IpcDeeplinkEvent = {
  signInByLinkReadyToHandle: 'deeplink-sign-in-by-link-ready-to-handle',
  joinByLink: 'deeplink-join-by-link',
  redirect: 'deeplink-redirect',
  deepLinkError: 'deeplink-error',
} as const;

export const CookiesEvent = {
  Get: 'get-cookie',
  Set: 'set-cookie',
  Delete: 'delete-cookie',
  ClearSpecific: 'clear-specific-cookie',
  ClearAll: 'clear-all-cookies',
  Flush: 'flush-cookies',
} as const;
