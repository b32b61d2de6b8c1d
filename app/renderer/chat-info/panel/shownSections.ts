import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { CHAT_TYPES, USER_TYPES } from '../../core/consts';
import type { AnyChat } from '../../records/chats';

/** Which of the panel's pieces this user sees of a chat. */
export function shownSections(chat: AnyChat, isUserProfile: boolean) {
  const { chatType, room = {}, waitingForJoinApprove } = chat.attributes;
  const isWaiting = Boolean(waitingForJoinApprove);
  const isInternal = loginUserManager.getUserType() === USER_TYPES.DEFAULT;
  const hasNotice = !isUserProfile && !chat.hasPersonalChat();
  const details = !isWaiting && chatType !== CHAT_TYPES.SYSTEM && !chat.hasPhoneCallModel();
  // A guest who may not read the room has come for its calls, and needs the ways into them.
  const seesWaysIn = details && (isInternal || chat.hasGuestActionsForbidden());
  return {
    details,
    cancelRequest: hasNotice && isWaiting,
    notifications: hasNotice && !isWaiting && !chat.hasPhoneCallModel(),
    about: details && (chat.isPrivateChat() || (chat.isRoomOrChannel() && Boolean(room.description))),
    media: details && !chat.hasGuestActionsForbidden(),
    link: seesWaysIn && Boolean(chat.getLink()),
    extensionNumber: seesWaysIn && Boolean(chat.getExtNumber()) && !appStateManager.isTelephonyOff(),
  };
}
