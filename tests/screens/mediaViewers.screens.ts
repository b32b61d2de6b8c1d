import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import type { Screens } from '../support/Screens';

/** The drawer's viewers beside the history's, on the same messages: they must look the same. */
export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const [account, partner] = server.accounts;
  const { roomID } = server.knobs.write(partner.id, account.id, 'Look');
  const sent = (['photo', 'video', 'tinyPhoto'] as const).map((kind) =>
    server.knobs.sendSample(partner.id, roomID, kind),
  );
  server.knobs.pin(
    account.id,
    sent.map(({ _id }) => _id),
  );
  const app = await (await launch()).signIn(account);
  const { page } = app;
  await openChat(app, partner.name);

  for (const place of ['history', 'drawer']) {
    if (place === 'drawer') await app.button('All pinned messages').click();
    const opener = (name: RegExp) =>
      place === 'drawer'
        ? page.locator('.pinned-drawer').getByRole('button', { name })
        : historyOf(app).getByRole('link', { name });

    await opener(/lake/).last().click();
    await page.locator('.media-gallery__image').waitFor();
    await shoot(`viewer-photo-${place}`, page);
    await page.keyboard.press('Escape');

    await opener(/video$/)
      .last()
      .click();
    await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
    await page.locator('video').evaluate((video: HTMLVideoElement) => video.pause());
    await shoot(`viewer-video-${place}`, page);
    await page.keyboard.press('Escape');
  }
}) satisfies Screens;
