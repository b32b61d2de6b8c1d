import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CALL_MEDIA_TYPES, CONFERENCE_TYPES, USER_TYPES } from '../../core/consts';
import { type AnyChat, conferenceOf } from '../chats';
import { getCallManager } from './callManager';
import type { WhomToRing } from './chooseWhomToRing';

export interface CallWish extends Partial<WhomToRing> {
  /** Unless given, that of the chat's running call, which is then joined; else a regular one. */
  callType?: string;
  /** Sound alone, unless given. */
  typeMedia?: number;
}

function typeOfRunningCall(roomID: string | null): string {
  const conference = conferenceOf(roomID) as { isConferenceCall?(): boolean } | undefined;
  return conference?.isConferenceCall?.() ? CONFERENCE_TYPES.CONFERENCE : CONFERENCE_TYPES.REGULAR;
}

function avatarOf(chat: AnyChat): string | null {
  const path = chat.get('room')?.avatar;
  return typeof path === 'string' ? path.replace('room', 'group') : chat.getChatAvatar();
}

/** Asks the call manager for an audio call, or to take the one that rings. False when it is busy with another. */
export function startOutgoingCall(chat: AnyChat, wish: CallWish = {}): boolean {
  if (!getCallManager().canCall(chat.roomID)) return false;
  const { user, room, chatType, chatId } = chat.attributes;
  const party = chat.isPrivateChat() ? user : room;
  const isExternal = chat.isPrivateChat() && user?.type === USER_TYPES.EXTERNAL_PHONE;
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, {
    avatar: avatarOf(chat),
    callType: wish.callType ?? typeOfRunningCall(chat.roomID),
    isExternal,
    selectedParticipants: wish.selectedParticipants ?? null,
    excludedParticipants: wish.excludedParticipants ?? null,
    userInitiate: loginUserManager.getUserId(),
    typeMedia: wish.typeMedia ?? CALL_MEDIA_TYPES.AUDIO,
    typeUnion: chatType,
    roomID: chat.roomID,
    usersCount: chat.getUsersCount(),
    name: party?.name,
    targetID: isExternal ? party?.name : (party?._id ?? chatId),
  });
  return true;
}
