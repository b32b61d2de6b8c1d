/*
 * Times how long one chat event takes in a list of 50 chats and in one of 5,000, and how long the
 * large list takes to drop. Each list is filled in pages. The events then reach it over the bus
 * and the socket channel, as the handlers in `EVENTS` raise them. The times come back in the order
 * of `EVENTS`, and `measureChats` pairs them with the names by index.
 */
import type { Figure } from '../../../shared/Figure';
import { encryptText } from '../../core/cipher';
import { ChatsCollection } from '.';
import { answerOf, groupEntry, incoming, onBus, onSocket, privateEntry } from './chats.fixture';

const [FEW, MANY, PAGE_SIZE] = [50, 5000, 50];
const [ROUNDS, EVENTS_A_ROUND] = [25, 400];
const EVENT_LIMIT_MS = 2;
const DROP_LIMIT_MS = 50;

/**
 * Encrypted once up front, so that no timed event pays for encryption.
 */
const text = encryptText('See you at ten in the small room');
/**
 * Starts at the highest `lastUpdate` of the large list, so the first message, at 5001, is already
 * newer than any chat.
 */
let second = MANY;

/** Three of five chats are private, as in the large account. */
const isPrivate = (index: number) => index % 5 < 3;
/**
 * Index 7 gives "1-me-7" and index 8 gives "3-8", the room ids that the fixture's entries carry.
 */
const roomOf = (index: number) => (isPrivate(index) ? `1-me-${index}` : `3-${index}`);

function loadList(size: number): ChatsCollection {
  const list = new ChatsCollection();
  const entries = Array.from({ length: size }, (_none, index) => {
    const fields = { lastUpdate: size - index, unreadCount: index % 3, lastMessage: { type: 1, message: text } };
    return (isPrivate(index) ? privateEntry : groupEntry)(String(index), fields);
  });
  for (let start = 0; start < size; start += PAGE_SIZE) {
    // Without `remove: false` each page would push out the one before it.
    list.set(answerOf(entries.slice(start, start + PAGE_SIZE)) as never, { parse: true, remove: false });
  }
  return list;
}

/** Each takes the chat that it happens to, and how many such events came before. */
const EVENTS: Record<string, (index: number, count: number) => void> = {
  message: (index) => onBus('NEW_MESSAGE', incoming(roomOf(index), ++second, { message: text })),
  'read mark': (index, count) =>
    onBus('READ_MESSAGES', { roomID: roomOf(index), maxMessageId: '', unreadCount: count }),
  // Rounds down to a multiple of five, which is a private chat: 1237 becomes 1235.
  rename: (index, count) =>
    onSocket('USER_DATA_CHANGE', { _id: String(index - (index % 5)), user: { name: `Ben ${count}` } }),
  'presence change': (index, count) =>
    onSocket('ONLINE_STATUS', { userId: String(index - (index % 5)), status: 0, lastSeen: count }),
  'pin and unpin'(index, count) {
    // One call raises two events, so this time covers a pin and an unpin.
    for (const state of [1, 0]) onBus('CHAT_PIN_TOGGLED', { chatId: `entry-${index}`, state, pinned: count + 1 });
  },
};

function timeEvent(size: number, raise: (index: number, count: number) => void): number {
  let count = 0;
  const rounds = Array.from({ length: ROUNDS }, () => {
    const start = performance.now();
    // A prime stride visits chats all over the list.
    for (let event = 0; event < EVENTS_A_ROUND; event++, count++) raise((count * 1237) % size, count);
    return (performance.now() - start) / EVENTS_A_ROUND;
  });
  // The fastest round is the one that no other program has interrupted.
  return Math.min(...rounds);
}

function timeEvents(size: number): number[] {
  const list = loadList(size);
  const times = Object.values(EVENTS).map((raise) => timeEvent(size, raise));
  list.release();
  return times;
}

function timeDrop(): number {
  const list = loadList(MANY);
  const start = performance.now();
  // Loading stays outside the clock.
  list.release();
  return performance.now() - start;
}

/** The records alone, without any row. */
export default async function measureChats(): Promise<Figure[]> {
  // A first run whose times are thrown away, so that warming up does not count against the small
  // list.
  timeEvents(FEW);
  const [few, many] = [timeEvents(FEW), timeEvents(MANY)];
  const dropMs = Math.min(...Array.from({ length: 5 }, timeDrop));
  return [
    ...Object.keys(EVENTS).flatMap((event, index) => {
      const figure = { value: many[index] ?? Number.NaN, unit: 'ms' };
      return [
        { name: `A ${event} with 5,000 chats, against 50`, ...figure, against: few[index] ?? 0, limit: 2 },
        { name: `A ${event} with 5,000 chats`, ...figure, against: EVENT_LIMIT_MS, limit: 1 },
      ];
    }),
    { name: 'Dropping 5,000 chats', value: dropMs, unit: 'ms', against: DROP_LIMIT_MS, limit: 1 },
  ];
}
