/*
 * Follows text from the message field to the other side: formatted, mentioned, answered, edited,
 * forwarded, or kept as a draft through interruptions. Checks on the page are paired with the
 * events that the server recorded, which show what was really sent. Much of this happens in its
 * own time, so the helpers below poll. Several steps wait until a message has lost its local id
 * before they act on it.
 */
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { chatRow, findChatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { untilReload } from '../support/untilReload';
import { beginWithMessage, messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';
const CHANNEL = 'Новости компании';

/**
 * Returns the poll unfinished: the caller adds the matcher, and the field is read again until it
 * fits.
 */
const written = (app: RunningApp) => expect.poll(() => messageField(app).textContent());
const blurred = (app: RunningApp) => expect.poll(() => app.page.locator('.handle-blur--active').count());
/**
 * Holds the payloads of all clients together since the server's record began, so two logged-in
 * users make two "logined" entries.
 */
const payloadsOf = ({ record }: LocalServer, name: string) =>
  record.events.filter((event) => event.name === name).map(({ payload }) => payload);

test('Anna mentions Ben in a formatted text, he answers, she corrects herself; and his draft outlives a time as a channel', async ({
  anna,
  ben,
  server,
}) => {
  const turnInto = (readOnly: 0 | 1) =>
    server.knobs.requestAs(server.accounts[0].id, `PUT /room/${server.roomId}`, { readOnly });
  // `Object` lets a payload of unknown type, even null, be read without throwing. A payload
  // without a draft yields undefined.
  const draftsSent = () => payloadsOf(server, 'draft_self').map((each) => Object(each).draftMessage?.message);
  const [, { id: userId, name }] = server.accounts;
  await expect.poll(() => payloadsOf(server, 'logined')).toHaveLength(2);
  await openChat(anna, GROUP);
  await type(anna, 'hi @oka');
  await anna.page.getByRole('option', { name }).click();
  // Goes to the start, selects two characters and makes them bold. That gives the entity at offset
  // 0 with length 2, while the mention begins after "hi " at offset 3.
  for (const key of ['Control+Home', 'Shift+ArrowRight', 'Shift+ArrowRight', 'Control+b'])
    await anna.page.keyboard.press(key);
  await send(anna);

  await chatRow(ben, GROUP).locator('.js-mention-notification').waitFor();
  await openChat(ben, GROUP);
  expect(await messageRow(ben, `hi @${name}`).locator('b').textContent()).toBe('hi');
  // An array must match in length too, so exactly one message has been sent. Its text travels as
  // hexadecimal digits, not in readable form.
  expect(payloadsOf(server, 'sendMessage')).toMatchObject([
    {
      localID: expect.stringMatching(/^_ /),
      message: expect.stringMatching(/^[\da-f]+$/),
      entities: [
        { type: 8, offset: 0, length: 2 },
        { type: 1, offset: 3, userId, roomID: `3-${server.roomId}` },
      ],
    },
  ]);

  await beginWithMessage(ben, 'hi', 'Reply');
  // The newline is typed as Enter, which sends the reply. Anna's name inside the row then shows
  // that it quotes her.
  await ben.page.keyboard.type('Hello to you\n');
  await messageRow(anna, 'Hello to you').getByText(server.accounts[0].name).waitFor();

  await send(anna, 'See you at te');
  await messageRow(ben, 'See you at te').waitFor();
  // An id that begins with "_" is the local one given before the server has answered. Only when it
  // has been replaced can the edit refer to a message that the server knows.
  await messageRow(anna, 'See you at te').and(anna.page.locator(':not([id^="_"])')).waitFor();
  // In the empty field, the arrow opens her last message for editing with the cursor at its end,
  // so "te" and "n" become "ten".
  await anna.page.keyboard.press('ArrowUp');
  await anna.page.keyboard.type('n\n');
  await messageRow(ben, 'See you at ten').waitFor();
  await written(anna).toBe('');

  // The menu's paste reads the clipboard without a key, which the page must be allowed to do.
  await type(anna, 'twice ');
  // End drops the selection, so that the paste adds to the text and does not replace it.
  for (const key of ['Control+a', 'Control+c', 'End']) await anna.page.keyboard.press(key);
  await messageField(anna).click({ button: 'right' });
  await anna.page.getByRole('menuitem', { name: 'Paste' }).click();
  await written(anna).toBe('twice twice ');

  await type(ben, 'I think that');
  await expect.poll(draftsSent).toContain('I think that');
  // Nothing waits for these last letters to reach the server before the group turns read-only. The
  // final check still wants them, so they must not depend on the draft that was already sent.
  await type(ben, ' we');
  await turnInto(1);
  await messageField(ben).waitFor({ state: 'hidden' });
  await ben.page.reload();
  await openChat(ben, GROUP);
  // A field that has not been drawn yet counts as hidden too. Waiting for the dialog first gives
  // the next check its meaning.
  await ben.page.locator('.dialog').waitFor();
  await messageField(ben).waitFor({ state: 'hidden' });
  expect(await chatRow(ben, GROUP).textContent()).not.toContain('I think');
  await turnInto(0);
  await written(ben).toBe('I think that we');
});

test('what Anna has typed, also as an edit, outlives a quit, a reload and a restart of the server', async ({
  anna,
  server,
}) => {
  // Text is stored a little after it is typed, so each interruption must wait until it shows up
  // here.
  const kept = () => anna.page.evaluate(() => localStorage.getItem('ls_kept_texts'));
  let text = '';
  // Each key is also the word typed before its interruption, and they run in this order. The text
  // grows from "quit" to "quitreload" and ends as "quitreloadoutage, and on".
  const interruptions = {
    quit: () => anna.restart(),
    reload: () => anna.page.reload(),
    async outage() {
      // Only the page's own probe tells it of the outage. Others fail by themselves when the server stops.
      const missed = anna.page.waitForEvent('requestfailed', (request) => request.url().endsWith('/test'));
      await server.stop();
      // Makes the page probe the server at once. The wait for the failure was set up before the
      // stop, so it cannot be missed.
      await anna.page.evaluate(() => dispatchEvent(new Event('online')));
      await missed;
      await untilReload(anna, async () => {
        // Listening begins before the server starts, or the first successful probe could slip by.
        // What is typed next falls between that probe and the reload, and must survive as well.
        await Promise.all([anna.page.waitForResponse((response) => response.url().endsWith('/test')), server.start()]);
        await anna.page.keyboard.type(', and on');
        text += ', and on';
      });
    },
  };

  await openChat(anna, 'Saved Messages');
  await send(anna, 'A note');
  await messageRow(anna, 'A note').and(anna.page.locator(':not([id^="_"])')).waitFor();
  // The edit is left unsent here and picked up again at the end, after all three interruptions
  // have passed in another chat.
  await beginWithMessage(anna, 'A note', 'Edit');
  await type(anna, ' and an edit');
  await expect.poll(kept).toContain('and an edit');

  await openChat(anna, GROUP);
  for (const [word, interrupt] of Object.entries(interruptions)) {
    await type(anna, word);
    text += word;
    await expect.poll(kept).toContain(text);
    await interrupt();
    await openChat(anna, GROUP);
    await written(anna).toBe(text);
  }

  await send(anna);
  await messageRow(anna, text).and(anna.page.locator(':not([id^="_"])')).waitFor();

  await openChat(anna, 'Saved Messages');
  await anna.sees('Edit message');
  await send(anna);
  await messageRow(anna, 'A note and an edit').waitFor();
  await written(anna).toBe('');
});

test('a refused forward leaves the text, which then goes to three chats; a forward also comes out of a channel', async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.addSamples();
  for (const text of ['First news', 'Second news']) server.knobs.write(benAccount.id, `3-${server.roomId}`, text);
  const anna = await (await launch()).signIn(annaAccount);

  await openChat(anna, GROUP);
  await type(anna, 'see this');
  await beginWithMessage(anna, 'First news', 'Forward');
  await blurred(anna).toBeGreaterThan(0);
  await anna.page.getByRole('searchbox').fill('Выезд на озеро');
  await anna.page.getByRole('list', { name: 'Messages' }).getByText(CHANNEL).click();
  await anna.sees('Message cannot be forwarded there');
  await anna.page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  // Closing the refusal drops the forward but not the text that was already in the field.
  await blurred(anna).toBe(0);
  await written(anna).toBe('see this');
  await anna.page.getByRole('searchbox').press('Escape');

  await beginWithMessage(anna, 'First news', 'Select');
  await messageRow(anna, 'Second news').click();
  await anna.page.locator('.message-tools-wrapper').getByRole('button', { name: 'Forward' }).click();
  await anna.page.getByText('Select multiple').click();
  const targets = ['Town hall', 'Saved Messages', 'Harbour Books'];
  for (const name of targets) await (await findChatRow(anna, name)).getByRole('checkbox').click();
  await anna.sees('2 messages will be forwarded to 3 chat rooms');
  await send(anna);
  await blurred(anna).toBe(0);
  for (const name of targets) {
    await openChat(anna, name);
    await messageRow(anna, 'Second news').waitFor();
    // Three rows in each chat: her own text and the two forwarded messages. A message sent twice
    // would make it four.
    await expect.poll(() => messageRow(anna, /see this|(First|Second) news/).count()).toBe(3);
  }

  await openChat(anna, CHANNEL);
  await beginWithMessage(anna, 'состоится', 'Forward');
  await anna.sees('1 message will be forwarded');
  // Giving up the forward must also hide the field again, as she cannot write in the channel.
  await anna.page.keyboard.press('Escape');
  await blurred(anna).toBe(0);
  await messageField(anna).waitFor({ state: 'hidden' });
  await beginWithMessage(anna, 'состоится', 'Forward');
  // A forward begun in the channel stays pending while she changes chats, and can then be sent
  // without any text of her own.
  await openChat(anna, GROUP);
  await written(anna).toBe('');
  await send(anna);
  await messageRow(anna, 'состоится').waitFor();
  // Covers the whole story, including the refused forward: none of its steps may have led a client
  // to report a socket error.
  expect(payloadsOf(server, 'socketerror')).toEqual([]);
});
