/*
 * Checks the one shared loginUserManager against real localStorage entries: what it stores at a
 * sign-in, what it finds again after a reload, and how it reacts to another server, user or
 * window. Since the tests share that object, each sets up the session it needs. A reload is played
 * by calling init again, another window by a storage event, and a change of server by
 * setServerAddress.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { setServerAddress } from '../../core/config';
import { StorageMiddleware } from '../../core/page-encryption';
import { stageEachTest, watchReload } from '../../testing';
import { loginUserManager as session } from '.';

const HOME = 'http://127.0.0.1:9';
const stage = stageEachTest();
const answer = { user: { _id: 'u1', name: 'Anna' }, newToken: 'access', refreshToken: 'refresh', tokenExpiresIn: 3600 };

// A mocked encryption getter or a stopped clock would otherwise reach into the next test.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

function encryptStorage(isEncrypted = true): void {
  vi.spyOn(StorageMiddleware, 'isEncryptionAvailable', 'get').mockReturnValue(isEncrypted);
}

/**
 * The browser sends storage events only to other windows, so the event is dispatched by hand. With
 * null only the event is sent, and the stored entry stays.
 */
function changeInOtherWindow(key: string, newValue: string | null): void {
  if (newValue !== null) localStorage.setItem(key, newValue);
  dispatchEvent(new StorageEvent('storage', { key, newValue }));
}

test('a session is there again after the page has loaded anew', () => {
  session.acceptSignIn({ ...answer, organization: { name: 'Larkfield' } });
  // Copied before clear, which drops the token from the session, and written back afterwards as a
  // reload would find it.
  const stored = { ...localStorage };
  session.clear();
  Object.assign(localStorage, stored);

  // init starts with an empty user model; restore is what fills it from storage.
  session.init();
  session.restore();

  expect(JSON.parse(stored.session).state).toEqual({ token: 'access', isAuthorized: true });
  expect([session.isAuthorized(), session.getToken(), session.getRefreshToken()]).toEqual([true, 'access', 'refresh']);
  expect([session.getUser().id, session.getPersonalChatRoomID()]).toEqual(['u1', '4-u1']);
  expect(session.getOrganization()).toEqual({ name: 'Larkfield' });
});

// The null at the end shows that the old entry is gone once its token has been taken over.
test("takes over an older version's token, for the server that the page starts with", () => {
  localStorage.clear();
  localStorage.setItem('ls_token', 'legacy');
  session.init();
  expect([session.isAuthorized(), session.getToken(), localStorage.getItem('ls_token')]).toEqual([
    true,
    'legacy',
    null,
  ]);
});

test.each([
  [3600, '3421000'],
  ['3600', '3421000'],
  [0, null],
  ['soon', null],
])('a validity of %j seconds expires at %s', (validity, expiry) => {
  // With the clock at 1000, 3600 seconds give 3600 * 1000 * 0.95 = 3420000 ms, plus 1000 is
  // 3421000. Zero and "soon" (NaN) leave no usable time, and the entry is deleted.
  vi.useFakeTimers({ now: 1000 });
  // Stores an expiry first, so that a null afterwards proves a deletion and not merely an empty
  // start.
  session.setTokenExpirationDate(1);
  session.setTokenExpirationDate(validity);
  expect(session.getTokenExpirationDate()).toBe(expiry);
});

test('no credential is handed out for another server, even after a reload or a new token', () => {
  // Without encryption the password would not be stored, and there would be nothing to withhold.
  encryptStorage();
  session.acceptSignIn(answer, { password: 'secret' });
  const credentials = () => [session.getToken(), session.getRefreshToken(), session.getPassword()];
  expect(session.getTokenFor(`${HOME}/api/v2/user/info`)).toBe('access');
  // Both begin with the home address as text, yet lead elsewhere: the first to port 90, the second
  // to the host after the "@". A comparison by prefix would hand out the token.
  expect([session.getTokenFor(`${HOME}0/api`), session.getTokenFor(`${HOME}@evil.example/`)]).toEqual([null, null]);

  setServerAddress('https://other.example');
  session.init();
  expect(credentials()).toEqual([null, null, null]);
  // Back home everything is there again: it was withheld, not deleted. The slash at the end makes
  // no difference.
  setServerAddress(`${HOME}/`);
  expect(credentials()).toEqual(['access', 'refresh', 'secret']);

  setServerAddress('https://other.example');
  session.setToken('theirs');
  expect(credentials()).toEqual(['theirs', null, null]);
  setServerAddress(HOME);
  // The token belongs to the other server by now. Writing a credential for this one drops it
  // first, or it would pass for a token of this server.
  session.setRefreshToken('ours');
  expect(credentials()).toEqual([null, 'ours', null]);
});

