import type { Page } from 'playwright';
import { expect as expectSight } from 'playwright/test';
// The server would load its media transport at the first call. A busy machine took half a minute for that, and a client
// waits ten seconds.
import '../../local-server/media/link/Link';
import { PATIENCE_MS, type RunningApp } from './RunningApp';

const patiently = { timeout: PATIENCE_MS };

/** That of a call which is over stays for a moment, and takes no press. */
async function ringingWindow(app: RunningApp, caller: string): Promise<Page> {
  let ringing: Page | undefined;
  const look = async () => {
    for (const page of app.pages().filter((each) => each.url().includes('call-request'))) {
      const body = page.locator('body:not([inert])').filter({ hasText: caller });
      if (await body.count().catch(() => 0)) ringing = page;
    }
    return ringing !== undefined;
  };
  await expectSight.poll(look, { ...patiently, message: 'a window that rings' }).toBe(true);
  return ringing as Page;
}

/** Answers or declines in the window that rings. */
export async function reactToCall(app: RunningApp, reaction: 'Answer' | 'Decline', caller = ''): Promise<void> {
  const ringing = await ringingWindow(app, caller);
  // It may close late, and must not be taken for that of the next call.
  await Promise.all([ringing.waitForEvent('close'), ringing.getByRole('button', { name: reaction }).click()]);
}

/** Waits until a picture that somebody else sends moves in the call's window. */
export async function seesPicture(app: RunningApp): Promise<void> {
  const look = () =>
    app.page.evaluate(async () => {
      const draw = (video: HTMLVideoElement) => {
        const context = new OffscreenCanvas(32, 18).getContext('2d', { willReadFrequently: true });
        context?.drawImage(video, 0, 0, 32, 18);
        return context?.getImageData(0, 0, 32, 18).data.join() ?? '';
      };
      const videos = [
        ...document.querySelectorAll<HTMLVideoElement>('.conference-modal video:not(.conference-video--my-camera)'),
      ].filter((video) => video.videoWidth > 0 && video.checkVisibility({ visibilityProperty: true }));
      const before = videos.map(draw);
      await new Promise((resolve) => setTimeout(resolve, 200));
      return videos.some((video, index) => draw(video) !== before[index]);
    });
  await expectSight.poll(look, { ...patiently, message: 'a moving picture in the call' }).toBe(true);
}

/** Waits until any of the page's players has a track that is no silence. */
export async function hearsSomebody(app: RunningApp): Promise<void> {
  const listen = () =>
    app.page.evaluate(async () => {
      const context = new AudioContext();
      const analyser = new AnalyserNode(context, { fftSize: 32768 });
      for (const { srcObject, muted } of document.querySelectorAll('audio')) {
        const [track] = srcObject instanceof MediaStream && !muted ? srcObject.getAudioTracks() : [];
        if (track) context.createMediaStreamSource(new MediaStream([track])).connect(analyser);
      }
      // By the clock of the sound, which a busy machine starts late.
      while (context.currentTime < 1) await new Promise((resolve) => setTimeout(resolve, 100));
      const samples = new Float32Array(analyser.fftSize);
      analyser.getFloatTimeDomainData(samples);
      await context.close();
      return samples.some((sample) => Math.abs(sample) > 0.01);
    });
  await expectSight.poll(listen, { ...patiently, message: 'a sound in the call' }).toBe(true);
}

export async function openSharingMenu(app: RunningApp): Promise<void> {
  await app.page.locator('.js-tools-screen-select:visible').click();
}

export async function chooseDocumentToShow(app: RunningApp, entry: string): Promise<void> {
  await openSharingMenu(app);
  await app.page.getByRole('menuitem', { name: 'Document for collaboration' }).hover();
  await app.page.getByRole('menuitem', { name: entry }).click();
}

export async function showNewTable(app: RunningApp, name: string): Promise<void> {
  await chooseDocumentToShow(app, 'Create a table');
  const dialog = app.page.getByRole('dialog');
  await dialog.getByRole('textbox').fill(name);
  await dialog.getByRole('button', { name: 'Create' }).click();
  await app.sees(`Opening "${name}"`);
  await dialog.getByRole('button', { name: 'Close' }).click();
}
