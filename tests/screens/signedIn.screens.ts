import { LANGUAGES } from '../../app/shared/records';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  const [anna] = server.accounts;
  const app = await (await launch()).signIn(anna);
  await shoot('signed-in-chats', app.page);

  const russian = await (await launch({ settings: { APP_LANGUAGE: LANGUAGES[0] } })).signIn(anna);
  await russian.page.getByRole('link', { name: 'Контакты' }).click();
  await russian.button(anna.name).click();
  await shoot('signed-in-profile-ru', russian.page);
}) satisfies Screens;
