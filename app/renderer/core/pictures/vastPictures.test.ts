import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { blankPicture } from '../../../shared/testing/blankPicture';
import { disguisedPicture } from '../../../shared/testing/disguisedPicture';
import { movingPicture } from '../../../shared/testing/movingPicture';
import { slowPicture } from '../../../shared/testing/slowPicture';
import { stageEachTest } from '../../testing';
import { loseVastPictures } from '.';

const stage = stageEachTest();
beforeEach(() => stage.onClose(loseVastPictures()));

const addressOf = (width: number, height: number) =>
  URL.createObjectURL(new Blob([blankPicture(width, height)], { type: 'image/gif' }));

/** Without a size in the page, so that nothing is painted. */
const pictureOf = (width: number, height: number) => Object.assign(new Image(0, 0), { src: addressOf(width, height) });

const outcomeOf = (picture: HTMLImageElement) =>
  new Promise<string>((resolve) => {
    picture.onload = () => resolve('seen');
    picture.onerror = () => resolve('lost');
  });

const isHidden = (picture: HTMLImageElement) => getComputedStyle(picture).visibility === 'hidden';

test.each([
  [8000, 'seen'],
  [8001, 'lost'],
])(
  'a picture of %i x 8000 pixels is %s: as a new one, after another, and after it has loaded elsewhere',
  async (width, outcome) => {
    const first = stage.page.appendChild(pictureOf(width, 8000));
    const firstOutcome = outcomeOf(first);
    await Promise.resolve();
    expect(isHidden(first)).toBe(true);
    expect(await firstOutcome).toBe(outcome);
    await expect.poll(() => isHidden(first)).toBe(false);

    const next = stage.page.appendChild(pictureOf(5, 5));
    await outcomeOf(next);
    next.src = addressOf(width, 8000);
    const nextOutcome = outcomeOf(next);
    await Promise.resolve();
    // In each frame behind those who decide in it what is painted.
    for (let frame = 0; frame < 20; frame++) {
      await new Promise(requestAnimationFrame);
      expect(next.complete && next.naturalWidth > 8000 && !isHidden(next)).toBe(false);
    }
    expect(await nextOutcome).toBe(outcome);

    const elsewhere = pictureOf(width, 8000);
    expect(await outcomeOf(elsewhere)).toBe('seen');
    stage.page.append(elsewhere);
    await expect.poll(() => elsewhere.naturalWidth).toBe(outcome === 'seen' ? width : 0);
  },
);

test('no frame is without a picture that is drawn anew, or that another one follows', async () => {
  const markup = `<img src="${addressOf(5, 5)}">`;
  const shown = () => stage.page.querySelector('img') as HTMLImageElement;
  stage.page.innerHTML = markup;
  await outcomeOf(shown());
  const gaps: number[] = [];
  for (let frame = 0; frame < 20; frame++) {
    if (frame % 2) shown().src = addressOf(5 + frame, 5);
    else stage.page.innerHTML = markup;
    await new Promise(requestAnimationFrame);
    if (isHidden(shown())) gaps.push(frame);
  }
  expect(gaps).toEqual([]);
});

const nextFrame = () => new Promise(requestAnimationFrame);

test('no frame waits for a picture that takes seconds to decode, also when another one has filled the memory for them', async () => {
  const vast = stage.page.appendChild(pictureOf(8000, 8000));
  await outcomeOf(vast);
  while (isHidden(vast)) await nextFrame();
  const content = new Blob([slowPicture(2000, 3000)], { type: 'image/jpeg' });
  const picture = Object.assign(new Image(80, 80), { src: URL.createObjectURL(content) });
  const start = performance.now();
  stage.page.append(picture);
  await outcomeOf(picture);
  let longestMs = 0;
  while (isHidden(picture)) {
    const before = performance.now();
    await nextFrame();
    longestMs = Math.max(longestMs, performance.now() - before);
  }
  const decodingMs = performance.now() - start;
  expect(decodingMs).toBeGreaterThan(500);
  expect(longestMs).toBeLessThan(decodingMs / 2);
});

