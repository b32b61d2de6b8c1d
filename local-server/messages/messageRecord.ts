/*
 * Builds the view of a stored message that one reader gets, over HTTP and in socket events alike.
 * The stored content is spread first, and the fields worked out for the reader are laid over it.
 * Users are looked up anew on each call, so a record carries the name and avatar they have now,
 * not those from the time of writing. Because several fields depend on readerId, a record made for
 * one reader must not be sent to another.
 */
import { found, type ServerState } from '../core';
import { pinnedInNotice } from '../pins/notices';
import { pinFields } from '../pins/stored';
import { reactionsField } from '../reactions/given';
import { type Content, SENDER_TYPE } from './content';
import { findMessageFor, type Message, mentionsIn } from './Message';
import { countReaders } from './readers';

export type MessageRecord = ReturnType<typeof messageRecord>;

/** The message as it is sent to this reader. */
export function messageRecord(state: ServerState, message: Message, readerId: string) {
  // These two are taken out because their stored form is not what the client gets; they come back
  // below, resolved for the reader.
  const { serviceMessage, repliedMessageId, ...content } = message.content;
  const replied = repliedMessageId === undefined ? undefined : findMessageFor(state, readerId, repliedMessageId);
  const mentions = mentionsIn(content);
  return {
    ...content,
    ...identityOf(state, message),
    localID: message.localID,
    senderType: senderTypeOf(message.content),
    silent: content.silent ?? 0,
    entities: content.entities ?? [],
    seenByCount: countReaders(state, message),
    mentionedUserId: mentions.includes(readerId) || mentions.includes('*') ? readerId : null,
    ...reactionsField(state, message.id, readerId),
    ...pinFields(state, message.id, readerId),
    // Null tells the client that the answered message has been deleted.
    ...(repliedMessageId && { repliedMessageId: replied?.id ?? null }),
    ...(replied && { repliedMessage: { ...replied.content, ...identityOf(state, replied) } }),
    ...(content.forwardFromUserId && { forwardFromUser: shownUser(state, content.forwardFromUserId) }),
    ...(serviceMessage && {
      serviceMessage: {
        ...serviceMessage,
        ...(serviceMessage.pinnedIds && pinnedInNotice(state, readerId, serviceMessage.pinnedIds)),
        userFrom: serviceMessage.userFrom && {
          ...serviceMessage.userFrom,
          ...shownUser(state, serviceMessage.userFrom._id),
        },
        users: serviceMessage.users?.map(({ _id }) => shownUser(state, _id)),
      },
    }),
  };
}

function identityOf(state: ServerState, { id, roomID, authorId, created }: Message) {
  return { _id: id, roomID, created, userID: authorId, user: shownUser(state, authorId) };
}

/**
 * Throws when the id is unknown, and the whole record fails with it, so a user whom stored
 * messages still name has to stay in state.users.
 */
function shownUser(state: ServerState, userId: string) {
  const { _id, name, color, avatar } = found(state.users.get(userId), 'User');
  return { _id, name, color, avatar, isDeleted: 0 };
}

/**
 * The first match wins: a forwarded message that is also a reply counts as forward. It needs the
 * full content, since messageRecord has split serviceMessage and repliedMessageId off its own
 * copy.
 */
function senderTypeOf({ serviceMessage, forwardFromUserId, repliedMessageId }: Content): number {
  if (serviceMessage) return SENDER_TYPE.system;
  if (forwardFromUserId) return SENDER_TYPE.forward;
  return repliedMessageId ? SENDER_TYPE.reply : SENDER_TYPE.origin;
}
