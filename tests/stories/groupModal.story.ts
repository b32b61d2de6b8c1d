import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { openChat } from '../support/chats';
import { PATIENCE_MS } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

test('in debug mode a group is made, renamed at the second try and loses its link; the log has all traffic and no secret', async ({
  launch,
  ben,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  const anna = await launch({ settings: { APP_DEBUGGING_MODE: true } });
  await anna.sees('debugging');
  await anna.signIn(annaAccount);
  for (const { page } of [anna, ben]) await page.setViewportSize({ width: 1400, height: 800 });
  const modal = anna.page.locator('.group-modal');
  const writes = (method: string) =>
    server.record.requests.filter((request) => request.method === method && /\/room\/\w*$/.test(request.path));

  await anna.button('new').click();
  await modal.getByRole('textbox', { name: 'group name' }).fill('Launch');
  for (let step = 0; step < 3; step++) await anna.page.keyboard.press('Enter');
  const benRow = modal.locator('.person-row', { hasText: benAccount.name });
  await benRow.hover();
  await benRow.getByRole('button', { name: 'Give admin permissions' }).click();
  await anna.button('Create').dblclick();

  const invitation = anna.page.getByRole('dialog', { name: 'Access is provided by the link' });
  const code = (await invitation.locator('.group-access__value').innerText()).split('/').at(-1) ?? '';
  await sight(anna.page.locator('.heading--main')).toContainText('Launch');
  await anna.page.getByText('Close', { exact: true }).click();
  expect(writes('POST')).toHaveLength(1);
  for (const [name, value] of Object.entries({
    users: `${benAccount.id},`,
    administrators: benAccount.id,
    extLnk: '{"duration":0}',
  })) {
    expect(writes('POST')[0]?.body).toContain(`name="${name}"\r\n\r\n${value}\r\n`);
  }
  await openChat(ben, 'Launch');
  await sight(ben.page.locator('.access-row')).toContainText(code);

  await anna.button(/group settings/i).click();
  await modal.getByRole('textbox', { name: 'group name' }).fill('Launch 2');
  server.knobs.answerWith({ method: 'PUT', path: '', status: 500 });
  await anna.button('Save').click();
  await anna.sees('Saving error. Try again later');
  await anna.page.getByText('Close', { exact: true }).click();
  await anna.button('Save').click();
  await sight(ben.page.locator('.heading--main')).toContainText('Launch 2');
  expect(writes('PUT').map(({ body }) => body)).toEqual([{ name: 'Launch 2' }, { name: 'Launch 2' }]);

  await anna.page.locator('.access-row').click();
  await anna.page.getByRole('menuitem', { name: 'Remove link' }).click();
  await sight(ben.page.locator('.access-row')).toBeHidden();
  await anna.page.evaluate((route) => location.assign(route), `#join/${code}`);
  await anna.sees('Link not found');
  await expect.poll(() => anna.log()).toContain('[Network.webSocketFrameReceived]');
  expect(anna.log()).toMatch(/\[Network\.requestWillBeSent\].*password/);
  expect(anna.log()).not.toContain(annaAccount.password);
  expect(anna.log()).not.toContain(code);
});
