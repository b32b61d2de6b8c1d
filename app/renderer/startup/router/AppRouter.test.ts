import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { Account } from '../../../../local-server';
import { startTestServer } from '../../../../tests/support/page/testServer';
import { BaseView } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { connectivityChecker } from '../../core/connectivity';
import { BROADCAST_CHANNEL_MESSAGE, LocalStorageOmbraModules } from '../../core/consts';
import { navigateToChats } from '../../core/helpers';
import { listenToHost } from '../../core/host';
import { navigate, pageAddress, router as pageRouter, pendingCorporateSignIn } from '../../core/navigation';
import { broadcastChannelManager, localStorageManager } from '../../core/storage';
import { openChatWithUser } from '../../records/chats';
import { AuthWrapperView } from '../../sign-in';
import { stageWithServerEachTest } from '../../testing';
import { changeServer } from '../connectToServer';
import { pageLogout } from '../pageLogout';
import { AppRouter } from './AppRouter';

const stage = stageWithServerEachTest({ settings: { APP_HAS_USER_EVER_LOGGED_IN: true } });
let router: AppRouter;
let logins: number;

/** The sign-in screens have tests of their own. These only tell which one the router chose, and with what. */
const screen = (name: string) =>
  class extends BaseView<undefined, object> {
    render() {
      this.$el.attr('data-screen', JSON.stringify({ name, ...this.options }));
      return this;
    }
  };
const shownScreen = () => JSON.parse(stage.page.querySelector<HTMLElement>('[data-screen]')?.dataset.screen ?? 'null');
const layout = () => page.getByRole('navigation');
const dialog = () => page.getByRole('dialog');

function start(fragment: string, query = '', realScreens = {}, asksAhead = false): void {
  const testAddress = location.href;
  history.replaceState(null, '', `${location.pathname}${query}#${fragment}`);
  const screens = {
    AutoLoginView: screen('auto'),
    SigninServerView: screen('server'),
    AuthWrapperView: screen('login'),
    ...realScreens,
  };
  router = new AppRouter(screens);
  eventBus.on(APP_EVENTS.USER_LOGIN, () => logins++).on(APP_EVENTS.USER_LOGOUT, () => pageLogout(router));
  stage.onClose(listenToHost('set-update-settings', changeServer));
  stage.onClose(() => {
    router.stop();
    connectivityChecker.stop();
    Backbone.history.stop();
    Backbone.history.handlers = [];
    history.replaceState(null, '', testAddress);
  });
  if (asksAhead) router.askAhead();
  Backbone.history.start();
}

async function startSignedIn(account?: Account) {
  const session = await stage.signIn(account);
  start('chats');
  await expect.element(layout()).toBeVisible();
  return session;
}

beforeEach(() => {
  logins = 0;
});

afterEach(() => void vi.restoreAllMocks());

