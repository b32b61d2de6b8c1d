/*
 * Drives the sign-in page in a browser against a server whose answers can be held, replaced and
 * released. The tests open a page through `stage`, act as a user would, and then check what is
 * visible, which routes were taken and what was sent to the host. They cover late and failed
 * answers, the locks after refusals, the corporate sign-in, the fate of typed text and the way
 * back to a replaced session. Order matters throughout: an answer has to be held or replaced
 * before the page that asks for it opens.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';
import { IpcDeeplinkEvent, IpcEntryEvent } from '../../shared/channels/names';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, eventBus } from '../core/bus';
import { connectivityChecker, pageReload } from '../core/connectivity';
import { BROADCAST_CHANNEL_MESSAGE, PREVIOUS_SESSION_KEY, USER_TYPES } from '../core/consts';
import { log } from '../core/logging';
import { changeServer } from '../startup/connectToServer';
import { watchReload } from '../testing';
import { button, field, passSeconds, sees, signInStageEachTest } from '../testing/signInStage';
import { AuthWrapperView, SigninServerView } from '.';

const stage = signInStageEachTest();
/**
 * Everything sent so far on this channel. An empty list proves that the page has not yet announced
 * itself.
 */
const readySignals = () => stage.host.sentOn(IpcDeeplinkEvent.signInByLinkReadyToHandle);

/**
 * Triggers the event bus directly with the message that the outcome stands for, so no second
 * window is needed.
 */
const reportCorporate = (outcome: keyof typeof BROADCAST_CHANNEL_MESSAGE) =>
  eventBus.trigger(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, BROADCAST_CHANNEL_MESSAGE[outcome]);

/**
 * The attempts run one after another, since each refusal has to be counted before the next is
 * made. The third one locks the form.
 */
async function failThreeTimes(): Promise<void> {
  await stage.fill({ password: 'not the password' });
  for (let count = 0; count < 3; count++) await stage.attempt();
}

test('shows a loader until the features are known, and then is ready for a join link', async () => {
  await stage.server.knobs.hold('/system/feature');
  stage.show(new AuthWrapperView());
  // At once: it does not wait for long.
  expect(page.getByRole('progressbar').element()).toBeVisible();
  // The way to another server is open even while this one keeps silent.
  expect(button('Change server').element()).toBeVisible();
  expect([field('Login').query(), readySignals()]).toEqual([null, []]);

  await stage.server.knobs.release();
  await expect.element(field('Login')).toBeVisible();
  expect(readySignals()).toHaveLength(1);
});

// A gateway error, a foreign page that comes with status 200, and JSON that breaks off in the
// middle: a good status alone does not make an answer usable.
test.for([
  { status: 502, body: {} },
  { status: 200, body: '<html>Sign in to the hotel network</html>', contentType: 'text/html' },
  { status: 200, body: '[{"name":"sing', contentType: 'application/json' },
])('shows the form and says what is wrong when the features come as $status $contentType', async (answer) => {
  const logged = vi.spyOn(log, 'error').mockImplementation(() => {});
  // Repeated, so that further requests for the features meet the same bad answer.
  await stage.server.knobs.answerWith({ path: '/system/feature', times: 9, ...answer });
  await stage.openSignIn();

  await expect.element(field('Login')).toBeVisible();
  await sees('The server is unavailable');
  expect(logged).toHaveBeenCalledWith('It is impossible to get information about the organization', expect.anything());

  // The return clears the line at once, hence the check without waiting. The page then asks again
  // but passes no handler for missing features, so another bad answer does not bring the line
  // back.
  connectivityChecker.events.trigger('up');
  expect(page.getByText('The server is unavailable').query()).toBeNull();
});

