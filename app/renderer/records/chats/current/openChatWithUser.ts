import { appStateManager } from '../../../core/app-state';
import { APP_EVENTS, channel } from '../../../core/bus';
import { PAGE_NAMES } from '../../../core/consts';
import { router } from '../../../core/navigation';
import { privateRoomIdWith, type UserFields } from '../../users';
import { buildChatModel } from '../record/buildChatModel';
import { findListedChat } from './getChatModelById';

/** Opens the private chat on the chats page, from any section. The room's id needs the user's `created`. */
export function openChatWithUser(user: UserFields): void {
  const isElsewhere = router.showParams.currentPage !== PAGE_NAMES.CHATS;
  const listed = findListedChat(privateRoomIdWith(user));
  const chat = listed ?? buildChatModel({ attributes: user }).set({ isActive: false });
  if (isElsewhere) appStateManager.updateCurrentChat(chat);
  channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  // The chats page opens the current chat anew, by the record of its list.
  if (isElsewhere) router.navigate(PAGE_NAMES.CHATS);
  // It lives on as the current chat.
  if (!listed) chat.release();
}
