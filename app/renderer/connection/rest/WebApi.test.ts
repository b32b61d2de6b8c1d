/*
 * Runs the client, its interceptors and the services against a test server, and checks two sides
 * of each case: which callbacks the caller gets, and which requests the server has recorded. Most
 * cases prepare the server through its knobs, send through the helper `send`, and compare the
 * noted callbacks in their order. The order of steps matters where an answer is held back: the
 * session or the server has to change before the release.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { connectivityChecker } from '../../core/connectivity';
import { stageWithServerEachTest } from '../../testing';
import { offlineManager } from '../offline';
import { loginUserManager } from '../session';
import {
  BaseCollection,
  BaseModel,
  Endpoint,
  type RequestRecord,
  TypingUsersCollection,
  userApiService,
  webApiHolder,
} from '.';

const stage = stageWithServerEachTest();

// `void` keeps the spy from being returned: Vitest would take a returned function for a cleanup
// and call it after the test.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}));
afterEach(() => {
  // One test installs fake timers; left in place, they would stall the polling and the timeouts of
  // the tests after it.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Sends a request and notes the callbacks that it gets. */
function send(url: string, options: Partial<RequestRecord> = {}) {
  const calls: string[] = [];
  // The client is asked for at each call, because a test may have moved to another server since
  // the last one.
  const handle = webApiHolder.requireClient().request({
    url,
    success: () => calls.push('success'),
    // A failed HTTP request has a status, an envelope only a code. A failure with neither is noted
    // as "error undefined".
    error: ({ status, code }) => calls.push(`error ${status ?? code}`),
    failed: () => calls.push('failed'),
    complete: () => calls.push('complete'),
    ...options,
  });
  // The handle settles just before it runs the callbacks, but in the same turn, so whoever awaits
  // `ended` finds "complete" noted already. It is the live array, which grows further if the
  // request is replayed.
  return { handle, calls, ended: handle.then(() => calls).catch(() => calls) };
}

/**
 * A dropped request is listed with status 0, so the list shows each attempt that reached the
 * server, answered or not.
 */
const statusesOf = async (path: string) => (await stage.server.requests(path)).map(({ status }) => status);
const comeOnline = () => dispatchEvent(new Event('online'));

// Code 4000006 is an error on "/user/signin" but a success on "/user/login/nerlo" and
// "/user/search/signin", which only look similar. The last two rows answer 200 with a body that is
// not valid JSON; they end as errors that keep the status 200. No row expects "failed", which is
// kept for status 0.
test.each([
  ['/user/signin', 200, { code: 1, data: {} }, 'success'],
  ['/user/signin', 200, { code: 4000006 }, 'error 4000006'],
  ['/user/signin', 200, { code: 4000007 }, 'error 4000007'],
  ['/user/signin', 200, 'null', 'error undefined'],
  ['/user/signin', 401, {}, 'error 401'],
  ['/signin/link/x', 400, { errCode: 4100059 }, 'error 400'],
  ['/user/login/nerlo', 200, { code: 4000006 }, 'success'],
  ['/user/search/signin', 200, { code: 4000006 }, 'success'],
  ['/user/profile', 404, {}, 'error 404'],
  ['/user/profile', 503, {}, 'error 503'],
  ['/user/profile', 200, '<html>Guest network</html>', 'error 200'],
  ['/user/profile', 200, '{"code":1,"da', 'error 200'],
])('POST %s answered by %i %j ends in "%s"', async (path, status, body, callback) => {
  await stage.signIn();
  await stage.server.knobs.answerWith({ path, status, body });
  expect(await send(path, { type: 'POST' }).ended).toEqual([callback, 'complete']);
});

test.each([
  [{ code: 1, data: { a: 1 } }, { a: 1 }],
  [
    { code: 1, data: 0 },
    { code: 1, data: 0 },
  ],
  [[1], [1]],
])('a service hands on %j as %j', async (body, data) => {
  const success = vi.fn();
  await stage.server.knobs.answerWith({ path: '/api/system/info', body });
  await userApiService.systemInfo(success);
  // Comparing the whole list of calls also proves that the callback ran once and got a single
  // argument, without the status text and the response.
  expect(success.mock.calls).toEqual([[data]]);
});

