/*
 * Connects pinning to the server: two routes list a chat's pins, and three socket events set or
 * remove them. The work itself is done in lists and pinning; here input is validated and passed on
 * with the user.
 */
import { z } from 'zod';
import { readableChat } from '../chats/Chat';
import { type Area, found, Id, limitsOf, ok, onEvent, paging, type ServerState, signedIn } from '../core';
import type { Message } from '../messages/Message';
import { messageRecord } from '../messages/messageRecord';
import { countPins, pinnedMessages, shortEntry } from './lists';
import { pinMessages, unpinAllMessages, unpinMessage } from './pinning';
import { pinTables } from './stored';

/**
 * Makes both list routes, which differ only in path ending and in how describe renders a message.
 */
function listRoute(ending: '' | '/short', describe: (state: ServerState, message: Message, userId: string) => object) {
  return signedIn(
    `GET /api/v2/message/list/pinned/:roomID${ending}`,
    { query: z.object(paging(20)) },
    ({ state, me, params, query: { page, size } }) => {
      const { roomID } = readableChat(state, me, params.roomID);
      const messages = pinnedMessages(state, me._id, roomID, limitsOf(page, size));
      const list = messages.map((message) => describe(state, message, me._id));
      // Counted without the page limits: of 45 pins at size 20, a page lists at most 20 while
      // totalCount stays 45.
      return ok({ list, page, size, totalCount: countPins(state, me._id, roomID) });
    },
  );
}

const PinWishSchema = z.object({
  ids: z.array(Id).min(1).max(1000),
  pinForAll: z.boolean(),
  notifyOthers: z.boolean(),
});

export const pins = {
  tables: pinTables,
  routes: [listRoute('', messageRecord), listRoute('/short', shortEntry)],
  events: [
    onEvent('pinMessages', PinWishSchema, ({ state, me, payload }) => pinMessages(state, me, payload)),
    onEvent('unpinMessage', z.object({ messageId: Id }), ({ state, me, payload }) =>
      unpinMessage(state, me, payload.messageId),
    ),
    onEvent('unpinAllMessages', z.object({ chatId: Id }), ({ state, me, payload }) =>
      unpinAllMessages(state, me, payload.chatId),
    ),
  ],
  // Takes the same path as the client's pinMessages event, but without the bounds of PinWishSchema
  // on ids.
  knobs: (state) => ({
    /** Without a notice in the history. */
    pin: (userId: string, ids: string[], pinForAll = true): void =>
      pinMessages(state, found(state.users.get(userId), 'User'), { ids, pinForAll, notifyOthers: false }),
  }),
} satisfies Area;
