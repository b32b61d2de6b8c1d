/*
 * Feeds socket and bus events into a conference's list of raised hands while a component is
 * mounted. Hand events are filtered by conference and changes of room members by room, while
 * profile, presence and media updates go to the list unfiltered and take effect where an entry
 * matches. On unmount the listeners are taken off and the list forgets its cached data.
 */
import { useEffect } from 'react';
import { HAND_RAISING_SOCKET, type RaisedHand } from '../../calls';
import { asRecord } from '../../connection/session';
import {
  createGlobalHandlerStoreModule,
  type GlobalHandlerStore,
  USER_ONLINE_STATUS_SOCKET,
  USER_UPDATED_SOCKET,
  useGlobalSocketHandler,
} from '../../connection/socket';
import { channel, eventBus, MVC_GLOBAL_EVENT, SOCKET_IS_BACK } from '../../core/bus';
import { getChatIdFromRoomID } from '../../core/helpers';
import { ROOM_USERS_CHANGED_SOCKET } from '../../records/rooms';
import { TEMP_SPEAKER, UserUpdatedGlobalHandlerStore } from '../../records/users';
import type { HandList, MediaState } from './HandList';

type Fields = Record<string, unknown>;

const HandRaisedGlobalHandlerStore = createGlobalHandlerStoreModule('HandRaisedGlobalHandlerStore');
const HandLoweredGlobalHandlerStore = createGlobalHandlerStoreModule('HandLoweredGlobalHandlerStore');
const HandLoweredAllGlobalHandlerStore = createGlobalHandlerStoreModule('HandLoweredAllGlobalHandlerStore');
const HandSetTempSpeakerGlobalHandlerStore = createGlobalHandlerStoreModule('HandSetTempSpeakerGlobalHandlerStore');
const HandUnsetTempSpeakerGlobalHandlerStore = createGlobalHandlerStoreModule('HandUnsetTempSpeakerGlobalHandlerStore');
const RoomUsersUpdatedGlobalHandlerStore = createGlobalHandlerStoreModule('RoomUsersUpdatedGlobalHandlerStore');
const UserOnlineStatusGlobalHandlerStore = createGlobalHandlerStoreModule('UserOnlineStatusGlobalHandlerStore');

/** The registration keeps its first handler: the component must live for one list only. */
function useSocketEvent(list: HandList, store: GlobalHandlerStore, event: string, handle: (fields: Fields) => void) {
  // The event and the conference together make the id, so lists of two conferences do not share a
  // registration.
  const id = `hands-${event}-${list.conferenceId}`;
  const { remove } = useGlobalSocketHandler({ store, event, id, handler: (payload) => handle(asRecord(payload)) });
  useEffect(() => remove, [remove]);
}

/** An event of this conference that names somebody. */
function useHandEvent(list: HandList, store: GlobalHandlerStore, event: string, handle: (userId: string) => void) {
  useSocketEvent(list, store, event, ({ conferenceId, userId }) => {
    // The id is made a string because the list compares ids strictly. An event that lowers all
    // hands needs no user, as its handler ignores the argument.
    if (conferenceId === list.conferenceId) handle(String(userId));
  });
}

/** Keeps the list current for as long as the component lives. */
export function useHandListSync(list: HandList, roomId: string): void {
  const { HAND_RAISED, HAND_LOWERED, HAND_LOWERED_ALL, SET_AS_TEMP_SPEAKER, UNSET_AS_TEMP_SPEAKER } =
    HAND_RAISING_SOCKET;
  // The promise can be dropped, since `raise` catches and logs a failed lookup itself.
  useHandEvent(list, HandRaisedGlobalHandlerStore, HAND_RAISED, (userId) => void list.raise(userId));
  useHandEvent(list, HandLoweredGlobalHandlerStore, HAND_LOWERED, (userId) => list.lower(userId));
  useHandEvent(list, HandLoweredAllGlobalHandlerStore, HAND_LOWERED_ALL, () => list.lowerAll());
  useHandEvent(list, HandSetTempSpeakerGlobalHandlerStore, SET_AS_TEMP_SPEAKER, (userId) => {
    list.update(userId, { isTempSpeaker: TEMP_SPEAKER.ON });
  });
  useHandEvent(list, HandUnsetTempSpeakerGlobalHandlerStore, UNSET_AS_TEMP_SPEAKER, (userId) => {
    list.update(userId, { isTempSpeaker: TEMP_SPEAKER.OFF });
  });
  // Somebody who is not in the list changes no entry, yet the update still marks searches as
  // outdated, and starts the reading again if one is under way.
  useSocketEvent(list, UserUpdatedGlobalHandlerStore, USER_UPDATED_SOCKET, (event) => takeProfile(list, event));
  useSocketEvent(list, RoomUsersUpdatedGlobalHandlerStore, ROOM_USERS_CHANGED_SOCKET, (event) => {
    // The event's room id has another form than `roomId` and is converted before the two are
    // compared.
    if (getChatIdFromRoomID(String(event.roomID)) === roomId) takeMembers(list, event);
  });
  useSocketEvent(list, UserOnlineStatusGlobalHandlerStore, USER_ONLINE_STATUS_SOCKET, (event) => {
    takePresence(list, event);
  });

  useEffect(() => {
    // No hook that gives the latest event alone: muting everybody is a burst.
    const takeMedia = (state: MediaState) => list.takeMedia(state);
    eventBus.on(MVC_GLOBAL_EVENT.CONFERENCE_PARTICIPANT_MEDIA_CHANGE_ONLY, takeMedia);
    channel('socket-channel').on(SOCKET_IS_BACK, list.readAgain);
    return () => {
      // Needs the very function that was registered, which is why it is held in a constant.
      eventBus.off(MVC_GLOBAL_EVENT.CONFERENCE_PARTICIPANT_MEDIA_CHANGE_ONLY, takeMedia);
      channel('socket-channel').off(SOCKET_IS_BACK, list.readAgain);
      // Comes after the listeners are gone, so that none of them can schedule a new reading of a
      // list that was just dropped.
      list.forget();
    };
  }, [list]);
}

function takeProfile(list: HandList, { _id, user }: Fields): void {
  // The avatar is taken out of the fields because it arrives as an object, while an entry holds
  // the picture's name. Without a name in the thumbnail the entry keeps the avatar it had.
  const { avatar, ...fields } = asRecord(user);
  const picture = asRecord(asRecord(avatar).thumbnail).nameOnServer;
  list.update(_id, { ...fields, ...(typeof picture === 'string' && { avatar: picture }) });
}

function takePresence(list: HandList, { userId, status, lastSeen, inCall }: Fields): void {
  list.update(userId, { onlineStatus: status, lastSeen, inCall } as Partial<RaisedHand>);
}

function takeMembers(list: HandList, { changedUsers, deletedUserIds }: Fields): void {
  // Those who left are dropped before the changes are applied, so no update is spent on them.
  if (Array.isArray(deletedUserIds)) list.drop(deletedUserIds);
  // Works for an array as well as for an object keyed by anything; a missing value gives no
  // rounds.
  for (const changed of Object.values(changedUsers ?? {})) {
    const { id, status } = asRecord(changed);
    list.update(id, { userStatus: Number(status) });
  }
}
