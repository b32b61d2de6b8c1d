/*
 * Opens each floating sample 30 times beside a fixed button and reports the first and the median
 * time, measured against the length of one frame at 60 per second, about 16.7 ms.
 */
import { type Figure, median } from '../../shared/Figure';
import { floatingSamples } from './floatingSamples';

const ROUNDS = 30;
const FRAME_MS = 1000 / 60;

/** Script and layout from the opener's call until the view stands in its place. */
export default async function measureOpening(): Promise<Figure[]> {
  const anchor = document.body.appendChild(document.createElement('button'));
  Object.assign(anchor.style, { position: 'fixed', top: '200px', left: '400px' });
  const figures: Figure[] = [];

  for (const [kind, open] of Object.entries(floatingSamples)) {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      const start = performance.now();
      const view = open(anchor);
      // Reading a rectangle forces the browser to finish pending layout, so that work is counted
      // before the clock stops.
      anchor.getBoundingClientRect();
      times.push(performance.now() - start);
      // The clock has stopped by now; the wait lets a frame begin before the view goes.
      await new Promise(requestAnimationFrame);
      view.remove();
    }
    figures.push(
      { name: `Opening a ${kind}, first time`, value: times[0] ?? 0, unit: 'ms', against: FRAME_MS },
      { name: `Opening a ${kind}, median`, value: median(times), unit: 'ms', against: FRAME_MS },
    );
  }
  anchor.remove();
  return figures;
}
