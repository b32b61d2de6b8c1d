import { writableChat } from '../chats/Chat';
import { invalid, type ServerState, type User } from '../core';
import type { Content } from './content';
import { type Message, visibleMessage } from './Message';
import { echoIfKnown, post } from './posting';

/** All or none, in the given order. A local id that has been seen before is only echoed again. */
export function forwardMessages(state: ServerState, me: User, roomID: string, ids: string[], localIDs: string[]): void {
  const chat = writableChat(state, me, roomID);
  if (ids.length !== localIDs.length) throw invalid('Each message needs its local id');
  for (const [index, id] of ids.entries()) {
    const localID = localIDs[index] as string;
    if (!echoIfKnown(state, me, localID)) post(state, chat, me._id, copyOf(visibleMessage(state, me._id, id)), localID);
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
