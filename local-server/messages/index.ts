/*
 * Wires messaging into the server: it joins the SQL of two groups of tables, passes on the HTTP
 * routes, and binds socket events to the functions that do the work. A zod schema gives the shape
 * of each payload, and the handler hands its fields on together with the server state and the
 * user. Sending has two extra steps: a check of stickers and pictures before it, and a possible
 * automatic answer after it.
 */
import { z } from 'zod';
import { chatOf, writableChat } from '../chats/Chat';
import { type Area, Id, invalid, onEvent, type ServerState, Switch } from '../core';
import { refuseStoredTrap } from '../files/refuseTraps';
import { answerSoon } from '../stand-ins/answering';
import { deleteMessages } from './changing';
import { MESSAGE_TYPE, type Written, WrittenSchema } from './content';
import { DraftSchema, saveDraft } from './drafts';
import { forwardMessages } from './forwarding';
import { messageTables } from './Message';
import { messageRoutes } from './messageRoutes';
import { sendMessage } from './posting';
import { readingTables } from './readers';
import { readUpTo, sendAction } from './reading';

/** Of what clients draw without being asked. */
function refuseTraps(state: ServerState, { type, message, file }: Written): void {
  // A missing text is refused in the same way as one that does not begin with a slash.
  if (type === MESSAGE_TYPE.sticker && !message?.startsWith('/')) throw invalid('Not a sticker of this server');
  const picture = file?.file.mimeType?.startsWith('image/') ? file.file : undefined;
  // The thumb goes before the picture: an image with a thumb is looked up by the thumb's name, one
  // without by its own. A file that is neither gives undefined and is passed over.
  for (const name of [(file?.thumb ?? picture)?.name, file?.metaData?.videoPreviewUri]) {
    if (name) refuseStoredTrap(state, name);
  }
}

export const messages = {
  tables: messageTables + readingTables,
  routes: messageRoutes,
  events: [
    onEvent('sendMessage', WrittenSchema.extend({ roomID: Id, localID: Id }), ({ state, me, payload }) => {
      const { roomID, localID, ...written } = payload;
      refuseTraps(state, written);
      // A repeated localID gives undefined here, so a client that sends again after a lost echo
      // does not set off a second answer.
      const message = sendMessage(state, me, roomID, localID, written);
      if (message) answerSoon(state, message);
    }),

    onEvent(
      'forwardMessage',
      z.object({ roomID: Id, messageId: z.array(Id).min(1).max(1000), localID: z.array(Id).max(1000) }),
      ({ state, me, payload }) => forwardMessages(state, me, payload.roomID, payload.messageId, payload.localID),
    ),

    onEvent('read_message', z.object({ maxMessageId: Id }), ({ state, me, payload }) =>
      readUpTo(state, me, payload.maxMessageId),
    ),

    onEvent(
      'deleteMessage',
      z.object({ messageID: z.array(Id).min(1).max(1000), delForAll: z.union([z.boolean(), Switch]).optional() }),
      ({ state, me, payload }) => deleteMessages(state, me, payload.messageID, Boolean(payload.delForAll)),
    ),

    onEvent('sendtyping', z.object({ roomID: Id, type: Switch }), ({ state, me, payload }) =>
      sendAction(state, me, writableChat(state, me, payload.roomID), 'typing', payload.type ? 'start' : 'stop'),
    ),

    onEvent('draft', z.object({ roomID: Id, draftMessage: DraftSchema.nullable() }), ({ state, me, payload }) =>
      saveDraft(state, me, chatOf(state, me, payload.roomID), payload.draftMessage),
    ),
  ],
} satisfies Area;
