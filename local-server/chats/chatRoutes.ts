import { idOf, limitsOf, ok, type ServerState, signedIn, USER_TYPE, type User } from '../core';
import { type Room, roomRecord } from '../rooms/Room';

const CHATS_PER_PAGE = 20;
const CHAT_TYPE = { room: 3, favorites: 4 };

/** The server keeps no messages and no calls yet, so nothing is unread, missed or running. */
export const chatRoutes = [
  signedIn('GET /api/v2/user/history/:page', ({ state, params, me }) =>
    ok({
      list: chatsOf(state, me).slice(limitsOf(params.page, CHATS_PER_PAGE)[1]).slice(0, CHATS_PER_PAGE),
      totalUnreadCount: 0,
    }),
  ),

  signedIn('GET /api/v2/user/history/chat/:roomID', ({ state, params, me }) =>
    ok({ list: chatsOf(state, me).filter(({ roomID }) => roomID === params.roomID) }),
  ),

  signedIn('GET /api/v2/user/missed', () => ok({ chatCount: 0, messageCount: 0, conferenceCount: 0 })),

  signedIn('GET /api/v2/user/callHistory/:page', () => ok({ list: [], totalMissedCount: 0 })),

  signedIn('GET /api/v2/conference', () => ok({ list: [] })),
];

function chatsOf(state: ServerState, me: User) {
  const rooms = state.store
    .records<Room>('SELECT record FROM rooms JOIN members ON roomId = id WHERE userId = ?', me._id)
    .map((room) => ({ ...chatEntry(me, CHAT_TYPE.room, room), room: roomRecord(state, room, me._id) }));
  return me.type === USER_TYPE.inner ? [...rooms, { ...chatEntry(me, CHAT_TYPE.favorites, me), favorites: me }] : rooms;
}

function chatEntry(me: User, chatType: number, { _id: chatId, created }: { _id: string; created: number }) {
  const roomID = `${chatType}-${chatId}`;
  return {
    _id: idOf(`${me._id} ${roomID}`),
    chatId,
    chatType,
    roomID,
    lastUpdate: created,
    unreadCount: 0,
    unreadMentionsCount: 0,
    isMuted: 0,
    isReadOnly: 0,
  };
}
