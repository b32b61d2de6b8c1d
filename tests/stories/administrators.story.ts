/*
 * Lets Vera and Ben change the same group from two running clients and checks that both pages and
 * the server end up agreeing. The server's knobs act in an account's name for what needs no page:
 * Anna's requests to join and Ben's changing role. The steps build on one another. A renewed link
 * first ends Anna's request, then both edit the name at once, and at last Ben loses his role while
 * a question or a form is open.
 */
import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { openChat } from '../support/chats';
import { openInfoPanel } from '../support/openInfoPanel';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

/**
 * Assertions on page elements go through this one, which retries until the patience runs out; the
 * other expect compares values already at hand.
 */
const sight = expectSight.configure({ timeout: PATIENCE_MS });
const modal = ({ page }: RunningApp) => page.locator('.group-modal');
const field = (app: RunningApp, name: string | RegExp) => modal(app).getByRole('textbox', { name });
const action = (app: RunningApp, name: string | RegExp) =>
  app.page.locator('#chat-info-panel').getByRole('button', { name });
const answer = ({ page }: RunningApp, name: string) =>
  page.getByRole('dialog').last().getByRole('button', { name, exact: true });

test('two administrators change a group at once: both see the same, and nobody is let in by that', async ({
  ben,
  vera,
  server,
}) => {
  const [annaAccount, benAccount, veraAccount] = server.accounts;
  const { knobs } = server;
  type Room = { _id: string; name: string; description: string; link: { url: string; byApproveAccess: number } };
  const { _id: roomId } = (await knobs.requestAs(veraAccount.id, `GET /room/info/${server.links.byApproval}`)) as Room;
  const asVera = (method: string, body?: object) => knobs.requestAs(veraAccount.id, `${method} /room/${roomId}`, body);
  const held = async () => ((await asVera('GET')) as { room: Room }).room;
  const askToJoin = () => knobs.requestAs(annaAccount.id, `POST /room/${roomId}/request`);
  const setBensRole = (status: number) => asVera('POST', { update: [{ id: benAccount.id, status }] });
  // Status 2 makes Ben an administrator beside Vera, and setting 0 further down takes that away
  // again.
  await asVera('POST', { new: [{ id: benAccount.id, status: 2 }] });
  await askToJoin();
  for (const app of [vera, ben]) {
    await app.page.setViewportSize({ width: 1400, height: 900 });
    await openChat(app, 'Book club');
    await openInfoPanel(app);
    await sight(action(app, 'Requests 1')).toBeVisible();
    await action(app, /group settings/i).click();
    await modal(app)
      .getByRole('button', { name: /^Access by link/ })
      .click();
  }

  const code = (app: RunningApp) => modal(app).locator('.group-access__value');
  await sight(code(ben)).toContainText(server.links.byApproval);
  const link = modal(vera).getByRole('switch', { name: 'External link' });
  // Off and on again within one edit. The saved link must reach Ben's open settings without a
  // reload, and Anna's waiting request must be gone from the panel rather than accepted.
  await link.click();
  await answer(vera, 'OK').click();
  await link.click();
  await vera.button('Save').click();
  await answer(vera, 'Close').click();
  await sight(action(vera, 'Requests 1')).toBeHidden();
  const renewed = (await held()).link;
  expect(renewed).toMatchObject({ byApproveAccess: 1 });
  await sight(code(ben)).toContainText(renewed.url);

  await ben.button('Cancel').click();
  // Ben's name is typed but not saved when Vera saves hers with a description. His form must warn
  // about the name, which both changed, and take over the description, which he left alone. His
  // own save then wins, giving "Readers" with "Two books a month".
  await field(ben, 'group name').fill('Readers');
  await action(vera, /group settings/i).click();
  await field(vera, 'group name').fill('Reading circle');
  await field(vera, /description/).fill('Two books a month');
  await vera.button('Save').click();
  await sight(modal(ben)).toContainText('Another administrator has changed this too: group name.');
  await sight(field(ben, /description/)).toHaveValue('Two books a month');
  await ben.button('Save').click();
  for (const app of [vera, ben]) await sight(app.page.locator('.heading--main')).toContainText('Readers');
  expect(await held()).toMatchObject({ name: 'Readers', description: 'Two books a month' });

  await askToJoin();
  await action(ben, 'Requests 1').click();
  await ben.page.locator('.access-request').filter({ hasText: annaAccount.name }).click();
  await ben.page.getByRole('menuitem', { name: 'Accept request' }).click();
  // The question has to be open before the role goes, as the point is to close what is already on
  // the screen.
  await sight(answer(ben, 'Accept')).toBeVisible();
  await setBensRole(0);
  await sight(answer(ben, 'Accept')).toBeHidden();
  await sight(ben.page.locator('.access-request')).toBeHidden();
  await sight(action(ben, 'Leave group')).toBeVisible();
  await setBensRole(2);
  await action(ben, /group settings/i).click();
  // An unsaved name is in the form here, and losing the role must still close it.
  await field(ben, 'group name').fill('Mine');
  await setBensRole(0);
  await ben.sees('You are no longer an administrator');
  await sight(modal(ben)).toBeHidden();
});
