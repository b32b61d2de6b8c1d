/*
 * Measures how long a conference roster of 1,000 entries takes to read and how long one presence
 * event takes to reach it. Both figures are medians over 15 rounds, which keeps single slow rounds
 * from deciding the result.
 */
import { type Figure, median } from '../../../shared/Figure';
import { APP_EVENTS, channel } from '../../core/bus';
import { ConferenceModel } from './ConferenceModel';

const ENTRIES = 1000;
const EVENTS = 5000;
const ROUNDS = 15;

const entry = (_: unknown, index: number) => ({ _id: `user${index}`, veskoUserId: `vesko${index}`, type: 1 });

function readRoster(): { conference: ConferenceModel; readingMs: number } {
  const conference = new ConferenceModel({ _id: 'conference', roomID: '3-room' });
  const data = { allParticipants: true, participants: { innerOnline: Array.from({ length: ENTRIES }, entry) } };
  const start = performance.now();
  // Only the parsing is timed; building the record and the data happens before the clock starts.
  conference.conferenceParticipants.parse({ data });
  return { conference, readingMs: performance.now() - start };
}

/** A conference of a thousand, as its info panel holds it. */
export default async function measureRoster(): Promise<Figure[]> {
  const readings = Array.from({ length: ROUNDS }, () => {
    const { conference, readingMs } = readRoster();
    conference.destroy();
    return readingMs;
  });
  const { conference } = readRoster();
  const roster = conference.conferenceParticipants;

  const socket = channel('socket-channel');
  const times = Array.from({ length: ROUNDS }, (_, round) => {
    const begin = performance.now();
    for (let event = 0; event < EVENTS; event++) {
      // 7919 and 1000 share no factor, so the index jumps about (0, 919, 838, ...) and still meets
      // each user five times per round.
      const userId = `user${(event * 7919) % ENTRIES}`;
      // `lastSeen` differs in every event of every round, so each one really changes its entry.
      socket.trigger(APP_EVENTS.ONLINE_STATUS, { userId, status: 1, lastSeen: round * EVENTS + event });
    }
    return (performance.now() - begin) / EVENTS;
  });
  // Guards against a fast figure that only means nobody was listening.
  if (!roster.innerOnline.every((user) => user.has('lastSeen'))) throw new Error('The events did not reach the roster');
  conference.destroy();

  return [
    {
      name: 'A presence event with 1,000 roster entries',
      value: median(times) * 1000,
      unit: 'µs',
      against: 1000,
      limit: 1,
    },
    { name: 'Reading 1,000 roster entries', value: median(readings), unit: 'ms', against: 1000 / 60, limit: 3 },
  ];
}