// The two features pull in different directions: one adds the corporate button and leaves the
// organization, the other takes the organization away and adds no button.
test.for([
  { feature: 'nerlo-oauth2', organization: true, corporate: true },
  { feature: 'singleorg', organization: false, corporate: false },
] as const)('a form drawn without the server learns of $feature under the hands of whoever types', async (expected) => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  await stage.server.knobs.setFeature(expected.feature, true);
  // The first request fails, so the form is drawn without the list. The request made after "up"
  // brings the feature.
  await stage.server.knobs.answerWith({ path: '/system/feature', status: 502 });
  await stage.openSignIn();
  await field('Login').fill('an');

  connectivityChecker.events.trigger('up');

  const shown = () => [field('Organization').query(), button('Sign in via the corporate server').query()].map(Boolean);
  await expect.poll(shown).toEqual([expected.organization, expected.corporate]);
  // The form has to be changed in place. A redrawn one would lose the focus and the first half of
  // the login, and "an" plus "na" would not make "anna".
  await expect.element(field('Login')).toHaveFocus();
  await userEvent.keyboard('na');
  await expect.element(field('Login')).toHaveValue('anna');
});

test('a server that is silent about its features keeps nobody from signing in, and its late answer takes nothing away', async () => {
  await stage.server.knobs.setFeature('nerlo-oauth2', true);
  // Held until the form is there, so the form can only come from the page's own limit on waiting,
  // and not from an answer.
  await stage.server.knobs.hold('/system/feature');
  await stage.openSignIn();
  await field('Login').fill('an');

  await stage.server.knobs.release();

  // The button shows that the late answer was taken in. Only then does typing go on, to prove that
  // the field was left alone.
  await expect.element(button('Sign in via the corporate server')).toBeVisible();
  await userEvent.keyboard('na');
  await expect.element(field('Login')).toHaveValue('anna');
});

test('an organisation that turns out to be needless goes, though never from under the hands of whoever types it', async () => {
  await stage.server.knobs.setFeature('singleorg', true);
  // Switched on for its button, which tells `learnFeatures` that the list has arrived.
  await stage.server.knobs.setFeature('nerlo-oauth2', true);
  const openEarly = async () => {
    await stage.server.knobs.hold('/system/feature');
    const view = await stage.openSignIn();
    // While the features are unknown the form asks for an organization and puts the focus there.
    await expect.element(field('Organization')).toHaveFocus();
    return view;
  };
  const learnFeatures = async () => {
    await stage.server.knobs.release();
    await expect.element(button('Sign in via the corporate server')).toBeVisible();
  };
  // First round: nothing has been typed, so the field goes at once and the focus moves on to the
  // login.
  const untouched = await openEarly();
  await learnFeatures();
  await expect.element(field('Login')).toHaveFocus();
  expect(field('Organization').query()).toBeNull();
  untouched.remove();

  // The list outlives the frame. Without emptying it the second form would know from the start
  // that no organization is needed.
  appStateManager.setFeaturesInfo([]);
  await openEarly();
  // Second round: the answer comes between "lark" and "field", and the field has to stay until the
  // whole word is in.
  await userEvent.keyboard('lark');
  await learnFeatures();
  await userEvent.keyboard('field');
  await expect.element(field('Organization')).toHaveValue('larkfield');
  // Leaving the field is what lets it go. The keys after Tab must land in the login, although the
  // form has just lost a field.
  await userEvent.keyboard('{Tab}anna');
  await expect.element(field('Login')).toHaveValue('anna');
  expect(field('Organization').query()).toBeNull();
});

test('an invitation shows its form though the server is silent about its version, and asks for a code once it knows', async () => {
  const { oneTimeCode, plain } = stage.server.links;
  await stage.server.knobs.hold('/system/info');
  const invited = await stage.openJoinPage(oneTimeCode);
  await field('Email').fill('maria@partner.example');
  await field('Display name').fill('Mar');
  await stage.server.knobs.release();
  // Waits until the version is stored. Enter pressed earlier would send the form while the page
  // still knows nothing of it.
  await expect.poll(() => appStateManager.getSpecifiedSystemInfo()).toBeDefined();
  await userEvent.keyboard('ia{Enter}');
  await sees('The code has been sent to mar***@partner.example');
  invited.remove();

  // The page asks for the version only when none is known, so the one learnt above has to be
  // forgotten.
  appStateManager.setSystemInfo(undefined);
  await stage.server.knobs.hold('/system/info');
  await stage.openJoinPage(plain);
  await expect.element(field('Email')).toHaveFocus();
  await stage.server.knobs.release();
  await expect.element(page.getByRole('checkbox', { name: 'Receive email notifications' })).toBeVisible();
  // The focus was in the email field, which the known version removes for this link. It has to
  // move to a field that remains.
  await expect.element(field('Display name')).toHaveFocus();
  expect(field('Email').query()).toBeNull();
});

