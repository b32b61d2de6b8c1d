import type { AnyChat, HeadingInfo } from '../records/chats';
import type { RoomUsersCollection } from '../records/rooms';

/** A record of the chat list or of the call history. */
export type PanelChat = AnyChat & {
  getChatInfo(): HeadingInfo;
  getChatType(): number | undefined;
  getChatUsers(): RoomUsersCollection;
};
