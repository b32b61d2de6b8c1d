/*
 * Pins and unpins chats, and swaps one pin for another once the limit is reached. A pin is a time
 * stored in the entry: null means unpinned, and a greater time stands higher in the list. Both
 * events find the entry by its id among the user's own, save it, and then tell all of the user's
 * devices.
 */
import { z } from 'zod';
import { CODE, found, Id, invalid, onEvent, type ServerState, Switch } from '../core';
import { type Entry, saveEntry } from './entries';

const PIN_LIMIT = 4;

export const pinEvents = [
  onEvent('pinned', z.object({ chatId: Id, state: Switch }), ({ state, me, line, payload }) => {
    const entry = ownEntry(state, me._id, payload.chatId);
    // A chat that is already pinned passes even at the limit, since it adds no pin.
    if (payload.state && !entry.pinned && pinTimes(state, me._id).length >= PIN_LIMIT) {
      // The user's other devices have asked for nothing, and would open the question which pin gives way.
      return state.sendToLines(line ? [line] : [], 'pinned_failed', { chatId: entry.id, code: CODE.tooManyPins });
    }
    // Pinning a pinned chat again keeps its old time, so its place doesn't change.
    const pinned = payload.state ? (entry.pinned ?? nextPinTime(state, me._id)) : null;
    saveEntry(state, me._id, entry, { pinned });
    state.sendTo(me._id, 'pinned_self', { ...payload, pinned: pinned ?? undefined });
  }),

  onEvent('pinned_swap', z.object({ chatId: Id, pinChatId: Id }), ({ state, me, payload }) => {
    const givenUp = ownEntry(state, me._id, payload.pinChatId);
    if (!givenUp.pinned || payload.chatId === payload.pinChatId) throw invalid('No pin to give up');
    // Taken while the old pin is still stored, so the new time is greater than that one too.
    const pinnedAt = nextPinTime(state, me._id);
    saveEntry(state, me._id, givenUp, { pinned: null });
    saveEntry(state, me._id, ownEntry(state, me._id, payload.chatId), { pinned: pinnedAt });
    state.sendTo(me._id, 'pinned_swap_self', { ...payload, pinnedAt });
  }),
];

/**
 * The entry must belong to the user and be listed. Somebody else's id fails in the same way as an
 * unknown one.
 */
function ownEntry(state: ServerState, userId: string, entryId: string): Entry {
  return found(
    state.store.one<Entry>('SELECT * FROM entries WHERE id = ? AND userId = ? AND isListed', entryId, userId),
    'Chat',
  );
}

function pinTimes(state: ServerState, userId: string): number[] {
  return state.store.column('SELECT pinned FROM entries WHERE userId = ? AND pinned IS NOT NULL', userId);
}

/** Pins are ordered by their times, so no two may be equal. */
function nextPinTime(state: ServerState, userId: string): number {
  // With the clock at 1000 and pins at 1000 and 1005, the result is max(1000, 1001, 1006) = 1006.
  // Without pins it is the clock itself.
  return Math.max(state.now(), ...pinTimes(state, userId).map((time) => time + 1));
}
