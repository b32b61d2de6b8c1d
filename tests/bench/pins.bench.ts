/*
 * Measures what pins cost in a long chat: changing to it, reacting in it, opening its drawer and
 * pinning beside a loaded drawer. One app goes through these stages in a fixed order, as each
 * builds on the page that the former left. The changes of chat end in the pinned one, older pages
 * are then loaded into it, and the last drawer opened is the one that gets filled. Costs come from
 * the main thread's clock, the page's own timings and plain counts.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { type Figure, median } from '../../app/shared/Figure';
import { chatRow } from '../support/chats';
import { heldBy, LISTENERS_LIMIT } from '../support/leftBehind';
import { World } from '../support/World';

const FRAME_MS = 1000 / 60;
const [PINNED, PLAIN] = ['2000 messages', '2001 messages'];
/** An opened chat draws its further rows in idle moments. Too short a wait leaves those of one chat to the next. */
const OPENING_MS = 400;

// These four run inside the page.

async function switchTo(name: string): Promise<void> {
  // The former chat's messages would satisfy the selector below at once, so the loop also waits
  // for a different dialog element.
  const before = document.querySelector('.dialog');
  [...document.querySelectorAll<HTMLElement>('.js-chat-name')].find((row) => row.textContent === name)?.click();
  // The name is written out because a function sent to the page can't reach this module's
  // `PINNED`. That chat counts as open only once its banner is there too.
  const last = name === '2000 messages' ? '.dialog:has(.pinned-banner) li.message' : '.dialog li.message';
  while (document.querySelector('.dialog') === before || !document.querySelector(last)) {
    await new Promise(requestAnimationFrame);
  }
  // A timeout set after a frame callback runs once that frame is painted, so the painting falls
  // within the cost.
  await new Promise((painted) => setTimeout(painted));
}

/** From the list's answer to the frame after its rows. */
async function openDrawer(): Promise<number> {
  // Without this, the search below could find the request of an earlier opening and count from its
  // answer.
  performance.clearResourceTimings();
  document.querySelector<HTMLElement>('.pinned-banner > :last-child')?.click();
  while (!document.querySelector('.pinned-drawer .message__message-text')) await new Promise(requestAnimationFrame);
  await new Promise((painted) => setTimeout(painted));
  const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  return performance.now() - (requests.find(({ name }) => name.includes('/pinned/'))?.responseEnd ?? Number.NaN);
}

async function loadOlderPages(count: number): Promise<void> {
  const list = document.querySelector('.dialog-chat') as HTMLElement;
  for (let page = 0; page < count; page++) {
    const height = list.scrollHeight;
    // A page counts as loaded once the list has grown by 500 px. The scroll to the top is repeated
    // in every frame, as rows added above can move the position away from it.
    while (list.scrollHeight < height + 500) {
      list.scrollTop = 0;
      await new Promise(requestAnimationFrame);
    }
  }
  list.scrollTop = list.scrollHeight;
}

async function countDroppedFrames(): Promise<number> {
  const start = await new Promise(requestAnimationFrame);
  let [frames, now] = [0, start];
  for (; now - start < 1200; frames++) now = await new Promise(requestAnimationFrame);
  // At 60 frames a second, 1210 ms have room for 72.6 frames, rounded to 73. If 70 callbacks came
  // in that time, 3 were dropped.
  return Math.round(((now - start) * 60) / 1000) - frames;
}

