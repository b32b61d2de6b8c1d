import { join } from 'node:path';
import type { Page } from 'playwright';
import { projectFolder } from '../../scripts/paths';
import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import type { Screens } from '../support/Screens';

const keep = (page: Page, name: string) => page.screenshot({ path: join(projectFolder, 'docs', `${name}.png`) });

/** The two pictures of the README, renewed in their place. */
export default (async ({ launch, server }) => {
  server.knobs.addSamples();
  server.knobs.openTownHall();
  const [anna, ben] = server.accounts;
  server.knobs.goOnline(ben.id);
  const app = await (await launch({ hasDevices: true })).signIn(anna);
  await app.page.setViewportSize({ width: 1200, height: 780 });

  await openChat(app, 'Ben Okafor');
  const reply = historyOf(app).locator('li.message', { hasText: 'That goes on the back wall' });
  await reply.evaluate((row) => row.scrollIntoView({ block: 'end' }));
  await app.page.waitForLoadState('networkidle');
  await keep(app.page, 'chat');

  await openChat(app, 'Town hall');
  await app.page.locator('.heading--main .js-item-call').getByRole('button').click();
  // The shared screen comes last.
  await app.page.waitForFunction(() =>
    [...document.querySelectorAll('video')].some((video) => video.videoWidth > 0 && video.clientWidth > 800),
  );
  await keep(app.page, 'call');
}) satisfies Screens;
