/*
 * Seeds one direct chat with three PDFs and three MP3s from Ben, then drives Anna's info panel
 * over them in a single long test. The audio list comes first, then the file list, where three
 * files are saved, one is deleted and two are forwarded. Later steps build on earlier ones: the
 * forward selects the two files that the deletion has left. The last check asks the server as Ben,
 * so it proves what reached the other side and not merely what Anna's page shows.
 */
import { readdirSync } from 'node:fs';
import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { openInfoPanel } from '../support/openInfoPanel';
import { saveWithoutAsking } from '../support/saveWithoutAsking';
import { send } from '../support/writing';

test.scoped({ reusesPrograms: true });

test("Anna hears Ben's clips in a row, and saves, forwards and deletes his files", async ({ anna, server }) => {
  const [{ id: annaId }, { id: benId }] = server.accounts;
  const { roomID } = server.knobs.write(benId, annaId, 'The papers');
  for (const name of ['One.pdf', 'Two.pdf', 'Three.pdf']) server.knobs.sendSample(benId, roomID, 'file', name);
  for (const name of ['A.mp3', 'B.mp3', 'C.mp3']) server.knobs.sendSample(benId, roomID, 'audio', name);
  await openChat(anna, 'Ben Okafor');
  const { page } = anna;
  const item = (name: string) => page.locator('.js-media-messages > li').filter({ hasText: name });
  const choose = (name: string) => page.getByRole('menuitem', { name, exact: true }).click();
  const select = async (...names: string[]) => {
    await page.locator('.js-action-button').click();
    await choose('Select');
    for (const name of names) await item(name).click();
  };

  await openInfoPanel(anna);
  await page.getByRole('button', { name: 'Audio files 3' }).click();
  // The observer must be in place before Play is pressed, and it notes each change, because
  // polling could miss a clip that comes and goes between two looks. A Set keeps the order of
  // first insertion, so its contents give the playing order. While no player or name is found,
  // `undefined` goes in, which the check filters out.
  const heard = await page.evaluateHandle(() => {
    const names = new Set<string | undefined>();
    const note = () =>
      names.add(document.querySelector('[aria-label="Audio player"]')?.textContent?.match(/\w\.mp3/)?.[0]);
    new MutationObserver(note).observe(document.body, { childList: true, characterData: true, subtree: true });
    return names;
  });
  await item('A.mp3').getByRole('button', { name: 'Play', exact: true }).click();
  await page.getByRole('region', { name: 'Audio player' }).getByText('C.mp3').waitFor();
  expect(await heard.evaluate((names) => [...names].filter(Boolean))).toEqual(['A.mp3', 'B.mp3', 'C.mp3']);
  await page.locator('.js-panel-back').click();
  // `item` matches rows of the audio list and of the file list alike, so the first list must be
  // gone before the second is opened.
  await item('A.mp3').waitFor({ state: 'detached' });

  await page.getByRole('button', { name: 'Files 3', exact: true }).click();
  const folder = await saveWithoutAsking(anna);
  await select('One.pdf', 'Two.pdf', 'Three.pdf');
  await page.locator('[data-option="js-download-selection"]').click();
  // Files arrive one by one, hence the poll. Sorting puts "Three" before "Two", since "h" comes
  // before "w".
  await expect.poll(() => readdirSync(folder).sort()).toEqual(['One.pdf', 'Three.pdf', 'Two.pdf']);

  await item('Three.pdf').click({ button: 'right' });
  await choose('Delete');
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await item('Three.pdf').waitFor({ state: 'detached' });

  await select('One.pdf', 'Two.pdf');
  await page.locator('[data-option="js-forward-selection"]').click();
  await chatRow(anna, 'Weekly sync').click();
  await page.locator('.js-close-forward').waitFor();
  await send(anna);

  const bensNames = async () => {
    const page = await server.knobs.requestAs(benId, `GET /message/list/3-${server.roomId}/00/new`);
    // With no PDF in the answer yet, `match` gives null, which just makes the poll try again.
    return JSON.stringify(page).match(/\w+\.pdf/g);
  };
  await expect.poll(bensNames).toEqual(['One.pdf', 'Two.pdf']);
});
