import { type Chat, ownChat, writableChat } from '../chats/Chat';
import { CHAT_TYPE } from '../chats/entries';
import { invalid, type ServerState, type User } from '../core';
import type { Content } from './content';
import { type Message, visibleMessage } from './Message';
import { echoIfKnown, post } from './posting';

export function forwardMessages(state: ServerState, me: User, roomID: string, ids: string[], localIDs: string[]): void {
  postCopies(state, me, writableChat(state, me, roomID), { ids, localIDs }, copyOf);
}

/** A saved copy also tells where its original stands. */
export function saveMessages(state: ServerState, me: User, ids: string[], localIDs: string[]): void {
  postCopies(state, me, ownChat(CHAT_TYPE.favorites, me._id), { ids, localIDs }, (message) => ({
    ...copyOf(message),
    forwardRoomID: message.roomID,
    forwardMessageId: message.id,
  }));
}

/** All or none, in the given order. A local id that has been seen before is only echoed again. */
function postCopies(
  state: ServerState,
  me: User,
  chat: Chat,
  { ids, localIDs }: { ids: string[]; localIDs: string[] },
  copy: (message: Message) => Content,
): void {
  if (ids.length !== localIDs.length) throw invalid('Each message needs its local id');
  for (const [index, id] of ids.entries()) {
    const localID = localIDs[index] as string;
    if (!echoIfKnown(state, me, localID)) post(state, chat, me._id, copy(visibleMessage(state, me._id, id)), localID);
  }
}

/** A forward of a forward still names the first author. */
function copyOf({ content, authorId, created }: Message): Content {
  const { type, message, entities, file, location, nerloDocument, serviceMessage } = content;
  if (serviceMessage) throw invalid('A service message cannot be forwarded');
  return {
    ...{ type, message, entities, file, location, nerloDocument },
    forwardFromUserId: content.forwardFromUserId ?? authorId,
    forwardFromCreatedAt: content.forwardFromCreatedAt ?? created,
  };
}
