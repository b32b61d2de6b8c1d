import { page } from '@vitest/browser/context';
import { afterEach, beforeEach, describe, expect, type MockInstance, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { socketInvalidInputData } from '../../core/consts';
import { StorageMiddleware } from '../../core/page-encryption';
import { stageWithServerEachTest } from '../../testing';
import { pointAtServer } from '../lifecycle';
import { webApiHolder } from '../rest';
import { loginUserManager } from '../session';
import {
  createGlobalHandlerStoreModule,
  keepAliveManager,
  SocketStore,
  socketIOManager,
  useGlobalSocketHandler,
} from '.';

const stage = stageWithServerEachTest();
let heard: string[];
let logged: MockInstance<typeof console.error>;

beforeEach(() => {
  logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  heard = [];
  eventBus.on(APP_EVENTS.USER_LOGOUT, () => heard.push('logout'));
  channel('socket-channel').on(APP_EVENTS.SOCKET_CONNECT, () => heard.push('connect'));
  channel('socket-channel').on(APP_EVENTS.SOCKET_RECONNECT, () => heard.push('reconnect'));
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const raiseLogin = () => eventBus.trigger(APP_EVENTS.USER_LOGIN);
const isConnected = () => socketIOManager.ioNsp?.connected;
const anna = () => stage.server.accounts[0].id;

/**
 * Makes each pause before a retry, ours or the realtime client's, a hundred times shorter, and notes it. The patience with
 * a login and with a line is ten times shorter.
 */
function hurry(): number[] {
  const pausesMs: number[] = [];
  const { setTimeout } = window;
  vi.stubGlobal('setTimeout', (callback: () => void, delayMs = 0) => {
    const { stack = '' } = new Error();
    const isPatience = /\.(logIn|handleLine)/.test(stack);
    const isRetry = !isPatience && delayMs > 0 && delayMs <= 10_000 && /RetryTimer|reconnect/.test(stack);
    if (isRetry) pausesMs.push(delayMs);
    return setTimeout(callback, isPatience ? delayMs / 10 : isRetry ? delayMs / 100 : delayMs);
  });
  return pausesMs;
}

async function loggedIn(): Promise<void> {
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
}

async function logIn() {
  const answer = await stage.signIn();
  raiseLogin();
  await loggedIn();
  return answer;
}

const isObjection = (payload: unknown) =>
  Object(payload).code === socketInvalidInputData && 'command' in Object(payload);

/** The names of the events on each connection, the server's in capitals; its objections to their contents left out. */
async function conversation(server = stage.server): Promise<string[]> {
  const { connections, events } = await server.record();
  return connections.map((_connection, index) =>
    events
      .filter(({ connection, payload }) => connection === index && !isObjection(payload))
      .map(({ from, name }) => (from === 'server' ? name.toUpperCase() : name))
      .join(' '),
  );
}

async function payloadsOf(name: string) {
  const { events } = await stage.server.record();
  return events.filter((event) => event.name === name).map(({ payload }) => payload as Record<string, unknown>);
}

test('tells when it begins to hear, unless the reconnect has already asked everybody to catch up', async () => {
  hurry();
  channel('socket-channel').on(APP_EVENTS.SOCKET_BEGINS_TO_HEAR, () => heard.push('hears'));
  await logIn();
  await stage.server.knobs.dismissSockets();
  await expect.poll(conversation).toEqual(['login LOGINED', 'login LOGINED']);
  await stage.server.knobs.refuseSocketLogins(4100001);
  await stage.server.knobs.dismissSockets();
  await expect.poll(() => heard.join(' ')).toBe('connect hears reconnect connect reconnect connect hears');
});

describe.each([
  ['1.8.9', 3],
  ['1.9.0', 4],
])('with a server of version %s', (version, engineProtocol) => {
  beforeEach(() => stage.server.knobs.setVersion(version));

  test(`speaks protocol ${engineProtocol}, and sends nothing but the login until that is confirmed`, async () => {
    const { newToken: token } = await stage.signIn();
    socketIOManager.emit('draft', { roomID: '1' });
    raiseLogin();
    socketIOManager.push('room', 'sendMessage', { localID: 'a' });

    await expect.poll(conversation).toEqual(['login LOGINED draft sendMessage']);
    expect((await stage.server.record()).connections).toMatchObject([{ engineProtocol }]);
    expect(await payloadsOf('login')).toEqual([
      { token, processId: expect.stringMatching(/^.{16}$/), UUID: loginUserManager.getUUID(), client: 'web' },
    ]);
    expect([heard, stage.host.settings.APP_HAS_USER_EVER_LOGGED_IN]).toEqual([['connect'], true]);
  });

  test('joins once, also when it is asked again and again meanwhile', async () => {
    await stage.signIn();
    raiseLogin();
    while (!isConnected()) {
      socketIOManager.connect();
      await scheduler.postTask(() => {});
    }
    await loggedIn();
    expect(await conversation()).toEqual(['login LOGINED']);
  });

  test('events of an outage arrive once, in order, after the new login; signs of the moment and call commands do not', async () => {
    hurry();
    await logIn();
    await stage.server.stop();
    await expect.poll(isConnected).toBe(false);
    const fleeting = ['keepalive', 'sendtyping', 'conference_record', 'conference_raise_hand'];
    for (const name of ['sendMessage', ...fleeting, 'conference_answer']) socketIOManager.emit(name, {});
    SocketStore.getState().socket?.emit('add_reaction', {});

    await stage.server.start();
    await loggedIn();
    socketIOManager.emit('read_message', {});
    await expect
      .poll(conversation)
      .toEqual(['login LOGINED', 'login LOGINED sendMessage conference_answer add_reaction read_message']);
    expect(heard).toEqual(['connect', 'reconnect', 'connect']);
    expect(localStorage.getItem('ls_socket_outbox')).toBeNull();
  });

  test('joins the right namespace when the address ends in a slash', async () => {
    pointAtServer(`${stage.server.address}/`);
    await logIn();
    expect(await conversation()).toEqual(['login LOGINED']);
  });

  test('comes back after the server has closed the socket', async () => {
    hurry();
    await logIn();
    await stage.server.knobs.dismissSockets();
    await expect.poll(conversation).toEqual(['login LOGINED', 'login LOGINED']);
  });
});

test('asks for the version until it is told, rather than settle for the old protocol', async () => {
  const pausesMs = hurry();
  await stage.server.knobs.answerWith({ path: '/system/info', status: 503 });
  await stage.server.knobs.answerWith({
    path: '/system/info',
    body: [{ name: 'ss', instanceList: [{ status: 'DOWN' }] }],
  });
  await logIn();
  expect((await stage.server.record()).connections).toMatchObject([{ engineProtocol: 4 }]);
  expect(pausesMs).toEqual([1000, 2000]);
});

test('an event is not left in the client, ahead of the next login, when a sleep has killed the line', async () => {
  hurry();
  await logIn();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_600_000 });
  socketIOManager.emit('sendMessage', {});
  await expect.poll(conversation).toEqual(['login LOGINED', 'login LOGINED sendMessage']);
});

test('waiting events outlive a reload of the page, except the beginning of a call, but neither a logout nor their user', async () => {
  const left = await stage.signIn();
  socketIOManager.emit('before_logout');
  loginUserManager.clear();
  expect(localStorage.getItem('ls_socket_outbox')).toBeNull();
  loginUserManager.acceptSignIn(left);
  socketIOManager.emit('before_reload');
  socketIOManager.emit('conference_create');
  const stored = (localStorage.getItem('ls_socket_outbox') ?? '').replace(/"page":"/, '"page":"earlier ');

  for (const account of stage.server.accounts.slice(0, 2)) {
    socketIOManager.stopListening();
    loginUserManager.clear();
    await stage.signIn(account);
    localStorage.setItem('ls_socket_outbox', stored);
    socketIOManager.connect();
    await loggedIn();
    socketIOManager.emit('after');
    await expect.poll(async () => (await conversation()).at(-1)).toMatch(/after$/);
  }
  expect(await conversation()).toEqual(['login LOGINED before_reload after', 'login LOGINED after']);
});

test('a switch that has waited for a minute is dropped, and what the user has written is not', async () => {
  await stage.signIn();
  for (const name of ['unpinAllMessages', 'sendMessage', 'set_donotdisturb']) socketIOManager.emit(name);
  const { now } = Date;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 59_000);
  socketIOManager.emit('add_reaction');
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 61_000);
  raiseLogin();
  await expect.poll(conversation).toEqual(['login LOGINED sendMessage add_reaction']);
});

