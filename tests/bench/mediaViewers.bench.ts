/*
 * Measures how quickly the media viewer opens from a chat, how quickly it steps to the next photo,
 * and what the viewers leave behind. The times are taken inside the page, from the click to the
 * finished layout, so the test driver's own messages do not count. Each step is set beside a bare
 * loading of the same picture in the same round, which keeps the load of the machine alike for
 * both.
 */
import type { Locator } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import { leftBehind } from '../support/leftBehind';
import { World } from '../support/World';

const FRAME_MS = 1000 / 60;
const ROUNDS = 21;

/** From a click until what it leads to is in the page and laid out. A picture also has to be decoded. */
function timeClick(target: Locator, awaited: string): Promise<number> {
  return target.evaluate(async (element: HTMLElement, selector) => {
    // A step to the next photo ends with an element that matches the same selector as the present
    // one. Remembering the present one keeps it from being taken for the result.
    const earlier = document.querySelector(selector);
    const appeared = new Promise<Element>((resolve) => {
      const observer = new MutationObserver(() => {
        const found = document.querySelector(selector);
        if (!found || found === earlier) return;
        observer.disconnect();
        resolve(found);
      });
      // Observes before the click, so that nothing inserted during the click is missed. Only added
      // and removed nodes wake the observer; a mere change of attributes does not.
      observer.observe(document.body, { childList: true, subtree: true });
    });
    const start = performance.now();
    element.click();
    const shown = await appeared;
    if (shown instanceof HTMLImageElement) await shown.decode();
    // Asking for the box forces the pending layout, which thereby falls within the measured time.
    shown.getBoundingClientRect();
    return performance.now() - start;
  }, awaited);
}

/**
 * Times the least that showing this picture can cost: loading and decoding it, with no viewer
 * around it. The random query makes each address new, so the cache cannot answer.
 */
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
    // Two photos, so that the viewer opened from the first has a next one to step to.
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
    // The pointer already rests on the photo at the first click, as a person's would.
    await photo.hover();
    for (let round = 0; round < ROUNDS; round++) {
      openings.push(await timeClick(photo, '.media-view'));
      // The frame can appear before its picture. Without this wait, the step below could find no
      // earlier picture and take the first photo for the next one.
      await page.locator('.media-gallery__image').waitFor();
      steps.push(await timeClick(anna.button('Next photo'), '.media-gallery__image'));
      barePictures.push(await timeBarePicture(page.locator('.media-gallery__image')));
      await close();
    }

    // Each run opens and closes both kinds of viewer and ends in the chat, ready for the next run.
    const left = await leftBehind(page, 'each viewer', async () => {
      await timeClick(photo, '.media-gallery__image');
      await close();
      await timeClick(video, 'media-control-bar');
      await close();
    });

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
      ...left,
    ];
  });
}
