/*
 * Builds a chat with a filled member collection, without a server. The last member takes the
 * signed-in user's id, so that user has to be set beforehand.
 */
import { loginUserManager } from '../connection/session';
import { ChatModel, type ChatRoom } from '../records/chats';
import { RoomUsersCollection } from '../records/rooms';

const NAMES = ['Ben Okafor', 'Полина Воронцова-Дашкевич', 'Clara Mendes', '<b>Farid</b> Rahimi', 'Grace Whitfield'];

/** A room that the signed-in user administers, with all its members loaded. */
export function roomWithMembers(usersCount: number, room?: ChatRoom): ChatModel {
  const chat = new ChatModel({
    chatId: 'team',
    chatType: 3,
    roomID: '3-team',
    room: { usersCount, userStatus: 3, ...room },
  });
  // One place is left for the viewer: 20 gives user0 to user18 and me. The first has status 2, the
  // second 4, the rest 0.
  const others = Array.from({ length: usersCount - 1 }, (_, index) => ({
    _id: `user${index}`,
    name: NAMES[index] ?? `Colleague ${index}`,
    userid: `login${index}`,
    type: 1,
    status: [2, 4][index] ?? 0,
    onlineStatus: index % 2,
  }));
  const me = { _id: loginUserManager.getUserId() ?? '', name: 'Anna Lindgren', type: 1, status: 3, onlineStatus: 1 };
  chat.chatUsers = new RoomUsersCollection([...others, me], { chatId: 'team' });
  return chat;
}
