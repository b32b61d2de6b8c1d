/*
 * Gives the messenger page named calls for the host's channels, so that callers need not know
 * channel names or argument shapes. Three ways of sending decide what a caller gets: `send` gives
 * no answer, `sendSync` holds the page until the answer is there, and `invoke` gives a promise.
 * Outside the desktop host the first two do nothing and yield undefined, whereas the third
 * rejects.
 */
import {
  IpcAutoLaunchEvent,
  IpcAutoLoginEvent,
  IpcBadgeEvent,
  IpcDownloadEvent,
  IpcPersistentStorageEvent,
  IpcWindowManagementEvent,
} from '../../../shared/channels/names';
import type {
  AutoLoginMethodType,
  BadgeCount,
  BadgeInfoType,
  BadgeStyle,
  DownloadRequest,
  SettingKey,
  Settings,
} from '../../../shared/records';
import { Window } from '../../../shared/records/windows';
import { hostIpc } from './hostIpc';

/**
 * They can be taken off the object because they use no `this`, and they look for the bridge at
 * each call.
 */
const { send, sendSync, invoke } = hostIpc;

/**
 * The type follows from the key but is not checked at run time. Undefined also has to be expected,
 * for instance outside the host.
 */
function getValueFromStorage<Key extends SettingKey>(key: Key) {
  return sendSync(IpcPersistentStorageEvent.getValue, key) as Settings[Key] | undefined;
}

/**
 * Nothing confirms the write, so a caller does not learn of a failure in the host.
 */
function setValueToStorage<Key extends SettingKey>(key: Key, value: Settings[Key]): void {
  send(IpcPersistentStorageEvent.setValue, key, value);
}

/**
 * `Window` is the imported record here, not the browser's type of that name.
 */
function handleCreateWindow(request: { token: Window }): void {
  send(IpcWindowManagementEvent.createAndShowWindow, request);
}

export const hostIpcHelpers = {
  getValueFromStorage,
  setValueToStorage,
  getDefaultServer: () => getValueFromStorage('APP_DEFAULT_SERVER_ADDRESS'),
  setDefaultServer: (address: string) => setValueToStorage('APP_DEFAULT_SERVER_ADDRESS', address),

  getAvailableAutoLoginMethods: () => sendSync(IpcAutoLoginEvent.getAllAvailableMethods),
  getAllAutoLoginMethodsErrorData: () => sendSync(IpcAutoLoginEvent.getAllMethodErrors),
  getErrorAutoLoginDataByMethodKey: (type: AutoLoginMethodType) =>
    sendSync(IpcAutoLoginEvent.getErrorDataByMethodKey, type),
  // Waits for the host although the answer is dropped, so the host has handled the request when
  // this returns.
  handleUseAutoLoginMethodByKey(type: AutoLoginMethodType): void {
    sendSync(IpcAutoLoginEvent.useMethodByKey, type);
  },

  handleCreateWindow,
  createMediaTroubleshootingWindow: () => handleCreateWindow({ token: Window.MediaTroubleshooting }),
  getIsAutoLaunchEnabled: () => invoke(IpcAutoLaunchEvent.getIsAutoLaunchEnabled),
  toggleAutoLaunch: () => invoke(IpcAutoLaunchEvent.toggleAutoLaunch),
  downloadMultiple: (request: DownloadRequest) => send(IpcDownloadEvent.downloadMultiple, request),

  handleUpdateBadgesCount: (count: BadgeCount) => send(IpcBadgeEvent.updateBadgeCount, count),
  getTrayBadgeSettings: () => sendSync(IpcBadgeEvent.getTrayBadgeStyle),
  getTaskbarBadgeSettings: () => sendSync(IpcBadgeEvent.getTaskbarBadgeStyle),
  updateTrayBadgeStyle: (request: { style: BadgeStyle }) => invoke(IpcBadgeEvent.updateTrayBadgeStyle, request),
  updateTaskbarBadgeStyle: (request: { style: BadgeStyle }) => invoke(IpcBadgeEvent.updateTaskbarBadgeStyle, request),
  // Without an argument an empty request is sent, which leaves the choice of the style to the
  // host.
  getTrayPreview: (request: { style?: BadgeStyle } = {}) => invoke(IpcBadgeEvent.getTrayPreview, request),
  getTaskbarPreview: (request: { style?: BadgeStyle } = {}) => invoke(IpcBadgeEvent.getTaskbarPreview, request),
  getDefaultTrayBadgeStyle: () => invoke(IpcBadgeEvent.getDefaultTrayBadgeStyle),
  getDefaultTaskbarBadgeStyle: () => invoke(IpcBadgeEvent.getDefaultTaskbarBadgeStyle),
  getBadgeInfoType: () => sendSync(IpcBadgeEvent.getBadgeInfoType),
  // Unlike the style updates, this one blocks and hands back the host's answer directly.
  setBadgeInfoType: (source: { type: BadgeInfoType }) => sendSync(IpcBadgeEvent.setBadgeInfoType, source),
};