test('a deletion leaves anew on each line, also in the next session, until one has outlived it by a minute', async () => {
  hurry();
  const { setTimeout } = window;
  const proofs: (() => void)[] = [];
  vi.stubGlobal('setTimeout', (callback: () => void, delayMs?: number) =>
    delayMs === 60_000 ? proofs.push(callback) : setTimeout(callback, delayMs),
  );
  const account = await logIn();
  await stage.server.knobs.swallowNext('deleteMessage');
  const deletion = { messageID: ['a'], delForAll: true };
  socketIOManager.emit('deleteMessage', deletion);
  socketIOManager.emit('add_reaction');
  await expect.poll(conversation).toEqual(['login LOGINED deleteMessage add_reaction']);

  await stage.server.knobs.dismissSockets();
  await expect.poll(async () => (await conversation())[1]).toBe('login LOGINED deleteMessage');
  proofs.shift()?.();
  socketIOManager.stopListening();
  loginUserManager.clear();
  loginUserManager.acceptSignIn(account);
  socketIOManager.connect();
  await expect.poll(async () => (await conversation())[2]).toBe('login LOGINED deleteMessage');
  expect(await payloadsOf('deleteMessage')).toEqual(Array(3).fill(deletion));

  for (const prove of proofs) prove();
  await stage.server.knobs.dismissSockets();
  await expect.poll(async () => (await conversation())[3]).toBe('login LOGINED');
  socketIOManager.emit('read_message', {});
  await expect.poll(async () => (await conversation())[3]).toBe('login LOGINED read_message');
});

