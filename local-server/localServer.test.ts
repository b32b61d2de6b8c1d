/*
 * Runs the server as its clients meet it, over real HTTP and socket connections on the loopback
 * address. Each test starts a server of its own, which is closed when the test finishes, so no
 * state passes between them. Most sign in through `issueSession` or a guest link and then check
 * the status and code of the answers. Knobs, `stop`, `start` and `reset` bring about the states
 * that a client could not cause itself.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { io } from 'socket.io-client';
import { expect, onTestFinished, test } from 'vitest';
import { type LocalServer, type LocalServerOptions, startLocalServer } from '.';
import { startWithPeople } from './testing';

async function start(options?: LocalServerOptions): Promise<LocalServer> {
  const server = await startLocalServer(options);
  // Also runs for a server that the test has closed already, as the restart test does, so `close`
  // has to bear a second call.
  onTestFinished(() => server.close());
  return server;
}

/**
 * A body makes it a POST, which is why signing out passes an empty object. The `connection` header
 * asks for no reuse, so that a call after `stop` or a cut has to connect anew. A refusal is
 * returned like any other answer; only a failed connection or an unreadable body throws.
 */
async function call(server: LocalServer, path: string, { body, token }: { body?: object; token?: string } = {}) {
  const response = await fetch(`${server.address}/api/v2${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { connection: 'close', ...(token && { authorization: `Bearer ${token}` }) },
    body: JSON.stringify(body),
  });
  // The fields of the body come last, so a `status` among them would hide the HTTP one.
  return { status: response.status, ...(await response.json()) };
}

function credentials({ accounts: [anna] }: LocalServer) {
  return { userid: anna.login, password: anna.password, organizationid: anna.organization };
}

// Each row changes one field of a valid sign-in. `undefined` drops the field, because
// `JSON.stringify` leaves it out. A wrong password and an unknown login share one code, so the
// answer does not tell which logins exist.
test.each([
  [{}, 1],
  [{ userid: '' }, 4000001],
  [{ password: '' }, 4000002],
  [{ organizationid: undefined }, 4000003],
  [{ organizationid: 'elsewhere' }, 4000097],
  [{ password: 'not-the-password' }, 4000006],
  [{ userid: 'nobody' }, 4000006],
])('answers a sign-in with %o by status 200 and code %i', async (change, code) => {
  const server = await start();
  const answer = await call(server, '/user/signin', { body: { ...credentials(server), ...change } });
  expect(answer).toMatchObject({ status: 200, code });
  // A refusal carries status 200 as well, so the absence of a token is checked separately.
  expect('newToken' in answer.data).toBe(code === 1);
});

test('takes a token only while it lives, and a refresh token until its successor was used', async () => {
  const server = await start();
  const { newToken, refreshToken } = server.issueSession(server.accounts[0].id);
  const refresh = (token: string) => call(server, '/user/signin/refresh', { body: { token } });
  expect((await call(server, '/user/info')).status).toBe(401);
  // The doubled slash is deliberate: such a path has to lead to the same route.
  expect((await call(server, '//user/info', { token: newToken })).data.name).toBe(server.accounts[0].name);

  server.knobs.expireTokens();
  expect((await call(server, '/user/info', { token: newToken })).status).toBe(401);
  // The first answer is thrown away, as if it had been lost on the way. The same refresh token
  // must then work again, because nobody has used its successor yet.
  await refresh(refreshToken);
  const second = (await refresh(refreshToken)).data;
  // Using the successor is what ends the first refresh token, so the next line expects a refusal.
  const third = (await refresh(second.refreshToken)).data;
  expect((await refresh(refreshToken)).code).toBe(4000007);

  // Signing out with the access token ends the refresh token issued with it, too.
  expect((await call(server, '/user/signout', { body: {}, token: third.accessToken })).status).toBe(200);
  expect((await refresh(third.refreshToken)).code).toBe(4000007);
});

test('keeps password, tokens and guests over a restart, and writes no token to its file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'local-server-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const first = await start({ folder });
  const guest = (await call(first, `/signin/link/${first.links.plain}`, { body: { name: 'Gus' } })).data;
  // The first server has to let go of the folder before the second one opens it.
  await first.close();

  const second = await start({ folder });
  // Compares passwords and sign-in keys along with ids and names.
  expect(second.accounts).toEqual(first.accounts);
  expect((await call(second, '/user/info', { token: guest.newToken })).data).toMatchObject({ name: 'Gus', type: 4 });
  // `latin1` turns each byte into one character, so database files can be searched as text without
  // decoding errors.
  expect(
    readdirSync(folder)
      .map((name) => readFileSync(join(folder, name), 'latin1'))
      .join(),
  ).not.toMatch(new RegExp(`${guest.newToken}|${guest.refreshToken}`));

  // A reset clears the stored guests and tokens too, so the token that outlived the restart is
  // refused now.
  second.reset();
  expect((await call(second, '/user/info', { token: guest.newToken })).status).toBe(401);
});

test('lets a guest in with the mailed code, once', async () => {
  const server = await start();
  const { oneTimeCode, expired, plain } = server.links;
  const signIn = (link: string, change?: object) =>
    call(server, `/signin/link/${link}`, { body: { name: 'Gus', email: 'gus@guest.example', ...change } });
  // Without a code the link is refused, with the same `errCode` as for a wrong or a used one.
  expect(await signIn(oneTimeCode)).toMatchObject({ status: 400, errCode: 4100059 });
  await call(server, '/otp/generate/', { body: { target: 'gus@guest.example', linkUrl: oneTimeCode } });
  // Mails are only recorded, so the test reads the code where a guest would open the mail.
  const password = server.record.mails[0]?.code;

  // A wrong attempt must not use up the code: the right one still works on the next line, and
  // fails only the second time.
  expect((await signIn(oneTimeCode, { password: '00000' })).errCode).toBe(4100059);
  expect((await signIn(oneTimeCode, { password })).data.user.type).toBe(4);
  expect((await signIn(oneTimeCode, { password })).errCode).toBe(4100059);
  expect((await signIn(expired)).errCode).toBe(4100039);
  expect((await signIn('unknown')).errCode).toBe(4100038);
  // A plain link asks for no code, but it does not let anybody in as a guest under Anna's address.
  expect((await signIn(plain, { email: 'anna@larkfield.example' })).errCode).toBe(4100056);
});

test('refuses socket events before a login and carries them out after it', async () => {
  const server = await start();
  const { newToken: token } = server.issueSession(server.accounts[0].id);
  const socket = io(`${server.address}/melboenterprise`, { transports: ['websocket'] });
  onTestFinished(() => void socket.close());
  const heard: unknown[] = [];
  // Set before anything is sent, so that no answer is missed.
  socket.onAny((...event) => heard.push(event));

  // The client keeps these events until it is connected and then sends them in this order. The
  // first three are refused in turn: an event before the login, a login without a process id, and
  // one with a forged token. None of them closes the connection, so the good login after them
  // still works.
  socket.emit('set_donotdisturb', { state: true });
  socket.emit('login', { token, processId: '' });
  socket.emit('login', { token: 'forged', processId: 'p' });
  socket.emit('login', { token, processId: 'p' });
  socket.emit('set_donotdisturb', { state: true });

  // Five events give six answers, since the last one is answered twice: with the changed user and
  // with the setting itself. Waiting for the full number first lets the order be compared
  // afterwards.
  await expect.poll(() => heard.length, { timeout: 10_000 }).toBe(6);
  expect(heard).toEqual([
    ['socketerror', { code: 4100001, command: 'set_donotdisturb' }],
    ['socketerror', { code: 4000052 }],
    ['socketerror', { code: 4100001 }],
    ['logined'],
    ['user_updated', { _id: server.accounts[0].id, user: { doNotDisturb: true } }],
    ['set_donotdisturb_self', { state: true }],
  ]);
});

// `server.address` was read once at the start, so the calls after `stop` and `start` succeed only
// if the server returns to the same port. The token from before both breaks must still be good.
test('is unreachable while stopped or cut, and the same server afterwards', async () => {
  const server = await start();
  const { newToken: token } = server.issueSession(server.accounts[0].id);
  await server.stop();
  await expect(call(server, '/test')).rejects.toThrow();
  await server.start();
  server.knobs.cutLine();
  await expect(call(server, '/test')).rejects.toThrow();
  server.knobs.restoreLine();
  expect((await call(server, '/user/info', { token })).status).toBe(200);
});

test('a changed password opens its own account alone, and a reset brings the first one back', async () => {
  const server = await start();
  const [anna, ben] = server.accounts;
  const token = server.issueSession(anna.id).newToken;
  // Gives the message of a refusal, or the status where there is none, so that both fit into one
  // list.
  const change = async (currentPassword: string, newPassword: string) => {
    const { status, message } = await call(server, '/user/updatepassword', {
      token,
      body: { currentPassword, newPassword },
    });
    return message ?? status;
  };
  const enter = async ({ login }: typeof anna, password: string) =>
    (await call(server, '/user/signin', { body: { ...credentials(server), userid: login, password } })).code;

  // The calls run one after the other, and the order counts: the fourth changes the password, so
  // the fifth, which repeats it word for word, is now wrong. The three refusals before it must
  // leave the password as it was.
  expect([
    await change('a guess', 'lake-and-forest'),
    await change(anna.password, 'short'),
    await change(anna.password, anna.password),
    await change(anna.password, 'lake-and-forest'),
    await change(anna.password, 'lake-and-forest'),
  ]).toEqual(['Wrong password', 'Invalid new password', 'Same password', 200, 'Wrong password']);
  // All accounts start with the same password, so Ben's two rows show that the change did not
  // touch the common one.
  expect([
    await enter(anna, 'lake-and-forest'),
    await enter(anna, anna.password),
    await enter(ben, 'lake-and-forest'),
    await enter(ben, ben.password),
  ]).toEqual([1, 4000006, 4000006, 1]);

  server.reset();
  expect(await enter(anna, anna.password)).toBe(1);
});

test('everybody hears of a new picture, which has a new name each time, and of its removal', async () => {
  const { server, anna, ben } = await startWithPeople();
  // A `Blob` is sent as a file, a string as a plain form field. The text `null` is how a client
  // removes its picture.
  const send = (file: Blob | string) => {
    const form = new FormData();
    form.append('file', file);
    return anna.ask('POST /user/avatar', form);
  };
  const picture = new Blob(['one'], { type: 'image/png' });
  // The same picture is sent twice and must still get two names; otherwise a client that cached
  // the first would not notice the change. The removal has to differ from both.
  const names = [await send(picture), await send(picture), await send('null')].map(
    ({ user }) => user.avatar.picture.nameOnServer,
  );
  const heard = (await ben.news()).user_updated?.map(({ _id, user }) => [_id, user.avatar.picture.nameOnServer]);

  expect(new Set(names).size).toBe(3);
  expect(heard).toEqual(names.map((name) => [anna.id, name]));
  // The first picture is fetched after it was replaced and removed, so its old address must keep
  // working. No token is sent with the request.
  const served = await fetch(`${server.address}/api/v2/avatar/user/${names[0]}`);
  expect([served.headers.get('content-type'), await served.text()]).toEqual(['image/png', 'one']);
  expect(served.headers.get('cache-control')).toMatch(/^max-age/);
  expect((await send(new Blob(['<svg/>'], { type: 'image/svg+xml' }))).status).toBe(400);
});
