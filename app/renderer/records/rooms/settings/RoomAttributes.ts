import type Backbone from 'backbone';
import type { AvatarRecord } from '../../../connection/session';
import type { UserAttributes, UsersCollection } from '../../users';
import type { RoomLink, RoomRecord, RoomSwitches } from '../records';

export interface CallTypeFlags {
  regular?: boolean;
  conference?: boolean;
}

/** A room while it is being made or edited. */
export interface RoomAttributes extends RoomSwitches {
  /** Absent for a room that is still to be created. */
  id?: string;
  _id?: string;
  chatId?: string;
  roomID?: string;
  name?: string;
  description?: string;
  supportedCallTypes?: CallTypeFlags;
  link?: RoomLink | null;
  /** The switch, 0 or 1; until that is touched, the number that the room has. */
  extensionNumber?: number | string | null;
  users?: UsersCollection;
  externalUsers?: UsersCollection;
  /** Entries of `name` and `phone`. */
  extPhones?: Backbone.Collection;
  administrators?: string[];
  speakers?: string[];
  avatar?: AvatarRecord;
  file?: Blob | null;
  temporaryImage?: string | null;
  tempUsers?: UserAttributes[];
  tempExternalUsers?: UserAttributes[];
  /** The server's last answer. */
  room?: RoomRecord;
}