test('no frame waits for a slow picture that claims to be a small one', async () => {
  const content = new Blob([disguisedPicture(slowPicture(2000, 6000), 2000, 200)], { type: 'image/jpeg' });
  const start = performance.now();
  // It refuses the outcome, but only once it has all layers.
  await createImageBitmap(content).catch(() => {});
  const decodingMs = performance.now() - start;
  const picture = Object.assign(new Image(80, 80), { src: URL.createObjectURL(content) });
  const text = document.createElement('p');
  stage.page.append(text, picture);
  await outcomeOf(picture);
  expect(picture.naturalWidth).toBe(200);
  let longestMs = 0;
  for (const shown = performance.now(); performance.now() - shown < decodingMs; ) {
    const before = performance.now();
    // Without a change no frame is painted.
    text.textContent = String(before);
    await nextFrame();
    longestMs = Math.max(longestMs, performance.now() - before);
  }
  expect(longestMs).toBeLessThan(decodingMs / 2);
});

test('a picture that takes seconds to decode is lost also when the window is hidden and shown meanwhile', async () => {
  const content = new Blob([slowPicture(2000, 30_000)], { type: 'image/jpeg' });
  const picture = Object.assign(new Image(0, 0), { src: URL.createObjectURL(content) });
  stage.page.append(picture);
  await outcomeOf(picture);
  const change = setInterval(() => document.dispatchEvent(new Event('visibilitychange')), 300);
  onTestFinished(() => clearInterval(change));
  while (isHidden(picture) && picture.naturalWidth) await nextFrame();
  expect(picture.naturalWidth).toBe(0);
});

test('a picture that waits for a page that has not been in sight yet is seen once it is', async () => {
  let showPage = () => {};
  const isInSight = new Promise<void>((resolve) => {
    showPage = resolve;
  });
  const { decode } = HTMLImageElement.prototype;
  const engine = vi.spyOn(HTMLImageElement.prototype, 'decode').mockImplementation(async function (
    this: HTMLImageElement,
  ) {
    await isInSight;
    return decode.call(this);
  });
  onTestFinished(() => engine.mockRestore());
  const isAway = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  onTestFinished(() => isAway.mockRestore());
  const picture = stage.page.appendChild(pictureOf(500, 500));
  await expect.poll(() => engine.mock.calls.length).toBe(1);
  const anHourLater = performance.now() + 3_600_000;
  const clock = vi.spyOn(performance, 'now').mockReturnValue(anHourLater);
  onTestFinished(() => clock.mockRestore());
  showPage();
  await expect.poll(() => isHidden(picture)).toBe(false);
  expect(picture.naturalWidth).toBe(500);
});

test('a picture that takes seconds to decode is lost also when it follows another one for which room is being made', async () => {
  const vast = stage.page.appendChild(pictureOf(8000, 7999));
  await outcomeOf(vast);
  while (isHidden(vast)) await nextFrame();
  const picture = stage.page.appendChild(pictureOf(2000, 2000));
  await outcomeOf(picture);
  const content = new Blob([slowPicture(2000, 30_000)], { type: 'image/jpeg' });
  picture.src = URL.createObjectURL(content);
  expect(await outcomeOf(picture)).toBe('seen');
  expect(await outcomeOf(picture)).toBe('lost');
});

/** A machine on which the engine never has room for a large picture. */
function haveLittleMemory(): void {
  Object.defineProperty(navigator, 'deviceMemory', { value: 4, configurable: true });
  onTestFinished(() => void Reflect.deleteProperty(navigator, 'deviceMemory'));
}

test('where the engine never has room for a large picture, a slow one is lost all the same, and a usual one seen', async () => {
  haveLittleMemory();
  // What it says of each there.
  const engine = vi.spyOn(HTMLImageElement.prototype, 'decode').mockResolvedValue();
  onTestFinished(() => engine.mockRestore());
  const usual = stage.page.appendChild(pictureOf(5300, 5301));
  const content = new Blob([slowPicture(5300, 30_000)], { type: 'image/jpeg' });
  const slow = stage.page.appendChild(Object.assign(new Image(80, 80), { src: URL.createObjectURL(content) }));
  await outcomeOf(slow);
  while (isHidden(usual) || (isHidden(slow) && slow.naturalWidth)) await nextFrame();
  expect([usual, slow].map(({ naturalWidth }) => naturalWidth)).toEqual([5300, 0]);
});

