/*
 * Drives a group conversation through the message bubbles. In the first story what one person does
 * by menu must appear at the other, and a reply keeps following the message it quotes through
 * editing and deletion. The second holds the mouse button down while the server changes the author
 * and the chat, and expects the marked text to stay as it was.
 */
import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { send } from '../support/writing';

test.scoped({ reusesPrograms: true });

/**
 * As markup this would become an image and lose its tag from the text; the rows are looked up by
 * the whole string as typed.
 */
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
  // Waiting begins before the menu is opened, so that the notice cannot come and go unseen.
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

  // Ben's reply quotes the question, so two rows contain it by now. The question is the first;
  // choose would take the last and open the reply's menu.
  await messageRow(anna, QUESTION).first().locator('.message__babble').click({ button: 'right' });
  await anna.page.locator('#context-menu-wrapper').getByRole('menuitem', { name: 'Edit' }).click();
  await send(anna, `${QUESTION} Or later?`);
  for (const app of [anna, ben])
    await messageRow(app, 'Noon suits me').locator('.message-replied', { hasText: 'Or later?' }).waitFor();

  await messageRow(anna, QUESTION).first().locator('.message__babble').click({ button: 'right' });
  await anna.page.getByRole('menuitem', { name: 'Delete' }).click();
  await anna.button('Yes, for everyone').click();
  // The reply outlives the question and shows a notice in place of the quote.
  await messageRow(ben, 'Noon suits me').getByText('Deleted message').waitFor();
  expect([await messageRow(ben, QUESTION).count(), await ben.page.getByRole('dialog').count()]).toEqual([0, 0]);

  await openChat(anna, 'Saved Messages');
  await messageRow(anna, /Forwarded from:.*Good morning/s)
    .getByRole('button', { name: 'Go to source message' })
    .click();
  // Finding the reply shows that the button has led out of Saved Messages and back to the group.
  await messageRow(anna, 'Noon suits me').waitFor();
});

test('what she is marking stays marked while its author and the chat around it change', async ({ anna, server }) => {
  const { knobs, accounts } = server;
  const [benId, room, text] = [accounts[1].id, `3-${server.roomId}`, 'The checkout is on the test stand now'];
  const { _id } = knobs.write(benId, room, text);
  const { page } = anna;
  await openChat(anna, 'Weekly sync');
  const row = messageRow(anna, text);
  const marked = () => page.evaluate(() => String(getSelection()));
  async function pointAt(distance: number): Promise<void> {
    // Measured anew for each move, because the row can shift when something around it changes.
    const { x, y } = (await row.locator('.message__message-text').boundingBox()) ?? { x: 0, y: 0 };
    await page.mouse.move(x + distance, y + 10, { steps: 3 });
  }

  await pointAt(30);
  await page.mouse.down();
  await pointAt(100);
  const before = await marked();
  knobs.updateUser(benId, { mood: { type: 2, text: 'until Monday' } });
  knobs.updateUser(benId, { name: 'Benjamin Berg' });
  knobs.pin(benId, [_id]);
  knobs.write(benId, room, 'One more');
  await row.getByText('Benjamin Berg').waitFor();
  await row.getByRole('img', { name: 'Pinned' }).waitFor();
  await messageRow(anna, 'One more').waitFor();
  // Without the check of the length, two empty selections would count as equal.
  expect([before.length > 3, await marked()]).toEqual([true, before]);
  await pointAt(200);
  await page.mouse.up();
  // Dragging on must lengthen the same selection: the old text from its start and at least one
  // character more.
  expect(await marked()).toMatch(new RegExp(`^${before}.`));
});
