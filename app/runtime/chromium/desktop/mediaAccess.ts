import type { MediaAccessStatus } from '../../api';

/** Linux has no switch for any of them; the switches of other systems cannot be read from here. */
export function mediaAccessStatus(): MediaAccessStatus {
  return process.platform === 'linux' ? 'granted' : 'unknown';
}