test.each([
  ['is cut', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['brings an error', () => new Response('Busy', { status: 503 })],
])(
  'on a slow line that %s, such a picture holds up no other, and is seen when it is asked for again',
  async (_case, end) => {
    haveLittleMemory();
    let endWaiting = () => {};
    const waiting = new Promise<void>((resolve) => {
      endWaiting = resolve;
    });
    const requests = vi.spyOn(window, 'fetch').mockReturnValueOnce(waiting.then(end));
    onTestFinished(() => requests.mockRestore());
    const large = stage.page.appendChild(pictureOf(5300, 5302));
    const { src } = large;
    await expect.poll(() => requests.mock.calls.length).toBe(1);
    const other = stage.page.appendChild(pictureOf(500, 501));
    await expect.poll(() => isHidden(other)).toBe(false);
    expect(isHidden(large)).toBe(true);
    endWaiting();
    expect(await outcomeOf(large)).toBe('lost');
    large.src = src;
    await expect.poll(() => [isHidden(large), large.naturalWidth]).toEqual([false, 5300]);
  },
);

test('a picture that comes when the window has been hidden right behind a large one is not kept waiting', async () => {
  const large = stage.page.appendChild(pictureOf(7000, 7001));
  await outcomeOf(large);
  while (isHidden(large)) await nextFrame();
  const isAway = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  onTestFinished(() => isAway.mockRestore());
  const next = stage.page.appendChild(pictureOf(500, 502));
  await expect.poll(() => [isHidden(next), next.naturalWidth]).toEqual([false, 500]);
});

test('of many pictures that are each just small enough only two are painted at one time, and the next when those are out of sight', async () => {
  const pictures = Array.from({ length: 9 }, (_, index) =>
    Object.assign(pictureOf(8000, 7990 + index), { height: 50 }),
  );
  stage.page.style.cssText = 'height: 200px; overflow: auto; display: grid; grid-auto-rows: 50px';
  stage.page.append(...pictures);
  const seen = () => pictures.flatMap((picture, index) => (isHidden(picture) ? [] : index));
  // Which two of the four in sight depends on which have loaded first.
  await expect.poll(() => [seen().length, Math.max(...seen()) < 4]).toEqual([2, true]);
  stage.page.scrollTop = stage.page.scrollHeight;
  await expect.poll(() => [seen().length, Math.min(...seen()) > 3]).toEqual([2, true]);
});

const movingPictureOf = (width: number, height: number, path = '') => {
  const address = URL.createObjectURL(new Blob([movingPicture(width, height)], { type: 'image/gif' }));
  return Object.assign(new Image(50, 50), { src: address + path });
};

const standsStill = (picture: HTMLImageElement) =>
  getComputedStyle(picture).getPropertyValue('image-animation') === 'stopped';

test('avatars stand still, as does one that is too large to move, and twenty ordinary ones move beside them', async () => {
  const ordinary = Array.from({ length: 20 }, (_, index) => movingPictureOf(480, 360 + index));
  const still = [movingPictureOf(2100, 2100), movingPictureOf(40, 40, '#/api/v2/avatar/user/ben')];
  stage.page.append(...still, ...ordinary);
  await expect.poll(() => [...still, ...ordinary].some(isHidden)).toBe(false);
  expect([still.every(standsStill), ordinary.some(standsStill)]).toEqual([true, false]);
});

test('what moves goes on, also drawn anew, until it is out of sight or a dialog needs its share', async () => {
  stage.page.style.cssText = 'height: 90px; overflow: auto; display: grid; grid-auto-rows: 50px';
  stage.page.append(...Array.from({ length: 6 }, (_, index) => movingPictureOf(1000, 1900 + index)));
  // Pictures load in any order: one that came first and is out of sight may not be stopped yet.
  const isInSight = (picture: HTMLImageElement) => {
    const [row, list] = [picture, stage.page].map((element) => element.getBoundingClientRect());
    return row && list && row.top < list.bottom && row.bottom > list.top;
  };
  const moving = () =>
    [...stage.page.querySelectorAll('img')].flatMap((picture, index) =>
      isHidden(picture) || standsStill(picture) || !isInSight(picture) ? [] : index,
    );
  await expect.poll(moving).toEqual([0, 1]);

  const [first] = stage.page.children;
  first?.replaceWith(first.cloneNode());
  for (let frame = 0; frame < 5; frame++) {
    await nextFrame();
    expect(moving()).toEqual([0, 1]);
  }

  const dialog = document.createElement('div');
  dialog.ariaModal = 'true';
  onTestFinished(() => dialog.remove());
  dialog.append(movingPictureOf(1900, 1900));
  document.body.append(dialog);
  await expect.poll(moving).toEqual([]);
  dialog.remove();
  await expect.poll(moving).toEqual([0, 1]);

  // Two that are out of sight load once more, and still take nothing from those that come into it.
  for (const picture of [...stage.page.querySelectorAll('img')].slice(2, 4)) {
    picture.src += '#';
    await outcomeOf(picture);
  }
  stage.page.scrollTop = stage.page.scrollHeight;
  await expect.poll(moving).toEqual([4, 5]);
});
