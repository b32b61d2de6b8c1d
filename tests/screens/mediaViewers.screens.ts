import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import type { Screens } from '../support/Screens';

/** The drawer's viewers and cards beside the history's, on the same messages: they must look the same. */
export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const [account, partner] = server.accounts;
  const { roomID } = server.knobs.write(partner.id, account.id, 'Look');
  const sent = (['photo', 'video', 'screenshot', 'tinyPhoto'] as const).map((kind) =>
    server.knobs.sendSample(partner.id, roomID, kind),
  );
  const linked = ['fair/badges', 'films/paper', 'photos/hills'].map((path) =>
    server.knobs.write(partner.id, roomID, `Have a look: https://example.com/${path}`),
  );
  server.knobs.pin(
    account.id,
    [...sent, ...linked].map(({ _id }) => _id),
  );
  const app = await (await launch()).signIn(account);
  const { page } = app;
  await openChat(app, partner.name);
  await historyOf(app).locator('.link-card__photo').last().scrollIntoViewIfNeeded();
  await shoot('link-card-history', page);

  for (const place of ['history', 'drawer']) {
    if (place === 'drawer') {
      await app.button('All pinned messages').click();
      await page.locator('.pinned-drawer .link-card__photo').last().waitFor();
      await shoot('link-card-drawer', page);
    }
    const opener = (name: RegExp) =>
      place === 'drawer'
        ? page.locator('.pinned-drawer').getByRole('button', { name })
        : historyOf(app).getByRole('link', { name });

    await opener(/lake/).last().click();
    await page.locator('.media-gallery__image').waitFor();
    await shoot(`viewer-photo-${place}`, page);
    await page.keyboard.press('Escape');

    await opener(/screenshot/)
      .last()
      .click();
    await page.locator('.media-gallery__image').waitFor();
    await shoot(`viewer-screenshot-${place}`, page);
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
