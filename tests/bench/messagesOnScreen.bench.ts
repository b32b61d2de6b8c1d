/*
 * Measures how chats behave on screen as they grow: switching between a short and a very long one,
 * loading older pages, receiving live messages, scrolling, and what 1,000 switches leave in
 * memory. The same costs are taken twice, with a few pages loaded and with about 10,000 messages,
 * and compared. The order matters, since all steps share one page: the switches end in the long
 * chat, whose loaded messages then pile up until the last switch leaves it.
 */
import type { CDPSession, Page } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import { chatRow } from '../support/chats';
import { dataInHeapMb } from '../support/heapMb';
import { messageRow } from '../support/history';
import { heldBy, LISTENERS_LIMIT } from '../support/leftBehind';
import { switchTo } from '../support/switchTo';
import { World } from '../support/World';

const FRAME_MS = 1000 / 60;
const PAGE_SIZE = 51;
const [SHORT, LONG] = ['60 messages', '100000 messages'];

/**
 * Runs inside the page, so it uses nothing from this file. It jumps to the top and waits until the
 * position is no longer 0, the sign that older messages have been put in above. The count must not
 * exceed the pages the chat still has, for at its beginning the wait would not end.
 */
async function loadOlderPages(count: number): Promise<void> {
  const list = document.querySelector('.dialog-chat') as HTMLElement;
  for (let page = 0; page < count; page++) {
    list.scrollTop = 0;
    while (list.scrollTop === 0) await new Promise(requestAnimationFrame);
  }
}

/** The main thread's time for each frame of a brisk scroll downwards. */
async function scrollFrames(): Promise<number[]> {
  const list = document.querySelector('.dialog-chat') as HTMLElement;
  const times = [];
  for (let frame = 0; frame < 600; frame++) {
    await new Promise(requestAnimationFrame);
    const start = performance.now();
    list.scrollTop += 80;
    // Sent by hand, so that the listeners run at once, within the measured time; the browser's own
    // event would come only with a later frame.
    list.dispatchEvent(new Event('scroll'));
    // A timer's task runs after the work already under way, so what the scroll has set off on the
    // thread is included.
    await new Promise((painted) => setTimeout(painted));
    times.push(performance.now() - start);
  }
  // Sorted upwards, so that a percentile can be read by its index.
  return times.sort((one, other) => one - other);
}

/**
 * Gives NaN for a name that is not among the metrics, so that a missing one shows in the figure
 * instead of passing for 0.
 */
async function metric(session: CDPSession, wanted: string): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;
}

/**
 * Each round ends in the long chat, so every later switch to the short one leaves the long one,
 * and the other way round.
 */
async function switchBackAndForth(page: Page, rounds: number) {
  const [short, long] = [[], []] as [Switch[], Switch[]];
  for (let round = 0; round < rounds; round++) {
    short.push(await page.evaluate(switchTo, SHORT));
    long.push(await page.evaluate(switchTo, LONG));
  }
  return { short, long };
}

type Switch = Awaited<ReturnType<typeof switchTo>>;

export default function measureDialog(): Promise<Figure[]> {
  return World.during(async (world) => {
    const { knobs, accounts } = world.server;
    // Both chats exist before the app starts. Only the long one's id is kept, since the live
    // messages are written there.
    knobs.addLongChat(60);
    const roomID = knobs.addLongChat();
    const app = await (await world.launch()).signIn(accounts[0]);
    const { page } = app;
    await chatRow(app, LONG).waitFor();
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');

    /** The processor's time, which other programs' load disturbs least. */
    async function costOf(work: () => Promise<unknown>): Promise<number> {
      // ThreadTime is a running total in seconds; the difference times 1000 gives ms. Of the seven
      // rounds the fourth in size is the result, so single outliers do not matter.
      const costs = [];
      for (let round = 0; round < 7; round++) {
        const before = await metric(session, 'ThreadTime');
        await work();
        costs.push(((await metric(session, 'ThreadTime')) - before) * 1000);
      }
      return median(costs);
    }
    // Kept across both calls of costs: the first writes Live 1 to Live 7, the second Live 8 to
    // Live 14. Were it to begin anew, the wait would find an old message and end at once.
    let written = 0;
    async function costs() {
      const olderPage = await costOf(() => page.evaluate(loadOlderPages, 1));
      // The older pages have left the list at its top. A live message appears at the bottom, so
      // the list returns there first, and the button's vanishing tells that it has arrived.
      await page.locator('.js-scroll-down-btn').click();
      await page.locator('.js-scroll-down-btn').waitFor({ state: 'hidden' });
      const live = await costOf(() => {
        knobs.write(accounts[1].id, roomID, `Live ${++written}.`);
        return messageRow(app, `Live ${written}.`).waitFor();
      });
      return { olderPage, live };
    }
    const leftovers = async () => ({ ...(await heldBy(page)), dataMb: await dataInHeapMb(session) });

    // A round is two switches: 25 rounds make the 50 of the early reading, and 475 more bring the
    // late one to 1,000.
    const { short, long } = await switchBackAndForth(page, 25);
    const early = await leftovers();
    await switchBackAndForth(page, 475);
    const late = await leftovers();

    const few = await costs();
    // 10,000 / 51 rounds up to 197 pages. The chat's first page and the seven that costs has just
    // loaded are taken off, which leaves 189 to load; 197 pages make 10,047 messages.
    await page.evaluate(loadOlderPages, Math.ceil(10_000 / PAGE_SIZE) - 8);
    // Begins near the top, where the loading has ended, and moves down by 600 times 80 pixels. It
    // has to come before the next costs, which go to the bottom.
    const frames = await page.evaluate(scrollFrames);
    const many = await costs();
    const leaving = await page.evaluate(switchTo, SHORT);

    const shown = (switches: Switch[]) => median(switches.map(({ shownMs }) => shownMs));
    // The time a switch spent waiting for the server is taken off, which leaves the app's own
    // part.
    const own = median(short.map(({ shownMs, waitedMs }) => shownMs - waitedMs));
    const figure = (name: string, value: number, against: number, limit?: number, unit = 'ms'): Figure => ({
      name,
      value,
      unit,
      against,
      limit,
    });
    // The 95 % figure reads index 570 of the 600 sorted frames, so 29 frames may be slower than
    // it. The memory and listener figures set the late reading against the early one, when the
    // caches of both chats were already filled.
    return [
      figure('A chat switch without its round trip, against 4 frames', own, 4 * FRAME_MS, 1),
      figure('A switch to 100,000 messages, against 60', shown(long), shown(short), 1.2),
      figure(
        'A switch away from 10,000 loaded messages, against 4 frames',
        leaving.shownMs - leaving.waitedMs,
        4 * FRAME_MS,
        1,
      ),
      figure(
        '95 % of scroll frames with 10,000 loaded, against a frame',
        frames[Math.floor(frames.length * 0.95)] ?? 0,
        FRAME_MS,
        1,
      ),
      figure('An older page on screen with 10,000 loaded, against a few pages', many.olderPage, few.olderPage, 1.5),
      figure('A live message on screen with 10,000 loaded, against a few pages', many.live, few.live, 1.5),
      figure('Heap after 1,000 chat switches, against 50', late.heapMb, early.heapMb, undefined, 'MB'),
      figure('The same without compiled code', late.dataMb, early.dataMb, 1.1, 'MB'),
      figure(
        'Listeners after 1,000 chat switches, against 50',
        late.listeners,
        early.listeners,
        LISTENERS_LIMIT,
        'listeners',
      ),
    ];
  });
}
