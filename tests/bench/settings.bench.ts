/*
 * Measures the settings dialog in one signed-in app: the script time to open it and to change
 * between its sections, then the media section with its moving meter. The media part wraps the
 * page's device functions, so it runs after the timings of the dialog. It first watches the meter
 * for a few seconds, then opens and closes the section many times and counts what stays behind.
 * Tracks and audio contexts are noted on the page's global object, where a later call reads them.
 */
import type { Locator, Page } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import { leftBehind } from '../support/leftBehind';
import { mainThreadOf } from '../support/mainThread';
import { World } from '../support/World';

const TWO_FRAMES_MS = 2000 / 60;
const ROUNDS = 7;
const OPENINGS = 30;
const METER_SECONDS = 3;

/** Resolves when the page has painted what the click changed. Runs inside the page. */
async function clickAndPaint(element: HTMLElement): Promise<void> {
  element.click();
  await new Promise(requestAnimationFrame);
  // The timeout is set after the frame callback, so it runs when that frame has been painted.
  await new Promise((painted) => setTimeout(painted));
}

const dialogOf = (page: Page): Locator => page.locator('.settings-popup');
const sectionsOf = (page: Page): Locator => page.locator('.settings-menu-list__link');

async function openDialog(page: Page): Promise<void> {
  // A dispatched event skips Playwright's checks that the element is visible and steady, so it
  // needs no hovering or waiting for movement to end.
  await page.locator('.js-user-profile').dispatchEvent('click');
  await page.locator('.js-settings').dispatchEvent('click');
  await dialogOf(page).waitFor();
}

async function closeDialog(page: Page): Promise<void> {
  await page.locator('#settings-cancel-btn').dispatchEvent('click');
  // Waits until the dialog has left the document, so the next opening can't take the old one for
  // its own.
  await dialogOf(page).waitFor({ state: 'detached' });
}

async function measureOpening(page: Page): Promise<Figure[]> {
  const { costsOf } = await mainThreadOf(page);
  const openings: number[] = [];
  const changes = new Map<string, number[]>();
  for (let round = 0; round < ROUNDS; round++) {
    // The menu is opened outside the measured work, so only the click on its entry counts as
    // opening the settings.
    await page.locator('.js-user-profile').dispatchEvent('click');
    const entry = page.locator('.js-settings');
    openings.push((await costsOf(() => entry.evaluate(clickAndPaint))).script);
    await dialogOf(page).waitFor();
    for (const section of await sectionsOf(page).all()) {
      // Read before the measurement, since `innerText` can force a layout. The title is also the
      // key under which the costs of this section gather over the rounds, seven for a title that
      // appears once in each.
      const title = await section.locator('.settings-menu-list__tittle').innerText();
      const { script } = await costsOf(() => section.evaluate(clickAndPaint));
      changes.set(title, [...(changes.get(title) ?? []), script]);
    }
    await closeDialog(page);
  }
  const figure = (name: string, costs: number[]) => ({
    name,
    value: median(costs),
    unit: 'ms',
    against: TWO_FRAMES_MS,
    limit: 1,
  });
  return [
    figure('Script to open the settings, against two frames', openings),
    ...[...changes].map(([title, costs]) => figure(`Script to change to "${title}", against two frames`, costs)),
  ];
}

type Noted = typeof globalThis & { noted: { tracks: MediaStreamTrack[]; contexts: AudioContext[] } };

/** Notes every track and audio context that the page gets from now on. Runs inside the page. */
function noteDevices(): void {
  const noted: Noted['noted'] = { tracks: [], contexts: [] };
  Object.assign(globalThis, { noted });
  // Replacing the method on the prototype catches every later call through it, whoever makes it.
  // The page still gets the same stream, and its tracks are noted once the capture has succeeded.
  MediaDevices.prototype.getUserMedia = new Proxy(MediaDevices.prototype.getUserMedia, {
    async apply(capture, devices, wanted) {
      const stream = await Reflect.apply(capture, devices, wanted);
      noted.tracks.push(...stream.getTracks());
      return stream;
    },
  });
  globalThis.AudioContext = new Proxy(AudioContext, {
    // `construct` gets the arguments as one array, so they are spread again for the real
    // constructor.
    construct(Context, options) {
      const context = new Context(...options);
      noted.contexts.push(context);
      return context;
    },
  });
}

