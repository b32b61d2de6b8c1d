import { expect as expectPage } from 'playwright/test';
import { expect, type RunningApp, test } from '../support';
import { chatRow, chatRows, findChatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sees = expectPage.configure({ timeout: PATIENCE_MS });
const counterOf = (app: RunningApp, name: string) => chatRow(app, name).locator('.js-contact-notification');
const blurred = (app: RunningApp) => app.page.locator('.handle-blur--active');

async function startForward(app: RunningApp, text: string): Promise<void> {
  await messageRow(app, text).last().getByText(text).click({ button: 'right' });
  await app.page.getByRole('menuitem', { name: 'Forward' }).click();
  await sees(blurred(app).first()).toBeAttached();
}

test('rows follow a talk of two people, also across an outage', async ({ anna, ben, server }) => {
  const [annas, bens, veras] = server.accounts;
  server.knobs.write(annas.id, bens.id, 'Are you in?');
  server.knobs.write(veras.id, annas.id, 'Lunch?');
  await openChat(anna, veras.name);
  await sees(chatRow(anna, bens.name).getByRole('img', { name: 'Delivered' })).toBeVisible();

  await openChat(ben, annas.name);
  await sees(chatRow(anna, bens.name).getByRole('img', { name: 'Read' })).toBeVisible();
  await type(ben, 'Yes');
  await sees(chatRow(anna, bens.name)).toContainText('typing');
  await send(ben);
  await sees(chatRows(anna).first()).toContainText(/Ben Okafor.*Yes/s);
  await sees(counterOf(anna, bens.name)).toHaveText('1');

  await openChat(anna, bens.name);
  await sees(counterOf(anna, bens.name)).toBeHidden();
  await messageField(anna).press('Escape');
  await anna.sees('Select a chat to start messaging');

  server.knobs.cutLine();
  await expect.poll(() => server.record.connections.some(({ isOpen }) => isOpen)).toBe(false);
  for (const text of ['One', 'Two']) server.knobs.write(bens.id, annas.id, text);
  server.knobs.restoreLine();
  await sees(counterOf(anna, bens.name)).toHaveText('2');
});

test('a forward takes the typed text along, leaves it at a cancel, and also comes out of a channel', async ({
  launch,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  server.knobs.addSamples();
  server.knobs.write(veras.id, annas.id, 'The plan is ready');
  const anna = await (await launch()).signIn(annas);
  await openChat(anna, veras.name);
  await messageField(anna).fill('see this');

  await startForward(anna, 'The plan is ready');
  await messageField(anna).press('Escape');
  await sees(blurred(anna)).toHaveCount(0);
  await sees(messageField(anna)).toHaveText('see this');

  await startForward(anna, 'The plan is ready');
  await openChat(anna, bens.name);
  await sees(blurred(anna)).toHaveCount(0);
  await sees(anna.page.locator('.dialog-keyboard')).toContainText('The plan is ready');
  await sees(messageField(anna)).toHaveText('see this');
  await send(anna);
  await sees(chatRow(anna, bens.name)).toContainText('The plan is ready');
  await sees(messageRow(anna, 'see this')).toHaveCount(1);

  await openChat(anna, 'Новости компании');
  await startForward(anna, 'состоится');
  await anna.page.keyboard.press('Escape');
  await sees(blurred(anna)).toHaveCount(0);

  await startForward(anna, 'состоится');
  await anna.page.getByRole('switch', { name: 'Select multiple' }).click();
  for (const name of ['Saved Messages', 'Weekly sync'])
    await (await findChatRow(anna, name)).getByRole('checkbox').click();
  await anna.page.locator('.dialog-keyboard').getByRole('button', { name: /^Send/ }).click();
  await sees(blurred(anna)).toHaveCount(0);
  for (const name of ['Saved Messages', 'Weekly sync'])
    await sees(await findChatRow(anna, name)).toContainText('состоится');
});

test('the large account pages to its end past a failed page, with a message for a far chat meanwhile', async ({
  launch,
  server,
}) => {
  const [annas] = server.accounts;
  server.knobs.addLargeAccount();
  const pageOf = async (page: number) => {
    const data = await server.knobs.requestAs(annas.id, `GET /user/history/${page}`);
    return (data as { list: { chatType: number; chatId: string }[] }).list;
  };
  let total = 0;
  for (let page = 1; total === (page - 1) * 50; page++) total += (await pageOf(page)).length;
  const far = (await pageOf(80)).find(({ chatType }) => chatType === 1);
  server.knobs.answerWith({ path: '/user/history/3', status: 500 });
  const anna = await (await launch()).signIn(annas);
  await chatRows(anna).first().waitFor();

  server.knobs.write(far?.chatId ?? '', annas.id, 'From far below');
  await sees(chatRows(anna).first()).toContainText('From far below');

  const list = anna.page.locator('.contacts .js-scroll');
  const hasAskedBeyond = () =>
    server.record.requests.some(({ path }) => path.endsWith(`/history/${Math.ceil(total / 50) + 1}`));
  const scrollOn = async () => {
    await list.evaluate((scroller) => void scroller.scrollTo(0, scroller.scrollHeight));
    return hasAskedBeyond();
  };
  await expect.poll(scrollOn, { interval: 10, timeout: 240_000 }).toBe(true);

  expect(total).toBeGreaterThanOrEqual(5000);
  await sees(list.locator('.js-rows')).toHaveCSS('height', `${total * 68}px`);
  expect(await chatRows(anna).count()).toBeLessThan(60);
});
