/*
 * Lists the system's permission for each media device, with a help link where it is not granted.
 * `AllRows` asks for the statuses once for the whole list and hands one to each row. The platform
 * condition sits around it, so on other systems the polling hook does not even run.
 */
import { buildSettings } from '../../../shared/buildSettings';
import type { MediaAccessStatus, MediaKind } from '../../../shared/records';
import { TYPES } from '../../../shared/targets';
import { MEDIA_DEVICES, mainProcessTranslationService, useContainer, useOSMediaPermissions } from '../kit';
import { withPlatformCondition } from './ConditionRenderingWrapper';
import { InfoIcon } from './icons';

/**
 * A record over `MediaKind`, so that a new kind without a title does not compile.
 */
const TITLE_KEYS: Record<MediaKind, string> = {
  microphone: 'os-device-permissions-microphone-title',
  camera: 'os-device-permissions-camera-title',
  screen: 'os-device-permissions-screen-sharing-title',
};

function PermissionRow({ device, status }: { device: MediaKind; status: MediaAccessStatus }) {
  const title = mainProcessTranslationService.getTranslation(TITLE_KEYS[device]);
  // The status is part of the key: 'denied' asks for `os-device-permission-status-denied`, and a
  // changed status brings a new question to the host.
  const statusText = mainProcessTranslationService.getTranslation(`os-device-permission-status-${status}`);
  // A platform without addresses gives undefined, and an unset address may be empty; neither shows
  // a link.
  const helpUrl = buildSettings.permissionHelpUrls[useContainer(TYPES.PlatformTarget) ?? '']?.[device];
  return (
    <div>
      <dt>{title}:</dt>
      <dd data-status={status}>
        {statusText}
        {status !== 'granted' && helpUrl && (
          <a className="troubleshooting__help" href={helpUrl} aria-label={title ?? undefined} draggable={false}>
            <InfoIcon />
          </a>
        )}
      </dd>
    </div>
  );
}

function AllRows() {
  const permissions = useOSMediaPermissions();
  return (
    <dl className="troubleshooting__devices">
      {MEDIA_DEVICES.map((device) => (
        <PermissionRow key={device} device={device} status={permissions[device]} />
      ))}
    </dl>
  );
}

/** The other systems have no such permissions. */
export const PermissionRows = withPlatformCondition(AllRows, ['win32', 'darwin']);
