/*
 * Times the record work of a message history at 100 and at 10,000 loaded messages and returns the
 * medians as figures. Each round builds a fresh history, feeds it older pages, live messages and
 * reactions in that order, and releases it last. The steps share that one history, so reordering
 * them changes what the later ones measure.
 */
import _ from 'underscore';
import { type Figure, median } from '../../../../shared/Figure';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { MessagesCollection } from '..';
import { idAt, messageAt, ROOM } from '../messages.fixture';

const ROUNDS = 21;
const FEW = 100;
const MANY = 10_000;
/**
 * As large as the collection's own page size, so a full page does not count as short and the older
 * end stays open.
 */
const PAGE = 51;
const FRAME_MS = 1000 / 60;

const talk = (minutes: number[], fields = {}) =>
  minutes.map((minute) => messageAt(minute, { userID: minute % 3 ? 'ben' : 'vera', ...fields }));

/** Takes a page without the network, so that only the records' own work is timed. */
function takePage(history: MessagesCollection, direction: string, messages: object[]): void {
  Object.assign(history, {
    sync: (_method: string, _history: unknown, { success }: { success(answer: unknown): void }) =>
      success({ data: { messages } }),
  });
  history.fetch({ direction });
}

function loadHistory(count: number): MessagesCollection {
  const history = new MessagesCollection(null, { roomID: ROOM, lastReadMessageId: idAt(0) });
  takePage(history, 'new', talk(_.range(-count, 0), { seenByCount: 1 }));
  return history;
}

function time(work: () => void): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

/** Milliseconds for one of each. The clock is coarse, so each is timed many times over. */
function measureRound(count: number) {
  const history = loadHistory(count);
  const live = talk(_.range(4 * PAGE));
  // Newest first, going back from the oldest loaded message: for 100 it runs from minute -101 to
  // -304, in four pages of 51.
  const pages = _.chunk(talk(_.range(-count - 1, -count - 1 - 4 * PAGE, -1)), PAGE);
  const each = <Item>(items: Item[], work: (item: Item) => void) => time(() => items.forEach(work)) / items.length;
  return {
    'An older page': each(pages, (page) => takePage(history, 'old', page)),
    'A live message and its read mark': each(live, (record) => {
      history.addMessage(record);
      eventBus.trigger(APP_EVENTS.READ_MESSAGES, { roomID: ROOM, maxMessageId: record._id });
    }),
    'A reaction': each([...live, ...live, ...live, ...live], ({ _id: messageId }) => {
      // Built anew for each event, so no two events share a list.
      const reactions = [{ id: 'like', type: 'emoji', count: 1 }];
      channel('socket-channel').trigger(APP_EVENTS.REACTIONS_CHANGED, { roomId: ROOM, messageId, reactions });
    }),
    release: time(() => history.release()),
  };
}

export default async function measureHistory(): Promise<Figure[]> {
  // Both sizes run in every round, so a slow spell of the machine weighs on both medians.
  const rounds = _.times(ROUNDS, () => ({ few: measureRound(FEW), many: measureRound(MANY) }));
  const typical = (size: 'few' | 'many', name: keyof ReturnType<typeof measureRound>) =>
    median(rounds.map((round) => round[size][name]));

  return [
    ...(['An older page', 'A live message and its read mark', 'A reaction'] as const).map((name) => ({
      name: `${name} in the records of 10,000 messages, against 100`,
      value: typical('many', name),
      unit: 'ms',
      against: typical('few', name),
      limit: 1.5,
    })),
    {
      name: 'Dropping 10,000 messages, against a frame',
      value: typical('many', 'release'),
      unit: 'ms',
      against: FRAME_MS,
    },
  ];
}
