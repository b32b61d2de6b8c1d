import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { BROADCAST_CHANNEL_MESSAGE } from '../../core/consts';
import { pageAddress, pendingCorporateSignIn } from '../../core/navigation';
import { StorageMiddleware } from '../../core/page-encryption';
import { button, field, sees, signInStageEachTest } from '../../testing/signInStage';

const stage = signInStageEachTest();
const password = page.getByPlaceholder('Password');
const WRONG_CREDENTIALS = 'Authorization error. Please check your credentials';
const UNEXPECTED = 'An unexpected error occurred during authorization, please try again later!';

const sentBodies = async () => (await stage.server.requests('/user/signin')).map(({ body }) => body);

async function signIn(): Promise<void> {
  const frame = await stage.openSignIn();
  await stage.fill();
  await stage.attempt();
  frame.remove();
}

test('sends the trimmed fields, fills the session and remembers all but the password', async () => {
  const anna = stage.server.accounts[0];
  const frame = await stage.openSignIn();
  await expect.element(field('Organization')).toHaveFocus();
  await stage.fill({ organization: ` ${anna.organization} `, login: ` ${anna.login}`, password: ` ${anna.password} ` });
  await button('Sign in').click();

  await expect.poll(() => stage.routes).toEqual(['chats']);
  expect(await sentBodies()).toEqual([
    { userid: anna.login, password: anna.password, organizationid: anna.organization },
  ]);
  expect(loginUserManager.getUserId()).toBe(anna.id);
  expect(loginUserManager.getOrganization()?.organizationId).toBe(anna.organization);
  expect(JSON.stringify({ ...localStorage })).not.toContain(anna.password);

  frame.remove();
  await stage.openSignIn();
  await expect.element(field('Login')).toHaveValue(anna.login);
  await expect.element(password).toHaveFocus();
  await expect.element(password).toHaveValue('');
});

test('where storage is encrypted, only a password that was accepted is kept', async () => {
  vi.spyOn(StorageMiddleware, 'isEncryptionAvailable', 'get').mockReturnValue(true);
  await stage.openSignIn();
  await stage.fill({ password: 'my other password' });
  await stage.attempt();
  expect(localStorage.getItem('ls_password')).toBeNull();

  await stage.fill();
  await stage.attempt();
  expect(loginUserManager.getPassword()).toBe(stage.server.accounts[0].password);
});

test.for([{ login: 'ann ' }, { password: ' 12345 ' }, { organization: ' ' }])('%o is too short', async (changes) => {
  await stage.openSignIn();
  await stage.fill({ login: 'anna', password: '123456', organization: 'l' });
  await expect.element(button('Sign in')).toBeEnabled();
  await stage.fill(changes);
  await expect.element(button('Sign in')).toBeDisabled();
});

test('a server with a single organisation is neither asked for one nor told one', async () => {
  const anna = stage.server.accounts[0];
  localStorage.setItem('ls_organization', 'another');
  await stage.server.knobs.setFeature('singleorg', true);
  await signIn();

  expect(await sentBodies()).toEqual([{ userid: anna.login, password: anna.password }]);
  expect([stage.routes, loginUserManager.getOrganization()]).toEqual([['chats'], null]);
});

test.for([
  { what: 'a wrong password', body: { code: 4000099 }, text: WRONG_CREDENTIALS },
  { what: 'a refusal inside a success', body: { code: 1, data: { code: 4000006 } }, text: WRONG_CREDENTIALS },
  { what: 'another code', body: { code: 4000052 }, text: UNEXPECTED },
  { what: 'a user without a token', body: { code: 1, data: { user: { _id: 'a' }, newToken: '' } }, text: UNEXPECTED },
  { what: 'a web page', body: '<html></html>', contentType: 'text/html', text: UNEXPECTED },
  { what: 'null', body: 'null', contentType: 'application/json', text: UNEXPECTED },
  { what: 'a failing server', status: 500, text: UNEXPECTED },
])('$what is told, and leaves the fields and the session as they were', async ({ what, text, ...answer }) => {
  await stage.server.knobs.answerWith({ path: '/user/signin', ...answer });
  await stage.openSignIn();
  await stage.fill();
  await button('Sign in').click();

  await sees(text);
  await expect.element(button('Sign in')).toBeEnabled();
  await expect.element(password).toHaveFocus();
  expect([loginUserManager.isAuthorized(), stage.routes]).toEqual([false, []]);

  await field('Login').fill('benjamin');
  expect(page.getByRole('alert').query()).toBeNull();
});

test('typing while a request runs does not allow a second one', async () => {
  await stage.server.knobs.hold('/user/signin');
  await stage.openSignIn();
  await stage.fill();
  await userEvent.keyboard('{Enter} {Enter}');
  await expect.element(button('Sign in')).toBeDisabled();

  await stage.server.knobs.release();
  await expect.poll(() => stage.routes).toEqual(['chats']);
  expect(await sentBodies()).toHaveLength(1);
});

