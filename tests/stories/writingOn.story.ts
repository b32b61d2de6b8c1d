import { expect as expectSight } from 'playwright/test';
import { expect, type RunningApp, test } from '../support';
import { reactToCall } from '../support/calls';
import { chatRow, chooseInChatMenu, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import { openSettings } from '../support/openSettings';
import { PATIENCE_MS } from '../support/RunningApp';
import { setNetwork } from '../support/setNetwork';
import { beginWithMessage, messageField } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

const GROUP = 'Weekly sync';

/** What the mouse does in the middle of a sentence, and how it leaves off. */
const ERRANDS: Record<string, (anna: RunningApp) => Promise<unknown>> = {
  async "closes another chat's menu"(anna) {
    const { page } = anna;
    await chatRow(anna, 'Ben Okafor').click({ button: 'right' });
    await page.locator('#context-menu-wrapper').getByRole('menuitem').first().waitFor();
    await page.keyboard.press('Escape');
    await page.locator('#context-menu-wrapper').getByRole('menuitem').first().waitFor({ state: 'detached' });
  },
  'mutes another chat': (anna) => chooseInChatMenu(anna, 'Ben Okafor', 'Turn off notifications'),
  'clicks beside the messages': ({ page }) => page.locator('.dialog-chat').click({ position: { x: 3, y: 3 } }),
  'clicks on the heading': ({ page }) => page.locator('.dialog-heading').click({ position: { x: 400, y: 3 } }),
  async 'closes the search'({ page }) {
    await page.locator('.header-search input').click();
    await page.keyboard.type('cla');
    await page.locator('.js-search-clear').first().click();
    await page.locator('.dialog-heading').click({ position: { x: 400, y: 3 } });
  },
  async 'turns a switch in the details'(anna) {
    await openInfoPanel(anna);
    await anna.page.locator('.info-panel .component-ui__switch').first().click();
  },
  async 'thinks better of deleting the group'(anna) {
    await openInfoPanel(anna);
    await anna.page.locator('.info-panel').getByRole('button', { name: 'Delete group' }).click();
    await anna.page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
    await anna.page.getByRole('dialog').waitFor({ state: 'detached' });
  },
  async 'closes her own menu'({ page }) {
    await page.locator('.js-user-profile').click();
    await page.keyboard.press('Escape');
  },
  async 'looks into the settings'(anna) {
    const settings = await openSettings(anna, 'Profile');
    await anna.page.keyboard.press('Escape');
    await settings.waitFor({ state: 'detached' });
  },
  async 'looks at the stickers'({ page }) {
    await page.locator('.js-stickers-btn').click();
    await page.locator('.stickers').first().waitFor();
    await page.keyboard.press('Escape');
  },
};

test('whatever the mouse does in the middle of a sentence, the rest of it follows where it began', async ({
  anna,
  server,
}) => {
  const [annas, bens] = server.accounts;
  server.knobs.write(bens.id, annas.id, 'Good morning');
  await openChat(anna, GROUP);
  const { page } = anna;
  let said = '';
  for (const [name, errand] of Object.entries(ERRANDS)) {
    await page.keyboard.type(' begun');
    await errand(anna);
    await page.keyboard.type(' ended');
    said += ' begun ended';
    await sight(messageField(anna), name).toHaveText(said.trim());
    await sight(chatRow(anna, GROUP), name).toHaveAttribute('aria-current', 'true');
  }
  await page.keyboard.press('Enter');
  await messageRow(anna, said.trim()).waitFor();
});

test('a question hears no Enter that began before it showed, held or pressed twice', async ({ anna, server }) => {
  await openChat(anna, GROUP);
  await openInfoPanel(anna);
  const { page } = anna;
  const question = page.getByRole('dialog');
  const button = page.locator('.info-panel').getByRole('button', { name: 'Delete group' });
  for (const keys of [['Enter', 'Enter'], ['Enter']]) {
    await button.focus();
    for (const key of keys) await page.keyboard.down(key);
    // The engine repeats it by itself only on a real keyboard.
    await page.keyboard.down('Enter');
    await page.keyboard.up('Enter');
    await question.waitFor();
    expect(server.record.requests.filter(({ method }) => method === 'DELETE')).toEqual([]);
    await page.keyboard.press('Escape');
    await question.waitFor({ state: 'detached' });
  }
  await sight(chatRow(anna, GROUP)).toBeVisible();
});

test('Anna mutes herself in a docked call and writes on', async ({ launch, server }) => {
  const [annas, bens] = server.accounts;
  const anna = await (await launch({ hasDevices: true })).signIn(annas);
  const { page } = anna;
  server.knobs.write(bens.id, annas.id, 'Call me');
  await openChat(anna, bens.name);
  await messageField(anna).pressSequentially('See you');
  server.knobs.ringAs(bens.id, annas.id);
  await reactToCall(anna, 'Answer');
  for (const [device, rest] of Object.entries({ microphone: ' at ten', camera: ' or so' })) {
    const tool = page.locator(`#conference-modal-mode .js-tools-${device}`);
    const look = () => tool.getAttribute('data-melbo-title');
    const before = await look();
    await tool.click();
    await expect.poll(look).not.toBe(before);
    const after = await look();
    await page.keyboard.type(rest);
    expect(await look()).toBe(after);
  }
  await sight(messageField(anna)).toHaveText('See you at ten or so');
});

test('a refusal that comes late takes neither words nor Enter from who is writing', async ({ anna, server }) => {
  const { page } = anna;
  const notice = page.locator('#main-modal').getByRole('alert');
  const path = `/room/${server.roomId}`;
  await openChat(anna, GROUP);
  server.knobs.answerWith({ path, method: 'DELETE', status: 500 });
  server.knobs.hold(path);
  await chooseInChatMenu(anna, GROUP, 'Delete');
  await anna.button('Yes').click();
  await page.keyboard.type('half a ');
  server.knobs.release();
  await notice.waitFor();
  await page.keyboard.type('sentence');
  await sight(messageField(anna)).toHaveText('half a sentence');
  await page.keyboard.press('Enter');
  await messageRow(anna, 'half a sentence').waitFor();
  await sight(notice).toBeVisible();
  await page.keyboard.press('Escape');
  await notice.waitFor({ state: 'detached' });
  await sight(chatRow(anna, GROUP)).toHaveAttribute('aria-current', 'true');
});

test('a question that comes when Anna has gone on to another chat takes none of her keys', async ({ anna, server }) => {
  const [annas, bens, veras] = server.accounts;
  const { page } = anna;
  server.knobs.write(bens.id, annas.id, 'Good morning');
  await server.knobs.requestAs(veras.id, 'POST /room', { name: 'Book club', users: `${annas.id},${bens.id}` });
  await openChat(anna, 'Book club');
  await openInfoPanel(anna);
  const leave = page.locator('.info-panel').getByRole('button', { name: 'Leave group' });
  await leave.waitFor();
  server.knobs.setDelay(3000);
  await leave.click();
  await openChat(anna, bens.name);
  await page.keyboard.type('See you');
  const question = page.locator('#main-modal [data-aside]');
  await question.waitFor();
  await page.keyboard.type(' at ten');
  await page.keyboard.press('Enter');
  await messageRow(anna, 'See you at ten').waitFor();
  await sight(question).toBeVisible();
  expect(server.record.requests.filter(({ path }) => path.endsWith('/leave'))).toEqual([]);
});

test('what Anna types where she cannot write goes to nobody, whatever keys had led to before', async ({
  anna,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  const { page } = anna;
  const { knobs, record } = server;
  await knobs.requestAs(veras.id, 'POST /room', { name: 'News', users: `${annas.id},${bens.id}`, readOnly: 1 });
  for (const { id } of [bens, veras]) knobs.write(id, annas.id, 'Good morning');
  await openChat(anna, veras.name);
  await chatRow(anna, veras.name).focus();
  await page.keyboard.press('ArrowDown');
  await chatRow(anna, 'News').click();
  await page.locator('.heading--main').getByText('News').waitFor();
  await page.keyboard.type('I will tell her');
  await page.keyboard.press('Enter');
  await sight(chatRow(anna, 'News')).toHaveAttribute('aria-current', 'true');
  for (const { name } of [bens, veras]) {
    await openChat(anna, name);
    await sight(messageField(anna)).toHaveText('');
  }
  expect(record.events.filter(({ name }) => name === 'sendMessage')).toEqual([]);
});

test('no chat opens in the place of the one in which Anna writes: that of her new group, or of her call that Ben gives to more people', async ({
  anna,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  const { page } = anna;
  const { knobs } = server;
  knobs.write(bens.id, annas.id, 'Call me');
  await openChat(anna, bens.name);
  await anna.button('new').click();
  const modal = page.locator('.group-modal');
  await modal.getByRole('textbox', { name: 'group name' }).fill('Launch');
  while (!(await anna.button('Create').count())) await anna.button('Next').click();
  await modal.locator('.person-row', { hasText: veras.name }).click();
  knobs.hold('/room/');
  await anna.button('Create').click();
  await page.keyboard.press('Escape');
  await modal.waitFor({ state: 'detached' });
  await page.keyboard.type('I think');
  knobs.release();
  await chatRow(anna, 'Launch').waitFor();
  await page.keyboard.type(' she is wrong');
  await sight(messageField(anna)).toHaveText('I think she is wrong');
  await sight(chatRow(anna, bens.name)).toHaveAttribute('aria-current', 'true');
  await page.keyboard.press('Enter');

  const { confId } = knobs.ringAs(bens.id, annas.id);
  await reactToCall(anna, 'Answer');
  await page.locator('.conference-modal').waitFor();
  await page.keyboard.type('And so');
  const made = await knobs.requestAs(bens.id, 'POST /room', { name: 'Three', users: `${annas.id},${veras.id}` });
  const { _id: roomId } = (made as { room: { _id: string } }).room;
  knobs.emitAs(bens.id, 'conference_move_to_room', { confId, roomId });
  await page.locator('.conference-modal').getByText('Three').first().waitFor();
  await page.keyboard.type(' is he');
  await page.keyboard.press('Enter');
  await messageRow(anna, 'And so is he').waitFor();
  await sight(chatRow(anna, bens.name)).toHaveAttribute('aria-current', 'true');
});

test('Anna comes back to where she was: behind a blank, beside a search, and to what she has pressed in a dialog', async ({
  anna,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const { page } = anna;
  server.knobs.write(bens.id, annas.id, 'Good morning');
  await openChat(anna, GROUP);
  await page.keyboard.type('See ');
  await openChat(anna, bens.name);
  await openChat(anna, GROUP);
  await sight(messageField(anna)).toHaveText('See');
  await page.keyboard.type('you');
  await sight(messageField(anna)).toHaveText('See you');

  await anna.button('Search in this chat').click();
  const search = page.locator('.message-search-field');
  await page.keyboard.type('morning');
  await messageField(anna).click();
  await page.keyboard.press('Escape');
  await sight(search).toHaveCount(0);
  await sight(chatRow(anna, GROUP)).toHaveAttribute('aria-current', 'true');

  const settings = await openSettings(anna, 'Localization');
  await page.keyboard.press('Tab');
  await sight(settings.getByRole('button', { name: /^Privacy/ })).toBeFocused();
});

/** How Anna goes on to Ben's chat. `hold` is called just before she chooses it. */
const WAYS_ON: Record<string, (anna: RunningApp, name: string, hold: () => void) => Promise<unknown>> = {
  'a click on the row'(anna, name, hold) {
    hold();
    return chatRow(anna, name).click();
  },
  async 'Enter on the row'(anna, name, hold) {
    await chatRow(anna, name).focus();
    hold();
    await anna.page.keyboard.press('Enter');
  },
  async 'a search'(anna, name, hold) {
    await anna.page.getByRole('searchbox').fill(name);
    const hit = anna.page.getByRole('list', { name: 'Users' }).getByRole('listitem').filter({ hasText: name });
    await hit.waitFor();
    hold();
    await hit.click();
  },
  async 'a notice'(anna, _name, hold) {
    await anna.hideWindow();
    hold();
    await anna.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
    await anna.lookAtWindow();
  },
  async 'a forward'(anna, name, hold) {
    await beginWithMessage(anna, 'Good morning', 'Forward');
    hold();
    await chatRow(anna, name).click();
  },
};

test('a chat opens at once, however slow the server is, and what Anna types next is written there', async ({
  anna,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  const { knobs } = server;
  await expect.poll(() => server.record.events.map(({ name }) => name)).toContain('login');
  await anna.hideWindow();
  for (const { id } of [veras, bens]) knobs.write(id, annas.id, 'Good morning');
  await expect.poll(() => anna.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.title)).toBe(bens.name);
  await anna.lookAtWindow();
  let said = '';
  for (const [way, goOn] of Object.entries(WAYS_ON)) {
    await openChat(anna, veras.name);
    await sight(messageField(anna), way).toHaveText('');
    await goOn(anna, bens.name, () => knobs.hold(''));
    await anna.page.keyboard.type('on');
    said += 'on';
    await sight(messageField(anna), way).toHaveText(said);
    await sight(anna.page.locator('.dialog .js-heading-name'), way).toHaveText(bens.name);
    knobs.behave();
    await anna.page.getByRole('searchbox').fill('');
  }
});

test('a chat that Anna chooses while the page is about to load anew is open after it, too', async ({
  anna,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  const { page } = anna;
  for (const { id } of [veras, bens]) server.knobs.write(id, annas.id, 'Good morning');
  await openChat(anna, veras.name);
  // It waits while a field has the keyboard.
  await chatRow(anna, veras.name).focus();
  // Before it, all is stored. That can take a moment, in which the user sees nothing of it.
  const isLeaving = anna.inHost(({ container, TYPES }) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    return new Promise<void>((resolve) => {
      contents.reload = resolve;
    });
  });
  await setNetwork(server, anna, false);
  await setNetwork(server, anna, true);
  await isLeaving;
  await openChat(anna, bens.name);
  const loaded = page.waitForEvent('load');
  await anna.inHost(({ container, TYPES }) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    Reflect.deleteProperty(contents, 'reload');
    contents.reload();
  });
  await loaded;
  await messageField(anna).waitFor();
  await page.keyboard.type('See you');
  await sight(messageField(anna)).toHaveText('See you');
  await sight(chatRow(anna, bens.name)).toHaveAttribute('aria-current', 'true');
});
