/*
 * Drives the top bar's profile menu in a browser page against the staged server. Each test starts
 * signed in, with a server version, an organisation and an extension number set, and opens the
 * menu through openMenu. What the server refuses or drops is arranged with its knobs, and the
 * effects are read from the page, the user record and the messages sent to the host.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { BaseView } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { onSocket } from '../../records/chats/chats.fixture';
import { stageWithServerEachTest, visibleLines, watchListeners } from '../../testing';
import { HeaderProfileView } from './HeaderProfileView';

const stage = stageWithServerEachTest();
/**
 * Fills the required option; no case here opens the settings.
 */
class SettingsMainView extends BaseView {}
const menu = () => page.getByRole('dialog', { name: 'Profile' });
const button = (name: string) => page.getByRole('button', { name });

async function openMenu() {
  const view = stage.show(new HeaderProfileView({ SettingsMainView }));
  view.$el.css('margin-left', 300);
  await button('Anna Lindgren').click();
  return view;
}

beforeEach(async () => {
  await stage.signIn();
  runServerVersion('1.11.0');
  // The tag has to come out as plain text: the expected lines contain it literally, and would not
  // match if the name were inserted as markup.
  loginUserManager.setOrganization({ name: '<b>Firm' });
  loginUserManager.updateUser({ extensionNumber: '1042' });
});

const [MEMBER, END] = [
  'Position: Product manager Extension number: 1042 Do not disturb Go to Saved Messages',
  'Settings Write to tech support Logout',
];

// The word 'online' goes with moods, so it is missing for the old server and for the guest. Of the
// rows a guest keeps only the login, followed by the switch.
test.each([
  ['a member', () => {}, `online Login: anna Organization: <b>Firm ${MEMBER}`],
  [
    'a single organisation',
    () => appStateManager.setSingleOrgInfo({ name: 'single', enabled: true }),
    `online Login: anna ${MEMBER}`,
  ],
  ['a server without moods', () => runServerVersion('1.6.4'), `Login: anna Organization: <b>Firm ${MEMBER}`],
  ['a guest', () => loginUserManager.updateUser({ type: 4 }), 'Login: anna Do not disturb'],
])('the menu of %s', async (_, prepare, lines) => {
  prepare();
  await openMenu();
  expect(visibleLines(menu().element() as HTMLElement).join(' ')).toBe(`Anna Lindgren ${lines} ${END}`);
});

test('it stays open through changes of the user, closes on Escape and outside, and leaves no listener', async () => {
  // Begun before the view exists, so that the last check sees what the view added to the document
  // and did not take away.
  const leftOver = watchListeners();
  const view = await openMenu();
  loginUserManager.updateUser({ showCallStatus: 1 });
  onSocket('IN_CALL_STATUS', { userId: loginUserManager.getUserId(), inCall: 1 });
  await expect.element(menu()).toHaveTextContent('In call');
  await userEvent.keyboard('{Escape}');
  expect(menu().query()).toBeNull();

  await button('Anna Lindgren').click();
  // The body's click has no element of the view in its path, so it counts as outside.
  document.body.click();
  expect(menu().query()).toBeNull();

  await button('Anna Lindgren').click();
  // Removed while open, when the document's listeners are still in place and remove itself has to
  // end them.
  view.remove();
  expect(leftOver().filter((type) => ['click', 'mouseup', 'contextmenu'].includes(type))).toEqual([]);
});

test('the arrows begin with its first entry', async () => {
  await openMenu();
  await userEvent.keyboard('{ArrowDown}');
  expect(menu().element().contains(document.activeElement)).toBe(true);
});

test('a click copies a value, and a refusing clipboard is not called a success', async () => {
  const copied = vi.spyOn(DataTransfer.prototype, 'setData');
  onTestFinished(() => void vi.restoreAllMocks());
  // With a number to dial first, a click on 1042 copies '+100, 1042' and not the bare value on
  // show.
  vi.spyOn(appStateManager, 'getVeskoConfig').mockReturnValue({ applicationPhoneNumber: '+100' } as never);
  await openMenu();
  await button('1042').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('The extension number is copied');
  expect(copied).toHaveBeenLastCalledWith('text/plain', '+100, 1042');

  // A browser reports a refused copy by returning false here, without an exception of its own.
  vi.spyOn(document, 'execCommand').mockReturnValue(false);
  await button('Product manager').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('Not copied');
});

test('do not disturb: the switch goes back when refused or unheard, and the tray hears only what holds', async () => {
  await openMenu();
  const control = page.getByRole('switch', { name: 'Do not disturb' });
  await stage.server.knobs.answerWith({ path: '/user/dnd', status: 500 });
  await control.click();
  await expect.element(control).not.toBeChecked();
  // No answer comes this time, unlike the 500 above, and the switch must still go back.
  await stage.server.knobs.dropRequest({ path: '/user/dnd', times: 9 });
  await control.click();
  await expect.element(control).not.toBeChecked();

  await stage.server.knobs.behave();
  await control.click();
  // The false is from the first drawing, the true from the accepted click. The two failed clicks
  // sent nothing, because the user record never changed.
  await expect.poll(() => stage.host.sentOn('set-do-not-disturb')).toEqual([[false], [true]]);
  await expect.element(button('Do not disturb')).toBeVisible();
});

test('a refused mood is reported and changes nothing', async () => {
  // A mood to compare with at the end: the failed save must leave this very value.
  loginUserManager.updateUser({ mood: { type: 6 } });
  await stage.server.knobs.answerWith({ path: '/user/profile', status: 500 });
  await openMenu();
  await button('Busy').click();
  await page.getByRole('textbox').fill('all day');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog', { name: 'API error' })).toHaveTextContent('Saving error');
  expect(loginUserManager.getUserJSON().mood).toEqual({ type: 6 });
});
