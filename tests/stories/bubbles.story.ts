import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const QUESTION = '<img src=x onerror=alert(1)> at ten?';

async function choose(app: RunningApp, text: string, item: string): Promise<void> {
  await messageRow(app, text).last().locator('.message__babble').click({ button: 'right' });
  await app.page.locator('#context-menu-wrapper').getByRole('menuitem', { name: item, exact: true }).click();
}

test('two people ask, answer, react, edit, save and delete from the bubbles', async ({ anna, ben, server }) => {
  await server.knobs.write(server.accounts[2].id, `3-${server.roomId}`, 'Good morning');
  await Promise.all([anna, ben].map((app) => openChat(app, 'Weekly sync')));

  await send(anna, QUESTION);
  await choose(ben, QUESTION, 'Reply');
  await send(ben, 'Eleven suits me');
  await messageRow(anna, 'Eleven suits me').locator('.message-replied', { hasText: QUESTION }).waitFor();
  await messageRow(anna, QUESTION).getByRole('img', { name: 'Read' }).waitFor();
  // The notice stays for two seconds.
  const notice = anna.sees('The message has been sent to Saved Messages');
  await Promise.all([notice, choose(anna, 'Good morning', 'Add to Saved Messages')]);

  await messageRow(anna, 'Eleven suits me').locator('.message__babble').click({ button: 'right' });
  await anna.page.locator('.js-context-menu-subview').getByRole('button').first().click();
  await messageRow(ben, 'Eleven suits me').locator('.message__reaction').click();
  await messageRow(anna, 'Eleven suits me').locator('.message__reaction', { hasText: '2' }).waitFor();

  await choose(ben, 'Eleven suits me', 'Details of reading');
  await ben.page.getByRole('dialog').getByText(server.accounts[0].name).first().waitFor();
  await ben.page.keyboard.press('Escape');
  await choose(ben, 'Eleven suits me', 'Edit');
  await send(ben, 'Noon suits me');
  await messageRow(anna, 'Noon suits me').getByText('changed').waitFor();

  await messageRow(anna, QUESTION).first().locator('.message__babble').click({ button: 'right' });
  await anna.page.locator('#context-menu-wrapper').getByRole('menuitem', { name: 'Edit' }).click();
  await send(anna, `${QUESTION} Or later?`);
  for (const app of [anna, ben])
    await messageRow(app, 'Noon suits me').locator('.message-replied', { hasText: 'Or later?' }).waitFor();

  await messageRow(anna, QUESTION).first().locator('.message__babble').click({ button: 'right' });
  await anna.page.getByRole('menuitem', { name: 'Delete' }).click();
  await anna.button('Yes, for everyone').click();
  await messageRow(ben, 'Noon suits me').getByText('Deleted message').waitFor();
  expect([await messageRow(ben, QUESTION).count(), await ben.page.getByRole('dialog').count()]).toEqual([0, 0]);

  await openChat(anna, 'Saved Messages');
  await messageRow(anna, /Forwarded from:.*Good morning/s)
    .getByRole('button', { name: 'Go to source message' })
    .click();
  await messageRow(anna, 'Noon suits me').waitFor();
});
