import { APP_EVENTS, channel } from '../../../core/bus';
import { navigateToChats } from '../../../core/helpers';
import { privateRoomIdWith, type UserFields } from '../../users';
import { buildChatModel } from '../record/buildChatModel';
import { findListedChat } from './getChatModelById';

/** Opens the private chat on the chats page, from any section. The room's id needs the user's `created`. */
export function openChatWithUser(user: UserFields): void {
  // The section first, so that the chat and its panel are drawn once, and stay.
  navigateToChats();
  const listed = findListedChat(privateRoomIdWith(user));
  const chat = listed ?? buildChatModel({ attributes: user }).set({ isActive: false });
  channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  // It lives on as the current chat.
  if (!listed) chat.release();
}
