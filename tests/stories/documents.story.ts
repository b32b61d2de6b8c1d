import { expect as expectSight } from 'playwright/test';
import { expect, type RunningApp, test } from '../support';
import { fileOf } from '../support/attaching';
import { chooseDocumentToShow, openSharingMenu, reactToCall, showNewTable } from '../support/calls';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { OutsidePage } from '../support/OutsidePage';
import { PATIENCE_MS } from '../support/RunningApp';
import { beginWithMessage, messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const entry = (app: RunningApp, name: string) => app.page.getByRole('menuitem', { name, exact: true });
const dialogOf = (app: RunningApp) => app.page.getByRole('dialog');
const press = (app: RunningApp, name: string) => dialogOf(app).getByRole('button', { name, exact: true }).click();
const opened = (app: RunningApp) => app.inHost(({ desktop }) => desktop.opened);

async function chooseForCollaboration(app: RunningApp, name: string): Promise<void> {
  await app.page.locator('.js-message-attachment').click();
  await entry(app, 'Document for collaboration').hover();
  await entry(app, name).click();
}

const callWindow = (app: RunningApp) => app.page.locator('.conference-modal');
const shown = (app: RunningApp) => callWindow(app).locator('iframe');
const shownText = (app: RunningApp, name: string) =>
  callWindow(app).frameLocator(`iframe[title="${name}"]`).getByRole('textbox');

test('a table travels from Anna to Ben, who reads what she wrote; a file is converted', async ({ launch, server }) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.openSuiteTo(annaAccount.id);
  const { roomID } = server.knobs.write(benAccount.id, annaAccount.id, 'Send me the plan');
  server.knobs.addFile('report', 'Figures', 'application/pdf');
  server.knobs.sendSample(benAccount.id, roomID, 'file', 'report.pdf');
  const [anna, ben] = await Promise.all([
    launch().then((app) => app.signIn(annaAccount)),
    launch().then((app) => app.signIn(benAccount)),
  ]);
  await Promise.all([openChat(anna, 'Ben Okafor'), openChat(ben, 'Anna Lindgren')]);

  await messageField(anna).fill('Here it is');
  await chooseForCollaboration(anna, 'Create a table');
  await dialogOf(anna).getByRole('textbox').waitFor();
  await anna.page.keyboard.type('Plan');
  await press(anna, 'Create');
  await anna.sees('The table has been created');
  await press(anna, 'Close');
  expect(server.record.events.filter(({ name }) => name === 'sendMessage')).toEqual([]);
  await send(anna);
  await messageRow(ben, 'Plan.xlsx').getByText('Here it is').waitFor();

  await messageRow(anna, 'Plan.xlsx').getByRole('button', { name: 'Open' }).click();
  await press(anna, 'Open');
  const editor = new OutsidePage(anna, '/doc.html?id=');
  await editor.signIn(annaAccount);
  await editor.fill('textarea', 'First the roof');
  await editor.click('Save');
  await editor.read('output', 'Saved');
  const titles = () =>
    anna.inHost(({ runtime }) =>
      runtime.windows.all().flatMap(({ views }) => views.map(({ contents }) => contents.navigation.title)),
    );
  await expect.poll(titles).toEqual(['Plan.xlsx']);

  await messageRow(ben, 'Plan.xlsx').getByRole('button', { name: 'Open' }).click();
  await dialogOf(ben).getByText('Read only').click();
  await press(ben, 'Open');
  const reader = new OutsidePage(ben, '/doc.html?uid=');
  expect(await reader.read('textarea')).toEqual({ value: 'First the roof', isReadOnly: true });
  await ben.window('browser-panel.html');

  await beginWithMessage(anna, 'report', 'Convert for collaboration');
  await anna.sees('The document has been converted');
  await messageRow(ben, /Document_.*\.pdf/)
    .locator('.message-replied')
    .waitFor();

  const picker = anna.page.waitForEvent('filechooser');
  await press(anna, 'Close');
  await chooseForCollaboration(anna, 'Upload a document from your device');
  await (await picker).setFiles(fileOf(anna, 'minutes.final.docx', 'Agreed'));
  await anna.sees('Document "minutes" has been uploaded and can be sent to the "Ben Okafor" chat');
  await press(anna, 'Close');
  await send(anna);
  await messageRow(ben, 'minutes.docx').getByText('minutes.docx').click({ button: 'right' });
  await entry(ben, 'Document management').hover();
  await entry(ben, 'Copy link').click();
  await expect.poll(() => ben.page.evaluate(() => navigator.clipboard.readText())).toContain('/doc.html?uid=');

  // Ben has no account of the suite.
  await ben.page.locator('.js-message-attachment').click();
  await entry(ben, 'Location').waitFor();
  expect([await entry(ben, 'Document for collaboration').count(), await ben.button('Ombra').count()]).toEqual([0, 0]);
});

