import type { Locator } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import { World } from '../support/World';

const FRAME_MS = 1000 / 60;
const ROUNDS = 21;
const OPENINGS = 50;
const HEAP_BOUND_MB = 5;

/** From a click until what it leads to is in the page and laid out. A picture also has to be decoded. */
function timeClick(target: Locator, awaited: string): Promise<number> {
  return target.evaluate(async (element: HTMLElement, selector) => {
    const earlier = document.querySelector(selector);
    const appeared = new Promise<Element>((resolve) => {
      const observer = new MutationObserver(() => {
        const found = document.querySelector(selector);
        if (!found || found === earlier) return;
        observer.disconnect();
        resolve(found);
      });
      observer.observe(document.body, { childList: true, subtree: true });
    });
    const start = performance.now();
    element.click();
    const shown = await appeared;
    if (shown instanceof HTMLImageElement) await shown.decode();
    shown.getBoundingClientRect();
    return performance.now() - start;
  }, awaited);
}

function timeBarePicture(shown: Locator): Promise<number> {
  return shown.evaluate(async ({ src }: HTMLImageElement) => {
    const start = performance.now();
    await Object.assign(new Image(), { src: `${src}?${Math.random()}` }).decode();
    return performance.now() - start;
  });
}

export default function measureViewers(): Promise<Figure[]> {
  return World.during(async ({ server, launch }) => {
    const [account, partner] = server.accounts;
    const { roomID } = server.knobs.write(partner.id, account.id, 'Look');
    for (const kind of ['tinyPhoto', 'photo', 'video'] as const) server.knobs.sendSample(partner.id, roomID, kind);
    const anna = await (await launch()).signIn(account);
    await openChat(anna, partner.name);
    const { page } = anna;
    const [photo, video] = ['Photo', 'Video'].map((name) => historyOf(anna).getByRole('link', { name }).first()) as [
      Locator,
      Locator,
    ];
    const close = () => page.keyboard.press('Escape');

    const openings = [];
    const steps = [];
    const barePictures = [];
    await photo.hover();
    for (let round = 0; round < ROUNDS; round++) {
      openings.push(await timeClick(photo, '.media-view'));
      await page.locator('.media-gallery__image').waitFor();
      steps.push(await timeClick(anna.button('Next photo'), '.media-gallery__image'));
      barePictures.push(await timeBarePicture(page.locator('.media-gallery__image')));
      await close();
    }

    const devtools = await page.context().newCDPSession(page);
    async function openBoth(times: number) {
      for (let count = 0; count < times; count++) {
        await timeClick(photo, '.media-gallery__image');
        await close();
        await timeClick(video, 'media-control-bar');
        await close();
      }
      await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 3000)));
      for (let pass = 0; pass < 3; pass++) await devtools.send('HeapProfiler.collectGarbage');
      const { usedSize } = await devtools.send('Runtime.getHeapUsage');
      return { ...(await devtools.send('Memory.getDOMCounters')), heapMb: usedSize / 2 ** 20 };
    }
    const before = await openBoth(3);
    const after = await openBoth(OPENINGS);
    const afterwards = `after ${OPENINGS} openings of each viewer`;

    return [
      {
        name: "From a click on a photo to the viewer's frame",
        value: median(openings),
        unit: 'ms',
        against: FRAME_MS,
        limit: 1,
      },
      {
        name: 'A step to a prefetched photo, against a bare picture and one frame',
        value: median(steps),
        unit: 'ms',
        against: median(barePictures) + FRAME_MS,
        limit: 1,
      },
      {
        name: `Listeners ${afterwards}`,
        value: after.jsEventListeners,
        unit: 'listeners',
        against: before.jsEventListeners,
        limit: 1,
      },
      {
        name: `Nodes, media elements among them, ${afterwards}`,
        value: after.nodes,
        unit: 'nodes',
        against: before.nodes,
        limit: 1,
      },
      {
        name: `Growth of the heap ${afterwards}`,
        value: after.heapMb - before.heapMb,
        unit: 'MB',
        against: HEAP_BOUND_MB,
        limit: 1,
      },
    ];
  });
}
