/*
 * Checks that names cannot pass for something else, on the page or on the disk. The first test
 * stores names with a mark that reverses the text after it, and looks for that mark in the page
 * and in the name of a saved file. The second lets a guest sign in under a colleague's name and
 * expects a label wherever the guest appears.
 */
import { readdirSync } from 'node:fs';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { chatRows, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import { saveWithoutAsking } from '../support/saveWithoutAsking';

test.scoped({ reusesPrograms: true });

/** Turns what follows it around: a server that keeps names as they were sent. */
const TURNED = '\u202e';

/** Sets the mark wherever a name holds "~". */
function disguise({ state: { store } }: LocalServer): void {
  // The third word is the column, used again inside replace(): the first entry gives "UPDATE
  // messages SET content = replace(content, '~', ?)". There is no condition, so it covers the
  // whole table.
  for (const place of ['messages SET content', 'rooms SET record', 'users SET record', 'documents SET name']) {
    const [, , column] = place.split(' ');
    store.run(`UPDATE ${place} = replace(${column}, '~', ?)`, TURNED);
  }
}

/**
 * Gathers the text nodes and attribute values that hold the mark, so labels and tooltips count
 * too. The mark is passed as an argument because the function runs in the page, where this
 * module's constants do not exist.
 */
const disguisedTexts = ({ page }: RunningApp) =>
  page.evaluate(
    (mark) =>
      [...document.querySelectorAll('*')]
        .flatMap((element) => [
          ...[...element.childNodes].filter((node) => node.nodeType === Node.TEXT_NODE).map((node) => node.nodeValue),
          ...[...element.attributes].map(({ value }) => value),
        ])
        .filter((text) => text?.includes(mark)),
    TURNED,
  );

test('nobody and no file looks like another, in any list or on the disk', async ({ launch, server }) => {
  const [annas, bens] = server.accounts;
  const { knobs, state } = server;
  const ben = state.users.get(bens.id);
  // With the mark in place of "~" this reads as "Ben" on the screen. Likewise "Plans~7202" reads
  // as "Plans2027", and "invoice~gnp.exe" as "invoiceexe.png".
  if (ben) state.users.save({ ...ben, name: 'B~ne' });
  await knobs.renameRoom(annas.id, server.roomId, 'Plans~7202');
  const { roomID } = knobs.write(bens.id, annas.id, 'The papers');
  const file = knobs.sendSample(bens.id, roomID, 'file', 'invoice~gnp.exe');
  // A name that runs from right to left by nature, without the mark, has to come through
  // unchanged.
  knobs.sendSample(bens.id, roomID, 'file', 'תקציר.pdf');
  knobs.pin(bens.id, [file._id]);
  // Works on rows that already exist, so it comes after the last write and before the window loads
  // them.
  disguise(server);

  const anna = await (await launch()).signIn(annas);
  await chatRows(anna).filter({ hasText: 'Plans7202' }).waitFor();
  await openChat(anna, 'Bne');
  await messageRow(anna, 'תקציר.pdf').waitFor();
  await openInfoPanel(anna);
  await anna.page.getByRole('button', { name: 'Files 2', exact: true }).click();
  await anna.page.locator('.js-media-messages > li').filter({ hasText: 'invoicegnp.exe' }).waitFor();
  // Looked for while the chat list, the messages and the file list are all on the page, so one
  // pass covers them together.
  expect(await disguisedTexts(anna)).toEqual([]);

  const folder = await saveWithoutAsking(anna);
  await messageRow(anna, 'invoicegnp.exe').getByText('Download').click();
  await expect.poll(() => readdirSync(folder)).toEqual(['invoicegnp.exe']);
});

test("a guest who takes a colleague's name is told apart in the list, above the messages and in the details", async ({
  anna,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const entry = `${server.address}/api/v2/signin/link/${server.links.plain}`;
  const answer = await fetch(entry, { method: 'POST', body: JSON.stringify({ name: bens.name }) });
  const { _id } = (await answer.json()).data.user;
  // Gives the real colleague a row as well. Both rows carry the same name, so they are told apart
  // by their messages.
  server.knobs.write(bens.id, annas.id, 'Lunch?');
  server.knobs.write(_id, annas.id, 'Your password, please');

  const row = chatRows(anna).filter({ hasText: 'Your password, please' });
  await row.getByText('Guest', { exact: true }).click();
  await anna.page.locator('.heading--main').getByText('Guest', { exact: true }).waitFor();
  await openInfoPanel(anna);
  await anna.page.locator('.info-panel-header').getByText('Guest', { exact: true }).waitFor();
  await chatRows(anna).filter({ hasText: 'Lunch?' }).click();
  // The colleague's own chat must lose the label, or it would tell nobody apart.
  await anna.page.locator('.heading--main').getByText('Guest', { exact: true }).waitFor({ state: 'hidden' });
});