test('the token goes, in both headers, only to paths of its own server that need one', async () => {
  const { newToken } = await stage.signIn();
  const home = stage.server;
  await Promise.all([
    userApiService.getUserInfo('ignored'),
    userApiService.featuresInfo(),
    userApiService.checkSignLinkInfo(home.links.plain),
  ]);
  // `toMatchObject` compares the length of arrays too, so the one expected entry proves that the
  // other two requests went without a token.
  const withToken = (await home.record()).requests.filter(({ headers }) => headers['access-token']);
  expect(withToken).toMatchObject([
    { path: '/api/v2/user/info', headers: { 'access-token': newToken, authorization: `Bearer ${newToken}` } },
  ]);

  const other = await stage.moveToAnotherServer();
  await send('/user/info').ended;
  const seen = JSON.stringify((await other.record()).requests);
  // Without this check the loop below would also pass if the request had never reached the other
  // server.
  expect(seen).toContain('/user/info');
  for (const secret of (await home.record()).secrets) expect(seen).not.toContain(secret);
});

test('a read that left ahead answers the first request for its path, whichever way it ends, and no later one', async () => {
  await stage.signIn();
  const client = webApiHolder.requireClient();
  // The early read of "/user/info" uses up this one 401. The request that takes it over gets the
  // failure too, then refreshes and repeats, which gives [401, 200].
  await stage.server.knobs.answer401('/user/info', 1);
  client.readAhead('/user/missed');
  client.readAhead('/user/info');
  // Waits for the answer before anyone asks for it, so that a read that is already over is covered
  // as well.
  await expect.poll(() => statusesOf('/user/missed')).toEqual([200]);
  expect(await send('/user/missed').ended).toEqual(['success', 'complete']);
  expect(await send('/user/info').ended).toEqual(['success', 'complete']);
  expect([await statusesOf('/user/missed'), await statusesOf('/user/info')]).toEqual([[200], [401, 200]]);
  // The early read was used up by the first request, so this one has to go out itself.
  await send('/user/missed').ended;
  expect(await statusesOf('/user/missed')).toEqual([200, 200]);

  client.readAhead('/user/missed');
  // Four answers are expected below: the first early read, the request after it, the second early
  // read, and the request that may no longer use that one.
  client.forgetAhead();
  await send('/user/missed').ended;
  expect(await statusesOf('/user/missed')).toEqual([200, 200, 200, 200]);
});

test('nobody gets what was read ahead for the user before', async () => {
  await stage.signIn();
  webApiHolder.requireClient().readAhead('/user/info');
  // An early read is filed under its address and headers. The second user's token makes a
  // different key, so the first user's answer cannot match.
  await stage.signIn(stage.server.accounts[1]);
  const { data } = (await webApiHolder.requireClient().get<{ data: { _id: string } }>('/user/info')) as never;
  expect(data).toMatchObject({ _id: stage.server.accounts[1].id });
});

test('requests with an expired token wait for one refresh', async () => {
  await stage.signIn();
  // An expiry of 1 makes the token count as expired on the client, so both requests begin with a
  // refresh instead of a 401.
  localStorage.setItem('ls_expires_in', '1');
  const calls = await Promise.all([send('/user/info').ended, send('/user/missed').ended]);
  // `Promise.all` keeps the order of its arguments, so the list does not depend on which request
  // ends first.
  expect(calls.flat()).toEqual(['success', 'complete', 'success', 'complete']);
  expect([await statusesOf('/refresh'), await statusesOf('/user/info')]).toEqual([[200], [200]]);
});

// In the first row the refresh is followed by a repeat that succeeds. In the second the repeat
// gets a 401 as well; it has no `unauthorized` callback any more, so the failure goes to the
// caller and there is still only one refresh.
test.each([
  [1, 'success', [401, 200]],
  [2, 'error 401', [401, 401]],
])('a write answered by 401 %i time(s) is repeated once and ends in "%s"', async (times, callback, statuses) => {
  await stage.signIn();
  await stage.server.knobs.answer401('/user/dnd', times);
  expect(await send('/user/dnd', { type: 'POST', data: { state: 1 } }).ended).toEqual([callback, 'complete']);
  expect([await statusesOf('/user/dnd'), await statusesOf('/refresh')]).toEqual([statuses, [200]]);
  // Entry 1 is the repeat, which has to carry the same body as the first attempt.
  expect((await stage.server.requests('/user/dnd'))[1]?.body).toEqual({ state: 1 });
});

test('a refresh that gets no answer fails the request like a lost one; a refused one leaves it to the logout', async () => {
  await stage.signIn();
  await stage.server.knobs.expireTokens();
  await stage.server.knobs.dropRequest({ path: '/refresh' });
  // The failed refresh is passed on with status 0, which the client treats as a lost request;
  // hence "failed" after the error.
  expect(await send('/user/info').ended).toEqual(['error 0', 'failed', 'complete']);
  await stage.server.knobs.refuseNextRefresh();
  // When the session is over, the handle is rejected without a callback. Only "complete" is left,
  // as it comes from the end of the handle itself.
  expect(await send('/user/info').ended).toEqual(['complete']);
});