test("a guest's deletion goes with the session: nobody can ever send it", async () => {
  await stage.signIn();
  loginUserManager.updateUser({ type: 4 });
  socketIOManager.emit('deleteMessage', { messageID: ['a'], delForAll: true });
  expect(localStorage.getItem('ls_socket_outbox')).toContain('deleteMessage');
  loginUserManager.clear();
  expect(localStorage.getItem('ls_socket_outbox')).toBeNull();
});

test('waiting events are kept even when page storage is full', async () => {
  await stage.signIn();
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  socketIOManager.emit('first');
  socketIOManager.emit('second');
  vi.mocked(Storage.prototype.setItem).mockRestore();
  raiseLogin();
  await expect.poll(conversation).toEqual(['login LOGINED first second']);
});

test("a connection made for the old server never carries the new server's token", async () => {
  hurry();
  await logIn();
  await stage.server.knobs.cutLine();
  await expect.poll(isConnected).toBe(false);
  loginUserManager.clear();
  socketIOManager.disconnect();

  const other = await stage.moveToAnotherServer();
  await stage.server.knobs.restoreLine();
  loginUserManager.acceptSignIn(await other.issueSession(anna()));
  raiseLogin();
  await loggedIn();
  expect([await conversation(), await conversation(other)]).toEqual([['login LOGINED'], ['login LOGINED']]);
});

test('after a logout during an outage, components have the connection again at the next sign-in', async () => {
  hurry();
  await logIn();
  await stage.server.knobs.cutLine();
  await expect.poll(isConnected).toBe(false);
  SocketStore.getState().reset();
  loginUserManager.clear();
  socketIOManager.disconnect();

  await stage.server.knobs.restoreLine();
  await logIn();
  expect(SocketStore.getState()).toMatchObject({ socket: socketIOManager.ioNsp, isConnected: true });
});

test("a user who takes over the session without a logout does not inherit the other's connection", async () => {
  const ben = stage.server.accounts[1];
  await logIn();
  await stage.signIn(ben);
  socketIOManager.emit('sendMessage');
  raiseLogin();

  await expect.poll(conversation).toEqual(['login LOGINED', 'login LOGINED sendMessage']);
  await expect
    .poll(async () => (await stage.server.record()).connections)
    .toMatchObject([{ isOpen: false }, { isOpen: true, userId: ben.id }]);
});

test('saving the same server again leaves a logged-in connection working', async () => {
  await logIn();
  pointAtServer(stage.server.address);
  socketIOManager.emit('draft');
  await expect.poll(conversation).toEqual(['login LOGINED draft']);
});

test('without a token the connection stays silent, and then logs in once however often it is asked', async () => {
  raiseLogin();
  await expect.poll(isConnected).toBe(true);
  await stage.signIn();
  raiseLogin();
  raiseLogin();
  await loggedIn();
  expect([await conversation(), heard]).toEqual([['login LOGINED'], []]);
});

