/*
 * Searches contacts, groups and outside phone numbers for one keyword and adds to each hit what is
 * left of the user's calls with it. The query is normalised by the schema first, then each section
 * runs its own finder, and withCalls looks up the calls by the roomID of the hit. Hits without
 * calls are kept.
 */
import { z } from 'zod';
import { findGroups, findUsers } from '../chats/searchRoutes';
import { limitsOf, ok, paging, type ServerState, signedIn, USER_TYPE, type User } from '../core';
import { callsOf, chatWithCalls } from './chatsWithCalls';

const SECTION = { all: '0', contacts: '1', groups: '2', phones: '3' } as const;

/**
 * Stands after the paging fields, so this size replaces theirs. A size of 5000 becomes 1000, while
 * 0 is refused.
 */
const SearchSchema = z.object({
  ...paging(3),
  // The client asks for all hits of a section by the largest number that it knows.
  size: z.coerce
    .number()
    .int()
    .min(1)
    .default(3)
    .transform((size) => Math.min(size, 1000)),
  keyword: z.string().trim().toLowerCase().default(''),
  type: z.enum(SECTION).default(SECTION.all),
});

type Search = Omit<z.infer<typeof SearchSchema>, 'type'>;
type Hit = { roomID: string };

export const searchRoutes = [
  signedIn('GET /api/v2/search/callhistory', { query: SearchSchema }, ({ state, me, query: { type, ...search } }) => {
    // A section that was not asked for still appears in the answer, with an empty list and without
    // running its search.
    const section = (own: string, find: (state: ServerState, me: User, search: Search) => Hit[]) => ({
      list: [SECTION.all, own].includes(type) ? find(state, me, search).map((hit) => withCalls(state, me, hit)) : [],
    });
    return ok({
      contacts: section(SECTION.contacts, findContacts),
      groups: section(SECTION.groups, findGroups),
      phones: section(SECTION.phones, findPhones),
    });
  }),
];

function withCalls(state: ServerState, me: User, hit: Hit) {
  const chat = chatWithCalls(state, me._id, hit.roomID);
  // Stays undefined when the user has no calls left in that chat.
  return { ...hit, callhistory_docs: chat && callsOf(chat) };
}

function findContacts(state: ServerState, me: User, search: Search): Hit[] {
  return findUsers(state, me, { ...search, excludeIds: [me._id], excludeRoomIds: [] }).list;
}

/** Outside numbers that the user has called or that have called. They are found however they are written. */
function findPhones(state: ServerState, me: User, { keyword, page, size }: Search): Hit[] {
  // Lets "+49 (30)" find a number stored as 4930123, as both are reduced to their digits.
  const digits = keyword.replace(/\D/g, '');
  const [limit, offset] = limitsOf(page, size);
  return state.store
    .all<{ record: string; roomID: string }>(
      `SELECT DISTINCT record, roomID FROM callParts JOIN entries USING (userId, roomID) JOIN users ON users.id = chatId
       WHERE userId = ? AND NOT isDeleted AND type = ${USER_TYPE.externalPhone} ORDER BY sortName`,
      me._id,
    )
    .map(({ record, roomID }) => ({ ...(JSON.parse(record) as User), roomID }))
    .filter(({ name, userid }) => {
      // An empty keyword is part of every name, so it lists all numbers. A keyword with a letter
      // is compared with names only: otherwise "anna 2" would find every number with a 2 in it.
      // Paging has to wait until after this filter, since SQL does not know which rows match.
      const isNamed = name.toLowerCase().includes(keyword);
      return isNamed || (digits !== '' && !/\p{L}/u.test(keyword) && userid.replace(/\D/g, '').includes(digits));
    })
    .slice(offset, offset + limit);
}