// Unlike a half-typed organization, the login goes even with text in it, because this server does
// not offer that way in.
test('a form drawn without the server leaves only the corporate way into one that hides the other', async () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  await stage.server.knobs.setFeature('hide-internal-login', true);
  await stage.server.knobs.answerWith({ path: '/system/feature', status: 502 });
  await stage.openSignIn();
  await field('Login').fill('anna');

  connectivityChecker.events.trigger('up');

  await expect.poll(() => field('Login').query()).toBeNull();
  await expect.element(button('Sign in')).toBeEnabled();
});

test('a frame that was left while loading draws nothing and tells nobody', async () => {
  const logged = vi.spyOn(log, 'error');
  const left = stage.show(new AuthWrapperView());
  // Removed in the same turn, before any answer can come. Its requests are aborted, and the test
  // wants that neither drawn as a form nor logged as missing features.
  left.remove();
  await stage.openSignIn();

  expect(left.el.querySelector('form')).toBeNull();
  // The one signal belongs to the second frame.
  expect(readySignals()).toHaveLength(1);
  expect(logged).not.toHaveBeenCalled();
});

test("the server's return reloads the page neither under what is typed nor after the sign-in, but once it is left", async () => {
  const reload = watchReload();
  const left = await stage.openSignIn();
  await field('Login').fill('anna');
  // Typing holds the reload, so the request waits. Removing the frame lets go of the hold, and the
  // reload happens then.
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();
  left.remove();
  await expect.poll(() => reload.mock.calls).toHaveLength(1);

  const view = await stage.openSignIn();
  await stage.fill();
  pageReload.request();
  // Set by hand, to see below that leaving after a sign-in also forgets the outage.
  connectivityChecker.isDown = true;
  await stage.attempt();
  await expect.poll(() => loginUserManager.isAuthorized()).toBe(true);
  view.remove();
  // Gives a reload that was put off to the next turn time to happen, so that the unchanged count
  // of one means something.
  await new Promise((resolve) => setTimeout(resolve));
  expect(reload).toHaveBeenCalledTimes(1);
  expect(connectivityChecker.isDown).toBe(false);
});

test('three refusals lock the form for 31 seconds, and every further one locks it again', async () => {
  await stage.openSignIn();
  await failThreeTimes();
  // The lock lasts 31 seconds and the text runs one behind: it starts at 00:30 and still shows
  // 00:00, locked, during the last second.
  await expect.element(button('Try again in 00:30')).toBeDisabled();

  await stage.fill({ password: 'another wrong one' });
  await stage.attempt();
  passSeconds(30);
  await expect.element(button('Try again in 00:00')).toBeDisabled();
  // Still three: the attempt made during the lock never reached the server.
  expect(await stage.server.requests('/user/signin')).toHaveLength(3);

  passSeconds(1);
  // One more refusal is enough now, since the end of a lock does not give the attempts back.
  await button('Sign in').click();
  await expect.element(button('Try again in 00:30')).toBeDisabled();
});

// Each change of tab builds a new form, so both the lock and the typed name have to survive
// outside the old one. After 5 seconds of 31 the new form shows 00:25.
test('a change of tab keeps the lock and what the guest has typed', async () => {
  await stage.openJoinPage(stage.server.links.plain);
  await field('Display name').fill('Maria');
  await page.getByRole('tab', { name: 'Internal user' }).click();
  await failThreeTimes();
  passSeconds(5);

  await page.getByRole('tab', { name: 'Guest user' }).click();
  await expect.element(button('Try again in 00:25')).toBeDisabled();
  await expect.element(field('Display name')).toHaveValue('Maria');
  // A page opened by a link offers no change of server and sends no ready signal.
  expect([button('Change server').query(), readySignals()]).toEqual([null, []]);
});

