/*
 * Measures how long a list of 500 messages takes to open, how long one more message takes, and how
 * many rows then stand in the page. Each round mounts a fresh root, draws twice into it and
 * removes it again; the medians over the rounds become the figures, so a single slow round does
 * not decide them.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import _ from 'underscore';
import { type Figure, median } from '../../../shared/Figure';
import { queryClient } from '../../connection/query';
import { type LocalMessage, transformMessageToLocalTypes } from '../../records/messages';
import { messageAt, quoting, saying } from '../../records/messages/messages.fixture';
import { SampleList } from './list.fixture';

const ROUNDS = 9;
const FRAME_MS = 1000 / 60;
const TEXT = saying('The checkout is on the test stand now, see example.com/basket');

/**
 * Each fifth message quotes another, 100 of the 500. For the rest the condition is false, and
 * spreading false adds nothing.
 */
const messageNumber = (index: number) =>
  transformMessageToLocalTypes(
    messageAt(index * 10, { ...TEXT, ...(index % 5 === 0 && quoting(messageAt(-1, TEXT))) }),
  );

const frame = () => new Promise(requestAnimationFrame);

async function measureRound(messages: LocalMessage[]) {
  const place = document.body.appendChild(document.createElement('div'));
  place.style.cssText = 'position: fixed; inset: 0';
  const root = createRoot(place);
  const draw = async (shown: LocalMessage[]) => {
    const start = performance.now();
    // Without flushSync, render would just schedule the work, and the clock would stop before it
    // was done.
    flushSync(() =>
      root.render(
        <QueryClientProvider client={queryClient}>
          <SampleList messages={shown} height={800} />
        </QueryClientProvider>,
      ),
    );
    // Asking for the size forces the browser to lay out the page, so that layout falls within the
    // measured time.
    place.getBoundingClientRect();
    const ms = performance.now() - start;
    // The clock has stopped. These frames let later work of the list settle, so it does not count
    // towards the next drawing.
    for (const _each of _.range(4)) await frame();
    return ms;
  };

  const open = await draw(messages);
  // Same root, so React updates the open list. The new message has index 500 and therefore a
  // quote.
  const pin = await draw([...messages, messageNumber(messages.length)]);
  place.querySelector('#message-list')?.scrollBy(0, -10_000);
  for (const _each of _.range(4)) await frame();
  const rows = place.querySelectorAll('[data-index]').length;
  root.unmount();
  place.remove();
  return { open, pin, rows };
}

export default async function measureList(): Promise<Figure[]> {
  const messages = _.times(500, messageNumber);
  const rounds: Awaited<ReturnType<typeof measureRound>>[] = [];
  for (const _each of _.range(ROUNDS)) rounds.push(await measureRound(messages));
  const [open = 0, pin = 0, rows = 0] = (['open', 'pin', 'rows'] as const).map((name) =>
    median(rounds.map((round) => round[name])),
  );
  return [
    { name: 'Opening a list of 500, against 100 ms', value: open, unit: 'ms', against: 100, limit: 1 },
    { name: 'One more message in it, against a frame', value: pin, unit: 'ms', against: FRAME_MS, limit: 1 },
    { name: 'Its rows in the page, against 60', value: rows, unit: 'rows', against: 60, limit: 1 },
  ];
}
