import type { AnyChat } from '../../records/chats';
import type { AccessRequestCountModel, RoomRecord, RoomUsersCollection } from '../../records/rooms';

export interface EditableRoom extends RoomRecord {
  chatId?: string;
  /** The chat's own members. The modal follows them and never changes them. */
  userModels?: RoomUsersCollection;
  /** Tells what other administrators change, and whether the user still is one. */
  chat?: AnyChat;
}

export interface GroupModalOptions {
  isCreate: boolean;
  model?: EditableRoom;
  initialStep?: number;
  /** Hears of the room after a save. */
  moveToRoom?(roomId: string): void;
  /** Saving makes a new group of the call's two people and the picked ones. */
  isPrivateCall?: boolean;
  userInitiate?: string;
  excludeIds?: string[] | null;
  excludeRoomIds?: string[] | null;
  accessRequestsCount?: AccessRequestCountModel | null;
}

export function editableRoomOf(chat: AnyChat): EditableRoom {
  const { room, chatId } = chat.attributes;
  const ids = { chatId, roomID: chat.roomID ?? undefined };
  return { ...(room as RoomRecord), ...ids, userModels: chat.getChatUsers(), chat };
}
