/*
 * Times two things in one running, signed-in app, switching to an already loaded module and
 * opening a document window, and counts processes to see what both leave behind. The timers run
 * their clocks inside the host through inHost, so the driver's round trips stay out of the
 * figures. measureSuite has to open the module once before it calls timeSwitch, which looks up the
 * module's live instance. One sample of each kind comes before the first process count, and the
 * rest come before the second.
 */
import { expect } from 'playwright/test';
import { startVirtualDisplay } from '../../app/runtime/testing/virtualDisplay';
import { type Figure, median } from '../../app/shared/Figure';
import { OutsidePage } from '../support/OutsidePage';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';

const FRAME_MS = 1000 / 60;
const WINDOWS = 50;
/**
 * Counts clicks, not samples: each timeSwitch goes away from the module and back, so 200 switches
 * give 100 samples.
 */
const SWITCHES = 200;
/** Every fifth window has a bare one beside it. */
const BARE_EVERY = 5;

/** From the click in the strip until the module's page draws its next frame. */
async function timeSwitch(app: RunningApp): Promise<number> {
  // True while some window holds the module's view. A service without an instance counts as not
  // shown.
  const isShown = () =>
    app.inHost(({ container, TYPES, runtime }) => {
      const view = container.get(TYPES.SuperAppService).activeServices.get('Ombra')?.instance;
      return Boolean(view && runtime.windows.holding(view.contents));
    });
  await app.button('Cordo').click();
  // The view must have left its window before the clock starts, or the wait below would end at
  // once and time nothing.
  await expect.poll(isShown, { intervals: [10] }).toBe(false);
  return app.inHost(async ({ container, TYPES, runtime }) => {
    const module = container.get(TYPES.SuperAppService).activeServices.get('Ombra')?.instance.contents;
    const messenger = container.get(TYPES.ApplicationStateService).getMainWindow().contents;
    const startedAt = performance.now();
    // Its answer may come later than the view.
    void messenger.call(() => document.getElementById('Ombra')?.click());
    // The pause of a millisecond gives the host its turn to attach the view.
    while (module && !runtime.windows.holding(module)) await new Promise((resolve) => setTimeout(resolve, 1));
    // The promise hands its resolve function to requestAnimationFrame, so it settles in the page's
    // next frame.
    await module?.call(() => new Promise(requestAnimationFrame));
    return performance.now() - startedAt;
  });
}

function timeDocumentWindow(app: RunningApp, url: string): Promise<number> {
  return app.inHost(async ({ container, TYPES }, url) => {
    const startedAt = performance.now();
    const { parent, content } = await container
      .get(TYPES.WindowManagementService)
      .createExternalWindow('external-window', { url });
    const { contents } = content.view;
    // The window may have loaded before this line runs, and "loaded" would then not come again.
    // The address is checked too, because the URL asked for is a redirect and the document is
    // reached only at doc.html.
    if (contents.navigation.isLoading || !contents.navigation.url.includes('doc.html')) {
      await new Promise<void>((resolve) => contents.once('loaded', resolve));
    }
    const elapsed = performance.now() - startedAt;
    // Destroyed after the clock is read, so closing costs the figure nothing and windows do not
    // pile up before the processes are counted.
    parent.destroy();
    return elapsed;
  }, url);
}

function timeBareView(app: RunningApp, url: string): Promise<number> {
  return app.inHost(async ({ container, TYPES, runtime }, url) => {
    const startedAt = performance.now();
    const window = await runtime.windows.create();
    const view = await runtime.windows.createView({
      partition: await container.get(TYPES.ApplicationStateService).getPartition(),
    });
    window.attach(view, { x: 0, y: 0, width: 800, height: 600 });
    window.show();
    await view.contents.load(url);
    const elapsed = performance.now() - startedAt;
    view.destroy();
    window.destroy();
    return elapsed;
  }, url);
}

/** Processes end a little after their pages. */
async function countProcesses(app: RunningApp): Promise<number> {
  await new Promise((resolve) => setTimeout(resolve, 5000));
  return app.engineProcesses().length;
}

export default async function measureSuite(): Promise<Figure[]> {
  const display = await startVirtualDisplay({ width: 1280, height: 900 });
  try {
    return await World.during(async ({ launch, server }) => {
      const [anna] = server.accounts;
      server.knobs.openSuiteTo(anna.id);
      const { links } = server.knobs.shareDocument(anna.id, `3-${server.roomId}`, 'Plan.xlsx');
      const url = `${server.address}/api/document/view/redirect?uid=${links[0]?.id}`;
      const app = await (await launch({ display: display.name })).signIn(anna);
      await app.button('Ombra').click();
      // Waits for the module's own page to have its heading, so the first timed switch finds a
      // loaded module.
      await new OutsidePage(app, `:${server.state.sitePorts.get('Ombra')}/`).read('h1');

      // The entries are awaited in this order, one switch and then one document window. Both
      // samples also count in the medians.
      const [switches, windows, bare] = [[await timeSwitch(app)], [await timeDocumentWindow(app, url)], [] as number[]];
      const processesAtFirst = await countProcesses(app);
      while (switches.length < SWITCHES / 2) switches.push(await timeSwitch(app));
      while (windows.length < WINDOWS) {
        windows.push(await timeDocumentWindow(app, url));
        // Spread among the documents, at 5, 10 and so on up to 50, which gives ten bare samples
        // taken under the same conditions.
        if (windows.length % BARE_EVERY === 0) bare.push(await timeBareView(app, url));
      }
      const processes = { value: await countProcesses(app), against: processesAtFirst, unit: 'processes' };
      return [
        {
          name: 'a click shows a loaded module, against a frame',
          value: median(switches),
          unit: 'ms',
          against: FRAME_MS,
          limit: 3,
        },
        {
          name: 'a document opens, against a bare view in a bare window',
          value: median(windows),
          unit: 'ms',
          against: median(bare),
          limit: 1.5,
        },
        { name: 'after 50 document windows and 200 switches, against the first of each', ...processes, limit: 1 },
      ];
    });
  } finally {
    await display.stop();
  }
}
