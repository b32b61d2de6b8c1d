import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import type { LocalServer } from '../../local-server';
import { decipher } from '../../local-server/messages/cipher';
import { expect, type RunningApp, test } from '../support';
import { attach, fileOf } from '../support/attaching';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { serveBeneath } from '../support/serveBeneath';
import { send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sentOn = ({ record }: LocalServer, connection: number) =>
  record.events.filter((event) => event.connection === connection && event.from === 'client').map(({ name }) => name);
const payloadsOf = ({ record }: LocalServer, name: string) =>
  record.events.filter((event) => event.name === name).map(({ payload }) => payload);
const requestsTo = ({ record }: LocalServer, path: string) =>
  record.requests.filter((request) => request.path === `/api/v2${path}`);

async function untilLoggedIn(server: LocalServer, times: number): Promise<void> {
  await expect.poll(() => payloadsOf(server, 'logined')).toHaveLength(times);
}

function layoutOf(app: RunningApp) {
  return app.page.getByRole('navigation').first();
}

/** The page tries a new line only when it knows that its old one is dead. */
async function writeInOutage(app: RunningApp, server: LocalServer, texts: string[]): Promise<void> {
  const [anna, ben] = server.accounts;
  server.knobs.write(ben.id, anna.id, 'Any news?');
  await openChat(app, ben.name);
  await messageRow(app, 'Any news?').waitFor();
  await Promise.all([app.page.waitForEvent('websocket'), server.stop()]);
  for (const text of texts) await send(app, text);
}

const textsOf = (server: LocalServer) =>
  payloadsOf(server, 'sendMessage').map((each) => decipher(Object(each).message));

test.for([
  { version: '1.8.9', engineProtocol: 3 },
  { version: '1.9.0', engineProtocol: 4 },
])(
  'a sign-in to version $version ends in a logged-in socket of protocol $engineProtocol',
  async (kind, { launch, server }) => {
    const [anna] = server.accounts;
    server.knobs.setVersion(kind.version);
    await (await launch()).signIn(anna);
    await untilLoggedIn(server, 1);

    expect(requestsTo(server, '/user/signin').map(({ body }) => body)).toEqual([
      { userid: anna.login, password: anna.password, organizationid: anna.organization },
    ]);
    expect(server.record.connections).toEqual([{ engineProtocol: kind.engineProtocol, isOpen: true, userId: anna.id }]);
    expect(server.record.events.slice(0, 2).map(({ name }) => name)).toEqual(['login', 'logined']);
    expect(payloadsOf(server, 'login')).toEqual([
      {
        token: expect.any(String),
        processId: expect.stringMatching(/^.{16}$/),
        UUID: expect.any(String),
        client: 'web',
      },
    ]);
  },
);

test('after 65 s without a server Anna is still signed in, and what she sent arrives once', async ({
  anna,
  server,
}) => {
  await untilLoggedIn(server, 1);
  // Only timers that are made after this follow the clock.
  await anna.page.clock.install();
  await anna.page.reload();
  await untilLoggedIn(server, 2);

  await writeInOutage(anna, server, ['first', 'second']);
  await anna.page.clock.runFor(65_000);
  await server.start();
  await anna.page.clock.fastForward(5000);

  await expect.poll(() => textsOf(server)).toEqual(['first', 'second']);
  expect(sentOn(server, 2)[0]).toBe('login');
  expect(payloadsOf(server, 'socketerror')).toEqual([]);
  await layoutOf(anna).waitFor();
});

test('what Anna sent while the server was away outlives a restart of the program', async ({ anna, server }) => {
  await untilLoggedIn(server, 1);
  await writeInOutage(anna, server, ['before the restart']);
  await anna.restart();
  await layoutOf(anna).waitFor();
  await server.start();

  await expect.poll(() => textsOf(server)).toEqual(['before the restart']);
  expect(server.record.connections.map(({ engineProtocol }) => engineProtocol)).not.toContain(3);

  // Chats are not stored on this side, so the list comes only now.
  await openChat(anna, server.accounts[1].name);
  await send(anna, 'after the restart');
  await expect.poll(() => textsOf(server)).toEqual(['before the restart', 'after the restart']);
  await expect.poll(() => messageRow(anna, 'the restart').count()).toBe(2);
});

test.for([true, false])(
  'Anna stays signed in when program and server start anew; once that has forgotten her, only a stored password helps (credential store: %s)',
  async (hasCredentialStore, { launch, startServer }) => {
    const folder = mkdtempSync(join(tmpdir(), 'nerlo-server-'));
    let server = await startServer({ folder });
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const [anna] = server.accounts;
    const timesAsked = (path: string) => requestsTo(server, path).length;
    const app = await launch({ hasCredentialStore, settings: { APP_SERVER_ADDRESS: server.address } });
    await app.signIn(anna);
    await untilLoggedIn(server, 1);
    await app.quit();
    await server.close();

    server = await startServer({ folder, port: server.port });
    if (hasCredentialStore) server.knobs.expireTokens();
    await app.start();
    await app.button(anna.name).waitFor();
    await untilLoggedIn(server, 1);
    expect([timesAsked('/user/signin/refresh'), timesAsked('/user/signin')]).toEqual([hasCredentialStore ? 1 : 0, 0]);

    await app.quit();
    server.knobs.revokeTokens(anna.id);
    await app.start();
    await app.button(hasCredentialStore ? anna.name : 'Sign in').waitFor();
    await untilLoggedIn(server, hasCredentialStore ? 2 : 1);
    expect(timesAsked('/user/signin')).toBe(hasCredentialStore ? 1 : 0);
  },
);

test('a forced logout is answered by one new sign-in; a second one signs Anna out', async ({ anna, server }) => {
  const userId = server.accounts[0].id;
  await untilLoggedIn(server, 1);
  const signedInAgain = anna.page.waitForResponse(/\/user\/signin$/);
  server.knobs.emitTo(userId, 'logout', { userId });
  await signedInAgain;
  server.knobs.emitTo(userId, 'logout', { userId });

  await anna.button('Sign in').waitFor();
  await expect.poll(() => server.record.connections.filter(({ isOpen }) => isOpen)).toEqual([]);
  expect(requestsTo(server, '/user/signin')).toHaveLength(2);
});

const START_UP_PATHS = ['/system/info', '/system/feature', '/system/serverinfo', '/vesko/info', '/user/missed'];

test('whatever a server answers at start, Anna gets her page and stays signed in; an event that nobody could read costs one log line', async ({
  anna,
  server,
}) => {
  await untilLoggedIn(server, 1);
  server.knobs.emitTo(server.accounts[0].id, 'socketerror', { code: 1, roomID: { valueOf: 1, toString: 1 } });
  await expect.poll(() => anna.log()).toContain('Left out what the event socketerror gave with a wrong roomID');

  const rubbish = [
    { body: '<html>Welcome to the hotel network</html>', contentType: 'text/html' },
    { body: '{"code":1,"da' },
    { body: '' },
    { body: 'null' },
    { body: { code: 1, data: { url: 7, applicationId: [], turn: '%%%', stun: {}, chatCount: 'many' } } },
    { body: [null, 7, { name: 'ss', instanceList: 'all' }, { name: 'singleorg', enabled: {} }] },
    { body: [{ name: 'ss', instanceList: [null, { status: 'UP', version: 2 }] }] },
    { body: 'Bad gateway', status: 502 },
  ];

  for (const answer of rubbish) {
    server.knobs.behave();
    for (const path of START_UP_PATHS) server.knobs.answerWith({ path, times: 99, ...answer });
    await anna.page.reload();
    await anna.button(server.accounts[0].name).waitFor();
  }
  expect(requestsTo(server, '/user/signin')).toHaveLength(1);
});

test.for([
  { kind: 'missing', fields: {} },
  {
    kind: 'foreign',
    fields: { name: 7, type: 'boss', avatar: 'me.png', mood: 'fine', muted: 3, provider: null, color: [] },
  },
])('a user record with $kind fields still leads to a working page', async ({ fields }, { launch, server }) => {
  const [anna] = server.accounts;
  const data = { ...server.issueSession(anna.id), user: { _id: anna.id, ...fields }, tokenExpiresIn: 'soon' };
  server.knobs.answerWith({ path: '/user/signin', body: { code: 1, data } });
  const app = await launch();

  await app.signIn(anna);
  await untilLoggedIn(server, 1);
});

test.for(['1.8.9', '1.11.0'])(
  'all of a server of version %s is found beneath the path of its address, and so are invitations to it',
  async (version, { launch, server }) => {
    server.knobs.setVersion(version);
    const { address, strays } = await serveBeneath('/im', server);
    const app = await (await launch({ settings: { APP_SERVER_ADDRESS: address } })).signIn(server.accounts[0]);
    await app.spawnHost([`nerlo-cordo://link?url=${address}/#join/${server.links.plain}`]).ended;
    await attach(app, fileOf(app, 'sea.jpg', readFileSync('local-server/samples/media/album-0.jpg')));
    await send(app, 'The sea');
    const photo = messageRow(app, 'The sea').locator('img[src*="/im/api/"]').first();
    await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);

    const relay = app.page.waitForEvent('websocket');
    await app.inHost(({ container, TYPES }) =>
      container.get(TYPES.ApplicationStateService).getMainWindow().contents.send('remote-control-socket-emit-connect'),
    );
    await (await relay).waitForEvent('framereceived');
    expect(strays).toEqual([]);
  },
);
