import { APP_EVENTS, channel } from '../../core/bus';
import { log } from '../../core/logging';

const EVENTS = {
  microphone: APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED,
  camera: APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED,
};

/** For platforms that don't tell when the user grants a permission: a first capture proves that it was granted. */
export function announcePermission(device: keyof typeof EVENTS): void {
  log.debug(`Manually triggering the ${device} permission change event`);
  channel('app-channel').trigger(EVENTS[device], 'granted');
}