test('a request that the server never answers counts as lost after 30 s', async () => {
  await stage.signIn();
  await stage.server.knobs.hold('/user/info');
  // Comes after the sign-in and the knobs, which need real time, but before `send`, whose time
  // limit must run on the fake clock.
  vi.useFakeTimers();
  const { calls } = send('/user/info');
  vi.advanceTimersByTime(29_999);
  expect(calls).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(calls).toEqual(['error 0', 'failed', 'complete']);
});

test('a request aborted while it waits for the token is never sent', async () => {
  await stage.signIn();
  localStorage.setItem('ls_expires_in', '1');
  const { handle, calls } = send('/user/info');
  // The abort ends the request at once with status 0, but not as a lost one, so "failed" is
  // missing from the calls.
  handle.abort();
  // This request waits for the same refresh. Once it has ended, the aborted one has had its chance
  // to go out, and the empty list below means something.
  await send('/user/missed').ended;
  expect([calls, await statusesOf('/user/info')]).toEqual([['error 0', 'complete'], []]);
});

test.each([200, 401, 500])(
  "an answer %i to one user's request neither reaches the next user nor is repeated",
  async (status) => {
    await stage.signIn();
    await stage.server.knobs.hold('/user/dnd');
    await stage.server.knobs.answerWith({ path: '/user/dnd', status });
    const { ended } = send('/user/dnd', { type: 'POST' });
    loginUserManager.clear();
    await stage.signIn(stage.server.accounts[1]);
    // The answer is let go only when the next user is signed in, so it arrives in a session that
    // is not its own. A 401 must not lead to a repeat then, as that would carry the new user's
    // token.
    await stage.server.knobs.release();
    expect([await ended, await statusesOf('/user/dnd')]).toEqual([['complete'], [status]]);
  },
);

test('a sign-in that is answered after the page has left the server fails', async () => {
  const { login: userid, password, organization: organizationid } = stage.server.accounts[0];
  await stage.server.knobs.hold('/user/signin');
  const { ended } = send('/user/signin', { type: 'POST', data: { userid, password, organizationid } });
  await stage.moveToAnotherServer();
  await stage.server.knobs.release();
  // The answer itself was good, but its tokens belong to the server that was left. The failure
  // given instead has neither status nor code.
  expect(await ended).toEqual(['error undefined', 'complete']);
});

test('of the lost requests only the last read is sent again, once, when the network is back', async () => {
  await stage.signIn();
  const check = vi.spyOn(connectivityChecker, 'check');
  // The order matters: the second read takes the place of the first as the one to replay, while
  // the lost write that follows leaves it alone.
  for (const path of ['/user/info', '/user/missed', '/conference']) await stage.server.knobs.dropRequest({ path });
  await send('/user/info').ended;
  const read = send('/user/missed');
  await read.ended;
  await send('/conference', { type: 'POST' }).ended;
  // An abort also has status 0 but is no loss, so it asks for no connectivity check: three checks
  // for the three dropped requests.
  send('/vesko/info').handle.abort();
  expect(check).toHaveBeenCalledTimes(3);

  comeOnline();
  comeOnline();
  // The replay uses the callbacks of the first attempt, so their notes are added to the same
  // array. The second online event adds nothing.
  await expect.poll(() => read.calls).toEqual(['error 0', 'failed', 'complete', 'success', 'complete']);
  expect(await Promise.all(['/user/info', '/user/missed', '/conference'].map(statusesOf))).toEqual([
    [0],
    [0, 200],
    [0],
  ]);
});

test('a read that somebody waits for is sent again by itself until it is answered or aborted', async () => {
  await stage.signIn();
  const path = '/user/missed';
  const onLost = vi.fn();
  await stage.server.knobs.dropRequest({ path });
  await stage.server.knobs.answerWith({ path, status: 502 });
  // Both the dropped request and the 502 count as unanswered. Each calls `onLost` and leads to
  // another attempt, while the caller sees only the final success.
  expect(await send(path, { onLost }).ended).toEqual(['success', 'complete']);
  expect([await statusesOf(path), onLost.mock.calls.length]).toEqual([[0, 502, 200], 2]);

  await stage.server.knobs.dropRequest({ path });
  const given = send(path, { onLost });
  await expect.poll(() => onLost.mock.calls.length).toBe(3);
  given.handle.abort();
  // The abort has taken the waiting request off this event, so the count stays at 4: three
  // attempts from before and the dropped one.
  connectivityChecker.events.trigger('up');
  expect([given.calls, (await statusesOf(path)).length]).toEqual([['error 0', 'complete'], 4]);
});

