/*
 * Turns trouble with camera and microphone into texts for the user. One function words missing
 * permissions, another words an error by its name, and MediaErrors keeps one text for each source
 * and publishes the latest on the event bus.
 */
import { APP_EVENTS, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';

export interface MediaPermissions {
  camera: boolean;
  microphone: boolean;
}

const REFUSALS = ['NotAllowedError', 'PermissionDeniedError'];

type Source = 'permissions' | 'camera' | 'microphone';

/** Error names of older engines stand beside today's. */
const KNOWN_ERRORS: { names: string[]; line: string; textKey?: string }[] = [
  { names: ['NotFoundError', 'DevicesNotFoundError'], line: 'Required track is missing' },
  {
    names: ['NotReadableError', 'TrackStartError'],
    line: 'Webcam or mic are already in use',
    textKey: 'media-device-access-error',
  },
  {
    names: ['OverconstrainedError', 'ConstraintNotSatisfiedError'],
    line: 'Constraints can not be satisfied by available devices',
  },
  { names: REFUSALS, line: 'Permission denied in browser' },
  { names: ['TypeError'], line: 'Empty constraints object' },
];

/**
 * With the camera allowed and the microphone not, only the microphone is named between the two
 * halves of the sentence; with neither allowed, both are, parted by a comma.
 */
export function getPermissionErrorMessage({ camera, microphone }: MediaPermissions): string {
  if (camera && microphone) return '';
  const text = (key: string) => localizationManager.get(key);
  const missing = [!camera && text('camera'), !microphone && text('microphone-and-dynamics')].filter(Boolean);
  return `${text('access-message-call')} ${missing.join(', ')} ${text('access-message-call-end')}`;
}

export function getMediaErrorMessage(name: string, permissions: MediaPermissions): string {
  const known = KNOWN_ERRORS.find(({ names }) => names.includes(name));
  log.error(known?.line ?? 'Undefined error', name);
  // The operating system can refuse what the page is allowed.
  const refusal = REFUSALS.includes(name) && getPermissionErrorMessage(permissions);
  // A refusal with both permissions granted yields an empty text, and as its entry has no textKey,
  // the default message is shown.
  return refusal || localizationManager.get(known?.textKey ?? 'media-device-default-error');
}

/** What is wrong with each device. The dialog shows the latest that still holds. */
export class MediaErrors {
  private readonly texts = new Map<Source, string>();

  report(source: Source, text: string): void {
    // A Map keeps the place of a key that is set again, so deleting first moves the source to the
    // end. If the camera fails and then the microphone, the microphone's text shows; an empty
    // report for it brings the camera's back.
    this.texts.delete(source);
    if (text) this.texts.set(source, text);
    eventBus.trigger(APP_EVENTS.APP_SETTINGS_ERROR, [...this.texts.values()].at(-1) ?? '');
  }
}
