import type Backbone from 'backbone';
import { loginUserManager } from '../../connection/session';
import { CHAT_RENDER_DIRECTION, CHAT_TYPES, USER_TYPES } from '../../core/consts';
import type { ChatsCollection } from '../../records/chats';

const ON_TOP = { direction: CHAT_RENDER_DIRECTION.PREPEND } as Backbone.AddOptions;

/** Offers the saved messages first while a target is chosen. Answers the way to undo that, wherever the messages went. */
export function inFirstPlacePersonalChat(collection: ChatsCollection): () => void {
  const roomID = loginUserManager.getPersonalChatRoomID();
  if (collection.getModelByRoomID(roomID)) {
    collection.putInFront(roomID);
    return () => collection.putBack(roomID);
  }
  if (loginUserManager.getUserType() === USER_TYPES.EXTERNAL) return () => {};
  const chat = collection.add({ roomID, chatType: CHAT_TYPES.PERSONAL }, ON_TOP);
  return () => {
    // A page may have brought the real chat meanwhile, or the user has written into it.
    if (chat.hasServerEntry) collection.putBack(roomID);
    else removeUnused(collection, roomID);
  };
}

/** For a chat that was listed only to be offered: it goes unless the user has written into it or opened it. */
export function removeUnused(collection: ChatsCollection, roomID: string): void {
  const chat = collection.getModelByRoomID(roomID);
  if (chat && !chat.hasServerEntry && !chat.has('lastMessage') && !chat.get('isActive')) collection.remove(chat);
}