test('the strip leads through the modules, which keep their pages for their user', async ({ launch, server }) => {
  const [account, nextAccount] = server.accounts;
  server.knobs.openSuiteTo(account.id, nextAccount.id);
  server.knobs.shareDocument(account.id, `3-${server.roomId}`, 'Route.pintel');
  const anna = await (await launch()).signIn(account);
  const strip = anna.page.getByRole('complementary', { name: 'Services' });
  const untilActive = (name: string) => strip.locator(`#${name}[aria-current]`).waitFor();
  const viewOf = (name: string) => new OutsidePage(anna, `:${server.state.sitePorts.get(name)}/`);
  await untilActive('Cordo');
  expect(await strip.getByRole('button').evaluateAll((all) => all.map(({ id }) => id))).toEqual([
    'Cordo',
    'Ombra',
    'Pintel',
    'Calendar',
  ]);
  await strip.locator('#Calendar svg').waitFor();
  await expect
    .poll(() => strip.locator('#Ombra img').evaluate((icon: HTMLImageElement) => icon.naturalWidth))
    .toBeGreaterThan(0);

  await anna.button('Ombra').click();
  const ombra = viewOf('Ombra');
  await ombra.signIn(account);
  await ombra.read('a', 'Route.pintel');
  await ombra.fill('input', 'Still here');
  await anna.page.keyboard.press('F10');
  await untilActive('Cordo');
  await anna.page.keyboard.press('Escape');
  const requestCount = server.record.requests.length;
  await anna.button('Ombra').click();
  expect(await ombra.read('input')).toMatchObject({ value: 'Still here' });
  expect(server.record.requests.slice(requestCount).filter(({ path }) => !path.startsWith('/api/v2'))).toEqual([]);

  await ombra.click('About Ombra');
  await ombra.read('h1', 'About Ombra');
  await anna.button('Back').click();
  await ombra.click('Help');
  await expect.poll(() => opened(anna)).toEqual(['https://larkfield.example/help']);
  await ombra.click('Route.pintel');
  await new OutsidePage(anna, '/doc.html?id=').read('button', 'Save');
  await ombra.click('Pintel');
  await untilActive('Pintel');
  await viewOf('Pintel').click('Route.pintel');
  await new OutsidePage(anna, '#12').read('h1', 'Route.pintel');
  const windowCount = () => anna.inHost(({ runtime }) => runtime.windows.all().length);
  expect(await windowCount()).toBe(2);

  // The next person at this machine finds neither her document nor her login.
  await anna.button('Cordo').click();
  await anna.button(account.name).click();
  await anna.button('Logout').click();
  await anna.signIn(nextAccount);
  await expect.poll(windowCount).toBe(1);
  await anna.button('Ombra').click();
  await ombra.read('button', 'Sign in');
});

test('a document is shown to all in a call, also to who comes late, until it is stopped or its owner leaves', async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount, { id: veraId }] = server.accounts;
  server.knobs.openSuiteTo(annaAccount.id);
  const [anna, ben] = await Promise.all([
    launch().then((app) => app.signIn(annaAccount)),
    launch().then((app) => app.signIn(benAccount)),
  ]);
  await Promise.all([anna, ben].map((app) => openChat(app, 'Weekly sync')));
  await anna.page.locator('.heading--main .js-btn-audiocall').click();
  await press(anna, 'Call');
  await reactToCall(ben, 'Decline');
  // She stays when Anna leaves.
  const { list } = (await server.knobs.requestAs(veraId, 'GET /conference')) as { list: { _id: string }[] };
  server.knobs.joinCall(list[0]?._id ?? '', veraId);

  await showNewTable(anna, 'Plan');
  await messageRow(ben, 'Plan.xlsx').waitFor();
  await ben.page.locator('.heading--main .js-item-call').getByRole('button').click();
  await sight(shownText(ben, 'Plan.xlsx')).toHaveAttribute('readonly');

  await callWindow(anna).locator('.js-tools-camera').click();
  const annaInCall = callWindow(ben).getByRole('listitem').filter({ hasText: annaAccount.name });
  const switchTo = async (what: string) => {
    await annaInCall.click({ button: 'right' });
    await entry(ben, 'Switch video').hover();
    await entry(ben, what).click();
  };
  await sight(annaInCall.locator('video')).toHaveAttribute('data-state', 'play');
  await switchTo('Switch to the camera');
  await sight(shown(ben)).toHaveCount(0);
  await switchTo('Switch to document sharing');
  await shownText(ben, 'Plan.xlsx').waitFor();

  await openSharingMenu(anna);
  await entry(anna, 'Stop sharing the document').click();
  for (const app of [anna, ben]) await sight(shown(app)).toHaveCount(0);

  const picker = anna.page.waitForEvent('filechooser');
  await chooseDocumentToShow(anna, 'Upload a document from your device');
  await (await picker).setFiles(fileOf(anna, 'Minutes.docx', 'Agreed'));
  await anna.sees('Opening "Minutes"');
  await press(anna, 'Close');
  await shownText(ben, 'Minutes.docx').waitFor();
  await callWindow(anna).getByRole('button', { name: 'Hang up' }).click();
  await entry(anna, 'Leave the call').click();
  await sight(shown(ben)).toHaveCount(0);
  await sight(callWindow(ben)).toBeVisible();
});
