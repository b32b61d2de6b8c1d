import type { RunningApp } from './RunningApp';

/** Left alone, the engine would ask its maker's service where this machine is. */
export async function refusePosition(app: RunningApp): Promise<void> {
  const session = await app.page.context().newCDPSession(app.page);
  await session.send('Emulation.setGeolocationOverride', {});
}
