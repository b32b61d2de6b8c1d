import type { RequestHandle } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { PAGE_NAMES } from '../../core/consts';
import { navigateToChats } from '../../core/helpers';
import { router } from '../../core/navigation';
import { buildChatModel, findListedChat, showInfoPanelBesideChat } from '../../records/chats';
import { privateRoomIdWith, UserDetailService, type UserFields } from '../../records/users';

/**
 * Shows a manager's profile, or the saved messages to whoever is that manager. Those need a request, which is
 * returned; when it fails nothing happens. `beforeOpening` may clear what would cover either.
 */
export function openManager(managerId: string, beforeOpening = () => {}): RequestHandle | undefined {
  if (managerId === loginUserManager.getUserId()) {
    return UserDetailService.getUserDetail(managerId, (me) => {
      beforeOpening();
      openOwnChat(me);
    });
  }
  beforeOpening();
  channel('chats-channel').trigger(APP_EVENTS.MANAGER_PROFILE_POPUP, managerId);
  return undefined;
}

function openOwnChat(me: UserFields): void {
  const listed = findListedChat(privateRoomIdWith(me));
  const chat = listed ?? buildChatModel({ attributes: me }).set({ isActive: false });
  if (router.showParams.currentPage === PAGE_NAMES.CALLS) appStateManager.updateCurrentChat(chat);
  channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  navigateToChats();
  showInfoPanelBesideChat();
  if (!listed) chat.release();
}
