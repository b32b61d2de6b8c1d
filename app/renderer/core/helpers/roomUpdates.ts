import type Backbone from 'backbone';

type ChatModel = Pick<Backbone.Model, 'get' | 'set'>;

export interface RoomUpdate {
  _id?: string;
  deletedUsers?: readonly string[] | null;
  usersCount?: number;
  linkId?: string | null;
  [field: string]: unknown;
}

interface Room extends RoomUpdate {
  users?: { id: string }[];
}

/** Lays a server's update over the chat's room record and announces it to the chat's listeners. */
export function mergeChat<Chat extends ChatModel>(chat: Chat, update: RoomUpdate): Chat {
  const room: Room = { ...chat.get('room') };
  const { deletedUsers, usersCount, linkId } = update;
  if (deletedUsers?.length) {
    room.users = room.users?.filter(({ id }) => !deletedUsers.includes(id));
    room.deletedUsers = deletedUsers;
  }
  if (usersCount) room.usersCount = usersCount;
  if (linkId === null) room.link = null;

  // A count of 0 means that the update does not tell.
  const merged: Room = { ...room, ...update, ...(usersCount === 0 && { usersCount: room.usersCount }) };
  chat.set('isReadOnly', merged.readOnly);
  chat.set('room', merged);
  return chat;
}

export function updateChatDI<Chat extends ChatModel>(update: RoomUpdate, chats: readonly Chat[]): Chat | null {
  const chat = chats.find((candidate) => candidate.get('chatId') === update._id);
  return chat ? mergeChat(chat, update) : null;
}