describe('nobody is signed in', () => {
  test.each([
    ['', 'login', { name: 'login' }],
    ['contacts', 'login', { name: 'login' }],
    ['no/such/page', 'login', { name: 'login' }],
    ['chats?room=%E0%A4%A', 'login', { name: 'login' }],
    ['login/server', 'login/server', { name: 'server' }],
    [
      'login?isAutoLogged=true?autoLoginType=env',
      undefined,
      { name: 'login', isAutoLogged: 'true', autoLoginType: 'env' },
    ],
  ])('"#%s" leads to its sign-in screen', (fragment, endsOn, expected) => {
    start(fragment);
    expect(shownScreen()).toEqual(expected);
    expect(location.hash).toBe(`#${endsOn ?? fragment}`);
  });

  test('an installation that never saw a user tries the automatic sign-in first', () => {
    stage.host.settings.APP_HAS_USER_EVER_LOGGED_IN = false;
    start('');
    expect([location.hash, shownScreen()]).toEqual(['#login/auto', { name: 'auto' }]);
  });

  test('a token without its user is no session', async () => {
    await stage.signIn();
    loginUserManager.setUser(null);
    start('login');
    expect([shownScreen(), loginUserManager.isAuthorized()]).toEqual([{ name: 'login' }, false]);
  });

  test('a key in the start address signs in, and leaves the address', async () => {
    const [{ signInKey, id }] = stage.server.accounts;
    start('', `?ask_key=${signInKey}`);
    await expect.element(layout()).toBeVisible();
    expect([loginUserManager.getUserId(), loginUserManager.getAscKey(), location.search]).toEqual([id, signInKey, '']);
  });

  test('a start address that names the corporate provider leaves for its sign-in', () => {
    const replace = vi.spyOn(pageAddress, 'replace').mockReturnValue();
    start('', '?provider=nerloombra');
    expect([replace.mock.calls, shownScreen()]).toEqual([
      [[`${location.origin}/uaa/oauth2/authorization/nerloombra?redirect_uri=${location.origin}`]],
      null,
    ]);
  });

  test('a refused key leads to the sign-in screen', async () => {
    start('', '?ask_key=wrong');
    await expect.poll(shownScreen).toEqual({ name: 'login' });
  });
});

