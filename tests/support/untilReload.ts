import type { RunningApp } from './RunningApp';

/** The server is back by the end of `doing`. The page reloads only while nobody can be writing: no field gets the focus. */
export async function untilReload(app: RunningApp, doing: () => Promise<unknown>): Promise<void> {
  const reloaded = app.page.waitForEvent('load');
  await doing();
  await app.page.evaluate(() => {
    const leave = () => (document.activeElement as HTMLElement | null)?.blur();
    leave();
    // A dialog that closes gives it back.
    addEventListener('focusin', leave);
  });
  await reloaded;
}
