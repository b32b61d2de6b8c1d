import { onlineReaders } from '../chats/entries';
import type { ServerState } from '../core';
import { pinnedMessages } from './lists';

/** Makes a change, and gives what each reader's list has lost by it. */
export function lostPins(state: ServerState, roomID: string, change: () => void) {
  const idsOf = (userId: string) => pinnedMessages(state, userId, roomID).map(({ id }) => id);
  const before = onlineReaders(state, roomID).map(({ userId }) => ({ userId, ids: idsOf(userId) }));
  change();
  return before.flatMap(({ userId, ids }) => {
    const left = new Set(ids.length > 0 ? idsOf(userId) : []);
    const lost = ids.filter((id) => !left.has(id));
    return lost.length > 0 ? [{ userId, ids: lost, isNoneLeft: left.size === 0 }] : [];
  });
}

/** For every change that may take a message out of somebody's list, a deletion too. */
export function announceLostPins(state: ServerState, roomID: string, change: () => void): void {
  for (const { userId, ids } of lostPins(state, roomID, change)) {
    state.sendTo(userId, 'messagesUnpinned', { chatId: roomID, ids });
  }
}