describe('a signed-in user', () => {
  test('who opens "#login" lands on the chats, once the server facts are in', async () => {
    await stage.signIn();
    start('login');
    await expect.element(layout()).toBeVisible();

    expect([location.hash, logins]).toEqual(['#chats', 1]);
    expect(appStateManager.getSpecifiedSystemInfo()?.[0]?.version).toBe('1.11.0');
    expect(appStateManager.getTelephony()?.name).toBe('telephony');
  });

  test("of the corporate server gets the suite's modules before the page shows", async () => {
    await stage.server.knobs.setFeature('nerlo-documents', true);
    await stage.server.knobs.updateUser(stage.server.accounts[0].id, { provider: { providerType: 'NERLO_OMBRA' } });
    await startSignedIn();
    expect(appStateManager.getNerloModules()).not.toHaveLength(0);
  });

  test('gets the page although a start-up request fails while another hangs', async () => {
    await stage.server.knobs.hold('/system/feature');
    await stage.server.knobs.answerWith({ path: '/vesko/info', status: 500 });
    await startSignedIn();
    expect(logins).toBe(1);
  });

  test('gets the page although the server keeps silent about its features, and those as soon as it speaks', async () => {
    await stage.server.knobs.hold('/system/feature');
    await startSignedIn();
    expect([logins, appStateManager.getSpecifiedSystemInfo()?.length]).toEqual([1, 1]);
    expect(appStateManager.getTelephony()).toBeFalsy();
    await stage.server.knobs.release();
    await expect.poll(() => appStateManager.getTelephony()?.name).toBe('telephony');
  });

  test('has the first page of the chats asked for before the server facts are in, and nothing twice', async () => {
    await stage.signIn();
    // When it has logged in, the page is asked for once more, for what has come in between.
    socketIOManager.removeEventListeners();
    await stage.server.knobs.hold('/vesko/info');
    start('chats', '', {}, true);
    await expect.poll(() => stage.server.requests('/user/history/1')).toHaveLength(1);
    expect(layout().query()).toBeNull();

    await stage.server.knobs.release();
    await expect.element(layout()).toBeVisible();
    const asked = ['/vesko/info', '/user/history/1'].map((path) => stage.server.requests(path));
    expect((await Promise.all(asked)).map(({ length }) => length)).toEqual([1, 1]);
  });

  test.each([
    ['of the corporate server has', 'NERLO_OMBRA', 1],
    ['who came after one of the corporate server does not have', 'LOCAL', 0],
  ])(
    '%s the modules asked for before the server says again that there is a suite',
    async (_who, providerType, times) => {
      await stage.server.knobs.updateUser(stage.server.accounts[0].id, { provider: { providerType } });
      await stage.signIn();
      localStorageManager.setAsJson(LocalStorageOmbraModules, []);
      await stage.server.knobs.hold('/system/feature');
      start('chats', '', {}, true);
      const asked = () => Promise.all(['/user/history/1', '/document/settings'].map(stage.server.requests));
      await expect.poll(async () => (await asked()).map(({ length }) => length)).toEqual([1, times]);
      await stage.server.knobs.release();
      await expect.element(layout()).toBeVisible();
    },
  );

  test('changes the section without waiting for the server, in the same layout', async () => {
    await startSignedIn();
    const header = document.getElementById('header');
    await stage.server.knobs.hold('/vesko/info');

    await page.getByRole('link', { name: 'Contacts' }).click();

    await expect.element(page.getByRole('link', { name: 'Contacts' })).toHaveAttribute('aria-current', 'page');
    await expect.element(page.getByRole('heading')).toHaveTextContent('Contacts');
    expect(document.getElementById('header')).toBe(header);
  });

  test('who is logged out during the start-up requests gets no layout when they or the patience with them end', async () => {
    await stage.signIn();
    await stage.server.knobs.hold('/vesko/info');
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    start('chats');
    await expect.poll(() => stage.server.requests('/vesko/info')).toHaveLength(1);
    await expect.poll(() => appStateManager.getSpecifiedSystemInfo()).toBeDefined();

    eventBus.trigger(APP_EVENTS.USER_LOGOUT);
    vi.advanceTimersByTime(3000);
    vi.useRealTimers();
    await stage.server.knobs.release();
    await fetch(`${config.APIEndpoint}/test`);

    expect([shownScreen(), logins, layout().query()]).toEqual([{ name: 'login' }, 0, null]);
  });

  test('is taken to the chats only from another section, also when the address names none', async () => {
    await stage.signIn();
    start('');
    await expect.element(layout()).toBeVisible();
    const routes: string[] = [];
    eventBus.on(APP_EVENTS.ROUTE_CHANGE, (tab) => routes.push(tab));

    expect(navigateToChats()).toBe('chats');
    pageRouter.navigate('#calls', { trigger: true, replace: true });

    expect([navigateToChats(), routes, location.hash]).toEqual(['calls', ['calls', 'chats'], '#chats']);
    pageRouter.navigate('#calls', { trigger: true, replace: true });
    openChatWithUser({ _id: 'ben', created: 1 });
    expect(routes.slice(2)).toEqual(['calls', 'chats']);
  });

  test.each([
    ['on a phone', '', 'Mozilla/5.0 (Linux; Android 14; P1) Chrome/120.0 Mobile Safari/537.36'],
    ['whose start address wants another address opened', '?redirectUrl=SERVER/files', navigator.userAgent],
  ])('%s is signed out, on the server too', async (_, query, userAgent) => {
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent);
    await stage.signIn();
    start('', query.replace('SERVER', stage.server.address));

    await expect.poll(shownScreen).toEqual({ name: 'login' });
    await expect.poll(() => stage.server.requests('/user/signout')).toMatchObject([{ status: 200 }]);
    expect(localStorageManager.get('ls_redirect_url')).toBe(query ? `${stage.server.address}/files` : null);
  });

  test("is signed out on the server by the router's logout, which a screen may ask for", async () => {
    await startSignedIn();
    pageRouter.handleUserLogout();

    expect([shownScreen(), stage.host.sentOn('ipc-user-logged-out')]).toEqual([{ name: 'login' }, []]);
    expect(localStorageManager.getRecord('ls_login_by_link_state')).toEqual({ isChatOpenedByLink: true, roomID: null });
    await expect.poll(() => stage.server.requests('/user/signout')).toMatchObject([{ status: 200 }]);
  });

  test('logs out on the page alone: the host is told, the server is not, and no secret stays', async () => {
    await startSignedIn();
    await expect.poll(async () => (await stage.server.record()).connections.some(({ userId }) => userId)).toBe(true);
    for (const key of ['ls_password', 'ls_asc_key']) localStorageManager.set(key, 'secret');

    eventBus.trigger(APP_EVENTS.USER_LOGOUT);

    expect([location.hash, shownScreen(), layout().query()]).toEqual(['#login', { name: 'login' }, null]);
    expect(stage.host.sentOn('ipc-user-logged-out')).toHaveLength(1);
    expect(Object.values(localStorage)).not.toContain('secret');
    await expect.poll(async () => (await stage.server.record()).connections.some(({ isOpen }) => isOpen)).toBe(false);
    expect(await stage.server.requests('/user/signout')).toEqual([]);
  });
});

