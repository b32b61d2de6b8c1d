/*
 * Checks that a group's members, roles and settings stay right in open windows while others change
 * them. One test works through the info panel in two windows, with each step relying on the role
 * or membership that the step before left behind. The other cuts the connection, changes the group
 * on the server and looks at what Ben's window shows once the line is back. Small locator helpers
 * serve both, and the assertions on them retry until the shared patience runs out.
 */
import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { chatRow, chooseInChatMenu, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';
import { throughAlert } from '../support/throughAlert';
import { messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
/**
 * A plain string matches any part of the accessible name in either case, so "group settings" also
 * finds a button that begins with a capital.
 */
const action = (app: RunningApp, name: string) => app.page.locator('#chat-info-panel').getByRole('button', { name });
const member = (app: RunningApp, name: string) => app.page.locator('.group-member').filter({ hasText: name });

/**
 * A click on the member opens the menu from which the item is taken. The exact match keeps a short
 * name such as "Message" from hitting a longer item.
 */
async function chooseOn(app: RunningApp, name: string, item: string): Promise<void> {
  await member(app, name).click();
  await app.page.getByRole('menuitem', { name: item, exact: true }).click();
}

test('Anna gives and takes a role, admits who asks, and hands the group over', async ({ anna, ben, server }) => {
  const [annaAccount, benAccount] = server.accounts;
  const { knobs, roomId } = server;
  const heading = anna.page.locator('.heading--main');
  for (const app of [anna, ben]) {
    // The steps below use the info panel without opening it, so the windows get their width before
    // the chat is opened.
    await app.page.setViewportSize({ width: 1400, height: 900 });
    await openChat(app, 'Weekly sync');
  }

  await action(anna, 'Participants').click();
  // Ben's status changes on the server alone, and Anna's open list has to pick it up by itself.
  await knobs.requestAs(benAccount.id, 'POST /user/profile', { mood: { type: 2, text: 'until Monday' } });
  await sight(member(anna, benAccount.name).locator('[data-melbo-title^="On vacation"]')).toBeVisible();
  // Returns a function instead of clicking at once, so that throughAlert can decide when the click
  // happens.
  const choose = (item: string) => () => chooseOn(anna, benAccount.name, item);
  await throughAlert(anna, 'granted', choose('Give admin permissions'));
  await sight(action(ben, 'group settings')).toBeVisible();
  await throughAlert(anna, 'Revoked', choose('Revoke admin permissions'));
  // Losing the role must take away both buttons in Ben's window without a reload, and the badge in
  // Anna's list.
  for (const name of ['group settings', 'Delete group']) await sight(action(ben, name)).toBeHidden();
  await sight(member(anna, benAccount.name).getByRole('img', { name: 'Administrator' })).toBeHidden();
  await anna.button('Add participants').click();
  await sight(anna.page.getByRole('dialog')).toContainText('Liam');
  await anna.page.keyboard.press('Escape');
  await anna.button('Back').click();

  await action(ben, 'Leave group').click();
  await ben.button('Leave').click();
  await sight(chatRow(ben, 'Weekly sync')).toBeHidden();
  // With approval switched on, Ben's request does not let him in. It waits as "Requests 1" until
  // Anna accepts it.
  await knobs.requestAs(annaAccount.id, `PUT /room/${roomId}`, { link: { create: { byApproveAccess: 1 } } });
  await knobs.requestAs(benAccount.id, `POST /room/${roomId}/request`);
  await action(anna, 'Requests 1').click();
  await sight(anna.page.getByRole('heading', { name: 'Requests (1)' })).toBeVisible();
  await chooseOn(anna, benAccount.name, 'Accept request');
  await anna.button('Accept').click();
  await openChat(ben, 'Weekly sync');
  // A message that reaches Anna proves that Ben is a full member again and does not merely see the
  // chat.
  await send(ben, 'Back again');
  await sight(messageRow(anna, 'Back again')).toBeVisible();

  await anna.button('Back').click();
  await action(anna, 'Participants').click();
  await anna.page.locator('.js-search-members input').fill('okafor');
  await chooseOn(anna, benAccount.name, 'Message');
  await sight(heading).toContainText(benAccount.name);
  // The private chat with Ben is open by now, so the group is left from its row in the chat list.
  await chooseInChatMenu(anna, 'Weekly sync', 'Leave group');
  // Anna is the only administrator, so she has to name a successor before she can leave.
  await sight(anna.page.getByRole('dialog')).toContainText('You are the only administrator in the group');
  await anna.button('Continue').click();
  await anna.page.getByRole('dialog').getByRole('searchbox').fill('okafor');
  await sight(anna.page.getByRole('option')).toHaveCount(1);
  await anna.page.getByRole('option', { name: benAccount.name }).click();
  await anna.button('Leave').click();
  await sight(chatRow(anna, 'Weekly sync')).toBeHidden();
  await sight(action(ben, 'Delete group')).toBeVisible();
  const leaves = server.record.requests.filter(({ path }) => path.endsWith('/leave'));
  // The order is that of the test: Ben left as a plain member and sent no body, while Anna's
  // request names the new administrator.
  expect(leaves.map(({ body }) => body)).toEqual([undefined, { newAdminIds: [benAccount.id] }]);
  knobs.write(benAccount.id, annaAccount.id, 'It is in good hands');
  await sight(messageRow(anna, 'It is in good hands')).toBeVisible();

  await action(anna, 'Share contact').click();
  await sight(anna.page.locator('#forward-popup')).toBeVisible();
});

test('what others change in a group while the line is down shows once it is back, and nothing else moves', async ({
  ben,
  server,
}) => {
  const [annaAccount, benAccount, veraAccount] = server.accounts;
  const { knobs, roomId } = server;
  const change = (method: string, body: object) => knobs.requestAs(annaAccount.id, `${method} /room/${roomId}`, body);
  // The changes must not arrive live, so they wait until the server counts no open connection.
  // They are then made one after another, in the order given, before the line returns.
  const afterOutage = async (...changes: object[]) => {
    knobs.cutLine();
    await expect.poll(() => server.record.connections.some(({ isOpen }) => isOpen)).toBe(false);
    for (const each of changes) await change('PUT', each);
    // Ben mutes the chat as if from elsewhere, so his own setting has to catch up as well, not
    // only the group's.
    await knobs.requestAs(benAccount.id, `POST /history/3-${roomId}/notification`, { action: 'mute' });
    knobs.restoreLine();
  };
  const { link } = (await change('GET', {})) as { link: { url: string } };
  // The role is set in advance but shows no badge yet. The "Speaker" image appears only after the
  // group supports conferences, which the first outage brings.
  await change('POST', { update: [{ id: veraAccount.id, status: 4 }] });
  knobs.sendSample(annaAccount.id, `3-${roomId}`, 'photo', 'lake');
  await ben.page.setViewportSize({ width: 1400, height: 900 });
  await openChat(ben, 'Weekly sync');
  const heading = ben.page.locator('.heading--main');
  const notifications = ben.page.getByRole('switch', { name: 'Show notifications' });
  const linkInPanel = ben.page.locator('.info-panel-users__address');
  const speaker = member(ben, veraAccount.name).getByRole('img', { name: 'Speaker' });
  const photo = ben.page.getByRole('dialog', { name: 'Photo' });
  await sight(notifications).toBeChecked();
  await action(ben, 'Participants').click();
  await sight(member(ben, veraAccount.name)).toBeVisible();
  await sight(linkInPanel).toBeVisible();
  await sight(speaker).toBeHidden();
  // The photo stays open through the first outage: a new name and a removed link are no reason to
  // close it.
  await ben.page.locator('.dialog-chat').getByRole('link').first().click();
  await sight(photo).toBeVisible();

  await afterOutage({ name: 'Monday sync', supportedCallTypes: ['conference'] }, { link: { delete: link.url } });
  await sight(heading).toContainText('Monday sync');
  await sight(speaker).toBeVisible();
  await sight(linkInPanel).toBeHidden();
  await sight(photo).toBeVisible();

  // This restriction has to close the open photo, and lifting it must bring the message field
  // back. Read-only then hides the field again.
  await afterOutage({ mobileOnlyMessageAccess: 1 });
  await sight(photo).toBeHidden();
  await sight(notifications).not.toBeChecked();
  await afterOutage({ mobileOnlyMessageAccess: 0 });
  await sight(messageField(ben)).toBeVisible();
  await afterOutage({ readOnly: 1 });
  await sight(messageField(ben)).toBeHidden();
});
