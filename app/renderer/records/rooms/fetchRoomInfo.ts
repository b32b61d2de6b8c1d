import { loginUserManager, mediaCheck } from '../../connection/session';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { ACCESS_REQUEST_STATUS, LocalStorageLink, USER_TYPES } from '../../core/consts';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';
import { loginByLinkState } from './loginByLinkState';
import { RoomService } from './RoomService';
import type { RoomSummary } from './records';
import { showLinkOpening } from './showLinkOpening';

/**
 * Leads the signed-in user into the room behind an invitation link. Without a link it only notes a first sign-in.
 * No question about joining helps a guest who was removed from the room: `onRemovedGuest` may lead on.
 */
export function fetchRoomInfo(linkUrl?: string, byApproveAccess?: boolean | number, onRemovedGuest?: () => void): void {
  if (!linkUrl) {
    loginUserManager.setLoginState({ isNotFirstLogin: true });
    return;
  }
  const isSameSession = loginUserManager.watchSession();
  // Only the answer tells whether a question about joining goes before it.
  const isCheckDue = mediaCheck.take();
  const answer = RoomService.getInfo(
    linkUrl,
    (room) => {
      if (isCheckDue) mediaCheck.putOff();
      if (!isSameSession()) return;
      const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
      const isRemoved = room.userStatusInRoom === null && !isAdmittedTo(room);
      if (onRemovedGuest && isGuest && isRemoved) onRemovedGuest();
      else enterRoom(room, linkUrl, Boolean(byApproveAccess));
    },
    (failure) => {
      if (isCheckDue) mediaCheck.putOff();
      if (!isSameSession()) return;
      // Right after a sign-in no main layout is there to tell it. The next one does.
      loginByLinkState.merge({ isLinkExpired: failure.responseJSON?.errCode ?? failure.status ?? 0 });
      channel('app-channel').trigger(APP_EVENTS.APP_MODAL_LINK_ERROR_VIEW);
      log.warn('It is not possible to request room data with this link, error: ', failure);
    },
  );
  showLinkOpening(answer);
}

function isAdmittedTo({ userStatusInRoom, joinRequest }: RoomSummary): boolean {
  return typeof userStatusInRoom === 'number' || joinRequest?.status === ACCESS_REQUEST_STATUS.PENDING;
}

function enterRoom(room: RoomSummary, linkUrl: string, isAccessByRequest: boolean): void {
  localStorageManager.setAsJson(LocalStorageLink, { _id: room._id, linkUrl });
  const userType = loginUserManager.getUserType();
  const isAdmitted = isAdmittedTo(room);

  if (isAdmitted) loginByLinkState.merge({ isChatOpenedByLink: false, roomID: room.roomID });
  if (userType === USER_TYPES.DEFAULT && isAdmitted) {
    greetFirstSignIn();
    loginByLinkState.merge({ isJoinGroupByLinkCompleted: false, chatModel: undefined, linkUrl: undefined });
  } else if (userType === USER_TYPES.DEFAULT) {
    loginByLinkState.merge({ isJoinGroupByLinkCompleted: false, chatModel: room, linkUrl, isAccessByRequest });
    channel('app-channel').trigger(APP_EVENTS.APP_MODAL_JOIN_CHAT_VIEW, room, linkUrl, isAccessByRequest);
  }

  eventBus.trigger(APP_EVENTS.OPEN_JOIN_GROUP_MODAL, room.roomID);
  if (userType === USER_TYPES.EXTERNAL) eventBus.trigger(APP_EVENTS.APP_MODAL_JOIN_CALL_VIEW, room.roomID);
}

/** Without a main layout yet, the next one does it. */
export function greetFirstSignIn(): void {
  if (mediaCheck.isDue) channel('app-channel').trigger(APP_EVENTS.APP_MODAL_MEDIA_SETTINGS_VIEW);
}
