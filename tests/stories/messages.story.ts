/*
 * Follows conversations through their whole life: reading, selecting, deleting, quoting, editing
 * and saving, and the count of unread messages. The server's knobs write messages, move its clock
 * and hold back answers, while its record of requests and events shows what the windows asked for.
 * Assertions on rows check whether they are within view and not just present, because the scroll
 * position is part of what is tested.
 */
import { expect as expectSight } from 'playwright/test';
import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { beginWithMessage, messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

test('Anna and Ben talk: read marks, a selection and a deletion', async ({ server, anna, ben }) => {
  const [{ name: annasName }, { id: bensId, name: bensName }] = server.accounts;
  // Both windows must have reported their sign-in before the first message is written, so that it
  // meets two live sessions.
  await expect.poll(() => server.record.events.filter(({ name }) => name === 'logined')).toHaveLength(2);
  server.knobs.write(bensId, server.accounts[0].id, 'Good morning');
  await openChat(anna, bensName);
  await openChat(ben, annasName);
  await sight(messageRow(ben, 'Good morning').locator('.svg-icon__read-msg')).toBeVisible();

  server.knobs.advanceClock(2000);
  await send(anna, 'See you at ten');
  await sight(messageRow(ben, 'See you at ten')).toBeInViewport();
  await sight(messageRow(anna, 'See you at ten').locator('.svg-icon__read-msg')).toBeVisible();

  server.knobs.advanceClock(2000);
  await send(anna, 'Bring the plan');
  await sight(messageRow(anna, 'Bring the plan').locator('.svg-icon__read-msg')).toBeVisible();
  await sight(messageRow(ben, 'Bring the plan')).toHaveCount(1);

  // The point lies 2 pixels in and 8 down from the row's corner, at its edge, so the click selects
  // the row instead of hitting something inside it.
  const select = (text: string) => messageRow(anna, text).click({ position: { x: 2, y: 8 } });
  for (const text of ['Good morning', 'See you at ten', 'Bring the plan']) await select(text);
  await anna.sees('Selected 3 messages');
  await anna.page.keyboard.press('Escape');
  await sight(anna.page.getByText('Selected 3 messages')).toBeHidden();
  // Escape drops the selection but must leave the chat open.
  await sight(historyOf(anna)).toBeVisible();

  for (const text of ['See you at ten', 'Bring the plan']) await select(text);
  await anna.button('Delete').first().click();
  await anna.button('Yes, for everyone').click();
  // Given a list, the assertion also demands the number of rows: exactly one, so both deleted
  // messages have to be gone.
  await sight(historyOf(ben).locator('li.message')).toHaveText([/Good morning/]);
  await sight(historyOf(anna).locator('li.message')).toHaveText([/Good morning/]);
  expect(await ben.page.getByRole('dialog').or(ben.page.getByRole('alertdialog')).count()).toBe(0);
});

test('Anna follows a quote to the far end of 100,000 messages, and works with the toolbar', async ({
  server,
  anna,
}) => {
  const { knobs, record } = server;
  const [{ id: annasId }, { id: bensId }] = server.accounts;
  await expect.poll(() => record.events.filter(({ name }) => name === 'logined')).toHaveLength(1);
  const roomID = knobs.addLongChat();
  // The id is 23 zeros and a 1, lower than real ones, so asking for what is newer gives the page
  // at the very beginning of the chat.
  const oldest = await knobs.requestAs(annasId, `GET /message/list/${roomID}/${'1'.padStart(24, '0')}/new`);
  const quotedId = (oldest as { messages: { _id: string }[] }).messages.at(-1)?._id;
  knobs.advanceClock(2000);
  knobs.write(bensId, roomID, 'Do you remember?', { repliedMessageId: quotedId });
  await openChat(anna, '100000 messages');
  const question = messageRow(anna, 'Do you remember?').first();
  // Counts the requests for pages of history, whichever direction they were asked in.
  const pagesAsked = () =>
    record.requests.filter(({ method, path }) => method === 'GET' && /\/(old|new|around)$/.test(path)).length;

  await sight(question).toBeInViewport();
  const before = pagesAsked();
  await question.locator('.message-replied').click();
  // The id goes into an attribute selector because "#" does not accept an id that starts with a
  // digit.
  await sight(historyOf(anna).locator(`[id="${quotedId}"].message-highlight`)).toBeInViewport();
  // Going from the newest message to the oldest must jump. Loading the pages in between would take
  // far more than five requests.
  expect(pagesAsked() - before).toBeLessThanOrEqual(5);
  knobs.advanceClock(2000);
  // Anna is at the far end now, so a new message has to raise the unread mark on the scroll button
  // instead of pulling her down.
  knobs.write(bensId, roomID, 'Still there?');
  await sight(anna.page.locator('.js-scroll-down-unread-notification')).toBeVisible();
  await anna.button(/^Go to the latest messages/).click();
  await sight(messageRow(anna, 'Still there?')).toBeInViewport();

  // Selects the newest row with this text, which brings up the toolbar, and presses the tool
  // there. Taking the last one matters because quotes repeat earlier texts.
  async function pressTool(text: string, name: string): Promise<void> {
    await messageRow(anna, text)
      .last()
      .click({ position: { x: 2, y: 8 } });
    await anna.page.locator('.message-tools').getByRole('button', { name, exact: true }).click();
  }
  await pressTool('Still there?', 'Reply');
  await sight(messageField(anna)).toBeFocused();
  await send(anna, 'I am');
  // The reply's row holds the quoted text and then the answer. The "s" flag lets the dot cross the
  // line breaks between them.
  await messageRow(anna, /Still there\?.*I am/s)
    .getByRole('img', { name: 'Sent' })
    .waitFor();
  await pressTool('I am', 'Edit');
  await sight(messageField(anna)).toHaveText('I am');
  await send(anna, 'I am back');
  await messageRow(anna, 'I am back').getByText('changed').waitFor();

  await beginWithMessage(anna, 'Do you remember?', 'Copy');
  // The pasted text is left unsent on purpose: it must still be in the field after the trip to
  // Saved Messages and back.
  await messageField(anna).press('Control+V');
  await sight(messageField(anna)).toHaveText(/Do you remember\?/);
  // The notice stays for two seconds.
  const notice = anna.sees('The message has been sent to Saved Messages');
  await Promise.all([notice, pressTool('Do you remember?', 'Add to Saved Messages')]);
  await openChat(anna, 'Saved Messages');
  await pressTool('Do you remember?', 'Go to source message');
  await sight(question.and(anna.page.locator('.message-highlight'))).toBeInViewport();
  await sight(messageField(anna)).toHaveText(/Do you remember\?/);
  await sight(anna.page.locator('.message-tools-wrapper')).toBeHidden();
});

test('a chat never read opens at its first message, and counts down only what Anna has seen', async ({
  server,
  anna,
}) => {
  const { knobs } = server;
  const [{ id: annasId }, { id: bensId, name: bensName }] = server.accounts;
  for (let line = 1; line <= 105; line++) {
    // Steps of 1100 ms keep any two lines more than a second apart.
    knobs.advanceClock(1100);
    knobs.write(bensId, annasId, `Line ${line}.`);
  }
  // Holding back the first page keeps the preloader on the screen long enough to be seen. Without
  // this a quick answer could remove it before the check.
  knobs.hold('/around');
  await openChat(anna, bensName);
  await sight(anna.page.locator('#preloader-contact')).toBeVisible();
  knobs.release();

  await sight(messageRow(anna, 'Line 1.')).toBeInViewport();
  await sight(messageRow(anna, 'Line 50.')).not.toBeInViewport();
  const unreadCount = async () =>
    ((await knobs.requestAs(annasId, 'GET /user/missed')) as { messageCount: number }).messageCount;
  // Of 105 unread messages, fewer than 100 left means that at least 6 were counted as read. More
  // than 60 left means at most 44, so messages that were loaded but not shown must not count.
  await expect.poll(unreadCount).toBeLessThan(100);
  expect(await unreadCount()).toBeGreaterThan(60);
  await sight(chatRow(anna, bensName)).toContainText(String(await unreadCount()));
});
