/*
 * Measures whether the cost of a presence event stays flat as the contact list grows, and how long
 * dropping a large list takes. Each figure is a median over rounds, returned with the value it is
 * held against.
 */
import { type Figure, median } from '../../shared/Figure';
import { APP_EVENTS, channel } from '../core/bus';
import { UsersCollection } from './users';

const FRAME_MS = 1000 / 60;
const ROUNDS = 15;
const EVENTS_A_ROUND = 5000;
const FEW = 24;
const MANY = 10_000;

function loadContacts(count: number): UsersCollection {
  return new UsersCollection(
    Array.from({ length: count }, (_, index) => ({ _id: `user${index}`, name: `User ${index}` })),
  );
}

/** Every event changes its record, and the events are spread over the whole list. */
function presenceMicroseconds(contacts: UsersCollection): number {
  const socket = channel('socket-channel');
  let lastSeen = 0;
  const times = Array.from({ length: ROUNDS }, () => {
    const start = performance.now();
    for (let event = 0; event < EVENTS_A_ROUND; event++) {
      // 7919 is a prime that divides neither list length, so the steps reach every record before
      // repeating: with 24 contacts the first event goes to user23, the next to user22.
      const userId = `user${(++lastSeen * 7919) % contacts.length}`;
      socket.trigger(APP_EVENTS.ONLINE_STATUS, { userId, status: 0, lastSeen });
    }
    // Milliseconds a round become microseconds an event: 10 ms over 5000 events are 2 µs.
    return ((performance.now() - start) * 1000) / EVENTS_A_ROUND;
  });
  if (!contacts.every((user) => user.has('lastSeen'))) throw new Error('The events did not reach the records');
  return median(times);
}

function timeRelease(): number {
  const contacts = loadContacts(MANY);
  // The clock starts after loading, so only the release is timed.
  const start = performance.now();
  contacts.release();
  return performance.now() - start;
}

export default async function measureContacts(): Promise<Figure[]> {
  const few = loadContacts(FEW);
  const withFew = presenceMicroseconds(few);
  // Both lists use the same ids from user0 on, so the first goes before the second is loaded.
  few.release();

  const many = loadContacts(MANY);
  const withMany = presenceMicroseconds(many);
  many.release();
  const releaseMs = median(Array.from({ length: ROUNDS }, timeRelease));

  return [
    {
      name: 'A presence event with 10,000 contacts, against 24',
      value: withMany,
      unit: 'µs',
      against: withFew,
      limit: 2,
    },
    { name: 'Dropping 10,000 contacts, against a frame', value: releaseMs, unit: 'ms', against: FRAME_MS, limit: 3 },
  ];
}