export default function measurePins(): Promise<Figure[]> {
  return World.during(async (world) => {
    const { knobs, accounts, state } = world.server;
    const ben = accounts[1].id;
    const roomID = knobs.addLongChat(2000);
    knobs.addLongChat(2001);
    const sql = 'SELECT id FROM messages WHERE roomID = ? ORDER BY id DESC';
    const ids = state.store.all<{ id: string }>(sql, roomID).map(({ id }) => id);
    // Takes indexes 0, 4, 8 and so on, which makes 500 pins of 2000 messages. Indexes such as 1
    // and 5 stay free for the pins measured at the end.
    knobs.pin(
      ben,
      ids.filter((_, index) => index % 4 === 0),
    );

    const app = await (await world.launch()).signIn(accounts[0]);
    const { page } = app;
    await chatRow(app, PINNED).waitFor();
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');
    const metric = async (wanted: string) =>
      (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;

    /** The main thread's own time in milliseconds, which other programs' load disturbs least. */
    async function costOf(work: () => unknown, settlingMs = 100): Promise<number> {
      const before = await metric('ThreadTime');
      await work();
      await pause(settlingMs);
      // `ThreadTime` is in seconds. The pause before this reading lets work that the action only
      // set off count as well.
      return ((await metric('ThreadTime')) - before) * 1000;
    }
    async function medianOf(measure: (round: number) => Promise<number>, rounds = 7): Promise<number> {
      const values = [];
      for (let round = 0; round < rounds; round++) values.push(await measure(round));
      return median(values);
    }

    const [withPins, without, listenerCounts] = [[], [], []] as [number[], number[], number[]];
    for (let round = 0; round < 50; round++) {
      // The plain chat comes first, so every call really changes the chat and each round ends in
      // the pinned one.
      without.push(await costOf(() => page.evaluate(switchTo, PLAIN), OPENING_MS));
      withPins.push(await costOf(() => page.evaluate(switchTo, PINNED), OPENING_MS));
      // Each round changes the chat twice: 4 changes are done after round 1, and 100 after round
      // 49.
      if (round === 1 || round === 49) listenerCounts.push((await heldBy(page)).listeners);
    }

    await page.evaluate(loadOlderPages, 19);
    // Drawing the far end of the list, and collecting what the paging has left, is no reaction's work.
    await pause(1000);
    await session.send('HeapProfiler.collectGarbage');
    // The last argument alternates between true and false, so no round repeats the call before it.
    const reaction = await medianOf((round) => costOf(() => knobs.react(ben, ids[0] ?? '', '👍', round % 2 === 0)));
    // Not awaited here, since the frames have to be counted while the reactions below arrive.
    const dropped = page.evaluate(countDroppedFrames);
    for (let event = 0; event < 200; event++) {
      // The first hundred events pass true for a hundred messages, the second hundred pass false
      // for the same ones: event 137 goes to index 37. The pauses add up to at least 800 ms of the
      // 1200 ms watched.
      knobs.react(ben, ids[event % 100] ?? '', '🔥', event < 100);
      await pause(4);
    }
    const droppedFrames = await dropped;

    const opening = await medianOf(async () => {
      // Changing away and back gives a new dialog for each opening. The drawer of the last round
      // stays open for the steps below.
      for (const name of [PLAIN, PINNED]) await page.evaluate(switchTo, name);
      return page.evaluate(openDrawer);
    });
    const drawerList = page.locator('#message-list');
    // Keeps scrolling to the top until the server has recorded a request for page 25 of this room,
    // so the loading is judged by what was asked for and not by the rows shown.
    while (
      !world.server.record.requests.some(({ path, search }) => path.endsWith(roomID) && search.includes('page=25'))
    ) {
      await drawerList.evaluate((list) => list.scrollTo({ top: 0 }));
      await pause(200);
    }
    await pause(1000);
    await drawerList.evaluate((list) => list.scrollTo({ top: list.scrollHeight }));
    await pause(2000);
    // The first ones also pay for code that has not run yet, which is the same with few pins.
    const pinning = await medianOf((round) => costOf(() => knobs.pin(ben, [ids[round * 4 + 1] ?? ''])), 15);
    // Counts the rows present in the document, however many the drawer has loaded.
    const rows = await drawerList.locator('[data-index]').count();

    const figure = (name: string, value: number, against: number, unit = 'ms', limit = 1) => ({
      name,
      value,
      unit,
      against,
      limit,
    });
    return [
      figure('Opening a chat with 500 pins, against one without', median(withPins), median(without), 'ms', 1.1),
      figure(
        'Listeners after 100 changes of chat, against 4',
        listenerCounts[1] ?? 0,
        listenerCounts[0] ?? 0,
        'listeners',
        LISTENERS_LIMIT,
      ),
      figure('A reaction with 1,000 messages loaded, against a frame', reaction, FRAME_MS),
      figure('Frames dropped by 200 reactions in a second, against 2', droppedFrames, 2, 'frames'),
      figure('The drawer of 500 pins after its answer, against 100 ms', opening, 100),
      figure('Rows in the drawer with 500 loaded, against 60', rows, 60, 'rows'),
      figure('A pin with 500 loaded, its request included, against a frame', pinning, FRAME_MS),
    ];
  });
}
