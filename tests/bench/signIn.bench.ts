/*
 * Measures how soon the chats appear after a click on "Sign in", and after a reload with the
 * session then stored. Each round launches a new app and times both, in that order, as the reload
 * relies on the sign-in. Marks set inside the page give the moments, and the page's record of
 * requests gives the yardstick: the time spent waiting for answers, or the end of the last one.
 */
import type { Page } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import { World } from '../support/World';

const ROUNDS = 5;

interface Timing {
  shownMs: number;
  /** Start and end of each request, by the page's own clock. */
  requests: [number, number][];
}

/** Marks the last click and the first frame of the signed-in layout. Runs inside the page. */
function markMoments(): void {
  // Listening in the capture phase sets the mark before the button's own handlers run, so their
  // work counts.
  addEventListener('click', () => performance.mark('clicked'), true);
  // The document itself is observed, as it exists even before the page has any elements. The first
  // `nav` ends the watch, so `shown` is marked once.
  new MutationObserver((_changes, observer) => {
    if (!document.querySelector('nav')) return;
    observer.disconnect();
    requestAnimationFrame(() => setTimeout(() => performance.mark('shown')));
  }).observe(document, { childList: true, subtree: true });
}

/** Times count from the click, or from the request for the document when there was none. */
async function readTiming(page: Page, server: string): Promise<Timing> {
  await page.waitForFunction(() => performance.getEntriesByName('shown').length > 0);
  return page.evaluate((address) => {
    // A reload starts a new document without marks, so times then count from 0, the page's own
    // time origin.
    const from = performance.getEntriesByName('clicked').at(-1)?.startTime ?? 0;
    const shownMs = (performance.getEntriesByName('shown')[0]?.startTime ?? Number.NaN) - from;
    // Keeps only requests that began after the starting point and ended before the chats were
    // shown, since others can't have held them up.
    const requests = performance
      .getEntriesByType('resource')
      .filter(({ name }) => name.startsWith(address) && /\/(signin|info|feature)(\?|$)/.test(name))
      .map(({ startTime, duration }): [number, number] => [startTime - from, startTime + duration - from])
      .filter(([start, end]) => start >= 0 && end <= shownMs);
    return { shownMs, requests };
  }, server);
}

/** Requests that run side by side count once. */
function waitingMs({ requests }: Timing): number {
  let total = 0;
  let coveredUntil = 0;
  for (const [start, end] of requests) {
    // Adds only the part that no earlier request has covered: 0 to 100, 50 to 120 and 200 to 230
    // give 100 + 20 + 30 = 150. This needs the requests in order of their start, as the browser
    // lists them.
    total += Math.max(0, end - Math.max(start, coveredUntil));
    coveredUntil = Math.max(coveredUntil, end);
  }
  return total;
}

function lastAnswerMs({ requests }: Timing): number {
  return Math.max(...requests.map(([, end]) => end));
}

export default function measureSignIn(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    const signIns: Timing[] = [];
    const starts: Timing[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      const app = await launch();
      await app.button('Sign in').waitFor();
      // Has to run before the click, which would otherwise go unmarked.
      await app.page.evaluate(markMoments);
      await app.submitSignIn(server.accounts[0]);
      signIns.push(await readTiming(app.page, server.address));

      // What `evaluate` installed is lost with the document, whereas an init script runs in the
      // reloaded one before the page's own scripts.
      await app.page.addInitScript(markMoments);
      await app.page.reload();
      starts.push(await readTiming(app.page, server.address));
      await app.quit();
    }

    const figure = (name: string, timings: Timing[], baseLine: (timing: Timing) => number): Figure => ({
      name,
      value: median(timings.map(({ shownMs }) => shownMs)),
      unit: 'ms',
      against: median(timings.map(baseLine)),
    });
    return [
      figure('from the click on "Sign in" to the chats, against its round trips', signIns, waitingMs),
      figure('page load with a stored session, against the end of its start-up requests', starts, lastAnswerMs),
    ];
  });
}
