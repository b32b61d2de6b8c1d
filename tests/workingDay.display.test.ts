/*
 * Plays one long story on a single virtual display: two people, and for a while a guest, each in
 * an app of their own, talk through the same local server. What one does is mostly checked in the
 * window of another, so a step passes only once its effect has travelled through the server. The
 * steps lean on each other: early messages are answered, reacted to and pinned later, and the
 * group made midway is opened again after the restart. Moving or dropping a step can therefore
 * break ones far below it.
 */
import { expect as expectSight } from 'playwright/test';
import { afterAll, beforeAll } from 'vitest';
import type { MenuItem } from '../app/runtime/api';
import { startVirtualDisplay, type VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import { expect, type RunningApp, test } from './support';
import { acceptSaving } from './support/acceptSaving';
import { attach, fileOf } from './support/attaching';
import { hearsSomebody, reactToCall, seesPicture } from './support/calls';
import { chatRow, openChat } from './support/chats';
import { messageRow } from './support/history';
import { openSettings } from './support/openSettings';
import { PATIENCE_MS } from './support/RunningApp';
import { beginWithMessage, send } from './support/writing';

/**
 * Playwright's expect tries again until a locator fits, here for as long as PATIENCE_MS. The other
 * expect, from the support folder, serves values that are no locators, mostly through poll.
 */
const sight = expectSight.configure({ timeout: PATIENCE_MS });
const callWindow = (app: RunningApp) => app.page.locator('.conference-modal');
const dialog = (app: RunningApp) => app.page.getByRole('dialog');
/**
 * Gives undefined as long as there is no notice, so a poll on it simply goes on waiting.
 */
const lastNotice = (app: RunningApp) => app.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body);

let display: VirtualDisplay;
beforeAll(async () => {
  display = await startVirtualDisplay({ width: 1440, height: 900 });
});
afterAll(() => display.stop());

