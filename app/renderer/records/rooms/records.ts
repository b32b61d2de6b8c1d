import type { AvatarRecord } from '../../connection/session';

export interface RoomLink {
  /** The link's code: a secret. */
  url?: string;
  /** In minutes; 0 is unlimited. */
  duration?: number;
  byApproveAccess?: number;
  useOneTimePassword?: number;
  createdAt?: number;
  /** Still to be created. */
  new?: boolean;
}

export interface RoleEntry {
  id: string;
  status: number;
}

export interface PhoneEntry {
  name: string;
  phone: string;
}

/** Each is 0 or 1. */
export interface RoomSwitches {
  readOnly?: number;
  safeChat?: number;
  mobileOnlyMessageAccess?: number;
  guestMessageAccessForbidden?: number;
  showHandRaisedUsersToAll?: number;
  showCallStatisticsAdminsOnly?: number;
  allowReactions?: number;
  hideUsersWithoutAudioVideo?: number;
}

/** A group or channel as chats, answers and events give it. Nothing has checked it: any field may be missing. */
export interface RoomRecord extends RoomSwitches {
  _id?: string;
  roomID?: string;
  name?: string;
  description?: string | null;
  avatar?: AvatarRecord;
  color?: string;
  created?: number;
  modified?: number;
  organizationId?: string;
  /** Some answers' name for `readOnly`. */
  isReadOnly?: number;
  supportedCallTypes?: string[];
  link?: RoomLink | null;
  linkId?: string | null;
  extensionNumber?: string | null;
  users?: RoleEntry[];
  usersCount?: number;
  /** One id, or a list. */
  deletedUsers?: string | readonly string[] | null;
  /** The signed-in user's role bits. */
  userStatus?: number;
  hasGuests?: boolean;
}

/** The room behind an invitation link. */
export interface RoomSummary extends RoomRecord {
  _id: string;
  roomID: string;
  /** Null for somebody who is no member. */
  userStatusInRoom?: number | null;
  joinRequest?: { status?: string } | null;
  users?: (RoleEntry & { avatar?: AvatarRecord })[];
}

export interface MemberChanges {
  new?: (RoleEntry | PhoneEntry)[];
  /** User ids and phone numbers. */
  delete?: string[];
  update?: RoleEntry[];
  disableSocketNotifications?: boolean;
}

export interface StandingInRoom {
  role?: number;
  isAdmin?: boolean | number;
  adminCount?: number;
  internalUsersCount?: number;
}
