import { expect as expectSight } from 'playwright/test';
import { expect, type RunningApp, test } from '../support';
import { attachmentRows, fileOf, pickFiles } from '../support/attaching';
import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { beginWithMessage, messageField } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const deletion = ({ page }: RunningApp) => page.getByRole('dialog', { name: /^Are you sure you want to delete/ });
const heading = ({ page }: RunningApp) => page.locator('.heading--main');

/** Clicks the system's notice of this message. */
async function clickNotice(app: RunningApp, text: string): Promise<void> {
  const lastBody = () => app.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body);
  await expect.poll(lastBody).toContain(text);
  await app.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
  await app.lookAtWindow();
}

test('Enter closes the warning about one picked file, and does not send the others', async ({ anna }) => {
  await openChat(anna, 'Weekly sync');
  const warning = anna.page.getByRole('dialog').filter({ hasText: 'empty' });
  await pickFiles(anna, fileOf(anna, 'notes.txt', 'Ten o’clock'), fileOf(anna, 'nothing.txt', ''));
  await sight(warning).toBeVisible();
  await sight(attachmentRows(anna)).toHaveCount(1);
  // The fine file's row is drawn late, and the user may have clicked into the field before the warning came.
  await messageField(anna).evaluate((field: HTMLElement) => field.focus());
  // Sooner than anybody can have read it, it hears no Enter.
  await warning.evaluate((dialog) => Promise.all(dialog.getAnimations().map(({ finished }) => finished)));

  await anna.page.keyboard.press('Enter');
  await sight(warning).toBeHidden();
  await sight(attachmentRows(anna)).toHaveCount(1);
  // Or it would be the second half of a double press.
  await messageField(anna).click();
  await messageField(anna).press('Enter');
  await sight(attachmentRows(anna)).toHaveCount(0);
  await messageRow(anna, 'notes.txt').waitFor();
});

test('a half-made group stays under the chat that a notice opens, and under an invitation', async ({
  anna,
  server,
}) => {
  const [{ id: annaId }, ben, vera] = server.accounts;
  const modal = anna.page.locator('.group-modal');
  await anna.button('new').click();
  await modal.getByRole('textbox', { name: 'group name' }).fill('Launch');
  for (let step = 0; step < 3; step++) await anna.page.keyboard.press('Enter');
  await modal.locator('.person-row', { hasText: ben.name }).click();
  await sight(modal).toContainText('Participants: 2');

  await anna.hideWindow();
  server.knobs.write(vera.id, annaId, 'Look here');
  await clickNotice(anna, 'Look here');
  await sight(heading(anna)).toContainText(vera.name);
  await sight(modal).toContainText('Participants: 2');

  await anna.spawnHost([`nerlo-cordo://link?url=${server.address}#join/${server.links.byApproval}`]).ended;
  const invitation = anna.page.getByRole('dialog', { name: /join/i });
  await sight(invitation).toBeVisible();
  await anna.page.keyboard.press('Escape');
  await sight(invitation).toBeHidden();

  await anna.button('Create').click();
  await sight(heading(anna)).toContainText('Launch');
  const { body } =
    server.record.requests.findLast(({ method, path }) => method === 'POST' && /\/room\/?$/.test(path)) ?? {};
  expect(body).toContain(ben.id);
});

test('the question whether to delete a message goes when somebody else deletes the message, or its group', async ({
  ben,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const { _id: message } = server.knobs.write(annas.id, bens.id, 'From Anna');
  server.knobs.write(bens.id, `3-${server.roomId}`, 'In the group');

  await openChat(ben, annas.name);
  await beginWithMessage(ben, 'From Anna', 'Delete');
  await sight(deletion(ben)).toBeVisible();
  server.knobs.emitAs(annas.id, 'deleteMessage', { messageID: [message], delForAll: true });
  await sight(deletion(ben)).toBeHidden();

  await openChat(ben, 'Weekly sync');
  await beginWithMessage(ben, 'In the group', 'Delete');
  await sight(deletion(ben)).toBeVisible();
  await server.knobs.requestAs(annas.id, `DELETE /room/${server.roomId}`);
  await sight(deletion(ben)).toBeHidden();
});

test('an Escape meant for what goes with a deleted message leaves the chat open', async ({ anna, server }) => {
  const [annas, bens] = server.accounts;
  const { page } = anna;
  const steps: [string, string, () => Promise<void>][] = [
    ['Reply', 'Ten suits me', () => page.keyboard.type('Me, too')],
    ['Edit', 'Eleven suits me', () => page.keyboard.type(' better')],
    ['Select', 'Noon suits me', () => sight(page.getByText('Selected 1 message')).toBeVisible()],
  ];
  await openChat(anna, 'Weekly sync');
  for (const [item, text, goOn] of steps) {
    const author = item === 'Edit' ? annas.id : bens.id;
    const { _id: message } = server.knobs.write(author, `3-${server.roomId}`, text);
    await messageRow(anna, text).waitFor();
    await beginWithMessage(anna, text, item);
    await goOn();
    server.knobs.emitAs(author, 'deleteMessage', { messageID: [message], delForAll: true });
    await sight(messageRow(anna, text)).toBeHidden();
    await page.keyboard.press('Escape');
    expect(await heading(anna).isVisible(), item).toBe(true);
  }
  await page.keyboard.press('Escape');
  await sight(heading(anna)).toBeHidden();
});

test('during a call, the question about a message goes when a notice leads to another chat', async ({
  launch,
  server,
}) => {
  const [annas, bens, { id: veraId, name: veraName }] = server.accounts;
  server.knobs.write(annas.id, bens.id, 'Call me');
  const anna = await (await launch()).signIn(annas);
  await openChat(anna, bens.name);
  server.knobs.ringAs(bens.id, annas.id);
  await reactToCall(anna, 'Answer');
  const call = anna.page.locator('.conference-modal');
  await sight(call).toBeVisible();

  await beginWithMessage(anna, 'Call me', 'Delete');
  await sight(deletion(anna)).toBeVisible();
  await anna.hideWindow();
  server.knobs.write(veraId, annas.id, 'Look here');
  await clickNotice(anna, 'Look here');
  await sight(heading(anna)).toContainText(veraName);
  await sight(deletion(anna)).toBeHidden();
  await sight(call).toBeVisible();
});
