import type { UserFields } from '../../records/users';

/** A user's part in a conference, as the server keeps it. */
export interface ConferenceUser {
  id: string;
  start?: number;
  started?: number;
  ended?: number | null;
  status?: number;
  veskoConfId?: string;
  /** One of `CALL_DIRECTIONS`. */
  typeDirection?: number;
}

/** The call as the page's callers, the server's list and its events describe it. */
export interface ConferenceAttributes {
  _id?: string;
  /** The same id, in records of an incoming call. */
  id?: string;
  confId?: string;
  roomID?: string;
  chatID?: string;
  /** One of `CHAT_TYPES`. */
  typeUnion?: number;
  /** The target as the page names it ... */
  targetID?: string;
  /** ... and as the server does. */
  targetId?: string;
  callType?: string;
  supportedCallTypes?: string[];
  typeMedia?: number;
  mediaType?: number;
  direction?: number;
  /** One of `CONFERENCE_STATE`. */
  status?: number;
  /** The caller's user id. */
  userInitiate?: string;
  /** The user's role bits in the room. */
  userStatus?: number;
  isTempSpeaker?: boolean;
  /** Opens the media session. Never log it. */
  participantToken?: string;
  veskoConfId?: string;
  /** The user's own participant id, once joined. */
  myVeskoUserId?: string;
  created?: number;
  callStarted?: number;
  /** The conference's window is open. */
  active?: boolean;
  recording?: boolean | number;
  name?: string;
  avatar?: string | null;
  usersCount?: number | null;
  users?: ConferenceUser[];
  info?: { name?: string; usersCount?: number; avatar?: unknown; initiator?: UserFields; user?: UserFields };
  isExternal?: boolean;
  isExternalTelephony?: boolean;
  silentNotification?: boolean;
}
