import { expect as expectSight } from 'playwright/test';
import { MESSAGE_TYPE } from '../../local-server/messages/content';
import { expect, test } from '../support';
import { openChat } from '../support/chats';
import { PATIENCE_MS } from '../support/RunningApp';
import { type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const CARD = 'VERSION:3.0\nFN:Jonas Lindqvist\nTEL;TYPE=CELL:+79123456789\nEMAIL;TYPE=WORK:jonas@example.org';

test('heading and info panel tell of the open chat, and follow the other person', async ({ anna, ben, server }) => {
  const [annaAccount, benAccount, vera] = server.accounts;
  const heading = anna.page.locator('.heading--main');
  const panel = anna.page.locator('#chat-info-panel');
  await anna.page.setViewportSize({ width: 1400, height: 800 });
  // Nobody writes before they are online.
  await expect.poll(() => server.record.connections.filter(({ userId }) => userId)).toHaveLength(2);
  server.knobs.write(benAccount.id, annaAccount.id, '', { type: MESSAGE_TYPE.contact, message: CARD });
  server.knobs.write(benAccount.id, `3-${server.roomId}`, 'Good morning');

  await openChat(anna, benAccount.name);
  await sight(heading).toContainText('online');
  await sight(panel).toContainText(benAccount.login);
  await server.knobs.requestAs(benAccount.id, 'POST /user/profile', { mood: { type: 2, text: 'until Monday' } });
  await sight(panel).toContainText('On vacation until Monday');

  await anna.page.locator('.js-show-contact-details').click();
  await sight(anna.page.getByRole('dialog', { name: 'Contact' })).toContainText('+7 (912) 345-67-89');
  await anna.page.keyboard.press('Escape');
  await anna.button('User info').click();
  await sight(anna.button('Back')).toBeVisible();

  await openChat(anna, 'Weekly sync');
  await sight(panel).toContainText('You are the owner of this group');
  await openChat(ben, 'Weekly sync');
  await type(ben, 'One moment');
  await sight(heading).toContainText(benAccount.name);
  server.knobs.type(vera.id, `3-${server.roomId}`);
  await sight(heading).toContainText(/and 1 user\s+typing/);

  await server.knobs.renameRoom(annaAccount.id, server.roomId, 'Monday sync');
  for (const place of [heading, panel, ben.page.locator('.heading--main')])
    await sight(place).toContainText('Monday sync');

  const notifications = panel.getByRole('switch', { name: 'Show notifications' });
  await notifications.click();
  await expect
    .poll(() => server.record.requests.findLast(({ path }) => path.endsWith('/notification'))?.status)
    .toBe(200);
  await heading.getByRole('button', { name: 'Information' }).click();
  await sight(notifications).toBeHidden();

  await anna.page.reload();
  await openChat(anna, 'Monday sync');
  await heading.getByRole('button', { name: 'Information', expanded: false }).click();
  await sight(notifications).not.toBeChecked();
});