test('the keyboard leads through the fields to the button, and to the eye', async () => {
  await stage.openSignIn();
  await expect.element(field('Organization')).toHaveFocus();
  await userEvent.keyboard('larkfield{Enter}anna{Enter}123{Tab}');
  await expect.element(field('Organization')).toHaveFocus();
  await userEvent.keyboard('{Enter}{Shift}{Enter}456{Tab}');
  await expect.element(button('Sign in')).toHaveFocus();

  await userEvent.keyboard('{Shift>}{Tab}{/Shift} ');
  await expect.element(button('Hide password')).toHaveFocus();
  await expect.element(password).toHaveAttribute('type', 'text');
  await password.click();
  await button('Hide password').click();
  await expect.element(password).toHaveAttribute('type', 'password');
  await expect.element(password).toHaveFocus();
  expect(await sentBodies()).toEqual([]);
});

test('a foreign letter in the password gives a hint and holds nothing up', async () => {
  await stage.openSignIn();
  await stage.fill({ password: 'passworд' });
  await sees('Incorrect keyboard layout is enabled');
  await expect.element(button('Sign in')).toBeEnabled();

  await password.fill('password');
  expect(page.getByRole('alert').query()).toBeNull();
  await expect.element(password).toBeValid();
});

test('a user without chats lands on the contacts; only the first sign-in leads to the media settings', async () => {
  const data = { ...(await stage.server.issueSession(stage.server.accounts[0].id)), hasChats: false };
  await stage.server.knobs.answerWith({ path: '/user/signin', body: { code: 1, data } });
  await signIn();
  expect(loginUserManager.getLoginState().isMediaCheckDue).toBe(true);
  loginUserManager.setLoginState({ isNotFirstLogin: true });
  await signIn();

  expect(stage.routes).toEqual(['contacts', 'chats']);
  expect(loginUserManager.getLoginState().isMediaCheckDue).toBeUndefined();
});

test("only the server's own address is loaded in place of the chats", async () => {
  const replace = vi.spyOn(pageAddress, 'replace').mockImplementation(() => {});
  for (const address of ['javascript:alert(1)', 'https://elsewhere.example/']) {
    localStorage.setItem('ls_redirect_url', address);
    await signIn();
  }
  localStorage.setItem('ls_redirect_url', `${stage.server.address}/suite`);
  await stage.openSignIn();
  await stage.fill();
  await button('Sign in').click();

  await expect.poll(() => replace.mock.calls).toEqual([[`${stage.server.address}/suite`]]);
  expect([stage.routes, localStorage.getItem('ls_redirect_url')]).toEqual([['chats', 'chats'], null]);
});

test('a corporate sign-in that was left open cannot take over from a password sign-in', async () => {
  pendingCorporateSignIn.begin();
  await signIn();
  expect(pendingCorporateSignIn.finish()).toBe(false);
});

test("on a join page the sign-in leads to the link's room", async () => {
  const { plain } = stage.server.links;
  await stage.openJoinPage(plain);
  await page.getByRole('tab', { name: 'Internal user' }).click();
  await stage.fill();
  await stage.attempt();

  await expect.poll(() => localStorage.getItem('ls_link')).toContain(plain);
  expect(stage.routes).toEqual(['chats']);
});

test.for([
  { feature: 'nerlo-oauth2', label: 'Sign in via the corporate server', fields: 3 },
  { feature: 'hide-internal-login', label: 'Sign in', fields: 0 },
] as const)(
  'with $feature the corporate sign-in opens, and its outcomes arrive',
  async ({ feature, label, fields }) => {
    const report = (message: string) => eventBus.trigger(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, message);
    const openWindow = vi.fn();
    stage.host.answerRpc('windowManagement.createExternalWindow', openWindow);
    await stage.server.knobs.setFeature(feature, true);
    localStorage.setItem('ls_signin_error', 'An earlier failure');
    await stage.openSignIn();
    await sees('An earlier failure');
    expect(stage.page.querySelectorAll('input')).toHaveLength(fields);

    await button(label).click();
    await expect.poll(() => openWindow).toHaveBeenCalledOnce();
    localStorage.setItem('ls_signin_error', 'Authorization error: <i>denied</i>');
    report(BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024);
    await sees('Authorization error: <i>denied</i>');
    expect(localStorage.getItem('ls_signin_error')).toBeNull();

    localStorage.setItem('ls_user_data', '{"_id":"anna"}');
    report(BROADCAST_CHANNEL_MESSAGE.CLOSE_WINDOW);
    expect(stage.routes).toEqual([]);
    report(BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024);
    await expect.poll(() => stage.routes).toEqual(['chats']);
    expect(loginUserManager.getUserId()).toBe('anna');
  },
);
