import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import * as z from 'zod/mini';
import { setServerAddress } from '../../core/config';
import { stageWithServerEachTest } from '../../testing';
import { userApiService } from '../rest';
import { loginUserManager } from '../session';
import {
  ApiValidationError,
  apiClientFactory,
  ForbiddenError,
  privateApiClient,
  privateV2ApiClient,
  requestContract,
  responseContract,
} from '.';

const stage = stageWithServerEachTest();
let logged: MockInstance<typeof console.error>;

beforeEach(() => {
  logged = vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => void vi.restoreAllMocks());

const statusesOf = async (path: string) => (await stage.server.requests(path)).map(({ status }) => status);

test.each([
  ['the server', () => stage.server.knobs.expireTokens()],
  ['the clock', () => localStorage.setItem('ls_expires_in', '1')],
])('when %s says the token is dead, ten requests and a legacy one share one refresh', async (_name, expire) => {
  await stage.signIn();
  await expire();
  const people = stage.server.accounts.slice(0, 10);
  const legacy = userApiService.missedInfo();
  const answers = await Promise.all(people.map(({ id }) => privateV2ApiClient.get(`user/detail/${id}`)));
  await legacy;
  expect(answers.map(({ data }) => data.name)).toEqual(people.map(({ name }) => name));
  expect(await statusesOf('/refresh')).toEqual([200]);
});

test('a 401 that comes after the refresh is over starts no second one', async () => {
  await stage.signIn();
  await stage.server.knobs.expireTokens();
  await stage.server.knobs.hold('/user/missed');
  const slow = [privateV2ApiClient.get('user/missed'), userApiService.missedInfo()];
  await privateV2ApiClient.get('user/info');
  await stage.server.knobs.release();
  await Promise.all(slow);
  expect(await statusesOf('/refresh')).toEqual([200]);
});

test('a second 401 reaches the caller after one refresh and one replay to the same address', async () => {
  await stage.signIn();
  await stage.server.knobs.answer401('/user/profile', 2);
  await expect(privateApiClient.post('v2/user/profile', { description: 'x' })).rejects.toMatchObject({ status: 401 });
  const sent = { path: '/api/v2/user/profile', body: { description: 'x' } };
  const token = loginUserManager.getToken();
  expect(await stage.server.requests('/user/profile')).toMatchObject([
    sent,
    { ...sent, headers: { 'access-token': token, authorization: `Bearer ${token}` } },
  ]);
  expect(await statusesOf('/refresh')).toEqual([200]);
});

test('a request whose due refresh fails is not sent', async () => {
  await stage.signIn();
  localStorage.setItem('ls_expires_in', '1');
  await stage.server.knobs.refuseNextRefresh();
  await expect(privateV2ApiClient.get('user/info')).rejects.toMatchObject({ name: 'RefreshError' });
  expect(await statusesOf('/user/info')).toEqual([]);
});

test('a refused request is not replayed for the next user', async () => {
  await stage.signIn();
  await stage.server.knobs.hold('/user/dnd');
  await stage.server.knobs.answer401('/user/dnd');
  const request = privateV2ApiClient.post('user/dnd', { state: 1 }).catch((error) => error);
  await expect.poll(() => stage.server.requests('/user/dnd')).toHaveLength(1);
  await stage.signIn(stage.server.accounts[1]);
  await stage.server.knobs.release();
  expect([(await request).status, await statusesOf('/user/dnd')]).toEqual([401, [401]]);
});

test("one user's answer does not reach the next", async () => {
  await stage.signIn();
  await stage.server.knobs.hold('/user/info');
  const requests = [privateV2ApiClient.get('user/info'), apiClientFactory.baseInstance.get('api/v2/user/info')];
  const outcomes = Promise.allSettled(requests);
  await expect.poll(() => stage.server.requests('/user/info')).not.toEqual([]);
  await stage.signIn(stage.server.accounts[1]);
  await stage.server.knobs.release();
  expect(await outcomes).toMatchObject(Array(2).fill({ reason: { isSessionOver: true } }));
});

test('no token leaves for another server, whether the page has moved or an address names one', async () => {
  const { newToken } = await stage.signIn();
  const home = stage.server.address;
  const other = await stage.moveToAnotherServer();
  await privateV2ApiClient.get('user/info').catch(() => {});
  expect(JSON.stringify(await other.requests('/user/info'))).not.toContain(newToken);

  loginUserManager.acceptSignIn(await other.issueSession(other.accounts[0].id));
  await privateV2ApiClient.get(`${home}/api/v2/test`).catch(() => {});
  await apiClientFactory.baseInstance.get(`${home}/api/v2/test`);
  expect((await stage.server.requests('/test')).map(({ headers }) => headers.authorization)).toEqual([undefined]);
});

test('what lies beside the server at its origin gets no token', async () => {
  const { address, accounts } = stage.server;
  setServerAddress(`${address}/im`);
  loginUserManager.acceptSignIn(await stage.server.issueSession(accounts[0].id));
  for (const path of ['/im/api/v2/test', '/image', '/im/../wiki']) {
    await apiClientFactory.baseInstance.get(address + path).catch(() => {});
  }
  const { requests } = await stage.server.record();
  const bearers = requests.filter(({ headers }) => headers.authorization).map(({ path }) => path);
  expect(bearers).toEqual(['/im/api/v2/test']);
});

test('a 403 is forbidden for good, and the log learns the path but no secret', async () => {
  const { newToken } = await stage.signIn();
  await stage.server.knobs.answerWith({ path: '/user/updatepassword', status: 403 });
  await expect(privateV2ApiClient.post('user/updatepassword?q=1', { newPassword: 'hush' })).rejects.toThrow(
    ForbiddenError,
  );
  await expect(privateV2ApiClient.get('user/info', { signal: AbortSignal.abort() })).rejects.toThrow('canceled');

  expect(logged.mock.calls.map(([line]) => JSON.parse(line))).toEqual([
    { name: 'AxiosError', code: 'ERR_BAD_REQUEST', status: 403, method: 'post', path: 'user/updatepassword' },
  ]);
  expect(JSON.stringify(logged.mock.calls)).not.toContain(newToken);
});

test.each([
  [{ code: 4000017, data: {}, time: 1 }, true],
  [{ code: 1, data: [], time: 1 }, false],
  [{ code: 1, data: null, time: 1 }, false],
  [{ code: 1, data: {} }, false],
  ['<html></html>', false],
])('the envelope %j is taken: %s', async (body, isTaken) => {
  await stage.server.knobs.answerWith({ path: '/test', body });
  const request = privateV2ApiClient.get('test');
  if (isTaken) expect((await request).data).toEqual({});
  else await expect(request).rejects.toThrow(/^Unable to parse api\/v2 response: /);
});

test('contracts give the parsed value, or an error that still holds the raw answer', async () => {
  await stage.signIn();
  const response = await privateV2ApiClient.get('user/missed');
  expect(responseContract(z.object({ chatCount: z.number() }))(response).data).toEqual({ chatCount: 0 });

  const strict = z.object({ chatCount: z.string() });
  const error = await Promise.resolve(response)
    .then(responseContract(strict))
    .catch((thrown) => thrown);
  expect(error).toBeInstanceOf(ApiValidationError);
  expect(error).toMatchObject({
    code: 'ERROR_BAD_VALIDATION',
    response: { data: { messageCount: 0 } },
    errors: [{ path: ['chatCount'] }],
  });
  expect(() => requestContract(strict, {})).toThrow('The provided data does not meet the required criteria.');
});