test("each kind of sign-in removes the others' leftovers, and a password needs encrypted storage", () => {
  encryptStorage();
  const leftAfter = (proof?: object) => {
    session.acceptSignIn(answer, proof);
    return [localStorage.getItem('ls_password'), localStorage.getItem('ls_asc_key')];
  };
  expect(leftAfter({ password: 'secret' })).toEqual(['secret', null]);
  expect(leftAfter({ ascKey: 'key' })).toEqual([null, 'key']);
  // The password comes a second time to show that it removes the key, as the key removed the
  // password before.
  expect(leftAfter({ password: 'secret' })).toEqual(['secret', null]);
  expect(leftAfter()).toEqual([null, null]);
  encryptStorage(false);
  expect(leftAfter({ password: 'secret' })).toEqual([null, null]);
});

test('the mute list is kept apart from the user and follows each change once', () => {
  const first = { id: 'a', chatType: '1' };
  session.setUser({ _id: 'u1', muted: [first] });
  expect(localStorage.getItem('ls_user_data')).toBe('{"_id":"u1"}');
  // A record without a mute list leaves the stored one alone, which is why the first entry is
  // still expected below.
  session.setUser({ _id: 'u1' });
  // The second "mute" finds the chat listed already and "other" matches neither action, so one
  // entry is added. Its chatType "3" is the first character of the room id.
  for (const action of ['mute', 'mute', 'other']) session.toggleMuteChat({ action, chatId: 'b', roomID: '3-b' });
  expect(session.getMuteList()).toEqual([first, { id: 'b', chatType: '3', roomID: '3-b' }]);

  session.toggleMuteChat({ action: 'unmute', chatId: 'a' });
  expect([session.isChatMuted('a'), session.isChatMuted('b')]).toEqual([false, true]);
  // The empty list does replace the old one, but doNotDisturb makes any chat count as muted.
  session.setUser({ _id: 'u1', muted: [], doNotDisturb: true });
  expect([session.getMuteList(), session.isChatMuted('a')]).toEqual([[], true]);
});

test('what another device has muted or unmuted meanwhile is announced when the user is read again', () => {
  const told = vi.fn();
  eventBus.on(APP_EVENTS.CHAT_MUTE_TOGGLED, told);
  const muted = (...ids: string[]) => ids.map((id) => ({ id, chatType: '3', roomID: `3-${id}` }));
  session.setUser({ _id: 'u1', muted: muted('a', 'b') });
  session.setUser({ _id: 'u1' });
  expect(told).not.toHaveBeenCalled();

  session.setUser({ _id: 'u1', muted: muted('b', 'c') });
  // Chat b is in both lists and stays silent. New entries are announced before those that have
  // gone.
  expect(told.mock.calls).toEqual([
    [{ roomId: '3-c', chatId: 'c', muted: 1 }],
    [{ roomId: '3-a', chatId: 'a', muted: 0 }],
  ]);
  // Another user's list is no change of this one's: the session ends, and nothing is announced.
  session.setUser({ _id: 'u2', muted: [] });
  expect(told).toHaveBeenCalledTimes(2);
});

test('the host decides whether anybody has signed in before', () => {
  // The page's own entry claims an earlier sign-in, but the host's value is laid over it.
  localStorage.setItem('ls_login_state', '{"isNotFirstLogin":true}');
  expect(session.getLoginState().isNotFirstLogin).toBeFalsy();
  session.setLoginState({ isNotFirstLogin: true });
  expect(stage.host.settings.APP_HAS_USER_EVER_LOGGED_IN).toBe(true);
  expect(session.getLoginState()).toEqual({ isNotFirstLogin: true });
});

test('follows what another window does to the session, and ignores cipher text', () => {
  const reload = watchReload();
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const logout = vi.fn();
  eventBus.on(APP_EVENTS.USER_LOGOUT, logout);
  session.acceptSignIn(answer);

  changeInOtherWindow('session', '{"state":{"token":"renewed","isAuthorized":true},"version":0}');
  changeInOtherWindow('ls_user_data', '{"_id":"u1","name":"Renamed"}');
  // Neither text is JSON, so both values stay. Only the session store logs that; for the user it
  // is expected and passed over.
  changeInOtherWindow('session', 'c1pher');
  changeInOtherWindow('ls_user_data', 'c1pher');
  expect([session.getToken(), session.getUserJSON().name]).toEqual(['renewed', 'Renamed']);
  expect(logged.mock.calls).toEqual([['[SessionStore] Error while syncing from storage →', 'SyntaxError']]);
  expect([reload.mock.calls.length, logout.mock.calls.length]).toEqual([0, 0]);

  // A different user id reloads the page, whereas the renamed user above was just read again. A
  // removed user counts as a sign-out.
  changeInOtherWindow('ls_user_data', '{"_id":"u2"}');
  changeInOtherWindow('ls_user_data', null);
  expect([reload.mock.calls.length, logout.mock.calls.length]).toEqual([1, 1]);
});
