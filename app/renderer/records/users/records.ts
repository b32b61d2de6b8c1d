import type { UserRecord } from '../../connection/session';

/** A user as lists, details and events give him. Nothing has checked it: any field may be missing. */
export interface UserFields extends UserRecord {
  organizationId?: string;
  departmentId?: string;
  externalId?: string | null;
  attributes?: { name?: string; value?: string; code?: string }[];
  sip?: { shortPhone?: string | null }[];
  lastSeen?: number | null;
  /** The role bits, where the record describes a member of a room. */
  status?: number;
  deletedAt?: number;
  isMuted?: boolean | number;
  unreadCount?: number;
  lastReadMessageId?: string | null;
  history_docs?: Record<string, unknown>;
}

export interface UserAttributes extends UserFields {
  roomID?: string;
  isShow?: boolean;
  isActive?: boolean;
  isSelected?: boolean;
  isHighLighted?: boolean;
  /** With `number`: an outside phone among the members, which has no id before it is saved. */
  isExternal?: boolean;
  number?: string;
  id?: string;
}

export interface PresenceEvent {
  userId?: string;
  status?: number;
  inCall?: number;
  lastSeen?: number | null;
}

export interface InCallEvent {
  userId?: string;
  inCall?: number;
}

export interface UserChangedEvent {
  _id?: string;
  /** Only the fields that changed. */
  user?: UserFields;
}
