import type { TextEntity } from '../../../core/helpers';

// Records as they come, unchecked: any field may be missing. `schemas.ts` says what a sound one holds.

export interface MessageEntity extends TextEntity {
  roomID?: string;
}

export interface MessageAvatar {
  picture?: { nameOnServer?: string };
  thumbnail?: { nameOnServer?: string };
}

export interface MessageUser {
  _id?: string;
  name?: string;
  color?: string;
  isDeleted?: number;
  type?: number;
  avatar?: MessageAvatar;
}

export interface FileFrame {
  width: number;
  height: number;
}

export interface FileObject {
  id?: string;
  /** The stored name, such as "webdav/files/abc". */
  name?: string;
  originalName?: string;
  mimeType?: string;
  size?: number;
  frame?: FileFrame;
}

export interface FileMetadata {
  mimeType?: string;
  duration?: string;
  totalSeconds?: number;
  videoPreviewUri?: string | null;
  frame?: FileFrame;
}

export interface FileRecord {
  file?: FileObject;
  thumb?: FileObject;
  metaData?: FileMetadata;
  /** The picked file's local address, until it is uploaded. */
  tempURL?: string;
  tempThumb?: unknown;
}

export interface LocationRecord {
  lat: number;
  lng: number;
}

export interface MessageDocument {
  id?: number;
  mimeType?: string;
  name?: string;
  links?: { id: string; accessType: number }[];
}

export interface MessageReaction {
  id: string;
  type: string;
  count: number;
  myReaction: boolean;
  emoji?: string | null;
  path?: string | null;
}

/** A call as one person saw it. */
interface CallSide {
  status?: number;
  typeDirection?: number;
}

export interface ServiceMessage {
  actionType?: number;
  /** The chat's name. */
  text?: string;
  userFrom?: MessageUser & CallSide;
  userFor?: CallSide;
  users?: MessageUser[];
  unionType?: number;
  userCount?: number;
  beginTime?: number;
  endTime?: number;
  /** Seconds. */
  maxConferenceDuration?: number;
  messages?: { id: string; deleted?: number | boolean }[];
  message?: Pick<MessageRecord, '_id' | 'type' | 'message' | 'file'> & { isDeleted?: number | boolean };
  chatId?: string;
  isFromSystem?: boolean;
}

export interface MessageRecord {
  /** Until the server has confirmed the message, its `localID`. */
  _id?: string;
  localID?: string;
  roomID?: string;
  created?: number;
  lastUpdated?: number;
  type?: number;
  senderType?: number;
  silent?: number;
  seenByCount?: number;
  mentionedUserId?: string | null;
  userID?: string;
  user?: MessageUser;
  message?: string;
  entities?: MessageEntity[];
  file?: FileRecord;
  location?: LocationRecord;
  nerloDocument?: MessageDocument;
  serviceMessage?: ServiceMessage;
  reactions?: MessageReaction[];
  pinnedForAll?: number;
  pinnedForSelf?: number;
  /** Null: the quoted message has been deleted. */
  repliedMessageId?: string | null;
  repliedMessage?: MessageRecord;
  forwardFromCreatedAt?: number;
  forwardFromUserId?: string;
  forwardFromUser?: MessageUser;
  /** Where a saved copy came from. */
  forwardRoomID?: string;
  forwardMessageId?: string;
  deletedForAll?: number | boolean;
  room?: { _id?: string };
  favorites?: { _id?: string };
  /** These two come only with a live message. */
  senderChat?: { name?: string; avatar?: MessageAvatar };
  muted?: boolean;
}

export function isLocalCopy({ _id, localID }: MessageRecord): boolean {
  return Boolean(localID) && _id === localID;
}