describe('a join link', () => {
  const open = (link: string) => navigate(`join/${link}?${stage.server.address}`);

  test.each([
    ['plain', false, 4100039],
    ['expired', true, 4100039],
    ['%E0%A4%A', true, 4100038],
  ])('"%s" shows a stranger the join page', async (name, isLinkExpired, errorCode) => {
    const linkUrl = Reflect.get(stage.server.links, name) ?? name;
    start(`join/${linkUrl}?${stage.server.address}`);
    await expect
      .poll(shownScreen)
      .toMatchObject({ linkUrl, isLinkExpired, linkData: { errorCode }, server: stage.server.address });
  });

  test.each([
    ['expired', 'The link has expired'],
    ['unknown', 'Link not found'],
  ])('that is %s tells a member so, once, and keeps the session', async (name, text) => {
    await startSignedIn();
    open(Reflect.get(stage.server.links, name) ?? name);

    await expect.element(dialog()).toHaveTextContent(text);
    await page.getByRole('button', { name: 'Close' }).click();
    navigate('calls');

    expect([dialog().query(), loginUserManager.isAuthorized()]).toEqual([null, true]);
    expect(await stage.server.requests(`/room/info/${stage.server.links.expired}`)).toEqual([]);
  });

  test('asks a colleague who is no member yet, and joins', async () => {
    await startSignedIn(stage.server.accounts.at(-1));
    open(stage.server.links.plain);
    await page.getByRole('button', { name: 'Join' }).click();

    await expect.poll(() => appStateManager.getCurrentChatID()).toBe(`3-${stage.server.roomId}`);
    expect(localStorageManager.getRecord('ls_login_by_link_state')).toMatchObject({ isJoinGroupByLinkCompleted: true });
  });

  test.each([
    ['a guest of another link', () => loginUserManager.updateUser({ type: 4 })],
    ['a member of another organisation', () => loginUserManager.setOrganization({ _id: 'other' })],
  ])('signs %s out and shows the join page', async (_who, become) => {
    await stage.signIn();
    become();
    start(`join/${stage.server.links.plain}?${stage.server.address}`);

    await expect.poll(shownScreen).toMatchObject({ name: 'login', isLinkExpired: false });
    expect([loginUserManager.isAuthorized(), logins]).toEqual([false, 0]);
    await expect.poll(() => stage.server.requests('/user/signout')).toHaveLength(1);
  });

  test.each([
    ['leads a guest of the room into it', 0, null],
    ['asks a guest who was removed from the room, who then signs in anew', -1, { name: 'login', isLinkExpired: false }],
  ])('%s', async (_title, account, screen) => {
    const { plain } = stage.server.links;
    const guest = stage.server.accounts.at(account) as Account;
    await stage.server.knobs.updateUser(guest.id, { type: 4 });
    await startSignedIn(guest);
    localStorageManager.setAsJson('ls_link', { linkUrl: plain });
    open(plain);

    await expect.poll(() => stage.server.requests(`/room/info/${plain}`)).toHaveLength(1);
    if (screen) {
      await expect.element(dialog()).toHaveTextContent('your other chats will be gone');
      expect(loginUserManager.isAuthorized()).toBe(true);
      await page.getByRole('button', { name: 'Yes' }).click();
      await expect.poll(shownScreen).toMatchObject({ ...screen, linkUrl: plain });
    } else await expect.poll(() => appStateManager.getCurrentChatID()).toBe(`3-${stage.server.roomId}`);
    expect(loginUserManager.isAuthorized()).toBe(!screen);
  });

  test.each([502, 429])('that cannot be checked leaves a guest signed in (%i)', async (status) => {
    const { plain } = stage.server.links;
    await stage.server.knobs.updateUser(stage.server.accounts[0].id, { type: 4 });
    await startSignedIn();
    await stage.server.knobs.answerWith({ path: `/link/${plain}`, status });
    open(plain);

    await expect.element(dialog()).toHaveTextContent('Something went wrong');
    expect([loginUserManager.isAuthorized(), shownScreen()]).toEqual([true, null]);
  });

  test.each([
    ['/link', 'it answers', () => stage.server.knobs.release()],
    ['/link', 'the user goes on', () => navigate('contacts')],
    ['/room/info', 'it answers', () => stage.server.knobs.release()],
    ['/room/info', 'the user signs out', () => eventBus.trigger(APP_EVENTS.USER_LOGOUT)],
  ])('tells that it is opening while the server is silent about its %s, until %s', async (path, _end, end) => {
    const { plain } = stage.server.links;
    await startSignedIn();
    await stage.server.knobs.hold(`${path}/${plain}`);
    open(plain);
    const sign = page.getByText('Opening the invitation');
    await expect.element(sign).toBeVisible();

    await end();
    await expect.element(sign).not.toBeInTheDocument();
  });

  test('says so once when the server is slow with both of its answers', async () => {
    const { plain } = stage.server.links;
    await startSignedIn();
    await stage.server.knobs.setDelay(1000);
    await stage.server.knobs.hold(`/room/info/${plain}`);
    open(plain);
    const sign = page.getByText('Opening the invitation');
    await expect.element(sign).toBeVisible();
    const shown = sign.element();

    await expect.poll(() => stage.server.requests(`/room/info/${plain}`)).toHaveLength(1);
    expect(shown.isConnected).toBe(true);
  });

  test('still shows its page when the session ends while the link is being checked', async () => {
    const { plain } = stage.server.links;
    await startSignedIn();
    await stage.server.knobs.hold(`/link/${plain}`);
    open(plain);

    eventBus.trigger(APP_EVENTS.USER_LOGOUT);
    await stage.server.knobs.release();

    await expect.poll(shownScreen).toMatchObject({ name: 'login', linkUrl: plain });
  });

  test('to another server is no longer asked about once the user has left', async () => {
    await startSignedIn();
    stage.host.emit('deeplink-join-by-link', { server: 'https://other.example', token: 'abc' });
    await expect.element(dialog()).toBeVisible();

    eventBus.trigger(APP_EVENTS.USER_LOGOUT);

    expect(dialog().query()).toBeNull();
  });

  test('to another server asks first, keeps the way back, and hands that server nothing of the old session', async () => {
    const other = await startTestServer();
    const { newToken } = await startSignedIn();
    localStorageManager.set('ls_password', 'secret');

    stage.host.emit('deeplink-join-by-link', { server: other.address, token: other.links.plain });
    await expect.element(dialog()).toHaveTextContent('The connection link is to another server');
    expect(config.APIHost).toBe(stage.server.address);
    await page.getByRole('button', { name: 'Yes' }).click();

    await expect.poll(shownScreen).toMatchObject({ linkUrl: other.links.plain, server: other.address });
    expect(JSON.stringify(await other.record())).not.toContain(newToken);
    expect(await other.requests('/user/signout')).toEqual([]);
    expect(localStorageManager.get('ls_password')).toBeNull();
    const wayBack = JSON.parse(String(stage.host.temporaryValues.get('previous-login-user-data')));
    expect(wayBack).toMatchObject({ server: stage.server.address, token: newToken });
  });

  test('to another server takes the form away at once: what is typed there would go to that server', async () => {
    const other = await startTestServer();
    const check = `/link/${other.links.plain}`;
    await other.knobs.hold(check);
    start('login');
    expect(shownScreen()).toEqual({ name: 'login' });

    stage.host.emit('deeplink-join-by-link', { server: other.address, token: other.links.plain });
    await expect.poll(() => other.requests(check)).toHaveLength(1);
    expect(shownScreen()).toBeNull();

    await other.knobs.release();
    await expect.poll(shownScreen).toMatchObject({ linkUrl: other.links.plain });
  });

  test.each(['javascript:alert(1)', 'https://im.example/%zz', ''])(
    'to "%s" is refused with an alert',
    async (server) => {
      start('login');
      stage.host.emit('deeplink-join-by-link', { server, token: 'abc' });
      await expect.element(dialog()).toHaveTextContent('the deep link could not be opened');
      expect(stage.host.sentOn('change-server-message')).toEqual([]);
    },
  );
});

