import { readFileSync } from 'node:fs';
import { LANGUAGES } from '../../app/shared/records';
import { attach, fileOf, pickFiles } from '../support/attaching';
import { openChat } from '../support/chats';
import type { Screens } from '../support/Screens';
import { beginWithMessage, send, type } from '../support/writing';

/** In Russian, whose words are the longer ones. */
export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  const GROUP = 'Weekly sync';
  server.knobs.write(ben.id, anna.id, 'Пришлёшь планы?');
  server.knobs.write(ben.id, `3-${server.roomId}`, 'Когда встречаемся?');
  const APP_LANGUAGE = LANGUAGES.find(({ code }) => code === 'ru');
  const app = await (await launch({ settings: { APP_LANGUAGE } })).signIn(anna);
  await app.page.setViewportSize({ width: 800, height: 650 });
  await openChat(app, GROUP);
  await beginWithMessage(app, 'Когда встречаемся?', 'Ответить');
  await openChat(app, ben.name);
  await beginWithMessage(app, 'Пришлёшь планы?', 'Ответить');

  const notes = ['План.txt', 'Смета.txt', 'Список.txt'].map((name) => fileOf(app, name, 'ab'));
  await attach(app, ...notes);
  await shoot('attachments-reply', app.page);

  await app.page.evaluate(() => Object.defineProperty(HTMLImageElement.prototype, 'src', { set() {} }));
  await pickFiles(app, fileOf(app, 'lake.jpg', readFileSync('local-server/samples/media/lake.jpg')));
  await shoot('attachments-examined', app.page);
  await type(app, 'Всё здесь');
  await send(app);
  await type(app, 'И ещё');
  await shoot('attachments-waiting', app.page);
}) satisfies Screens;
