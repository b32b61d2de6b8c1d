import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CALL_MEDIA_TYPES, CHAT_TYPES, USER_TYPES } from '../../core/consts';
import { privateRoomIdWith, type UserFields } from '../users';

/** Asks the call manager for an audio call with one person or phone. The room's id needs the user's `created`. */
export function callUser(user: UserFields): void {
  const isPhone = user.type === USER_TYPES.PHONE || user.type === USER_TYPES.EXTERNAL_PHONE;
  const thumbnail = user.avatar?.thumbnail?.nameOnServer;
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, {
    userInitiate: loginUserManager.getUserId(),
    typeMedia: CALL_MEDIA_TYPES.AUDIO,
    typeUnion: isPhone ? CHAT_TYPES.PHONE : CHAT_TYPES.PRIVATE,
    roomID: privateRoomIdWith(user),
    usersCount: 2,
    avatar: thumbnail ? `user/${thumbnail}` : null,
    name: user.name,
    targetID: isPhone ? (user.sip?.[0]?.shortPhone ?? user.name) : user._id,
    isExternal: isPhone,
  });
}
