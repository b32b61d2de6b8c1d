import { expect as expectSight } from 'playwright/test';
import type { MenuItem } from '../../app/runtime/api';
import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

test('Anna finds Ben in the contacts, writes to him, and sees his mood and his wish for quiet', async ({
  anna,
  ben,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  const row = anna.page
    .getByRole('list', { name: 'Contacts' })
    .getByRole('listitem')
    .filter({ hasText: benAccount.name });
  const profile = anna.page.getByRole('dialog', { name: 'User information' });
  await anna.page.getByRole('link', { name: 'Contacts' }).click();
  await sight(row).toContainText('online');
  await row.click();
  await send(anna, 'Found you');
  await openChat(ben, annaAccount.name);
  await send(ben, 'Here I am');
  await messageRow(anna, 'Here I am').waitFor();

  server.knobs.write(benAccount.id, `3-${server.roomId}`, 'Off tomorrow');
  await type(anna, 'Half a thought');
  await anna.page.getByRole('link', { name: 'Chats' }).click();
  await sight(messageField(anna)).toHaveText('Half a thought');
  await openChat(anna, 'Weekly sync');
  await anna.page.getByRole('link', { name: 'Contacts' }).click();
  await row.click();
  await sight(messageField(anna)).toHaveText('Half a thought');

  await anna.page.getByRole('searchbox').fill('benj');
  await anna.sees('Login: benjamin');
  await anna.page.getByRole('searchbox').press('Escape');
  await ben.page.locator('.js-user-profile').click();
  await ben.button('Headphones on until lunch').click();
  await ben.page.getByRole('combobox').click();
  await ben.page.getByRole('option', { name: 'On vacation' }).click();
  await ben.page.getByRole('textbox', { name: 'Status caption' }).fill('until Monday');
  await ben.button('Save').click();
  await sight(row).toContainText('On vacation until Monday');

  await anna.page.getByRole('link', { name: 'Chats' }).click();
  await openChat(anna, 'Weekly sync');
  await anna.page.getByRole('link', { name: 'Contacts' }).click();
  await anna.page.locator('.js-user-icon').last().click();
  await sight(profile).toContainText('On vacation until Monday');

  await ben.inHost(({ container, TYPES }) => {
    const items: MenuItem[] = Reflect.get(container.get(TYPES.TrayMenu), 'menu');
    items.find(({ id }) => id === 'do-not-disturb')?.click?.();
  });
  await sight(profile).toContainText('Do not disturb');
  await ben.page.locator('.js-user-profile').click();
  await ben.page.getByRole('switch', { name: 'Do not disturb' }).uncheck();
  await sight(profile).toContainText('On vacation');
  await ben.button('Go to Saved Messages').click();
  await sight(ben.page.locator('.heading--main')).toContainText('Saved Messages');

  await profile.getByRole('button', { name: 'User info' }).click();
  await sight(anna.button('Back')).toBeVisible();
  await sight(anna.page.locator('.info-panel-details')).toContainText(benAccount.login);
  await chatRow(anna, benAccount.name).and(anna.page.locator('[aria-current]')).waitFor();

  await openChat(anna, 'Weekly sync');
  await anna.page.locator('.js-user-icon').last().click();
  await profile.getByRole('button', { name: 'Photos' }).click();
  await sight(anna.page.locator('.info-panel-details__name')).toContainText('Photo');
  await sight(anna.page.locator('.heading--main')).toContainText(benAccount.name);

  await openChat(anna, 'Weekly sync');
  await anna.page.locator('.js-user-icon').last().click();
  await profile.getByRole('button', { name: 'Shared groups' }).click();
  await sight(anna.page.locator('.info-panel-details')).toContainText('Weekly sync');

  await openChat(anna, 'Weekly sync');
  await anna.page.locator('.js-user-icon').last().click();
  await profile.getByRole('button', { name: 'Share contact' }).click();
  await sight(profile).toBeHidden();
  await anna.page.getByRole('switch', { name: 'Select multiple' }).waitFor();
});

test('a link that needs approval is asked about until it is answered, and then waits for as long as there is that link', async ({
  anna,
  server,
}) => {
  const modal = anna.page.getByRole('dialog', { name: 'Do you really want to join the group?' });
  await anna.spawnHost([`nerlo-cordo://link?url=${server.address}#join/${server.links.byApproval}`]).ended;
  await sight(modal).toContainText('Book club');
  await anna.page.reload();
  await sight(modal).toContainText('only after the approval');
  await anna.button('Join').click();
  await anna.sees('Request to join the group has been submitted');
  await anna.page.locator('#main-modal').getByRole('button', { name: 'Close' }).click();
  await sight(anna.page.locator('.heading--main')).toContainText('Book club');
  expect(server.record.requests.filter(({ path }) => path.endsWith('/request'))).toMatchObject([{ status: 200 }]);

  const { id: veraId } = server.accounts[2];
  const room = await server.knobs.requestAs(veraId, `GET /room/info/${server.links.byApproval}`);
  const { _id, link } = room as { _id: string; link: { url: string } };
  await sight(chatRow(anna, 'Book club')).toBeVisible();
  await server.knobs.requestAs(veraId, `PUT /room/${_id}`, { link: { delete: link.url } });
  await sight(chatRow(anna, 'Book club')).toBeHidden();
});
