import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import type { Screens } from '../support/Screens';

/** A call beside the chat that it belongs to, and small in the page's header. */
export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  server.knobs.addSamples();
  const app = await (await launch({ hasDevices: true })).signIn(anna);
  const { page } = app;
  await openChat(app, ben.name);
  server.knobs.ringAs(ben.id, anna.id);
  await reactToCall(app, 'Answer');
  await page.waitForFunction(() => (document.querySelector<HTMLVideoElement>('#video')?.videoWidth ?? 0) > 0);
  await shoot('call-docked', page);
  await page.locator('.conference-modal').getByRole('button', { name: 'Minimize the call' }).click();
  await shoot('call-small', page);
}) satisfies Screens;
