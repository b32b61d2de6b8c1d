import { LANGUAGES } from '../../app/shared/records';
import { openChat } from '../support/chats';
import { historyOf, scrollUpTo } from '../support/history';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const anna = await (await launch({ settings: { APP_LANGUAGE: LANGUAGES[0] } })).signIn(server.accounts[0]);
  const { page } = anna;
  await openChat(anna, 'Photo club');

  const waltz = await scrollUpTo(anna, /Slow waltz.mp3\s+00/);
  await waltz.getByRole('button', { name: 'Воспроизвести' }).click();
  await page.getByRole('region', { name: 'Аудиоплеер' }).getByText('00:03').waitFor();
  await waltz.getByRole('button', { name: 'Пауза' }).click();
  await shoot('media-clips', page);

  await historyOf(anna).getByRole('link', { name: 'Balloons.mp4' }).click();
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 1);
  await page.keyboard.press('Space');
  await shoot('media-video', page);
  await page.keyboard.press('Escape');

  const photo = await scrollUpTo(anna, 'From the bridge');
  await shoot('media-photos', page);
  await photo.getByRole('link').click();
  await page.locator('.media-gallery__image').waitFor();
  await shoot('media-photo', page);
}) satisfies Screens;