function countOpen(page: Page): Promise<[tracks: number, contexts: number]> {
  return page.evaluate(() => {
    const { tracks, contexts } = (globalThis as Noted).noted;
    // A stopped track is no longer live and drops out. A suspended audio context still counts as
    // open, as only closing it ends it.
    return [
      tracks.filter(({ readyState }) => readyState === 'live').length,
      contexts.filter(({ state }) => state !== 'closed').length,
    ];
  });
}

async function measureMeter(page: Page): Promise<Figure[]> {
  const { metric } = await mainThreadOf(page);
  const before = await metric('RecalcStyleCount');
  const seen = await page.evaluate(async (seconds) => {
    const meter = document.querySelector('.settings-list__microphone-meter') as HTMLElement;
    const seen = { frames: 0, renders: 0 };
    // Only added or removed nodes count as renders. A meter that moves by changing an attribute or
    // a style leaves this at 0.
    const observer = new MutationObserver((changes) => {
      seen.renders += changes.filter(({ type }) => type === 'childList').length;
    });
    observer.observe(meter, { childList: true, subtree: true });
    const end = performance.now() + seconds * 1000;
    while (performance.now() < end) {
      // One pass for each frame: about 180 in 3 seconds at 60 frames a second, the number that the
      // paints are held against.
      await new Promise(requestAnimationFrame);
      seen.frames++;
    }
    observer.disconnect();
    return seen;
  }, METER_SECONDS);
  // The counter covers the whole page, so style work outside the meter during these seconds counts
  // too.
  const paints = (await metric('RecalcStyleCount')) - before;
  return [
    {
      name: 'Paints beside a moving meter, against frames',
      value: paints,
      unit: 'paints',
      against: seen.frames,
      limit: 1,
    },
    { name: 'Renders of a moving meter', value: seen.renders, unit: 'renders', against: 0, limit: 1 },
  ];
}

async function measureMediaSection(page: Page): Promise<Figure[]> {
  // Has to precede the first opening, or the devices which that one takes would go unnoted.
  await page.evaluate(noteDevices);
  const open = async () => {
    await openDialog(page);
    await sectionsOf(page).filter({ hasText: 'Sound and video' }).dispatchEvent('click');
    // A video has no width before its picture arrives, and a meter at 0 has heard nothing. Both
    // values have to be truthy, so the section counts as open only when camera and microphone
    // deliver.
    await page.waitForFunction(() => {
      const video = document.querySelector<HTMLVideoElement>('.settings-list__video');
      return video?.videoWidth && document.querySelector('meter')?.value;
    });
  };
  await open();
  const ofMeter = await measureMeter(page);
  await closeDialog(page);

  const remains = await leftBehind(page, 'the media section', () => open().then(() => closeDialog(page)), OPENINGS);
  // The notes also hold what the first opening took, the one in which the meter was watched.
  const [liveTracks, openContexts] = await countOpen(page);
  const figure = (name: string, value: number) => ({ name, value, unit: 'left', against: 0, limit: 1 });
  return [
    ...ofMeter,
    ...remains,
    figure(`Live tracks after ${OPENINGS} openings of the media section`, liveTracks),
    figure(`Open audio contexts after ${OPENINGS} openings of the media section`, openContexts),
  ];
}

export default function measureSettings(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    const { page } = await (await launch({ hasDevices: true })).signIn(server.accounts[0]);
    return [...(await measureOpening(page)), ...(await measureMediaSection(page))];
  });
}
