import { openChat } from '../support/chats';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const [anna, ben] = server.accounts;
  const app = await (await launch()).signIn(anna);
  const strip = app.page.locator('.info-panel-strip');
  // A window that becomes narrow closes the panel, so each size opens it anew.
  async function shootOpen(name: string) {
    for (const [size, width, height] of [['small', 800, 650] as const, ['full', 1600, 1000] as const]) {
      await app.page.setViewportSize({ width, height });
      await app.page.waitForFunction((wanted) => innerWidth === wanted, width);
      if (size === 'small') await strip.click();
      await shoot(`${name}-${size}`, app.page, { isFixedSize: true });
    }
  }

  await openChat(app, 'Spring release');
  await shootOpen('chat-info-group');
  await openChat(app, ben.name);
  await app.button('User info').waitFor();
  await shootOpen('chat-info-person');
  await app.button('User info').click();
  await app.button('Back').waitFor();
  await shootOpen('chat-info-details');
}) satisfies Screens;
