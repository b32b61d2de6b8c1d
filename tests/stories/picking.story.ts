import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { chatRow, chooseInChatMenu } from '../support/chats';
import { PATIENCE_MS } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

test('on a slow server Anna names people by typing and Enter: for a group, for its call, and as the one who follows her', async ({
  anna,
  server,
}) => {
  const { keyboard } = anna.page;
  const [, ben, vera] = server.accounts;
  const dialog = anna.page.getByRole('dialog');
  const chip = (name: string) => dialog.locator('.chip').filter({ hasText: name });
  const lastBody = (path: RegExp) =>
    server.record.requests.findLast((request) => request.method === 'POST' && path.test(request.path))?.body;
  // Once more than is needed: the second Enter finds nothing left to do.
  const name = async (text: string, outcome: () => Promise<void>) => {
    await keyboard.type(`${text}\n`);
    await outcome();
    await keyboard.press('Enter');
  };

  await anna.button('new').click();
  await dialog.getByRole('textbox', { name: 'group name' }).fill('Launch');
  for (let step = 0; step < 3; step++) await keyboard.press('Enter');
  await sight(dialog.getByRole('searchbox')).toBeFocused();
  server.knobs.setDelay(1000);
  await name(ben.name, () => sight(chip(ben.name)).toBeVisible());
  await name(vera.name, () => sight(chip(vera.name)).toBeVisible());
  await name('nobody', () => anna.sees('Nothing found'));
  await anna.button('Create').click();
  await sight(anna.page.locator('.heading--main')).toContainText('Launch');
  expect(lastBody(/\/room\/?$/)).toContain(`name="users"\r\n\r\n${ben.id},${vera.id},`);
  // The invitation.
  await dialog.getByRole('button', { name: 'Close' }).click();

  await anna.page.locator('.heading--main .js-btn-audiocall').click();
  await sight(chip(ben.name)).toBeVisible();
  await name(ben.name, () => sight(chip(ben.name)).toBeHidden());
  await dialog.getByRole('button', { name: 'Call' }).click();
  await expect.poll(() => lastBody(/\/conference$/)).toMatchObject({ selectedParticipants: [vera.id] });
  await anna.button('Hang up').click();

  await chooseInChatMenu(anna, 'Launch', 'Leave group');
  await anna.button('Continue').click();
  await sight(dialog.getByRole('searchbox')).toBeFocused();
  await name(vera.name, () => sight(dialog.getByRole('option', { name: vera.name, selected: true })).toBeVisible());
  await anna.button('Leave').click();
  await sight(chatRow(anna, 'Launch')).toBeHidden();
  expect(lastBody(/\/leave$/)).toEqual({ newAdminIds: [vera.id] });
});
