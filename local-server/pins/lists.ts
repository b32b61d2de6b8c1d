import { found, type ServerState } from '../core';
import { countVisibleMessages, type Message, visibleMessages } from '../messages/Message';
import { EVERYBODY, findPin, pinFields } from './stored';

const PINNED = `AND messages.id IN (SELECT messageId FROM pins WHERE pins.roomID = ? AND pins.userId IN ('${EVERYBODY}', ?))`;

const ALL: [limit: number, offset: number] = [-1, 0];

/** Those for everybody and the reader's own, newest first. */
export function pinnedMessages(state: ServerState, readerId: string, roomID: string, limits = ALL): Message[] {
  const rest = `${PINNED} ORDER BY messages.id DESC LIMIT ? OFFSET ?`;
  return visibleMessages(state, readerId, roomID, rest, roomID, readerId, ...limits);
}

/** Up to a message, this is its number. */
export function countPins(state: ServerState, readerId: string, roomID: string, upToId = 'z'): number {
  return countVisibleMessages(state, readerId, roomID, `${PINNED} AND messages.id <= ?`, roomID, readerId, upToId);
}

export function shortEntry(state: ServerState, { id, roomID, created, content }: Message, readerId: string) {
  const { pinnedAt } = found(findPin(state, id, readerId), 'Pin');
  const { type, message, entities = [], location, file, nerloDocument } = content;
  return {
    ...{ _id: id, roomID, created, type, entities, location, file, nerloDocument, pinnedAt },
    ...pinFields(state, id, readerId),
    // An empty caption would stand in place of the name of the kind.
    message: message || undefined,
    serial: countPins(state, readerId, roomID, id),
  };
}
