/*
 * Drives the real settings dialog against a stage server and compares what the user sees, which
 * request bodies arrive and what `loginUserManager` holds afterwards. Each test starts signed in
 * as the first account, with server version 1.11.0. The server's `knobs` steer timing and failure:
 * `hold` keeps an answer back until `release`, and `answerWith` prepares a refusal, so both have
 * to be set before the click that sends. Answers arrive some time after that click, which is why
 * results are polled for.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { loginUserManager } from '../connection/session';
import { ask } from '../core/alerts';
import { appStateManager } from '../core/app-state';
import { pageReload } from '../core/connectivity';
import { APP_TYPE } from '../core/consts';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { StorageMiddleware } from '../core/page-encryption';
import { closeAlert, stageWithServerEachTest, visibleLines, watchReload } from '../testing';
import { pictureFile } from '../testing/sendingStage';
import { getPersonalUser } from './profile/getPersonalUser';
import { SettingsMainView } from './SettingsMainView';

const stage = stageWithServerEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('textbox', { name, exact: true });
const isOpen = () => document.querySelector('.settings-popup') !== null;
const sees = (text: string | RegExp) => expect.element(page.getByText(text).first()).toBeVisible();
/**
 * The bodies of the requests that reached this path since the test began, so an expected list also
 * proves that nothing was sent twice.
 */
const sent = async (path: string) => (await stage.server.requests(path)).map(({ body }) => body);
const ownPicture = () => loginUserManager.getUserJSON().avatar?.picture?.nameOnServer;

/**
 * The removal is registered with the stage, so a test may end with its dialog still open.
 */
function open(active = 'profile'): SettingsMainView {
  const dialog = new SettingsMainView({ active }).open();
  stage.onClose(() => void dialog.remove());
  return dialog;
}

/**
 * A script can fill a file input only with a `FileList`, which `DataTransfer` provides. Assigning
 * it raises no event, so the change is dispatched by hand, and it bubbles to reach handlers
 * further up.
 */
function choose(file: File): void {
  const transfer = new DataTransfer();
  transfer.items.add(file);
  const chooser = document.querySelector('.js-avatar-file') as HTMLInputElement;
  chooser.files = transfer.files;
  chooser.dispatchEvent(new Event('change', { bubbles: true }));
}

/**
 * Chooses a picture and ends the cropping, with Enter to take it or Escape to drop it. Either way
 * the settings must still be open afterwards.
 */
async function crop(key: '{Enter}' | '{Escape}', name: string): Promise<void> {
  choose(await pictureFile(900, 600, name));
  await sees('Set photo size');
  // Impatient, and still not meant for the dialog beneath.
  await userEvent.keyboard(key === '{Enter}' ? '{Enter}{Enter}' : key);
  await expect.poll(() => document.querySelector('.cropper-dialog')).toBeNull();
  expect(isOpen()).toBe(true);
}

beforeEach(async () => {
  vi.spyOn(StorageMiddleware, 'isEncryptionAvailable', 'get').mockReturnValue(true);
  // This also undoes the spies a test sets up itself, such as the one on `click`.
  onTestFinished(() => void vi.restoreAllMocks());
  const [{ password }] = stage.server.accounts;
  await stage.signIn(undefined, { password });
  runServerVersion('1.11.0');
});

test('the profile sends what was changed, once, and takes what the server made of it', async () => {
  open();
  // Replaced by nothing, because the system's file picker would open outside the page, where the
  // test cannot close it.
  const chooser = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {});
  await button('Choose a picture').click();
  // The first click only began the editing; the second one asks for a file.
  expect(chooser).not.toHaveBeenCalled();
  await button('Choose a picture').click();

  await crop('{Enter}', 'lake.jpg');
  expect(chooser).toHaveBeenCalledOnce();
  // Dropping the second picture must leave the first as the one to send, as the file name in the
  // last check shows.
  await crop('{Escape}', 'forest.jpg');
  // Two spaces and 509 letters make 511 UTF-16 units. The emoji needs two more and would end at
  // 513, past the limit of 512, so it is left out whole rather than cut in half. Saving trims the
  // spaces, which leaves the 509 letters.
  await field('User info').fill(`  ${'a'.repeat(509)}😀 and more`);
  await sees('511/512');
  await userEvent.keyboard('{Enter}');
  await expect.poll(isOpen).toBe(false);
  await expect.poll(ownPicture).not.toBe('anna');
  await expect.poll(() => loginUserManager.getUserJSON().description).toBe('a'.repeat(509));
  // The body has no mood, since only the description was changed.
  expect(await sent('/user/profile')).toEqual([{ description: 'a'.repeat(509) }]);
  expect(await sent('/user/avatar')).toEqual([expect.stringContaining('filename="lake.jpg"')]);
});

