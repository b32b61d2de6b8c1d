export const LIBRARY_VERSION = '5.13.0';

export enum ConferenceLayout {
  MOSAIC = 'mosaic',
  SELECTOR = 'selector',
  PRESENTING_MOSAIC = 'presenting_mosaic',
  PRESENTING_SELECTOR = 'presenting_selector',
}

export enum SessionState {
  NORMAL = 'NORMAL',
  /** Media go on, but the service does not answer offers in time. */
  LAGGING = 'LAGGING',
  /** The connection is down and will be opened again. */
  FAILED = 'FAILED',
}

export enum ParticipantRole {
  MODERATOR = 'moderator',
  SPEAKER = 'speaker',
  ATTENDEE = 'attendee',
}

export enum CameraFacing {
  USER = 'user',
  ENVIRONMENT = 'environment',
}
