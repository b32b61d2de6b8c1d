import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import { send } from '../support/writing';

test("Anna finds Ben's files in the chat's list, forwards two and deletes one", async ({ anna, ben, server }) => {
  const [{ id: annaId }, { id: benId }] = server.accounts;
  const { roomID } = server.knobs.write(benId, annaId, 'The papers');
  for (const name of ['One.pdf', 'Two.pdf', 'Three.pdf']) server.knobs.sendSample(benId, roomID, 'file', name);
  await Promise.all([openChat(anna, 'Ben Okafor'), openChat(ben, 'Anna Lindgren')]);
  const { page } = anna;
  const item = (name: string) => page.locator('.js-media-messages > li').filter({ hasText: name });
  const choose = (name: string) => page.getByRole('menuitem', { name, exact: true }).click();

  await openInfoPanel(anna);
  await page.getByRole('button', { name: 'Files 3' }).click();
  await item('Three.pdf').click({ button: 'right' });
  await choose('Delete');
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await item('Three.pdf').waitFor({ state: 'detached' });

  await page.locator('.js-action-button').click();
  await choose('Select');
  for (const name of ['One.pdf', 'Two.pdf']) await item(name).click();
  await page.locator('[data-option="js-forward-selection"]').click();
  await chatRow(anna, 'Weekly sync').click();
  await page.locator('.js-close-forward').waitFor();
  await send(anna);

  await openChat(ben, 'Weekly sync');
  await messageRow(ben, 'Two.pdf').waitFor();
  expect(await messageRow(ben, '.pdf').count()).toBe(2);
});
