import type { Page } from 'playwright';
import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { attach, attachmentRows, fileOf, pickFiles } from '../support/attaching';
import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { noisyPicture } from '../support/uploads';
import { messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

/** Pictures out of files are read only after the returned function has run. */
async function holdPictures(page: Page): Promise<() => Promise<void>> {
  await page.evaluate(() => {
    const source = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src') as PropertyDescriptor;
    const setAsEver = () => Object.defineProperty(HTMLImageElement.prototype, 'src', source);
    addEventListener('letpictures', setAsEver, { once: true });
    Object.defineProperty(HTMLImageElement.prototype, 'src', {
      ...source,
      set(address: string) {
        const load = () => source.set?.call(this, address);
        if (address.startsWith('blob:')) addEventListener('letpictures', load, { once: true });
        else load();
      },
    });
  });
  return () => page.evaluate(() => void dispatchEvent(new Event('letpictures')));
}

/** Code that the page asks for from now on arrives only after the returned function has run. */
async function holdCode(page: Page): Promise<() => void> {
  let letCode = () => {};
  const mayArrive = new Promise<void>((resolve) => (letCode = resolve));
  await page.route(/\.js$/, (route) => mayArrive.then(() => route.continue()));
  return letCode;
}

test('what comes late on a slow server leaves the keyboard to Anna, who types in the search', async ({
  server,
  anna,
}) => {
  const { knobs, record } = server;
  const [{ id: annasId }, { id: bensId, name: bensName }] = server.accounts;
  await expect.poll(() => record.events.filter(({ name }) => name === 'logined')).toHaveLength(1);
  const { _id: bensMessage } = knobs.write(bensId, annasId, 'Good morning');
  knobs.advanceClock(2000);
  await openChat(anna, bensName);
  await send(anna, 'See you at ten');
  await messageRow(anna, 'See you at ten').getByRole('img', { name: 'Sent' }).waitFor();
  const search = anna.page.locator('.header-search input');

  async function typesWhile(comes: () => unknown, isThere: () => Promise<unknown>): Promise<void> {
    await search.click();
    await anna.page.keyboard.type('c');
    await comes();
    await isThere();
    await anna.page.keyboard.type('lara');
    await sight(search).toHaveValue('clara');
    await sight(messageField(anna)).toHaveText('');
    await search.fill('');
  }

  await messageField(anna).press('ArrowUp');
  await sight(messageField(anna)).toHaveText('See you at ten');
  await anna.page.keyboard.type(' sharp');
  const editOf = `/message/update/${await messageRow(anna, 'See you at ten').getAttribute('id')}`;
  knobs.hold(editOf);
  await anna.page.keyboard.press('Enter');
  await expect.poll(() => record.requests.some(({ path }) => path.endsWith(editOf))).toBe(true);
  await typesWhile(
    () => knobs.release(),
    () => sight(anna.page.locator('.js-close-edit')).toBeHidden(),
  );

  await messageRow(anna, 'Good morning').click({ position: { x: 2, y: 8 } });
  await anna.sees('Selected 1 message');
  await typesWhile(
    () => knobs.emitAs(bensId, 'deleteMessage', { messageID: [bensMessage], delForAll: true }),
    () => sight(messageField(anna)).toBeVisible(),
  );

  const letPictures = await holdPictures(anna.page);
  await pickFiles(anna, fileOf(anna, 'Plan.png', noisyPicture(20)));
  await typesWhile(letPictures, () => attachmentRows(anna).waitFor());

  // Who waits beside the field goes on writing in it.
  await attach(anna, fileOf(anna, 'Map.png', noisyPicture(20)));
  await anna.page.keyboard.type('The new plan');
  await sight(messageField(anna)).toHaveText('The new plan');
});

test('what Anna was writing in a call that Ben ends stays in her draft, and is sent only when she means it', async ({
  launch,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const anna = await (await launch()).signIn(annas);
  const { page } = anna;
  await openChat(anna, 'Weekly sync');
  await messageField(anna).pressSequentially('See you at ');
  const { confId } = server.knobs.ringAs(bens.id, server.roomId);
  await reactToCall(anna, 'Answer');
  const call = page.locator('.conference-modal');
  await call.locator('.js-info-panel-switch').click();
  await call.locator('.js-search-field').click();
  await page.keyboard.type('te');
  server.knobs.endCall(confId);
  // Seen at once: whoever pauses has looked up.
  await page.waitForFunction(() => document.activeElement?.id === 'message-box');
  await page.keyboard.type('n\n\n');
  await sight(messageField(anna)).toHaveText('See you at n');

  await messageField(anna).click();
  await page.keyboard.type('oon\n');
  await messageRow(anna, 'See you at noon').waitFor();
});

test('what Anna types before the code of a dialog has come is in its field', async ({ launch, server }) => {
  const [annaAccount] = server.accounts;
  server.knobs.openSuiteTo(annaAccount.id);
  const anna = await (await launch()).signIn(annaAccount);
  const { page } = anna;
  await openChat(anna, 'Weekly sync');
  const clip = page.locator('.js-message-attachment');
  const dialogs = {
    async 'New table'() {
      await clip.click();
      await page.getByRole('menuitem', { name: 'Document for collaboration' }).hover();
      await page.getByRole('menuitem', { name: 'Create a table' }).click();
    },
    'group name': () => anna.button('new').click(),
  };
  for (const [field, ask] of Object.entries(dialogs)) {
    const letCode = await holdCode(page);
    await ask();
    await page.keyboard.type('Pla');
    letCode();
    await page.keyboard.type('n');
    await sight(page.getByRole('textbox', { name: field, exact: true })).toHaveValue('Plan');
    await anna.button('Cancel').click();
    await sight(page.getByRole('dialog')).toHaveCount(0);
  }
  await sight(messageField(anna)).toHaveText('');

  // With the code at hand, by keys alone, and faster than anybody reads.
  await clip.press('Enter');
  for (const name of ['Document for collaboration', 'Create a table']) {
    await page.getByRole('menuitem', { name }).waitFor();
    await page.locator('.context-menu__box:is(:focus, :has(:focus))').waitFor();
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('Enter');
  }
  await page.keyboard.type('Costs\n');
  await anna.sees('Table "Costs" has been created');
});

test('a photo that opens late covers the chat, and no key goes there unseen', async ({ anna }) => {
  const { page } = anna;
  await openChat(anna, 'Weekly sync');
  await attach(anna, fileOf(anna, 'Map.png', noisyPicture(200)));
  await page.keyboard.press('Enter');
  const photo = messageRow(anna, '').locator('img').last();
  await photo.waitFor();
  await page.keyboard.type('Half a ');
  const letCode = await holdCode(page);
  await photo.click();
  await page.keyboard.type('thought');
  letCode();
  const viewer = page.getByRole('dialog', { name: 'Photo' });
  await viewer.waitFor();
  await page.keyboard.type(' more\n');
  await page.keyboard.press('Escape');
  await viewer.waitFor({ state: 'detached' });
  await sight(messageField(anna)).toHaveText('Half a thought');
});
