import type { LocalServer } from '../../local-server';
import type { RunningApp } from './RunningApp';

/** The driver's own offline mode would also cut the page off from the program's files. */
export async function setNetwork(server: LocalServer, app: RunningApp, isOnline: boolean): Promise<void> {
  server.knobs[isOnline ? 'restoreLine' : 'cutLine']();
  const probe = (each: { url(): string }) => each.url().endsWith('/test');
  const probed = isOnline ? app.page.waitForResponse(probe) : app.page.waitForEvent('requestfailed', probe);
  await app.page.evaluate((value) => {
    Object.defineProperty(navigator, 'onLine', { value, configurable: true });
    dispatchEvent(new Event(value ? 'online' : 'offline'));
  }, isOnline);
  await probed;
}
