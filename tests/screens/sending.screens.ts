import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { attach, dragOver, fileOf } from '../support/attaching';
import { openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import type { Screens } from '../support/Screens';
import { send, type } from '../support/writing';

export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  server.knobs.write(ben.id, anna.id, 'Could you send me everything for Friday?');
  const app = await (await launch()).signIn(anna);
  await openChat(app, ben.name);
  const sample = (name: string) => fileOf(app, name, readFileSync(`local-server/samples/media/${name}`));
  const report = fileOf(app, 'Quarterly report for the board, final version.pdf', randomBytes(9_000_000));

  await attach(app, sample('lake.jpg'), sample('clip.webm'), sample('melody.mp3'), report);
  await type(app, 'Here it all is');
  await shoot('sending-attachments', app.page);

  await attach(app, ...Array.from({ length: 96 }, (_none, index) => fileOf(app, `Page ${index + 1}.txt`, 'Words')));
  await shoot('sending-hundred', app.page);

  await app.button(/^Cancel all/).click();
  const drop = await dragOver(historyOf(app), report);
  await shoot('sending-drop', app.page);

  await drop();
  server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 2_000_000 });
  await app.sees('8.58 MB');
  await send(app);
  await app.sees('% uploaded');
  server.knobs.spoilNextUpload({ by: 'refuse', afterBytes: 1 });
  await attach(app, sample('lake.jpg'));
  await send(app, 'The lake');
  await messageRow(app, 'The lake').locator('.js-repeat-send').first().waitFor();
  await shoot('sending-uploads', app.page);
}) satisfies Screens;