test('a removed picture gives way to the default one, and without a change nothing is sent', async () => {
  open();
  await button('Remove the picture').click();
  await button('Save').click();
  await expect.poll(ownPicture).toBe('default');
  // The removal travels as a form field with the text "null" and no file name.
  expect(String(await sent('/user/avatar'))).toMatch(/name="file"\r\n\r\nnull\r\n/);

  open();
  await expect.element(button('Remove the picture')).not.toBeInTheDocument();
  await button('Edit the profile').click();
  // On another device, meanwhile.
  loginUserManager.updateUser({ mood: { type: 6, text: '' } });
  // The form still has the older mood. Sending it would overwrite the newer one, so a save without
  // an edit must send nothing.
  await button('Save').click();
  // The one avatar request is the removal from before; the second save added none.
  expect([(await sent('/user/profile')).length, (await sent('/user/avatar')).length]).toEqual([0, 1]);
});

test("the server's return reloads the page neither under what is typed nor before that has been saved", async () => {
  const reload = watchReload();
  open();
  await button('Edit the profile').click();
  await field('User info').fill('Away');
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();

  await stage.server.knobs.hold('/user/profile');
  await button('Save').click();
  // The request must have reached the server before the dialog is closed, so that the closing
  // falls into a save under way.
  await expect.poll(() => sent('/user/profile')).toHaveLength(1);
  await button('Close').click();
  expect(isOpen()).toBe(false);
  expect(reload).not.toHaveBeenCalled();
  await stage.server.knobs.release();
  // The reload waited through the closing and comes once, after the answer; by then the new
  // description is stored.
  await expect.poll(() => reload.mock.calls).toHaveLength(1);
  expect(loginUserManager.getUserJSON().description).toBe('Away');
});

test('a refused change is told, what was stored stays, and the form keeps what was typed', async () => {
  // This refusal serves one request only, so the second Save below goes through.
  await stage.server.knobs.answerWith({ path: '/user/profile', status: 500 });
  open();
  await button('Edit the profile').click();
  await page.getByRole('combobox').click();
  await page.getByRole('option', { name: 'Busy' }).click();
  await field('User info').fill('Away');
  await button('Save').click();
  await sees('Saving error. Try again later');
  expect(await sent('/user/profile')).toEqual([{ description: 'Away', mood: { type: 6 } }]);
  // The stored user changes only with the server's consent: mood 6 was sent, 0 is still there.
  expect(loginUserManager.getUserJSON()).toMatchObject({ mood: { type: 0 } });
  closeAlert();
  await expect.element(field('User info')).toHaveValue('Away');
  await button('Save').click();
  await expect.poll(isOpen).toBe(false);
  expect(loginUserManager.getUserJSON()).toMatchObject({ description: 'Away', mood: { type: 6 } });
});

test('what is written about oneself does not go for another section without a question, and nothing is added on its way', async () => {
  open();
  await button('Edit the profile').click();
  await field('User info').fill('Away');
  await page.getByText('Privacy and security').click();
  await sees('Close without saving?');
  // Escape answers the question with staying, and the text is kept.
  await userEvent.keyboard('{Escape}');
  await expect.element(field('User info')).toHaveValue('Away');

  await stage.server.knobs.answerWith({ path: '/user/profile', status: 500 });
  await stage.server.knobs.hold('/user/profile');
  await field('User info').click();
  await userEvent.keyboard('{Enter}');
  // "Close" in place of "Cancel" tells that the save has begun. Typing before that would still
  // change the text.
  await expect.element(button('Close')).toBeVisible();
  await userEvent.keyboard(' for long');
  await stage.server.knobs.release();
  await sees('Saving error. Try again later');
  closeAlert();
  await expect.element(field('User info')).toHaveValue('Away');
  await expect.element(button('Cancel')).toBeVisible();
});

test('what is refused after the dialog was closed can be sent again as it was, picture and all', async () => {
  const { knobs } = stage.server;
  // Text and picture go as separate requests, so both are held and refused to see that both come
  // back.
  for (const path of ['/user/profile', '/user/avatar']) {
    await knobs.hold(path);
    await knobs.answerWith({ path, status: 500 });
  }
  open();
  await button('Edit the profile').click();
  await crop('{Enter}', 'lake.jpg');
  await page.getByRole('combobox').click();
  await page.getByRole('option', { name: 'Busy' }).click();
  await field('User info').fill('Away');
  await button('Save').click();
  await button('Close').click();
  expect(isOpen()).toBe(false);
  await knobs.release();
  await sees(/What you entered is not lost/);
  // It stays beneath whatever else is asked, and no key meant for something else puts it away.
  void ask({ title: 'Leave?', answers: [{ title: 'Yes' }] });
  await button('Yes').click();
  // Escape alone does not discard the unsent changes; it asks first, and Cancel returns to the
  // offer to try again.
  await userEvent.keyboard('{Escape}');
  await sees('Close without saving?');
  await button('Cancel').click();
  await button('Try again').click();
  await expect.poll(ownPicture).not.toBe('anna');
  await expect.poll(() => loginUserManager.getUserJSON()).toMatchObject({ description: 'Away', mood: { type: 6 } });
  await expect.element(button('Try again')).not.toBeInTheDocument();
});

