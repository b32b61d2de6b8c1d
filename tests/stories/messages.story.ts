import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { send } from '../support/writing';

test('Anna and Ben talk: read marks, a selection and a deletion', async ({ server, anna, ben }) => {
  const [{ name: annasName }, { id: bensId, name: bensName }] = server.accounts;
  await expect.poll(() => server.record.events.filter(({ name }) => name === 'logined')).toHaveLength(2);
  server.knobs.write(bensId, server.accounts[0].id, 'Good morning');
  await openChat(anna, bensName);
  await openChat(ben, annasName);
  await expectSight(messageRow(ben, 'Good morning').locator('.svg-icon__read-msg')).toBeVisible();

  server.knobs.advanceClock(2000);
  await send(anna, 'See you at ten');
  await expectSight(messageRow(ben, 'See you at ten')).toBeInViewport();
  await expectSight(messageRow(anna, 'See you at ten').locator('.svg-icon__read-msg')).toBeVisible();

  server.knobs.advanceClock(2000);
  await send(anna, 'Bring the plan');
  await expectSight(messageRow(anna, 'Bring the plan').locator('.svg-icon__read-msg')).toBeVisible();
  await expectSight(messageRow(ben, 'Bring the plan')).toHaveCount(1);

  const select = (text: string) => messageRow(anna, text).click({ position: { x: 2, y: 8 } });
  for (const text of ['Good morning', 'See you at ten', 'Bring the plan']) await select(text);
  await anna.sees('Selected 3 messages');
  await anna.page.keyboard.press('Escape');
  await expectSight(anna.page.getByText('Selected 3 messages')).toBeHidden();
  await expectSight(historyOf(anna)).toBeVisible();

  for (const text of ['See you at ten', 'Bring the plan']) await select(text);
  await anna.button('Delete').first().click();
  await anna.button('Yes, for everyone').click();
  await expectSight(historyOf(ben).locator('li.message')).toHaveText([/Good morning/]);
  await expectSight(historyOf(anna).locator('li.message')).toHaveText([/Good morning/]);
  expect(await ben.page.getByRole('dialog').or(ben.page.getByRole('alertdialog')).count()).toBe(0);
});
