/*
 * A session ends here either because the password is changed on the server or because the user
 * signs out, and the stories check what becomes of unsent work. After a forced end, failed texts,
 * a half uploaded file and a draft must come back to the same user and stay hidden from another
 * who signs in between. After a confirmed sign-out they are gone. The sign-in form marks the end
 * of a session, so the steps wait for it before they sign in again.
 */
import { randomBytes } from 'node:crypto';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { attach, fileOf } from '../support/attaching';
import { changePassword } from '../support/changePassword';
import { chatRow, openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { setNetwork } from '../support/setNetwork';
import { untilReload } from '../support/untilReload';
import { messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const redoOf = (app: RunningApp, text: string) => messageRow(app, text).locator('.js-repeat-send');
const payloadsOf = ({ record }: LocalServer) => record.events.filter(({ name }) => name === 'sendMessage');
const signInForm = (app: RunningApp) => app.page.getByPlaceholder('Login', { exact: true });
/**
 * Only rows with an id are read, and runs of white space become single spaces, so a row can be
 * compared as one line in its order.
 */
const rowsOf = async (app: RunningApp) =>
  (await historyOf(app).locator('.message[id]').allTextContents()).map((text) => text.replace(/\s+/g, ' ').trim());

/**
 * Returns without waiting for the sign-in form, because a question about unsent messages may come
 * first.
 */
async function signOut(app: RunningApp, name: string): Promise<void> {
  await app.button(name).click();
  await app.button('Logout').click();
}

test('what waits when the server ends the session waits on for the same user, and nobody else sees it', async ({
  anna: app,
  server,
}) => {
  const [anna, ben, vera] = server.accounts;
  server.knobs.write(vera.id, anna.id, 'Good morning');
  await openChat(app, vera.name);

  await setNetwork(server, app, false);
  await send(app, 'Written on the train');
  await untilReload(app, () => setNetwork(server, app, true));
  await openChat(app, vera.name);
  await redoOf(app, 'Written on the train').waitFor();
  server.knobs.write(vera.id, anna.id, 'Where are you?');
  await app.sees('Where are you?');
  // Anna's page is not told of her next message, so the text has reached the server while her page
  // has yet to learn of it.
  server.knobs.withholdNext('newmessage', anna.id);
  await send(app, 'Arrived unseen');
  // The train text never left the page, so this single event is "Arrived unseen".
  await expect.poll(() => payloadsOf(server)).toHaveLength(1);
  await attach(app, fileOf(app, 'plan.bin', randomBytes(3_000_000)));
  // The file stops after a third of its 3,000,000 bytes and is still under way when the session
  // ends.
  server.knobs.spoilNextUpload({ by: 'stall', afterBytes: 1_000_000 });
  await send(app, '');
  await messageRow(app, /% uploaded/).waitFor();
  await type(app, 'Half a thought');

  // The old password no longer works, so the later sign-in needs the account that this returns.
  const annaAnew = await changePassword(server, anna);
  await signInForm(app).waitFor();
  await app.signIn(ben);
  await openChat(app, 'Saved Messages');
  // Looks through the whole page, so a trace in the list of chats or in the message field would
  // count, too.
  expect(await app.page.getByText(/the train|plan\.bin|Half a thought/).count()).toBe(0);
  await signOut(app, ben.name);
  await signInForm(app).waitFor();

  await app.signIn(annaAnew);
  await openChat(app, vera.name);
  await redoOf(app, 'Written on the train').waitFor();
  await expect.poll(() => messageField(app).textContent()).toBe('Half a thought');
  // The failed text keeps its place above the question that came after it, and the stalled file
  // stands last.
  await expect
    .poll(() => rowsOf(app))
    .toEqual([
      expect.stringContaining('Good morning'),
      expect.stringContaining('Written on the train'),
      expect.stringContaining('Where are you?'),
      expect.stringContaining('Arrived unseen'),
      expect.stringContaining('plan.bin'),
    ]);
  await redoOf(app, 'Written on the train').click();
  // "Redo" sends the text as a new message, so its row moves from second place to the end.
  await expect.poll(async () => (await rowsOf(app)).at(-1)).toContain('Written on the train');
  // Three rows mean no doubles. "Arrived unseen" is the likeliest one, as both the page and the
  // server have a copy.
  await expect.poll(() => messageRow(app, /Arrived unseen|the train|plan\.bin/).count()).toBe(3);
});

test('who writes on while the session ends tells the sign-in form nothing, and does not send it', async ({
  anna: app,
  server,
}) => {
  const [anna] = server.accounts;
  const { keyboard } = app.page;
  await openChat(app, 'Weekly sync');
  await type(app, 'One ');
  // The page asks in vain for a new session before it shows the form.
  server.knobs.hold('/user/signin');
  await changePassword(server, anna);
  const passwords = () =>
    server.record.requests.filter(({ path }) => path.endsWith('/user/signin')).map(({ body }) => Object(body).password);
  // Once the old password has been sent, the page is waiting for the held answer. What is typed
  // next falls between the end of the session and the form.
  await expect.poll(passwords).toContain(anna.password);
  await keyboard.type('thought\nand another\n');
  server.knobs.release();
  await signInForm(app).waitFor();
  // On the form a letter would change a field and Enter would submit it. The fields must hold what
  // they held, with the password empty.
  await keyboard.type('and more\n\n\n\n');
  const fields = app.page.locator('.auth-field');
  expect(await fields.evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value))).toEqual([
    'larkfield',
    anna.login,
    '',
  ]);
  // The set ignores how often the page asked. Stray letters submitted as a password would add a
  // second entry.
  expect(new Set(passwords())).toEqual(new Set([anna.password]));
});

test('a sign-out asks about what has not been sent, and how many that are', async ({ anna: app, server }) => {
  const [anna, , vera] = server.accounts;
  server.knobs.write(vera.id, anna.id, 'Good morning');
  await openChat(app, vera.name);
  await setNetwork(server, app, false);
  await send(app, 'One');
  // The unsent messages lie in two chats, so the question must count beyond the open one to reach
  // 2.
  await openChat(app, 'Saved Messages');
  await send(app, 'Two');

  await signOut(app, anna.name);
  await app.sees('2 messages have not been sent');
  // Escape declines: Anna stays signed in and "One" still waits.
  await app.page.keyboard.press('Escape');
  await chatRow(app, vera.name).getByText('One').waitFor();
  // The same question is asked when the sign-out comes from the menu, but in a dialog of the host,
  // whose last message is read here. Anna is still signed in after it.
  await app.page.getByRole('menuitem', { name: 'File', exact: true }).click();
  await app.page.getByRole('menu').getByText('Log out of profile', { exact: true }).click();
  await expect
    .poll(() => app.inHost(({ desktop }) => desktop.dialogs.messages.at(-1)?.detail))
    .toContain('2 messages have not been sent');
  await signOut(app, anna.name);
  await app.sees('2 messages have not been sent');
  await app.page.locator('.popup--confirmation .js-submit-btn').click();
  await signInForm(app).waitFor();

  await setNetwork(server, app, true);
  await app.signIn(anna);
  await chatRow(app, vera.name).getByText('Good morning').waitFor();
  // The confirmed sign-out has dropped both messages, so this one leads to the form without a
  // question.
  await signOut(app, anna.name);
  await signInForm(app).waitFor();
});