test.for([
  { page: 'a complete page', failing: '', isKept: true },
  { page: 'one that the server did not tell its version', failing: '/system/info', isKept: false },
])('what a guest has typed is worth keeping on $page: $isKept', async ({ failing, isKept }) => {
  // The failed version marks the page as incomplete. Such a page is better drawn anew, even with
  // text in it.
  if (failing) await stage.server.knobs.answerWith({ path: failing, status: 500, times: 9 });
  const view = await stage.openJoinPage(stage.server.links.oneTimeCode);
  // A deep copy, so the options have to be compared by content and not by identity.
  const isFilled = () => view.isFilledFor(structuredClone(view.options));
  // Nothing has been typed yet, so there is nothing to keep.
  expect(isFilled()).toBe(false);

  await field('Display name').fill('Maria');
  expect(isFilled()).toBe(isKept);
});

test("a corporate sign-in that ends while the guest form shows is told there, and leads to the link's room", async () => {
  const { plain } = stage.server.links;
  await stage.openJoinPage(plain);
  localStorage.setItem('ls_signin_error', 'Authorization error: denied');
  reportCorporate('ERROR_SIGN_IN_BY_OMBRA_2024');
  await sees('Authorization error: denied');

  // The session has to exist before the message, because the page restores it as soon as the
  // message comes.
  await stage.signIn();
  reportCorporate('SIGN_IN_BY_OMBRA_2024');
  await expect.poll(() => localStorage.getItem('ls_link')).toContain(plain);
  expect(stage.routes).toEqual(['chats']);
});

test.for([
  { guest: 'is let in', status: undefined, type: USER_TYPES.EXTERNAL },
  { guest: 'is refused', status: 500, type: USER_TYPES.DEFAULT },
])('a corporate sign-in that ends while a guest enters waits: the guest $guest', async ({ status, type }) => {
  const path = `/signin/link/${stage.server.links.plain}`;
  // Keeps the guest's attempt under way until `release`, so that the corporate sign-in ends in the
  // middle of it.
  await stage.server.knobs.hold(path);
  if (status) await stage.server.knobs.answerWith({ path, status });
  await stage.openJoinPage(stage.server.links.plain);
  await field('Display name').fill('Maria');
  await button('Sign in').click();

  await stage.signIn();
  reportCorporate('SIGN_IN_BY_OMBRA_2024');
  // The corporate user is known by now, but the busy form keeps the page where it is.
  expect(stage.routes).toEqual([]);
  await stage.server.knobs.release();

  await expect.poll(() => stage.routes).toEqual(['chats']);
  // The route is "chats" in both cases. Only the type of user tells who got in: the guest if
  // accepted, otherwise the corporate user.
  expect(loginUserManager.getUserType()).toBe(type);
});

test.for([
  { who: 'a colleague', tab: 'Internal user', route: 'join/other?https://im.example' },
  { who: 'a guest, whom it would sign out,', tab: 'Guest user', route: 'chats' },
])('$who who signs in while another link is being checked goes on to $route', async ({ tab, route }) => {
  await stage.openJoinPage(stage.server.links.plain);
  await page.getByRole('tab', { name: tab }).click();
  if (tab === 'Guest user') await field('Display name').fill('Maria');
  else await stage.fill();
  const ownAddress = location.href;
  // Registered before the address changes, so that it is put back even when the test fails.
  onTestFinished(() => history.replaceState(null, '', ownAddress));
  // `replaceState` fires no `hashchange`, so the page stays as it is while the address already
  // names another link.
  history.replaceState(null, '', '#join/other?https://im.example');

  await button('Sign in').click();

  await expect.poll(() => stage.routes).toEqual([route]);
});

test("a look at the server's page loses nothing that was typed, and another server gets none of it", async () => {
  // In the first round the server stays the same and the text returns. In the second it has
  // changed by the time the form is back, and the fields are empty.
  for (const [address, login, password] of [
    [undefined, 'anna.l', 'half a pass'],
    ['https://im.example', '', ''],
  ] as const) {
    const frame = await stage.openSignIn();
    await field('Login').fill('anna.l');
    await field('Password').fill('half a pass');
    await button('Change server').click();
    frame.remove();
    // Without a login in the storage, the text can only come from what the page itself remembers.
    localStorage.removeItem('login');
    // Changed after the click, so the text was left under the old server's address.
    if (address) vi.spyOn(loginUserManager, 'getServer').mockReturnValue(address);
    const next = await stage.openSignIn();
    await expect.element(field('Login')).toHaveValue(login);
    await expect.element(field('Password')).toHaveValue(password);
    next.remove();
  }
});

