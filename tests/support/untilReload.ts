import type { RunningApp } from './RunningApp';

/** The server is back by the end of `doing`. The page reloads only when nobody can be writing, so the window closes. */
export async function untilReload(app: RunningApp, doing: () => Promise<unknown>): Promise<void> {
  const reloaded = app.page.waitForEvent('load');
  await doing();
  await app.hideWindow();
  await reloaded;
  await app.lookAtWindow();
}
