/*
 * Measures how long a page of message rows takes to draw and to receive its read marks, and
 * whether many other living rows slow that down. `measureBeside` takes the median of several
 * rounds for a given number of other rows. `measureRows` runs it beside 100 and beside 10,000 and
 * sets the results against a frame budget and against each other.
 */
import _ from 'underscore';
import { type Figure, median } from '../../shared/Figure';
import { messageAt, quoting, saying } from '../records/messages/messages.fixture';
import { OWN, Rows } from './messages.fixture';

const ROUNDS = 11;
const PAGE = 51;
/**
 * About 16.7 ms, so the budget of four frames comes to about 66.7 ms.
 */
const FRAME_MS = 1000 / 60;
const TEXT = saying('The checkout is on the test stand now, see example.com/basket');

/**
 * Every fifth record quotes another: of 51, minutes 0, 5 and so on to 50, which makes 11. For the
 * rest the condition is false, and spreading false adds nothing.
 */
const records = (count: number) =>
  _.times(count, (minute) =>
    messageAt(minute, { ...OWN, ...TEXT, ...(minute % 5 === 0 && quoting(messageAt(-1, TEXT))) }),
  );

function time(work: () => unknown): number {
  const start = performance.now();
  work();
  // Reading the geometry forces the browser to lay out at once. Otherwise that work would fall
  // after the clock has stopped.
  document.body.getBoundingClientRect();
  return performance.now() - start;
}

/** Milliseconds for a page of rows and for their read marks, with their layout, beside so many other living rows. */
function measureBeside(others: number) {
  const place = document.body.appendChild(document.createElement('div'));
  // The other rows stay in a detached element, so they add no layout of their own, but they share
  // the chat with the measured page.
  const farRows = new Rows(document.createElement('div'));
  for (const record of records(others)) farRows.show(record);

  const rounds = _.times(ROUNDS, () => {
    const rows = new Rows(place, farRows.chat);
    const [first = {}, ...rest] = records(PAGE);
    const draw = time(() => rows.show(first, ...rest));
    // The models are new in each round. On reused ones the same count would be no change, and
    // Backbone would fire nothing.
    const mark = time(() => rows.views.map(({ model }) => model.set({ seenByCount: 1 })));
    rows.clear();
    return { draw, mark };
  });
  farRows.clear();
  farRows.chat.release();
  place.remove();
  return { draw: median(_.pluck(rounds, 'draw')), mark: median(_.pluck(rounds, 'mark')) };
}

export default async function measureRows(): Promise<Figure[]> {
  // A warm-up whose result is dropped, so that first-run costs do not burden the smaller
  // measurement and flatter the comparison.
  measureBeside(100);
  const [few, many] = [measureBeside(100), measureBeside(10_000)];
  return [
    { name: 'A page of bubbles, against 4 frames', value: few.draw, unit: 'ms', against: 4 * FRAME_MS, limit: 1 },
    {
      name: 'A page of bubbles beside 10,000, against 100',
      value: many.draw,
      unit: 'ms',
      against: few.draw,
      limit: 1.5,
    },
    { name: 'Read marks on a page, against drawing it', value: few.mark, unit: 'ms', against: few.draw },
  ];
}
