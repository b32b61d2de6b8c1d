import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { StorageMiddleware } from '../../core/page-encryption';
import { stageWithServerEachTest } from '../../testing';
import { createForcedLogoutHandler } from '../lifecycle';
import { loginUserManager as session } from '../session';
import { socketIOManager } from '../socket';
import { webApiHolder } from '.';

const stage = stageWithServerEachTest();
const auth = () => webApiHolder.requireClient().authApiService;
let heard: string[];

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(StorageMiddleware, 'isEncryptionAvailable', 'get').mockReturnValue(true);
  socketIOManager.removeEventListeners();
  heard = [];
  eventBus.on(APP_EVENTS.USER_LOGIN, () => heard.push('login'));
  eventBus.on(APP_EVENTS.USER_LOGOUT, () => heard.push('logout'));
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

async function signInWith(kind: 'password' | 'key' | 'old password') {
  const [anna] = stage.server.accounts;
  localStorage.setItem('ls_userid', anna.login);
  localStorage.setItem('ls_organization', anna.organization);
  const proofs = {
    password: { password: anna.password },
    key: { ascKey: anna.signInKey },
    'old password': { password: 'old' },
  };
  return stage.signIn(anna, proofs[kind]);
}

test('refreshes that overlap share one request, and the session gets its tokens', async () => {
  const before = await stage.signIn();
  const [first, second] = await Promise.all([auth().refresh(), auth().refresh()]);
  expect(second).toBe(first);
  expect(first).toMatchObject({ accessToken: session.getToken(), refreshToken: session.getRefreshToken() });
  expect(session.getToken()).not.toBe(before.newToken);
  expect((await stage.server.requests('/refresh')).map(({ body }) => body)).toEqual([
    { company: 'larkfield', token: before.refreshToken },
  ]);
});

test.each(['code', 'status'] as const)(
  'a refresh refused by %s, with nothing to sign in with, logs out',
  async (by) => {
    await stage.signIn();
    await stage.server.knobs.refuseNextRefresh(by);
    await expect(auth().refresh()).rejects.toMatchObject({ isSessionOver: true });
    expect([heard, session.isAuthorized(), session.getRefreshToken()]).toEqual([['logout'], false, null]);
  },
);

test.each([
  ['no answer', undefined],
  ['a breakdown', { status: 503 }],
  ['"too many requests"', { status: 429 }],
  ["a proxy's page", { status: 404, body: '<html></html>', contentType: 'text/html' }],
  ["a gateway's record", { status: 404, body: { code: 404, message: 'no Route matched' } }],
  ["a gateway's own 401", { status: 401, body: { code: 401, message: 'who are you' } }],
  ['a server that fails', { body: { code: 4100000, data: {} } }],
  ['a guest network', { body: '<html></html>' }],
  ['a success without a token', { body: { code: 1, data: {} } }],
])('a refresh that meets %s leaves the session as it was, and the next one works', async (_name, answer) => {
  const { newToken } = await signInWith('password');
  const { knobs } = stage.server;
  await (answer ? knobs.answerWith({ path: '/refresh', ...answer }) : knobs.dropRequest({ path: '/refresh' }));
  await expect(auth().refresh()).rejects.toMatchObject({ isSessionOver: false });
  expect([heard, session.getToken()]).toEqual([[], newToken]);
  await expect(auth().refresh()).resolves.toHaveProperty('accessToken');
});

test.each([
  ['password', '/user/signin', ['success', 'login']],
  ['key', '/user/login/nerlo', ['login', 'success']],
] as const)('a refused refresh signs in again by %s, as often as needed', async (kind, path, order) => {
  const { user } = await signInWith(kind);
  await stage.server.knobs.revokeTokens(user._id);
  await expect(auth().refresh()).resolves.toMatchObject({ newToken: expect.any(String) });
  heard = [];
  await new Promise<void>((resolve) =>
    auth().relogin(() => {
      heard.push('success');
      resolve();
    }),
  );
  expect(heard).toEqual(order);
  expect(await stage.server.requests(path)).toHaveLength(2);
});

test('a relogin names no organisation to a server that has a single one', async () => {
  await signInWith('password');
  localStorage.setItem('ls_is_singleOrg', '{"enabled":1}');
  await new Promise((resolve) => auth().relogin(resolve, resolve));
  const [request] = await stage.server.requests('/user/signin');
  expect(Object.keys(request?.body ?? {})).toEqual(['userid', 'password']);
});

test('a relogin that is lost keeps the session; one that is refused ends it', async () => {
  const { user } = await signInWith('old password');
  await stage.server.knobs.revokeTokens(user._id);
  await stage.server.knobs.dropRequest({ path: '/user/signin' });
  await expect(auth().refresh()).rejects.toMatchObject({ isSessionOver: false });
  expect([heard, session.getUserId()]).toEqual([[], user._id]);
  await expect(auth().refresh()).rejects.toMatchObject({ isSessionOver: true });
  expect([heard, session.getUserId()]).toEqual([['logout'], null]);
});

test('a refresh that is answered after the logout does not bring the session back', async () => {
  await stage.signIn();
  const refresh = auth().refresh();
  session.clear();
  await expect(refresh).rejects.toMatchObject({ isSessionOver: true });
  expect([heard, session.isAuthorized()]).toEqual([[], false]);
});

test('another server gets neither the refresh token nor the password', async () => {
  await signInWith('password');
  const other = await stage.moveToAnotherServer();
  await expect(auth().refresh()).rejects.toMatchObject({ isSessionOver: true });
  expect((await other.record()).requests.filter(({ method }) => method === 'POST')).toEqual([]);
});

test('a sign-out leaves at once with token and device id, even when a refresh is due', async () => {
  const { newToken } = await stage.signIn();
  localStorage.setItem('ls_expires_in', '1');
  const request = auth().signout();
  session.clear();
  await request;
  expect(await stage.server.requests('/user/signout')).toMatchObject([
    { status: 200, headers: { 'access-token': newToken, uuid: expect.stringMatching(/^[\da-f-]{36}$/i) } },
  ]);
});

test('a forced logout is answered by a relogin, but not twice in a minute and not for a guest', async () => {
  await signInWith('password');
  vi.useFakeTimers({ toFake: ['Date'] });
  const forceLogout = createForcedLogoutHandler(() => heard.push('logout'));
  const nextLogin = () => new Promise<void>((resolve) => eventBus.once(APP_EVENTS.USER_LOGIN, resolve));
  for (const pauseMs of [60_000, 59_000]) {
    forceLogout();
    await nextLogin();
    vi.advanceTimersByTime(pauseMs);
  }
  forceLogout();
  expect(heard).toEqual(['login', 'login', 'logout']);

  vi.advanceTimersByTime(60_000);
  session.updateUser({ type: 4 });
  forceLogout();
  expect(heard).toEqual(['login', 'login', 'logout', 'logout']);
});