// The time limit at the end of this call takes precedence over the 300 000 ms of the display
// project.
test('a working day of two people and their guest', async ({ launch, server }) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.openSuiteTo(annaAccount.id);
  // Every call launches another app on the shared display; only the settings differ.
  const begin = (settings = {}) => launch({ display: display.name, hasDevices: true, settings });

  // Anna's first start. Ben is at work already, in another window.
  const ben = await (await begin()).signIn(benAccount);
  const anna = await (await begin({ APP_HAS_USER_EVER_LOGGED_IN: false })).signIn(annaAccount);
  await sight(dialog(anna).locator('video')).toBeVisible();
  await anna.button('Save').click();
  // Ben's window has to be out of sight before Anna writes, as the next steps expect her message
  // as a desktop notice and come back to the window through a click on it.
  await ben.hideWindow();

  await anna.page.getByRole('searchbox').fill('benj');
  await anna.page.getByRole('list', { name: 'Users' }).getByRole('listitem').first().click();
  await send(anna, 'Good morning, Ben');
  await expect.poll(() => lastNotice(ben)).toBe('Good morning, Ben');
  await ben.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
  await ben.lookAtWindow();
  await messageRow(ben, 'Good morning, Ben').waitFor();

  await attach(anna, 'local-server/samples/media/lake.jpg');
  await send(anna, 'Our lake');
  await attach(anna, fileOf(anna, 'minutes.txt', 'Agreed'));
  // The empty text sends the attached file on its own. The photo above went out with a caption, so
  // both ways are covered.
  await send(anna, '');
  // This has to stand before the click on Download, so that the saving is already accepted when it
  // begins. The function it returns is polled for the saved files, by name and content.
  const saved = await acceptSaving(ben);
  await sight(messageRow(ben, 'Our lake').locator('.media-photos__img')).toBeVisible();
  await messageRow(ben, 'minutes.txt').getByRole('link', { name: 'Download' }).click();
  await expect.poll(saved).toEqual({ 'minutes.txt': 'Agreed' });
  await beginWithMessage(ben, 'Our lake', 'Reply');
  await send(ben, 'When do we go?');
  await sight(messageRow(anna, 'When do we go?').locator('.message-replied')).toContainText('Our lake');
  await messageRow(ben, 'Good morning, Ben').getByText('Good morning, Ben').click({ button: 'right' });
  await ben.page.locator('.js-context-menu-subview').getByRole('button').first().click();
  await sight(messageRow(anna, 'Good morning, Ben').locator('.message__reaction')).toBeVisible();

  await anna.button('new').click();
  await dialog(anna).getByRole('textbox', { name: 'group name' }).fill('Lake trip');
  // Three presses of Enter lead from the group's name to the list of people, where Ben is picked.
  for (let step = 0; step < 3; step++) await anna.page.keyboard.press('Enter');
  await dialog(anna).locator('.person-row', { hasText: benAccount.name }).click();
  await anna.button('Create').click();
  const invitation = anna.page.getByRole('dialog', { name: 'Access is provided by the link' });
  const link = await invitation.locator('.group-access__value').innerText();
  await anna.page.getByText('Close', { exact: true }).click();
  const guest = await begin();
  await guest.button('Sign in').waitFor();
  // The link is handed to a second process, which has to end, while the guest's first app goes on
  // and shows the form for a name. Only the part after the last slash is kept: a link ending in
  // /abc becomes #join/abc at the local server's address.
  await guest.spawnHost([`nerlo-cordo://link?url=${server.address}#join/${link.split('/').at(-1)}`]).ended;
  await guest.page.getByPlaceholder('Display name', { exact: true }).fill('Maria Lindqvist');
  await guest.button('Sign in').click();
  await send(guest, 'Thanks for having me');
  await messageRow(anna, 'Thanks for having me').waitFor();
  // The guest is gone from here on, but the message stays and is what Anna pins, searches for and
  // finds again after her restart.
  await guest.quit();

  await beginWithMessage(anna, 'Thanks for having me', 'Pin');
  await dialog(anna).getByRole('button', { name: 'Pin', exact: true }).click();
  await anna.button('Search in this chat').click();
  await anna.page.getByRole('searchbox', { name: 'Search messages' }).fill('having');
  await anna.page.locator('.found-message').click();
  await anna.button('Close the search').click();
  await openChat(ben, 'Lake trip');
  await sight(ben.page.locator('.pinned-banner__jump')).toContainText('Thanks for having me');

  // Anna is still in the group, and what she sends goes to the open chat, so she has to return to
  // Ben first.
  await openChat(anna, benAccount.name);
  await anna.page.locator('.js-message-attachment').click();
  await anna.page.getByRole('menuitem', { name: 'Document for collaboration', exact: true }).hover();
  await anna.page.getByRole('menuitem', { name: 'Create a table', exact: true }).click();
  await dialog(anna).getByRole('textbox').fill('Who brings what');
  await anna.button('Create').click();
  await anna.sees('The table has been created');
  await dialog(anna).getByRole('button', { name: 'Close', exact: true }).click();
  await send(anna, '');
  await openChat(ben, annaAccount.name);
  await messageRow(ben, 'Who brings what.xlsx').waitFor();

  await anna.page.locator('.heading--main .js-btn-audiocall').click();
  await reactToCall(ben, 'Answer');
  // Sound has to reach both sides before the screen is shared, which shows that the call stands in
  // both directions.
  await Promise.all([hearsSomebody(anna), hearsSomebody(ben)]);
  await callWindow(anna).locator('.js-tools-share-screen').first().click();
  const picker = await anna.window('desktop-capture.html');
  await picker.getByRole('button', { name: 'Share' }).click();
  await seesPicture(ben);
  await send(anna, 'Do you see the map?');
  await sight(chatRow(ben, annaAccount.name)).toContainText('Do you see the map?');
  await anna.page.locator('.heading--main').getByRole('button', { name: 'Hang up' }).click();
  // Anna alone hangs up, and that has to close the call window on Ben's side too.
  await sight(callWindow(ben)).toBeHidden();
  await anna.page.getByRole('link', { name: 'Calls' }).click();
  // The s flag lets the dot match line breaks, as the name and the kind of call may stand on
  // different lines of the row.
  await sight(anna.page.getByRole('list', { name: 'Calls' }).getByRole('listitem').first()).toContainText(
    /Ben Okafor.*Outgoing call/s,
  );

  const settings = await openSettings(anna, 'Interface');
  await settings.getByText('Dark', { exact: true }).click();
  await anna.button('Save').click();
  // With the window hidden, Ben's next message stays unread and has to show in the tray count,
  // which is compared as text. Another unread count left over from earlier steps would fail this.
  await anna.hideWindow();
  await send(ben, 'Until tomorrow');
  await expect
    .poll(() => anna.inHost(({ container, TYPES }) => container.get(TYPES.BadgeService).displayTrayCount))
    .toBe('1');
  // The item's own click handler is called in the host, in place of a mouse click on the tray
  // menu, and has to bring the hidden window back.
  await anna.inHost(({ container, TYPES }) => {
    const items: MenuItem[] = Reflect.get(container.get(TYPES.TrayMenu), 'menu');
    items.find(({ id }) => id === 'maximize-menu-item')?.click?.();
  });
  await anna.lookAtWindow();
  // The list of calls was left open above, so the chats have to be shown again before one can be
  // opened.
  await anna.page.getByRole('link', { name: 'Chats' }).click();
  await openChat(anna, benAccount.name);
  await messageRow(anna, 'Until tomorrow').waitFor();

  // The theme, the last message and the group have to outlast the restart, and Anna does not sign
  // in again.
  await anna.restart();
  await sight(anna.page.locator('html')).toHaveAttribute('data-theme', 'dark');
  await sight(chatRow(anna, benAccount.name)).toContainText('Until tomorrow');
  await openChat(anna, 'Lake trip');
  // More than one row may hold this text, and waitFor fails on several matches, hence the first.
  await messageRow(anna, 'Thanks for having me').first().waitFor();
  // Neither window may show lowercase words joined by two or more hyphens: maximize-menu-item
  // would fail, sign-in would not.
  for (const app of [anna, ben])
    expect(await app.page.locator('body').innerText()).not.toMatch(/\b[a-z]+(-[a-z]+){2,}\b/);
}, 600_000);