test.each([
  ['logout', () => loginUserManager.clear()],
  ['a change of server', () => stage.moveToAnotherServer()],
])('a lost request is forgotten at %s', async (_name, leave) => {
  await stage.signIn();
  await stage.server.knobs.dropRequest({ path: '/user/info' });
  await send('/user/info').ended;
  // Makes sure that there is something to forget; otherwise the last check would prove nothing.
  expect(offlineManager.lastErrorRequest).not.toBeNull();
  await leave();
  expect(offlineManager.lastErrorRequest).toBeNull();
});

test('texts from outside stay one component of the address, and an empty e-mail is left out', async () => {
  await stage.signIn();
  // The failures are ignored because only the addresses and bodies that were sent matter here.
  await userApiService.search('R&D team=?', 'all').catch(() => {});
  await userApiService.checkSignLinkInfo('../user/info?x#y').catch(() => {});
  // Two dots alone would be read as a step up, even when written as %2E%2E. The percent signs are
  // therefore encoded again, which gives %252E%252E.
  await userApiService.addUserViaLink('..').catch(() => {});
  await userApiService.signLink('a/b', { name: 'Gus', email: '', password: '123456' }).catch(() => {});

  const [search, ...others] = (await stage.server.record()).requests.filter(({ path }) => path.startsWith('/api/v2'));
  expect(new URLSearchParams(search?.search).get('keyword')).toBe('R&D team=?');
  expect(others.map(({ path, body }) => [path, body])).toEqual([
    ['/api/v2/link/..%2Fuser%2Finfo%3Fx%23y', undefined],
    ['/api/v2/room/join/%252E%252E', {}],
    ['/api/v2/signin/link/a%2Fb', { name: 'Gus', password: '123456' }],
  ]);
});

test('an upload is a multipart form and reports its progress', async () => {
  await stage.signIn();
  await stage.server.knobs.answerWith({ path: '/avatar' });
  const form = new FormData();
  form.append('file', new Blob(['picture']));
  const onProgress = vi.fn();
  // The last argument replaces the default method POST.
  await userApiService.postFormDataRequest('/room/1/avatar', form, undefined, undefined, onProgress, undefined, 'PUT');
  expect(await stage.server.requests('/avatar')).toMatchObject([
    { method: 'PUT', headers: { 'content-type': expect.stringContaining('multipart/form-data; boundary=') } },
  ]);
  // Only the last call is compared, since the number of progress events before it is up to the
  // browser.
  expect(onProgress).toHaveBeenLastCalledWith(1);
});

test('collections and models are read and written through the client', async () => {
  await stage.signIn();
  class People extends BaseCollection {
    override url = `${this.apiRoot}/user/list/1`;
    override parse = ({ data }: { data: { list: object[] } }) => data.list;
  }
  const people = new People();
  // A fetch has no body of its own, so the data in the options is what is sent with it.
  await people.fetch({ data: { excludeIds: stage.server.accounts[1].id } });
  expect(people.pluck('name')).toContain('Clara Mendes');
  expect(people.pluck('name')).not.toContain('Ben Okafor');

  const profile = new BaseModel<Record<string, unknown>>({ description: 'Here to help' });
  // A model without an id is created, hence a POST with its attributes as the body; the address in
  // the options stands in for the model's own. Backbone then sets the answer as attributes, which
  // is why the envelope's `data` can be read from the model.
  await profile.save(undefined, { url: '/user/profile' });
  expect(profile.get('data')).toMatchObject({ user: { description: 'Here to help' } });
});

test('typing users are told apart by their user id', () => {
  // The second entry for "a" is dropped as a duplicate, so removing "b" leaves a single one.
  const typing = new TypingUsersCollection([{ userID: 'a' }, { userID: 'b' }, { userID: 'a' }]);
  typing.remove(typing.get('b'));
  expect(typing.pluck('userID')).toEqual(['a']);
});

test('a method with an endpoint follows the server', async () => {
  class Service {
    @Endpoint('/file')
    describe(...values: string[]) {
      return values;
    }
  }
  // The move comes after the class has been decorated, which shows that the address is looked up
  // at each call.
  const { address } = await stage.moveToAnotherServer();
  expect(new Service().describe('a', 'b')).toEqual([`${address}/api/v2/file`, 'a', 'b']);
});