describe('a result of the corporate sign-in', () => {
  let reports: string[];
  const deliver = (query: string) => stage.host.emit('deeplink-redirect', { data: `nerlo-cordo://redirect?${query}` });

  beforeEach(() => {
    reports = [];
    vi.spyOn(broadcastChannelManager, 'sendContextMessage').mockImplementation((text) => reports.push(text));
  });

  test.each(['access_token=foreign', 'error=go+away'])('that nobody asked for (%s) changes nothing', async (query) => {
    const { newToken } = await startSignedIn();
    deliver(query);
    await fetch(`${config.APIEndpoint}/test`);
    expect([loginUserManager.getToken(), reports]).toEqual([newToken, []]);
  });

  test('fills the session and is reported once the user is known', async () => {
    const ben = stage.server.accounts[1];
    const { newToken, refreshToken } = await stage.server.issueSession(ben.id);
    localStorageManager.set('ls_password', 'of the user before');
    start('login');

    pendingCorporateSignIn.begin();
    deliver(`access_token=${newToken}&refresh_token=${refreshToken}&expires_in=3600`);

    await expect.poll(() => reports).toEqual([BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024]);
    expect([loginUserManager.getUserId(), loginUserManager.getRefreshToken()]).toEqual([ben.id, refreshToken]);
    expect(localStorageManager.get('ls_password')).toBeNull();
  });

  test('leaves alone who has signed in while its own user was asked for', async () => {
    const [anna, ben] = stage.server.accounts;
    const result = await stage.server.issueSession(ben.id);
    await stage.server.knobs.hold('/user/info');
    start('login');
    pendingCorporateSignIn.begin();
    deliver(`access_token=${result.newToken}&expires_in=3600`);
    await expect.poll(() => stage.server.requests('/user/info')).toHaveLength(1);

    const { newToken } = await stage.signIn(anna);
    await stage.server.knobs.release();
    await fetch(`${config.APIEndpoint}/test`);

    expect([loginUserManager.getUserId(), loginUserManager.getToken(), reports]).toEqual([anna.id, newToken, []]);
  });

  describe('leads on to an invitation', () => {
    const newcomer = () => stage.server.accounts.at(-1) as Account;
    const openLink = () => navigate(`join/${stage.server.links.plain}?${stage.server.address}`);
    const hold = (path: string) => stage.server.knobs.hold(path);
    const loginField = () => page.getByRole('textbox', { name: 'Login' });
    const isHeld = (path: string) => expect.poll(() => stage.server.requests(path)).toHaveLength(1);

    async function finishSignIn(): Promise<void> {
      const { newToken } = await stage.server.issueSession(newcomer().id);
      pendingCorporateSignIn.begin();
      deliver(`access_token=${newToken}&expires_in=3600`);
    }

    async function releaseAndJoin(): Promise<void> {
      await stage.server.knobs.release();
      await page.getByRole('button', { name: 'Join' }).click();
      await expect.poll(() => appStateManager.getCurrentChatID()).toBe(`3-${stage.server.roomId}`);
    }

    beforeEach(async () => {
      vi.spyOn(broadcastChannelManager, 'sendContextMessage').mockImplementation((text) => {
        eventBus.trigger(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, text);
      });
      start('login', '', { AuthWrapperView });
      await expect.element(loginField()).toBeVisible();
    });

    test('that is still being checked when the sign-in ends', async () => {
      const check = `/link/${stage.server.links.plain}`;
      await hold(check);
      openLink();
      await isHeld(check);
      await finishSignIn();
      await expect.poll(() => loginUserManager.getUserId()).toBe(newcomer().id);
      expect(loginField().query()).toBeNull();
      await releaseAndJoin();
    });

    test('that is opened while its user is being asked for', async () => {
      await hold('/user/info');
      await finishSignIn();
      await isHeld('/user/info');
      openLink();
      await expect.element(page.getByRole('tab', { name: 'Guest user' })).toBeVisible();
      await releaseAndJoin();
    });
  });

  test('in the start address signs in, and its tokens leave the address', async () => {
    const { newToken } = await stage.server.issueSession(stage.server.accounts[1].id);
    start('', `?redirect=true&access_token=${newToken}&expires_in=3600`);

    await expect.element(layout()).toBeVisible();
    expect([reports, location.search]).toEqual([[BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024], '']);
  });

  test('in the start address of the sign-in window is reported, and the window closes', async () => {
    vi.spyOn(window, 'name', 'get').mockReturnValue('signin-by-ombra-2024');
    const close = vi.spyOn(window, 'close').mockReturnValue();
    start('', '?redirect=true&error=denied');

    await expect.poll(() => close).toHaveBeenCalledOnce();
    expect([reports, shownScreen()]).toEqual([[BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024], null]);
  });

  test.each([
    ['error=access+denied', 'Authorization error: access denied'],
    ['access_token=unknown', 'Authorization error'],
  ])('with %s ends the session and reports the failure', async (query, text) => {
    await startSignedIn();
    pendingCorporateSignIn.begin();
    deliver(query);

    await expect.poll(() => reports).toEqual([BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024]);
    expect([localStorageManager.get('ls_signin_error'), loginUserManager.isAuthorized()]).toEqual([text, false]);
    expect(shownScreen()).toEqual({ name: 'login' });
  });
});

test('another server takes over addresses and facts, and is announced once; the same one keeps its secrets', () => {
  const announced = vi.fn();
  start('login');
  eventBus.on(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, announced);
  appStateManager.setFeaturesInfo([{ name: 'singleorg', enabled: 1 }]);
  appStateManager.updateVeskoConfig({ turn: btoa('turn:old user key') });
  localStorageManager.setAsJson('ls_ombra_modules', [{ Url: 'https://old.example' }]);
  localStorageManager.set('ls_asc_key', 'key');
  changeServer(config.APIHost);
  expect(localStorageManager.get('ls_asc_key')).toBe('key');

  changeServer('http://127.0.0.1:9');

  expect([config.APIEndpoint, config.socketUrl, config.webRTCUrl]).toEqual(
    ['/api/v2', '/melboenterprise', '/signaling'].map((path) => `http://127.0.0.1:9${path}`),
  );
  expect([appStateManager.getSingleOrgInfo(), localStorageManager.get('ls_asc_key')]).toEqual([undefined, null]);
  expect([appStateManager.getVeskoConfig().turnServer, localStorageManager.get('ls_ombra_modules')]).toEqual([
    null,
    null,
  ]);
  expect(announced).toHaveBeenCalledTimes(2);
});
