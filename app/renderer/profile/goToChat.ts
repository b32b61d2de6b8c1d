import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, channel } from '../core/bus';
import { PAGE_NAMES } from '../core/consts';
import { navigateToChats } from '../core/helpers';
import { openChatWithUser } from '../records/chats';
import type { UserFields } from '../records/users';

/** Shows the chats page with the private chat with this user. One's own is the saved messages. */
export function goToChat(user: UserFields): void {
  // The section first, so that the chat and its panel are drawn once, and stay.
  const wasElsewhere = navigateToChats() !== PAGE_NAMES.CHATS;
  if (user._id !== loginUserManager.getUserId()) {
    openChatWithUser(user);
    return;
  }
  if (wasElsewhere) appStateManager.resetCurrentChat();
  const roomID = loginUserManager.getPersonalChatRoomID();
  channel('chats-channel').trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID, hasFavoritesChat: true });
}