describe('a refused login', () => {
  test('is repeated with a new token, and a later refusal on that connection signs out', async () => {
    await stage.signIn();
    await stage.server.knobs.expireTokens();
    socketIOManager.emit('sendMessage');
    raiseLogin();
    await expect.poll(conversation).toEqual(['login SOCKETERROR login LOGINED sendMessage']);

    await stage.server.knobs.emitTo(anna(), 'socketerror', { code: 4000007 });
    await expect.poll(() => heard).toEqual(['connect', 'logout']);
    expect([socketIOManager.ioNsp, (await stage.server.requests('/refresh')).length]).toEqual([undefined, 1]);
  });

  test('twice in a row, before the refresh has answered, counts once', async () => {
    await logIn();
    await stage.server.knobs.hold('/refresh');
    for (const code of [4100001, 4100001]) await stage.server.knobs.emitTo(anna(), 'socketerror', { code });
    await expect.poll(() => logged.mock.calls).toHaveLength(2);
    await stage.server.knobs.release();
    await expect.poll(conversation).toEqual(['login LOGINED SOCKETERROR SOCKETERROR login LOGINED']);
    expect(heard).toEqual(['connect']);
  });

  test('whose refresh gets no answer is tried again', async () => {
    hurry();
    await stage.server.knobs.refuseSocketLogins(4100001);
    await stage.server.knobs.dropRequest({ path: '/refresh', times: 2 });
    await logIn();
    expect([await conversation(), heard]).toEqual([['login SOCKETERROR login LOGINED'], ['connect']]);
  });

  test('is not repeated with the same dead token when the user changes tabs while the refresh fails', async () => {
    await stage.signIn();
    await stage.server.knobs.expireTokens();
    await stage.server.knobs.hold('/refresh');
    await stage.server.knobs.answerWith({ path: '/refresh', status: 503 });
    raiseLogin();
    await expect.poll(() => stage.server.requests('/refresh')).toHaveLength(1);
    raiseLogin();

    hurry();
    await stage.server.knobs.release();
    await loggedIn();
    expect([await conversation(), heard]).toEqual([['login SOCKETERROR login LOGINED'], ['connect']]);
  });

  test('counts once when the user changes tabs before it comes', async () => {
    await stage.signIn();
    await stage.server.knobs.expireTokens();
    channel('socket-channel').on(APP_EVENTS.SOCKET_CONNECT, raiseLogin);
    raiseLogin();
    await loggedIn();
    expect([await conversation(), heard]).toEqual([['login SOCKETERROR login LOGINED'], ['connect']]);
  });

  test('signs nobody out when the token of a request that was renewed meanwhile has expired as well', async () => {
    await stage.signIn();
    await stage.server.knobs.expireTokens();
    await stage.server.knobs.answerWith({ path: '/refresh', status: 503 });
    raiseLogin();
    await expect.poll(() => stage.server.requests('/refresh')).toHaveLength(1);
    await expect.poll(() => logged.mock.calls.join()).toContain('Error refresh token');
    await webApiHolder.requireClient().authApiService.refresh();
    await stage.server.knobs.expireTokens();
    raiseLogin();
    await loggedIn();
    const talk = 'login SOCKETERROR login SOCKETERROR login LOGINED';
    expect([await conversation(), heard]).toEqual([[talk], ['connect']]);
  });

  test('that takes a relogin ends logged in', async () => {
    vi.spyOn(StorageMiddleware, 'isEncryptionAvailable', 'get').mockReturnValue(true);
    await stage.signIn(undefined, { ascKey: stage.server.accounts[0].signInKey });
    await stage.server.knobs.revokeTokens(anna());
    raiseLogin();
    await loggedIn();
    expect([await conversation(), heard]).toEqual([['login SOCKETERROR login LOGINED'], ['connect']]);
  });
});

test.each([
  ['by an internal error', () => stage.server.knobs.refuseSocketLogins(4100000), 'login SOCKETERROR'],
  ['by nothing', () => stage.server.knobs.swallowNext('login'), 'login'],
])('a login that a server in its start answers %s is tried again on a new connection', async (_, fail, talk) => {
  hurry();
  await logIn();
  await fail();
  await stage.server.knobs.dismissSockets();
  await expect.poll(async () => (await conversation())[1]).toBe(talk);
  socketIOManager.emit('sendMessage');
  await expect.poll(conversation).toEqual(['login LOGINED', talk, 'login LOGINED sendMessage']);
});

