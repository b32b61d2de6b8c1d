/*
 * Serves the chat list, single rows of it, muting, clearing a chat, and the rooms that two users
 * share. Reading routes select entries and pass them through chatRecord. Changing routes first let
 * chatOf check that the user has a place in the chat, then save the entry, and only then send the
 * event and the new totals to the user's devices, because the totals are summed from the stored
 * rows.
 */
import { z } from 'zod';
import { forbidden, limitsOf, ok, paging, signedIn } from '../core';
import { newestMessageId } from '../messages/Message';
import type { Room } from '../rooms/Room';
import { chatOf, roomChat } from './Chat';
import { chatRecord } from './chatRecord';
import { countersOf, recount, sendCounters } from './counters';
import { CHAT_TYPE, type Entry, findEntry, saveEntry } from './entries';

const CHATS_PER_PAGE = 50;

export const chatRoutes = [
  signedIn('GET /api/v2/user/history/:page', ({ state, params, me }) => {
    // SQLite takes NULL as the smallest value, so a descending sort puts pinned chats first, the
    // latest pin on top, and the others after them by date. The rowid settles equal dates, which
    // keeps the order stable from page to page.
    const entries = state.store.all<Entry>(
      'SELECT * FROM entries WHERE userId = ? AND isListed = 1 ORDER BY pinned DESC, lastUpdate DESC, rowid DESC LIMIT ? OFFSET ?',
      me._id,
      ...limitsOf(params.page, CHATS_PER_PAGE),
    );
    const list = entries.map((entry) => chatRecord(state, entry));
    // The total covers all the user's chats, not just this page.
    return ok({ list, totalUnreadCount: countersOf(state, me._id).messageCount });
  }),

  signedIn('GET /api/v2/user/history/chat/:roomID', ({ state, params, me }) => {
    const entry = findEntry(state, me._id, params.roomID);
    // The saved messages can be opened even while they are empty and out of the list.
    const exists = entry && (entry.isListed || entry.chatType === CHAT_TYPE.favorites);
    return ok({ list: exists ? [chatRecord(state, entry)] : [] });
  }),

  signedIn(
    'POST /api/v2/history/:roomID/notification',
    { body: z.object({ action: z.enum(['mute', 'unmute']) }) },
    ({ state, params: { roomID }, body: { action }, me }) => {
      // A chat may be muted before it has an entry. saveEntry then makes one with isListed at its
      // default of 0, so muting alone doesn't bring the chat into the list.
      saveEntry(state, me._id, chatOf(state, me, roomID), { isMuted: action === 'mute' ? 1 : 0 });
      state.sendTo(me._id, 'history_notifications', { roomID, action });
      sendCounters(state, [me._id]);
      return ok();
    },
  ),

  signedIn('DELETE /api/v2/history/:roomID', ({ state, params: { roomID }, me }) => {
    const chat = chatOf(state, me, roomID);
    if (chat.chatType === CHAT_TYPE.room) throw forbidden('A room is left, not cleared');
    const newest = newestMessageId(state, roomID);
    // Both marks move to the newest message, so what exists now is hidden and read for this user
    // only. A later message has a greater id and shows up again.
    const marks = { clearedId: newest, lastReadId: newest };
    saveEntry(state, me._id, chat, { ...marks, isListed: 0, pinned: null, draft: null });
    // saveEntry has left the old unreadCount in the row, so the count must be renewed after the
    // marks are saved and before sendCounters sums it.
    recount(state, roomID, me._id);
    // The row still exists, only unlisted, so its id can be looked up for the event.
    state.sendTo(me._id, 'history_deleted', { roomID, _id: findEntry(state, me._id, roomID)?.id });
    sendCounters(state, [me._id]);
    return ok();
  }),

  signedIn(
    'GET /api/v2/user/sharedMedia/:userId/chatlist',
    { query: z.object(paging(20)) },
    ({ state, params, query, me }) => {
      // Joining members to itself by roomId leaves the rooms that both users are in. If the user
      // asks about the own id, these are all the own rooms.
      const rooms = state.store.records<Room>(
        `SELECT record FROM members theirs JOIN members mine USING (roomId) JOIN rooms ON id = roomId
       WHERE theirs.userId = ? AND mine.userId = ? ORDER BY searchText, id LIMIT ? OFFSET ?`,
        params.userId,
        me._id,
        ...limitsOf(query.page, query.size),
      );
      const list = rooms.map(({ _id, name, avatar, readOnly }) => ({
        _id,
        roomID: roomChat(_id).roomID,
        name,
        avatar: `room/${avatar.thumbnail.nameOnServer}`,
        isReadOnly: readOnly,
      }));
      return ok({ list });
    },
  ),
];
