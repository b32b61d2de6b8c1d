/*
 * Measures the chat list with real rows in the page and returns figures, each with a value and
 * what to hold it against. `measureChatList` times the first rows, then cancelling and leaving,
 * then events in a small and a large list, then scrolling. Each part builds its own list and
 * removes it again. The order matters: the very first drawing can be measured only once, before
 * any other list has been shown.
 */
import { type Figure, median } from '../../../shared/Figure';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import type { ChatAttributes } from '../../records/chats';
import { incoming, onBus, onSocket } from '../../records/chats/chats.fixture';
import { manyEntries } from '../testing/sampleRows';
import { addEntries, showList } from '../testing/showList';

const [FEW, MANY] = [50, 5000];
const [ROUNDS, EVENTS_A_ROUND] = [9, 100];
const FRAME_MS = 16.7;
/** The rows of a tall window. */
const HEIGHT = '1000px';
const SCROLL_STEP_PX = 1000;

const place = () => document.getElementById('page') as HTMLElement;
const nextFrame = () => new Promise(requestAnimationFrame);
/** As an answer finds the program: its frame is painted, and the fonts have come. */
const painted = async () => {
  // The first callback runs before its frame is painted.
  await nextFrame();
  // The callback of the second frame runs once the first has had its turn to be painted.
  await nextFrame();
  await document.fonts.ready;
};
/**
 * With a limit of 1 the bound is `against` itself.
 */
const within = (name: string, value: number, against: number, unit = 'ms'): Figure => ({
  name,
  value,
  unit,
  against,
  limit: 1,
});

/**
 * Raised before each use, so the first message gets 5,001 and each later one a higher number,
 * across rounds and lists.
 */
let second = MANY;

/** Each takes a private chat, and how many such events came before. */
const EVENTS: Record<string, (index: number, count: number) => void> = {
  message: (index) => onBus('NEW_MESSAGE', incoming(`1-me-${index}`, ++second, { message: 'zz' })),
  'presence change': (index, count) => onSocket('ONLINE_STATUS', { userId: String(index), status: 1, lastSeen: count }),
  // Unpins at once, so pinned chats do not pile up over the rounds. One such event therefore costs
  // two on the bus.
  pin(index, count) {
    onBus('CHAT_PIN_TOGGLED', { chatId: `entry-${index}`, state: 1, pinned: count + 1 });
    onBus('CHAT_PIN_TOGGLED', { chatId: `entry-${index}`, state: 0 });
  },
};

function elapsedMs(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

async function timeEvents(size: number): Promise<number[]> {
  const list = showList(place(), manyEntries(size), HEIGHT);
  const times: number[] = [];
  for (const raise of Object.values(EVENTS)) {
    const rounds: number[] = [];
    // `count` runs on through the rounds, so each round visits other chats than the one before.
    for (let count = 0; rounds.length < ROUNDS; ) {
      await nextFrame();
      const roundMs = elapsedMs(() => {
        for (let event = 0; event < EVENTS_A_ROUND; event++) {
          // A prime stride visits chats all over the list.
          const index = (++count * 1237) % size;
          // Goes down to a multiple of five and adds 0, 1 or 2, so only the first three of each
          // five chats are used. With 50 chats and a count of 1, the index is 1237 % 50 = 37, and
          // 37 - 2 + 1 gives chat 36.
          raise(index - (index % 5) + (count % 3), count);
        }
      });
      rounds.push(roundMs / EVENTS_A_ROUND);
    }
    // The fastest round is the one least disturbed by other work.
    times.push(Math.min(...rounds));
  }
  list.remove();
  return times;
}

async function timeScrolling(): Promise<Figure[]> {
  const { scroller, remove } = showList(place(), manyEntries(MANY), HEIGHT);
  const frames: number[] = [];
  let mostRows = 0;
  for (let top = 0; top < scroller.scrollHeight; top += SCROLL_STEP_PX) {
    await nextFrame();
    scroller.scrollTop = top;
    // Dispatched by hand so that the list's handler runs inside the measured time; the browser's
    // own scroll event would come later.
    frames.push(elapsedMs(() => scroller.dispatchEvent(new Event('scroll'))));
    mostRows = Math.max(mostRows, scroller.querySelectorAll('li').length);
  }
  remove();
  // Sorted upwards, then read at 99 percent: of 250 frames it takes index 247, which leaves two
  // slower ones out. Without frames the result is NaN.
  const slowFrame = frames.sort((one, other) => one - other)[Math.floor(frames.length * 0.99)] ?? Number.NaN;
  return [
    within('Scrolling 5,000 chats a window a frame, 99 frames of 100', slowFrame, FRAME_MS),
    within('Rows in the page meanwhile', mostRows, 60, 'rows'),
  ];
}

async function timeFirstRows(entries: ChatAttributes[]) {
  const list = showList(place(), [], HEIGHT);
  await painted();
  // Reading `scrollHeight` makes the browser lay out the new rows at once, so that cost is part of
  // the measured time.
  const firstRowsMs = elapsedMs(() => addEntries(list.collection, entries) && list.scroller.scrollHeight);
  return { ...list, firstRowsMs };
}

/** Before any larger sample is made: collecting that is no part of the answer's cost. */
async function timeVeryFirstRows(): Promise<Figure> {
  const { firstRowsMs, remove } = await timeFirstRows(manyEntries(FEW));
  remove();
  return within('The first rows laid out in a page that has never drawn a row', firstRowsMs, 50);
}

async function timeComingAndGoing(): Promise<Figure[]> {
  const chats = channel('chats-channel');
  const [first, cancelling, leaving]: [number[], number[], number[]] = [[], [], []];
  for (let round = 0; round < 5; round++) {
    const entries = manyEntries(MANY);
    const list = await timeFirstRows(entries.slice(0, FEW));
    first.push(list.firstRowsMs);
    // The rest is added outside the timing: only the first 50 count as the first answer.
    addEntries(list.collection, entries.slice(FEW));
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, []);
    // Lets the start of the forward be drawn first, so that its cost does not fall into the
    // cancelling.
    await nextFrame();
    cancelling.push(elapsedMs(() => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_CANCEL)));
    leaving.push(elapsedMs(list.remove));
  }
  return [
    within('The first rows laid out, from their answer', median(first), 50),
    within('Cancelling a forward with 5,000 chats', median(cancelling), 50),
    within('Leaving the section with 5,000 chats', median(leaving), 50),
  ];
}

/** The list with its rows. */
export default async function measureChatList(): Promise<Figure[]> {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna', type: 1 });
  // The awaits run from left to right, which keeps the very first drawing ahead of everything
  // else.
  const comingAndGoing = [await timeVeryFirstRows(), ...(await timeComingAndGoing())];
  // A warm-up whose result is dropped, so that the small list is not timed with code that has not
  // run yet.
  await timeEvents(FEW);
  const [few, many] = [await timeEvents(FEW), await timeEvents(MANY)];
  // Times are matched to names by position, as `Object.keys` and `Object.values` go in the same
  // order. Each event gives two figures: its growth from 50 to 5,000 chats, with a limit of 2, and
  // its plain cost against 2 ms.
  const events = Object.keys(EVENTS).flatMap((event, index) => {
    const value = many[index] ?? Number.NaN;
    const name = `A ${event} in the drawn list of 5,000`;
    return [
      { name: `${name}, against 50`, value, unit: 'ms', against: few[index] ?? 0, limit: 2 },
      within(name, value, 2),
    ];
  });
  return [...events, ...(await timeScrolling()), ...comingAndGoing];
}
