import type Backbone from 'backbone';

type ChatModel = Pick<Backbone.Model, 'get' | 'set'>;

/** What the server tells of a changed room: the fields that changed, whichever they are. */
export interface RoomUpdate {
  _id?: string;
  roomID?: string;
  name?: string;
  usersCount?: number;
  /** All members, with their role bits. */
  users?: { id: string; status: number }[];
  /** One id, or a list. */
  deletedUsers?: string | readonly string[] | null;
  linkId?: string | null;
  [field: string]: unknown;
}

/** Lays a server's update over the chat's room record and announces it to the chat's listeners. */
export function mergeChat<Chat extends ChatModel>(chat: Chat, update: RoomUpdate): Chat {
  const room: RoomUpdate = { ...chat.get('room') };
  const { deletedUsers, usersCount, linkId } = update;
  if (deletedUsers?.length) {
    const gone = [deletedUsers].flat();
    room.users = room.users?.filter(({ id }) => !gone.includes(id));
    room.deletedUsers = deletedUsers;
  }
  if (usersCount) room.usersCount = usersCount;
  if (linkId === null) room.link = null;

  // A count of 0 means that the update does not tell.
  const merged: RoomUpdate = { ...room, ...update, ...(usersCount === 0 && { usersCount: room.usersCount }) };
  chat.set('isReadOnly', merged.readOnly);
  chat.set('room', merged);
  return chat;
}

export function updateChatDI<Chat extends ChatModel>(update: RoomUpdate, chats: readonly Chat[]): Chat | null {
  const chat = chats.find((candidate) => candidate.get('chatId') === update._id);
  return chat ? mergeChat(chat, update) : null;
}
