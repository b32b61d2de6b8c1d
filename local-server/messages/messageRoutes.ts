/*
 * Serves message history and single messages over HTTP, and takes edits, favorites and notices of
 * files being sent. Handlers settle access through a chat or message lookup, or leave it to the
 * function they call, and describe messages as the asking user may see them. Paging rests on ids
 * that sort as text in the order of writing: pagesOf turns an anchor and a size into queries
 * below, at or above that id.
 */
import { z } from 'zod';
import { readableChat, writableChat } from '../chats/Chat';
import { found, Id, ok, pageSize, type ServerState, signedIn } from '../core';
import { shortEntry } from '../pins/lists';
import { editMessage } from './changing';
import { Entities, Text } from './content';
import { saveMessages } from './forwarding';
import { type Message, visibleMessage, visibleMessages } from './Message';
import { IS_OF_KIND, type MediaKind, MediaKindField } from './mediaKinds';
import { messageRecord } from './messageRecord';
import { sendAction } from './reading';
import { MENTIONS_READER, UNREAD } from './visibility';

/** Sorts after every id. */
const BEYOND_NEWEST = 'z';

export const messageRoutes = [
  signedIn(
    'GET /api/v2/message/list/:roomID/:messageId/:direction',
    { query: z.object({ size: pageSize(51), type: MediaKindField.optional() }) },
    ({ state, params: { roomID, messageId, direction }, query, me }) => {
      // The result is dropped: the call is here to refuse users who may not read the chat before a
      // page is fetched.
      readableChat(state, me, roomID);
      // An unknown direction is missing from the map and is refused. The map holds functions, so
      // just the chosen one runs its queries.
      const page = found(pagesOf(state, me._id, roomID, messageId, query).get(direction), 'Direction');
      return ok({ messages: page().map((message) => messageRecord(state, message, me._id)) });
    },
  ),

  signedIn('GET /api/v2/message/:chat/unreadmentions', ({ state, params: { chat }, me }) => {
    // Callers name a room with or without its kind.
    const { roomID } = readableChat(state, me, chat.includes('-') ? chat : `3-${chat}`);
    // There is no LIMIT, so the answer holds every unread mention that the user can see, oldest
    // first.
    const messages = visibleMessages(
      state,
      me._id,
      roomID,
      `AND ${UNREAD} AND ${MENTIONS_READER} ORDER BY messages.id`,
    );
    return ok({ list: messages.map((message) => ({ ...messageRecord(state, message, me._id), deletedForAll: 0 })) });
  }),

  signedIn(
    'GET /api/v2/message/:messageId',
    { query: z.object({ for: z.string().optional() }) },
    ({ state, params, query, me }) => {
      // Both functions take the same arguments, so the choice changes the shape of the answer and
      // not who may see the message.
      const describe = query.for === 'pin' ? shortEntry : messageRecord;
      return ok(describe(state, visibleMessage(state, me._id, params.messageId), me._id));
    },
  ),

  signedIn(
    'POST /api/v2/message/update/:messageId',
    { body: z.object({ message: Text, entities: Entities.default([]) }) },
    ({ state, params, body, me }) => ok(messageRecord(state, editMessage(state, me, params.messageId, body), me._id)),
  ),

  signedIn(
    'POST /api/v2/message/favorites',
    { body: z.object({ id: z.array(Id).min(1).max(1000), localID: z.array(Id).max(1000) }) },
    ({ state, body, me }) => {
      saveMessages(state, me, body.id, body.localID);
      return ok();
    },
  ),

  signedIn(
    'POST /api/v2/history/:roomID/action',
    {
      body: z.object({
        action: z.enum(['send_file', 'send_image', 'send_video', 'send_audio']),
        command: z.enum(['start', 'stop']),
      }),
    },
    ({ state, params, body, me }) => {
      sendAction(state, me, writableChat(state, me, params.roomID), body.action, body.command);
      return ok();
    },
  ),
];

/** The anchor need not exist any more; "0" stands for the newest end. With `type`, only that kind of media counts. */
function pagesOf(
  state: ServerState,
  userId: string,
  roomID: string,
  anchor: string,
  { size, type }: { size: number; type?: MediaKind },
) {
  // This goes into the SQL as text, which works because MediaKindField lets through nothing but
  // the keys of IS_OF_KIND; id and count are bound as parameters. Kinds start at 1, so a given
  // type is never falsy.
  const ofKind = type ? `AND ${IS_OF_KIND[type]}` : '';
  const take = (bound: string, order: string, id: string, count: number) =>
    visibleMessages(
      state,
      userId,
      roomID,
      `${ofKind} AND messages.id ${bound} ? ORDER BY messages.id ${order} LIMIT ?`,
      id,
      count,
    );
  // With "0" itself as the bound, the query would look for ids below "0" instead of starting from
  // the newest.
  const older = (count: number) => take('<', 'DESC', anchor === '0' ? BEYOND_NEWEST : anchor, count);
  const newer = (count: number) => take('>', 'ASC', anchor, count);
  // Fetched newest first so that LIMIT keeps the newest, then turned round into ascending order.
  const latest = () => older(size).reverse();
  // One more than half on each side: clients take a side of half a page for the end of the history.
  const side = Math.floor(size / 2) + 1;
  // A size of 51 gives sides of 26, so up to 53 messages in ascending order. The anchor has a
  // query of its own: when it is deleted, or not of the kind asked for, it drops out and the two
  // sides stay the same.
  const around = () => [...older(side).reverse(), ...take('=', 'ASC', anchor, 1), ...newer(side)];
  // "old" comes newest first, the other two ascending. From "0", "new" gives the latest page,
  // since nothing lies beyond the newest end.
  return new Map<string, () => Message[]>([
    ['old', () => older(size)],
    ['new', anchor === '0' ? latest : () => newer(size)],
    ['around', anchor === '0' ? latest : around],
  ]);
}
