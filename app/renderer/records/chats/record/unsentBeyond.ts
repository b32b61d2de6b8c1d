import { APP_EVENTS, channel } from '../../../core/bus';
import type { ChatAttributes, ChatMessage } from './attributes';
import { toLastMessage } from './parseChatEntry';

/** After a reload or a change of section, a new record shows the message that still waits or has failed. */
export function unsentBeyond(roomID: string | null, served: ChatMessage | null | undefined): ChatAttributes {
  const unsent = channel('chats-channel').request(APP_EVENTS.LAST_UNSENT_MESSAGE, roomID);
  if (!unsent || Number(unsent.created) < Number(served?.created)) return {};
  const { _id: lastMessageId, user: lastUpdateUser } = unsent;
  return { lastMessage: toLastMessage(unsent), lastMessageId, lastUpdateUser, lastOutgoingMessageSeenBy: 0 };
}