test('the rest of a lock goes along to the server page', async () => {
  const frame = await stage.openSignIn();
  await failThreeTimes();
  // 31 less 18 leaves 13 seconds, which the server page shows as 00:12. Twelve more lead to 00:00
  // and one more opens the form.
  passSeconds(18);
  await button('Change server').click();
  expect(stage.routes).toEqual(['login/server']);
  frame.remove();

  stage.show(new SigninServerView());
  await expect.element(button('Try again after 00:12')).toBeDisabled();
  passSeconds(12);
  await expect.element(button('Try again after 00:00')).toBeDisabled();
  passSeconds(1);
  await expect.element(button('Save')).toBeEnabled();
});

// The first three codes have a text of their own. The others fall back to the general sentence,
// and no form is drawn for any of them.
test.for([
  [4100039, 'The link has expired'],
  [4100038, 'Link not found'],
  [4100014, 'No chat was found for this link'],
  [502, 'Something went wrong'],
  // Its key is one of the main dictionary only.
  [4000012, 'Something went wrong'],
] as const)('a link with the error %i reads "%s"', async ([errorCode, text]) => {
  await stage.openSignIn({ linkUrl: 'gone', linkData: { errorCode }, isLinkExpired: true });
  await sees(text);
  expect(stage.page.querySelector('form')).toBeNull();
});

test('the hint of a preset shows only when there was one, and goes with the frame', async () => {
  const autoLoginType = 'by-config-file-with-server-with-single-organization';
  const hint = page.getByText('Server was filled in automatically from the configuration file');
  // The route gives text, and the word "false" would pass a plain truth check.
  const plain = await stage.openSignIn({ isAutoLogged: 'false', autoLoginType });
  expect(hint.query()).toBeNull();
  plain.remove();

  const frame = await stage.openSignIn({ isAutoLogged: 'true', autoLoginType });
  await expect.element(hint).toBeVisible();
  frame.remove();
  expect(hint.query()).toBeNull();
});

test('the way back restores the replaced session only once its own server is the current one', async () => {
  const home = stage.server.address;
  const { user, newToken, refreshToken, organization } = await stage.server.issueSession(stage.server.accounts[0].id);
  const session = { server: home, user, token: newToken, refreshToken, organization, ascKey: 'key' };
  stage.host.temporaryValues.set(PREVIOUS_SESSION_KEY, JSON.stringify(session));
  // Moves away first, so that the stored session belongs to a server that is not the current one.
  const other = await stage.moveToAnotherServer();
  await stage.openJoinPage(other.links.plain);

  await button('Go back').click();
  // The click only asks the host for the change. Until that is done nobody is signed in and no
  // route is taken.
  expect(stage.host.sentOn(IpcEntryEvent.changeServer)).toEqual([[home]]);
  expect([loginUserManager.isAuthorized(), stage.routes]).toEqual([false, []]);

  // The change of server is what completes the way back: the tokens, the user and the organization
  // return, and the stored copy is used up.
  changeServer(home);
  const manager = loginUserManager;
  expect([manager.getToken(), manager.getRefreshToken(), manager.getAscKey()]).toEqual([newToken, refreshToken, 'key']);
  expect([manager.getUserId(), manager.getOrganization()]).toEqual([user._id, organization]);
  expect([stage.routes, stage.host.temporaryValues.size]).toEqual([['chats'], 0]);
});

// Nothing stored, text that does not parse, and a session that names a server but no user or
// token.
test.for([undefined, '{"broken', '{"server":"https://im.example"}'])(
  'with %s as the replaced session, the way back leads to the sign-in page',
  async (stored) => {
    stage.host.temporaryValues.set(PREVIOUS_SESSION_KEY, stored);
    await stage.openJoinPage(stage.server.links.plain);
    await button('Go back').click();
    // A later update of the settings must not set off a second departure, hence exactly one route
    // below.
    eventBus.trigger(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED);

    expect(stage.routes).toEqual(['login']);
    expect(stage.host.sentOn(IpcEntryEvent.changeServer)).toEqual([]);
  },
);