test("the user's attributes follow the record, and an own manager leads to the saved messages", async () => {
  const { id, name } = stage.server.accounts[0];
  open();
  // The manager has the user's own id, the case in which the button leads to the saved messages.
  // The value with tags must appear letter by letter, not as bold text.
  loginUserManager.updateUser({
    manager: { _id: id, name },
    attributes: [{ name: 'Office', value: '<b>Lake</b>', code: 'office' }],
    sip: [{ shortPhone: '101' }, { shortPhone: '102' }],
  } as object);
  const list = document.querySelector('.settings-list__item--attributes') as HTMLElement;
  // The first number, 101, appears twice: as the extension and again in the numbered list with
  // 102.
  expect(visibleLines(list).join(' ')).toMatch(
    /^User attributes Login: anna Organization: Larkfield Studio Department: Product Manager: Anna Lindgren Extension number: 101 Application phone number:.* Office: <b>Lake<\/b> Phone number 1: 101 Phone number 2: 102$/,
  );
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 0 });
  expect(getPersonalUser().map(({ title }) => title)).not.toContain('Application phone number');

  await button(name).click();
  await expect.poll(isOpen).toBe(false);
  expect(appStateManager.getCurrentContainer()).toBe(false);
});

test('the password form holds the dialog until the change has succeeded', async () => {
  const [{ password }] = stage.server.accounts;
  const withoutPassword = open();
  expect(document.querySelector('#edit-password')).toBeNull();
  withoutPassword.remove();

  appStateManager.setAppType(APP_TYPE.DEFAULT);
  open();
  await button('Change password').click();
  // The second row has two mistakes, no current password and a wrong repetition; the repetition is
  // the one told.
  const attempts: [current: string, next: string, repeated: string, error: string][] = [
    ['', 'lake-and-forest', 'lake-and-forest', 'Enter the current password'],
    ['', 'lake-and-forest', 'lake', 'Both new passwords should be the same'],
    ['a guess', 'lake-and-forest', 'lake-and-forest', 'Invalid current password'],
    [password, '', '', 'The new password does not meet the security requirements'],
    [password, password, password, 'The new password is the same as the current one!'],
  ];
  for (const [current, next, repeated, error] of attempts) {
    await field('Current password').fill(current);
    await field('New password').fill(next);
    await field('Confirm new password').fill(repeated);
    await userEvent.keyboard('{Enter}');
    await sees(error);
  }
  // Five attempts but three requests: two of the mistakes are told without asking the server.
  expect(await sent('/user/updatepassword')).toHaveLength(3);

  await stage.server.knobs.answerWith({ path: '/user/updatepassword', status: 502, body: 'busy' });
  // The last attempt left the old password in both fields. The current one is still right and
  // stays.
  await field('New password').fill('lake-and-forest');
  await field('Confirm new password').fill('lake-and-forest');
  await button('Save').click();
  await sees('Saving error. Try again later');
  await button('Save').click();
  await sees('Password changed successfully');
  expect([document.querySelector('#edit-password'), loginUserManager.getPassword()]).toEqual([null, 'lake-and-forest']);
});

test('the in-call status is offered by a server that knows it, and stays as it was when refused', async () => {
  runServerVersion('1.9.0');
  open().remove();
  expect(document.querySelectorAll('.settings-menu-list__item')).toHaveLength(0);

  runServerVersion('1.10.0');
  await stage.server.knobs.answerWith({ path: '/user/profile', status: 500 });
  open('privacy');
  await page.getByRole('switch', { name: 'In call' }).click();
  // The first save is refused and leaves 1, the second stores 0. The switch is not touched in
  // between, so it has to keep the refused choice.
  for (const stored of [1, 0]) {
    await button('Save').click();
    // The status is 1 before the answer too, so only the alert proves that the refusal has
    // arrived.
    if (stored) await sees('Saving error. Try again later');
    closeAlert();
    await expect.poll(() => loginUserManager.getUserInCallStatus()).toBe(stored);
  }
  expect(await sent('/user/profile')).toEqual([{ showCallStatus: 0 }, { showCallStatus: 0 }]);
});