test('says that there is no connection for as long as the server confirms no login', async () => {
  stage.page.innerHTML = '<p class="offline-network" style="display: none">There is no connection</p>';
  const bar = page.getByText('There is no connection');
  hurry();
  await stage.server.knobs.refuseSocketLogins(...Array(200).fill(4100000));
  await stage.signIn();
  raiseLogin();
  await expect.element(bar).toBeVisible();
  await stage.server.knobs.behave();
  await expect.element(bar).not.toBeVisible();
  expect(socketIOManager.isLoginned).toBe(true);
  // All that has been missed is asked for when somebody hears again, and not at each try.
  expect(heard.filter((event) => event === 'reconnect').length).toBeLessThan(2);
});

test('an "empty process id" brings new connections with new ids: at once, then after growing pauses', async () => {
  const pausesMs = hurry();
  await stage.server.knobs.refuseSocketLogins(...Array(6).fill(4000052));
  await logIn();
  expect(pausesMs).toEqual([1000, 2000, 5000, 10_000, 10_000]);
  expect(new Set((await payloadsOf('login')).map(({ processId }) => processId)).size).toBe(7);
});

test('only the latest error that has a text and matters to the user is shown, and its secrets stay out of the log', async () => {
  await logIn();
  for (const code of [4000008, 4000006, 4999999, 4000033]) {
    await stage.server.knobs.emitTo(anna(), 'socketerror', { code, participantToken: 'hush' });
  }
  // As when the user is removed from a group while reading or typing there.
  for (const command of ['sendtyping', 'draft', 'read_message'])
    await stage.server.knobs.emitTo(anna(), 'socketerror', { code: 4100002, command });
  await expect.poll(() => logged.mock.calls).toHaveLength(7);
  const alerts = document.querySelectorAll('#main-modal .popup-layout');
  expect([...alerts].map((alert) => alert.textContent)).toEqual([expect.stringContaining('Wrong login or password')]);
  expect(logged.mock.calls[0]).toEqual(['Socket error: {"code":4000008,"participantToken":"***"}']);
});

test('a refused pin is told to the user', async () => {
  await logIn();
  await stage.server.knobs.emitTo(anna(), 'socketerror', { code: 4100000, command: 'pinMessages' });
  await expect.element(page.getByText('An error occurred while pinning the message')).toBeVisible();
});

test('keepalive beats every 30 s however often the section changes, while there is a user, until the logout', () => {
  socketIOManager.removeEventListeners();
  const emit = vi.spyOn(socketIOManager, 'emit').mockImplementation(() => {});
  vi.useFakeTimers();
  const beatsWithin = (durationMs: number) => {
    emit.mockClear();
    vi.advanceTimersByTime(durationMs);
    return emit.mock.calls;
  };
  const beat = ['keepalive', { userId: 'u1' }];
  raiseLogin();
  expect(beatsWithin(40_000)).toEqual([]);
  loginUserManager.setUser({ _id: 'u1' });
  raiseLogin();
  expect(beatsWithin(19_999)).toEqual([]);
  raiseLogin();
  expect(beatsWithin(1)).toEqual([beat]);
  expect(beatsWithin(60_000)).toEqual([beat, beat]);
  keepAliveManager.handleUserLogout();
  expect(beatsWithin(60_000)).toEqual([]);
  raiseLogin();
  expect(beatsWithin(30_000)).toEqual([beat]);
  expect(stage.host.sentOn('ipc-user-logged-in')).toHaveLength(4);
});

const store = createGlobalHandlerStoreModule('TestStore');
const calls: string[] = [];

function Listener({ name }: { name: string }) {
  useGlobalSocketHandler({
    store,
    event: 'news',
    id: 'one',
    handler: (text: string) => calls.push(`${name} ${text}`),
  });
  return SocketStore.use.isConnected() ? name : null;
}

test('components keep one handler per id, across an unmount and a new connection, until the store is reset', async () => {
  async function announce(text: string) {
    const arrived = new Promise((resolve) => socketIOManager.ioNsp?.on('news', resolve));
    await stage.server.knobs.emitTo(anna(), 'news', text);
    await arrived;
  }
  stage.render(<Listener name="first" />);
  const second = stage.render(<Listener name="second" />);
  await logIn();
  await expect.poll(() => store.getState().hasHandler('one')).toBe(true);
  await announce('a');
  second.unmount();
  await expect.poll(() => stage.page.textContent).toBe('first');
  await announce('b');

  const remover = store.getState().getHandler('one');
  socketIOManager.disconnect();
  raiseLogin();
  await loggedIn();
  await expect.poll(() => store.getState().getHandler('one')).not.toBe(remover);
  await announce('c');
  store.getState().reset();
  await announce('d');
  expect(calls).toEqual(['second a', 'second b', 'first c']);
});
