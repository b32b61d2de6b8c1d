/*
 * Adds the settings events to the type of the app channel, each with what its listeners are given.
 */
import type { APP_EVENTS } from '../../core/bus';
import type { SettingsModel } from './SettingsModel';

declare module '../../core/bus' {
  interface AppChannel {
    [APP_EVENTS.APP_MEDIA_CHANGED]: [settings: SettingsModel];
    [APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED]: [state: PermissionState];
    [APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED]: [state: PermissionState];
  }
}
