/*
 * Finds users, rooms, messages and the favourites chat by a keyword, and serves the paged contact
 * list. The search type picks a section name and a finder from one table, and each finder limits
 * itself to what the user may see. Users and rooms are matched in SQL, whereas message texts are
 * matched in code by saysKeyword. Hits also carry the user's standing in the chat, so the client
 * can show them like rows of the chat list.
 */
import { z } from 'zod';
import {
  forbidden,
  found,
  IdList,
  limitsOf,
  ok,
  paging,
  type ServerState,
  signedIn,
  USER_TYPE,
  type User,
} from '../core';
import { findMessage } from '../messages/Message';
import { messageRecord } from '../messages/messageRecord';
import { saysKeyword } from '../messages/plainTexts';
import { VISIBLE } from '../messages/visibility';
import { type Room, roomRecord } from '../rooms/Room';
import { ownChat, privateChat, roomChat } from './Chat';
import { standingIn, subjectOf } from './chatRecord';
import { CHAT_TYPE, findEntry } from './entries';

const USERS_PER_PAGE = 50;
/**
 * Lower case, because the keyword arrives in lower case. Any part of either title matches, and so
 * does an empty keyword.
 */
const FAVORITES_TITLES = 'saved messages\nизбранное';

const ExclusionsSchema = z.object({ excludeIds: IdList, excludeRoomIds: IdList });

/**
 * The keyword is lowered here, before it reaches SQL, because instr tells upper case from lower.
 */
const SearchSchema = ExclusionsSchema.extend({
  ...paging(USERS_PER_PAGE),
  keyword: z.string().trim().toLowerCase().default(''),
  type: z.enum(['1', '2', '3', '6']),
});

type Search = Omit<z.infer<typeof SearchSchema>, 'type'>;

/**
 * findUsers also returns a total, so it is wrapped to give a bare list like the other finders.
 */
const SECTIONS = {
  1: ['users', (...given: Parameters<typeof findUsers>) => findUsers(...given).list],
  2: ['groups', findGroups],
  3: ['messages', findMessages],
  6: ['favorites', findFavorites],
} as const;

export const searchRoutes = [
  signedIn('GET /api/v2/user/list/:page', { query: ExclusionsSchema }, ({ state, params: { page }, query, me }) => {
    if (me.type !== USER_TYPE.inner) throw forbidden('Guests have no contacts');
    // The contact list leaves out the user, whereas the search doesn't: a hit on oneself gets the
    // standing of the favourites chat from privateChat.
    const excludeIds = [me._id, ...query.excludeIds];
    return ok(findUsers(state, me, { ...query, excludeIds, keyword: '', page, size: USERS_PER_PAGE }));
  }),

  signedIn('GET /api/v2/search', { query: SearchSchema }, ({ state, query, me }) => {
    const [section, find] = SECTIONS[query.type];
    return ok({ [section]: { list: find(state, me, query) } });
  }),
];

export function findUsers(state: ServerState, me: User, search: Omit<Search, 'page'> & { page: number | string }) {
  if (me.type !== USER_TYPE.inner) return { list: [], total: 0 };
  // Only the user's own chats count: the gaps in the list would tell who is in somebody else's room.
  const ownRoomIDs = search.excludeRoomIds.filter((roomID) => findEntry(state, me._id, roomID));
  // The list and the total share this condition, so they can't disagree. An empty keyword passes
  // everybody, as instr then gives 1, and the contact list relies on that. People who still wait
  // to join an excluded room are not left out.
  const where = `WHERE type = ${USER_TYPE.inner} AND instr(searchText, ?) AND id NOT IN (SELECT value FROM json_each(?))
    AND id NOT IN (SELECT userId FROM entries WHERE roomID IN (SELECT value FROM json_each(?)) AND NOT isWaiting)`;
  const values = [search.keyword, JSON.stringify(search.excludeIds), JSON.stringify(ownRoomIDs)];
  const list = state.users
    .select(`${where} ORDER BY sortName, rowid LIMIT ? OFFSET ?`, ...values, ...limitsOf(search.page, search.size))
    .map((user) => ({ ...user, ...standingIn(state, me._id, privateChat(me, user).roomID) }));
  return { list, total: state.store.value(`SELECT count(*) FROM users ${where}`, ...values) };
}

export function findGroups(
  state: ServerState,
  me: User,
  { keyword, page, size }: Omit<Search, 'excludeIds' | 'excludeRoomIds'>,
) {
  // A room is found by its own text or by the name of another member. The user's own name is
  // skipped, as it would match every room. The first sort key is 0 for a match in the room's text
  // and 1 otherwise, so those rooms come first.
  const rooms = state.store.records<Room>(
    `SELECT record FROM members mine JOIN rooms ON id = roomId WHERE userId = ?1 AND (instr(searchText, ?2) OR EXISTS (
       SELECT 1 FROM members JOIN users ON users.id = userId WHERE roomId = rooms.id AND userId != ?1 AND instr(sortName, ?2)))
     ORDER BY instr(searchText, ?2) = 0, searchText, id LIMIT ?3 OFFSET ?4`,
    me._id,
    keyword,
    ...limitsOf(page, size),
  );
  return rooms.map((room) => ({
    ...roomRecord(state, room, me._id),
    ...standingIn(state, me._id, roomChat(room._id).roomID),
    users: state.users.select('JOIN members ON userId = id WHERE roomId = ?', room._id).map(({ name }) => name),
  }));
}

function findMessages(state: ServerState, me: User, { keyword, page, size }: Search): object[] {
  const [limit, offset] = limitsOf(page, size);
  // Equal texts are grouped so that each is checked against the keyword once. Two messages with
  // the same text give one row with both ids, joined by a comma.
  const texts = state.store.all<{ text: string; ids: string }>(
    `SELECT content ->> 'message' AS text, group_concat(messages.id) AS ids FROM entries JOIN messages ON ${VISIBLE}
     WHERE entries.userId = ? AND content ->> 'type' IN (1, 2, 3, 7) AND text != '' GROUP BY text`,
    me._id,
  );
  const ids = texts.flatMap(({ text, ids }) => (saysKeyword(state, text, keyword) ? ids.split(',') : []));
  // Grouping has mixed the ids, so they are sorted newest first, and the page is cut only now,
  // since SQL can't tell which texts will match. Each page therefore goes through all the user's
  // visible texts again.
  return ids
    .sort()
    .reverse()
    .slice(offset, offset + limit)
    .map((id) => {
      const message = found(findMessage(state, id), 'Message');
      return {
        ...messageRecord(state, message, me._id),
        ...standingIn(state, me._id, message.roomID),
        // In a private chat `user` is then the other side, not the author.
        ...subjectOf(state, found(findEntry(state, me._id, message.roomID), 'Chat')),
      };
    });
}

function findFavorites(state: ServerState, me: User, { keyword, page }: Search): object[] {
  // There is at most one hit, so it belongs to the first page only. Later pages would repeat it.
  const isFound = me.type === USER_TYPE.inner && page === 1 && FAVORITES_TITLES.includes(keyword);
  return isFound ? [{ ...me, ...standingIn(state, me._id, ownChat(CHAT_TYPE.favorites, me._id).roomID) }] : [];
}
