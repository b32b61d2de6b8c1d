import type { AnyChat } from '../chats';
import { CallHistoryChatModel } from './CallHistoryChatModel';

/** Deletes the group for all its members, whichever list its record belongs to. A refusal is shown, and the row stays. */
export function deleteRoomOf(chat: AnyChat): void {
  if (chat instanceof CallHistoryChatModel) chat.deleteChatModel();
  else chat.destroy();
}
