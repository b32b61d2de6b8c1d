/*
 * Offers the reactions to clients: routes for the catalogue, for who gave what to a message and
 * for who has read it, and events that give or take back a reaction. Pages count from 1, so page 2
 * of size 5 in the catalogue holds entries 6 to 10. Both events and the knob end in setReaction,
 * which does the checks and tells the readers.
 */
import { z } from 'zod';
import { type Area, found, Id, limitsOf, ok, onEvent, paging, type ServerState, signedIn } from '../core';
import { visibleMessage } from '../messages/Message';
import { readersOf } from '../messages/readers';
import { catalogue } from './catalogue';
import { lookOf, reactionTables } from './given';
import { setReaction } from './toggling';

const Toggle = z.object({ messageId: Id, reactionId: Id });

/**
 * Picks the four fields by name, so that nothing else of the user's record goes out with a
 * reaction or a reading.
 */
function shownPerson(state: ServerState, userId: string) {
  const { _id, name, avatar, created } = found(state.users.get(userId), 'User');
  return { _id, name, avatar, created };
}

export const reactions = {
  tables: reactionTables,
  routes: [
    signedIn('GET /api/v2/reactions', { query: z.object(paging(42)) }, ({ query: { page, size } }) =>
      ok({ list: catalogue.slice((page - 1) * size, page * size), page, size, totalCount: catalogue.length }),
    ),

    signedIn(
      'GET /api/v2/message/:messageId/reaction',
      { query: z.object({ ...paging(50), reactionId: Id.optional() }) },
      ({ state, me, params, query: { page, size, reactionId } }) => {
        // Comes before any query on the reactions, so that they are listed only for a message that
        // this user can see.
        const { id } = visibleMessage(state, me._id, params.messageId);
        // Without a `reactionId` the coalesce compares the column with itself, which holds for
        // each row, so all reactions of the message are listed.
        const from = 'FROM reactions WHERE messageId = ? AND reactionId = coalesce(?, reactionId)';
        // The latest given come first, by the order of insertion.
        const rows = state.store.all<{ userId: string; reactionId: string; datetime: number }>(
          `SELECT * ${from} ORDER BY rowid DESC LIMIT ? OFFSET ?`,
          id,
          reactionId,
          ...limitsOf(page, size),
        );
        const list = rows.map((row) => ({
          user: shownPerson(state, row.userId),
          reaction: { _id: row.reactionId, ...lookOf(row.reactionId) },
          datetime: row.datetime,
        }));
        // The count shares its condition with the list, so the total follows the filter too but
        // ignores the page.
        return ok({ list, page, size, totalCount: state.store.value(`SELECT count(*) ${from}`, id, reactionId) });
      },
    ),

    signedIn(
      'GET /api/v2/message/:messageId/seenby',
      { query: z.object(paging(50)) },
      ({ state, me, params, query }) => {
        const message = visibleMessage(state, me._id, params.messageId);
        // The readers arrive already cut to the page, together with the total over all pages.
        const { readers, totalCount } = readersOf(state, message, limitsOf(query.page, query.size));
        const list = readers.map(({ userId, messageReadAt }) => ({ ...shownPerson(state, userId), messageReadAt }));
        return ok({ list, messageId: message.id, totalCount });
      },
    ),
  ],
  events: [
    onEvent('add_reaction', Toggle, ({ state, me, payload }) =>
      setReaction(state, me, payload.messageId, payload.reactionId, true),
    ),
    onEvent('delete_reaction', Toggle, ({ state, me, payload }) =>
      setReaction(state, me, payload.messageId, payload.reactionId, false),
    ),
  ],
  // Reactions can be named by tag here because setReaction looks them up by id or tag. It throws
  // to the caller directly when it refuses.
  knobs: (state) => ({
    /** `reaction` is an emoji of the catalogue, or the tag of a drawn one. */
    react: (userId: string, messageId: string, reaction: string, isGiven = true): void =>
      setReaction(state, found(state.users.get(userId), 'User'), messageId, reaction, isGiven),
  }),
} satisfies Area;
