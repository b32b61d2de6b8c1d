import { asRecord } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { log } from '../../core/logging';

/** What the watch needs of the device provider. */
export interface PermissionSource {
  requestPermissions(): Promise<{ camera?: unknown; microphone?: unknown }>;
  /** Where one is set, the device announces its permission itself, after its first use. */
  isCameraPermissionOnChangeEventNotSupported?: boolean;
  isMicrophonePermissionOnChangeEventNotSupported?: boolean;
}

type PermissionEvent =
  typeof APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED | typeof APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED;

/** False where the platform's status cannot report changes. */
function announceChanges(device: string, given: unknown, event: PermissionEvent): boolean {
  const status = asRecord(given);
  if (!('onchange' in status)) {
    log.warn(`Permission onchange event not supported for ${device} in current browser`);
    return false;
  }
  status.onchange = () => channel('app-channel').trigger(event, status.state as PermissionState);
  return true;
}

export async function watchPermissions(provider: PermissionSource): Promise<void> {
  try {
    const { camera, microphone } = await provider.requestPermissions();
    log.debug('Current permissions object:\n', camera, microphone);
    const tellsCamera = announceChanges('camera', camera, APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED);
    const tellsMicrophone = announceChanges(
      'microphone',
      microphone,
      APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED,
    );
    provider.isCameraPermissionOnChangeEventNotSupported = !tellsCamera;
    provider.isMicrophonePermissionOnChangeEventNotSupported = !tellsMicrophone;
  } catch (error) {
    log.warn('The permissions of camera and microphone cannot be watched', error);
  }
}
