/*
 * Announces an audio call to a chat on the event bus; nothing is returned or awaited, so joining
 * is left to whoever listens for START_OUTGOING_CALL.
 */
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CALL_MEDIA_TYPES, CONFERENCE_TYPES, USER_TYPES } from '../../core/consts';
import { type ChatModel, callState, conferenceOf } from '../../records/chats';

/** Joins the conference that runs in a chat, unless the user is in a call already. */
export function connectConferenceWithAudio(chat: ChatModel): void {
  if (callState()?.isCalling) return;
  const target = chat.isPrivateChat() ? chat.get('user') : chat.get('room');
  // For an external phone user targetID carries the name, for anyone else the _id. A group is not
  // external.
  const isExternal = chat.isPrivateChat() && chat.get('user')?.type === USER_TYPES.EXTERNAL_PHONE;
  // With no conference known for the room this compares undefined, so the call goes out as
  // REGULAR.
  const isConference = conferenceOf(chat.roomID)?.get('callType') === CONFERENCE_TYPES.CONFERENCE;
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, {
    userInitiate: loginUserManager.getUserId(),
    typeMedia: CALL_MEDIA_TYPES.AUDIO,
    typeUnion: chat.get('chatType'),
    roomID: chat.roomID,
    usersCount: chat.getUsersCount(),
    avatar: chat.getChatAvatar(),
    name: target?.name,
    targetID: isExternal ? target?.name : target?._id,
    callType: isConference ? CONFERENCE_TYPES.CONFERENCE : CONFERENCE_TYPES.REGULAR,
    isExternal,
  });
}
