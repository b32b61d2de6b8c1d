/*
 * Runs the whole layout in a browser against a test server: its dialogs, the redraw at new
 * formats, the suite's strip and the header. Each test starts signed in, with the sidebar open and
 * a recent server version, then changes the shared state, shows the layout and drives it by
 * clicks, keys or bus events. Much of that state outlives a layout, so many tests show a second
 * one to see what is remembered and what is left behind.
 */
import { page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { AppTarget } from '../../../shared/targets';
import { callManager } from '../../call-engine';
import { ChatContentView } from '../../chats';
import { queryClient } from '../../connection/query';
import { loginUserManager, mediaCheck } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { BROADCAST_CHANNEL_MESSAGE } from '../../core/consts';
import { injector } from '../../core/injector';
import { pageAddress } from '../../core/navigation';
import { localStorageManager } from '../../core/storage';
import { stripRoom } from '../../documents';
import { GroupMediaAudioService, SoundPlayerStore } from '../../media';
import { CallHistoryChatModel } from '../../records/calls';
import { setSearchDialogMessageInitialized } from '../../records/messages';
import { fetchRoomInfo } from '../../records/rooms';
import { SettingsMainView } from '../../settings';
import { stageWithServerEachTest } from '../../testing';
import { sidebarStore } from '../sidebar';
import { MainLayoutView } from '.';

const stage = stageWithServerEachTest({ settings: { APP_HAS_USER_EVER_LOGGED_IN: true } });

const app = channel('app-channel');
const dialog = () => page.getByRole('dialog');
const button = (name: string) => page.getByRole('button', { name });
const showLayout = () => stage.show(new MainLayoutView({ el: '#page', mainContent: ChatContentView }));
const MEDIA_SETTINGS = { isSingleSetting: true, active: 'media' };
/**
 * Stores a version in the app state as an answer from the server would, so it serves both for the
 * start of a test and for a version that arrives late.
 */
const runsVersion = (version: string) =>
  appStateManager.setSystemInfo([{ name: 'ss', instanceList: [{ status: 'UP', version }] }]);

/** What the settings dialog was opened with. Its code isn't loaded. */
function watchSettings(): () => object[] {
  // The constructor still runs and takes its options, but nothing is drawn. The spy's contexts are
  // the dialogs themselves, one for each render, so the list also tells how often the settings
  // were opened. It has to be in place before the layout shows.
  const opened = vi.spyOn(SettingsMainView.prototype, 'render').mockReturnThis();
  return () => (opened.mock.contexts as InstanceType<typeof SettingsMainView>[]).map((dialog) => dialog.options);
}

beforeEach(async () => {
  await stage.signIn();
  sidebarStore.getState().setOpen(true);
  runsVersion('1.11.0');
});
// Spies are put back here even if a test fails halfway, so they can't reach the next one.
afterEach(() => void vi.restoreAllMocks());

describe('modals', () => {
  test('of two confirmations the second stays, takes changes, and still answers Escape', async () => {
    showLayout();
    app.trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, { title: 'First' });
    app.trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, { title: 'Second' });
    // The change names no dialog, so it has to reach the one that is open, which is the second.
    app.trigger(APP_EVENTS.APP_CONFIRM_MODAL_CHANGE, { title: 'Changed' });
    await expect.element(dialog()).toHaveTextContent('Changed');

    // One key press must leave no dialog at all, which shows that the first confirmation wasn't
    // waiting underneath.
    await userEvent.keyboard('{Escape}');
    expect(dialog().query()).toBeNull();
  });

  test('a removed layout leaves the page container, and nothing else; only its successor opens a profile', async () => {
    const first = showLayout();
    app.trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, { title: 'Left open' });
    first.remove();
    // The container belongs to the stage, so the layout has to empty it without taking it out of
    // the page.
    expect([stage.page.isConnected, stage.page.innerHTML]).toEqual([true, '']);

    showLayout();
    // If the removed layout still listened, two dialogs would open, and the locator accepts only
    // one match.
    eventBus.trigger(APP_EVENTS.APP_USER_PROFILE_MODAL, stage.server.accounts[1].id);
    await expect.element(dialog()).toHaveTextContent(stage.server.accounts[1].name);
  });

  test('an unanswered join comes back with the next layout, and the media settings wait for its answer', async () => {
    const openedSettings = watchSettings();
    mediaCheck.putOff();
    const chatModel = { _id: 'a', roomID: '3-a', name: '<i>News</i>', readOnly: 1 };
    // A stored join that isn't completed is what makes a layout ask.
    localStorageManager.setAsJson('ls_login_by_link_state', {
      isJoinGroupByLinkCompleted: false,
      chatModel,
      linkUrl: 'k',
    });
    // The first layout goes without an answer, so the stored join has to survive its removal.
    showLayout().remove();
    const second = showLayout();
    // The tags of the name are expected as visible text, which proves that the name was escaped
    // and not inserted as markup.
    await expect.element(dialog()).toHaveTextContent(/join the channel.*<i>News<\/i>/);
    await expect.poll(() => dialog().element().contains(document.activeElement)).toBe(true);

    await button('Cancel').click();
    // Cancelling counts as an answer: the settings open once, after the question, and the third
    // layout asks nothing.
    expect(openedSettings()).toEqual([MEDIA_SETTINGS]);
    second.remove();
    showLayout();
    expect(dialog().query()).toBeNull();
  });

  test.each(['before', 'after'])(
    'a refused invitation is told once, when it is refused %s the layout shows',
    async (order) => {
      await stage.server.knobs.answerWith({ path: '/room/info/k', status: 403, body: { errCode: 4100002 } });
      if (order === 'before') {
        fetchRoomInfo('k');
        // The refusal is awaited in the storage, because the layout must find it there when it
        // shows. Otherwise this case could turn into the other one.
        await expect.poll(() => localStorageManager.getRecord('ls_login_by_link_state')).toBeDefined();
      }
      const layout = showLayout();
      // Here the layout is already on the page and has to react to a refusal that comes later.
      if (order === 'after') fetchRoomInfo('k');
      await expect.element(dialog()).toHaveTextContent('This resource is not available to the user');

      layout.remove();
      // A second layout would repeat the message if the refusal were still stored.
      showLayout();
      expect(dialog().query()).toBeNull();
    },
  );

  // Each row gives the facts that differ from the defaults and the settings dialogs expected from
  // them.
  test.each([
    ["a member's first sign-in", {}, [MEDIA_SETTINGS]],
    ['a later sign-in', { isMediaCheckDue: false }, []],
    ["a guest's first sign-in", { type: 4 }, []],
    ['a first sign-in without https', { isSecure: false }, []],
  ])('the media settings at %s', (_, facts, shown) => {
    // The defaults describe the one case in which the settings open: a secure page, a check that
    // is due and a user of type 1. Each other row changes a single fact.
    const { isSecure, isMediaCheckDue, type } = { isSecure: true, isMediaCheckDue: true, type: 1, ...facts };
    const openedSettings = watchSettings();
    vi.spyOn(pageAddress, 'isSecure').mockReturnValue(isSecure);
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    loginUserManager.updateUser({ type });
    loginUserManager.setLoginState({ isNotFirstLogin: true, isMediaCheckDue });

    // Two layouts follow one sign-in, so the expected lists also prove that the settings open, or
    // the warning is logged, once and not for each layout.
    const first = showLayout();
    first.remove();
    showLayout();

    expect(openedSettings()).toEqual(shown);
    expect(warn.mock.calls).toEqual(isSecure ? [] : [["Can't use MediaDevices API via http"]]);
  });

  test('a join that needs approval sends a request instead of joining', async () => {
    // Only the address for requests gets a prepared answer, so the text below shows that this
    // address was used.
    await stage.server.knobs.answerWith({ path: '/room/a/request', status: 200, body: { code: 1, data: {} } });
    showLayout();
    // The last argument says that the join needs approval.
    app.trigger(APP_EVENTS.APP_MODAL_JOIN_CHAT_VIEW, { _id: 'a', roomID: '3-a', name: 'Board' }, 'k', true);
    await button('Join').click();
    await expect.element(dialog()).toHaveTextContent('Request to join the group has been submitted');
  });

  test('the corporate sign-in prompt follows its window only after the button was pressed', async () => {
    const report = (text: string) => eventBus.trigger(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, text);
    showLayout();
    app.trigger(APP_EVENTS.APP_SIGNING_IN_BY_NERLO_OMBRA);
    // The button wasn't pressed yet, so this message must be ignored. Had it closed the prompt,
    // there would be no button to click in the next step.
    report(BROADCAST_CHANNEL_MESSAGE.CLOSE_WINDOW);
    await button('Sign in via the corporate server').click();
    // The prompt stays open after the click, since it waits for the other window.
    await expect.element(dialog()).toHaveTextContent('The session is over');

    // The prompt takes its error text from this stored value. The tags must show as plain text.
    localStorageManager.set('ls_signin_error', 'Refused: <b>no</b>');
    report(BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024);
    await expect.element(dialog()).toHaveTextContent('Refused: <b>no</b>');

    // What another window says reaches the page twice.
    report(BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024);
    // The second message aborts the settings request of the first. If that abort counted as a
    // failure, an error dialog would open.
    report(BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024);
    expect(dialog().query()).toBeNull();
    // The modules come from the request that the second message started.
    await expect.poll(() => appStateManager.getNerloModules()).toBeDefined();
  });
});

test('a change of formats makes a new content view and keeps the lit dots; a call is drawn anew, with buttons that work', () => {
  // The spy only watches, so the real handler still runs.
  const redrawCall = vi.spyOn(callManager, 'handleLanguageChange');
  showLayout();
  // The element itself is kept, because only a comparison by identity tells a new view from an old
  // one with the same text.
  const content = page.getByRole('heading').element();
  eventBus.trigger(APP_EVENTS.NEW_MISSED_MESSAGE);
  const hangUp = vi.fn();
  // jQuery drops the handlers of elements it removes, so a button that still answers after the
  // redraw shows that its element was carried over with them.
  $('#conference-small-mode').append($('<button>').on('click', hangUp));

  // The redraw happens within this call, so the checks below don't wait.
  appStateManager.setDateFormat({ dateFormatID: 3 });

  expect(page.getByRole('heading').element()).not.toBe(content);
  expect(page.getByRole('img', { name: 'unread' }).query()).not.toBeNull();
  expect(redrawCall).toHaveBeenCalledOnce();
  $('#conference-small-mode button').trigger('click');
  expect(hangUp).toHaveBeenCalledOnce();
});

test('a change of formats leaves the calls of a chat open', () => {
  const mainContentOptions = { activeTab: 'calls' };
  stage.show(new MainLayoutView({ el: '#page', mainContent: ChatContentView, mainContentOptions }));
  const chat = new CallHistoryChatModel({ roomID: `3-${stage.server.roomId}` });
  eventBus.trigger(APP_EVENTS.CALL_CONTACT_SELECTED, chat);
  // The test gives up its own claim on the chat. From here on the model stays alive only if
  // something else holds it, also while the views are exchanged.
  chat.release();

  appStateManager.setDateFormat({ dateFormatID: 3 });

  // The very same model is expected, not an equal one made anew.
  expect(channel('chats-channel').request(APP_EVENTS.CHAT_MODEL)).toBe(chat);
  expect(chat.hasEnded).toBe(false);
});

// The first two rows lie on either side of the limit: 1.10.5 shows the strip and 1.10.4 doesn't.
// The third keeps the sufficient version and changes the provider alone.
test.each([
  ['1.10.5', 'NERLO_OMBRA', 1],
  ['1.10.4', 'NERLO_OMBRA', 0],
  ['1.10.5', 'LDAP', 0],
])("server %s with provider %s shows the suite's tab %i times", async (version, providerType, count) => {
  await stage.server.knobs.openSuiteTo();
  loginUserManager.updateUser({ provider: { providerType } });
  // Takes away the version set before each test, so that the layout starts without one.
  appStateManager.setSystemInfo(undefined);
  showLayout();
  // A server that was away at the start tells its version later.
  runsVersion(version);
  // A page that is still being drawn has no strip either, so the rows that expect none first wait
  // for the header.
  await expect.element(button('Hide the sidebar')).toBeVisible();
  await expect.poll(() => page.getByRole('complementary', { name: 'Services' }).elements()).toHaveLength(count);
});

test("keeps the room of the suite's strip from the last time, until the server says that there is none", async () => {
  const { knobs, accounts } = stage.server;
  await knobs.openSuiteTo();
  // The user's record is held back because its arrival would overwrite the provider set in the
  // next line.
  await knobs.hold(`/user/detail/${accounts[0].id}`);
  loginUserManager.updateUser({ provider: { providerType: 'NERLO_OMBRA' } });
  // The header's left edge tells whether room is kept: 48 px with the strip's place, 0 without.
  const left = () => page.getByRole('banner').element().getBoundingClientRect().left;
  const strip = page.getByRole('complementary', { name: 'Services' });
  const first = showLayout();
  await expect.element(strip).toBeVisible();
  first.remove();

  await knobs.setFeature('nerlo-documents', false);
  await knobs.hold('/system/feature');
  // With the cached answers gone, the second layout has to ask again, and the held request leaves
  // it without an answer for now.
  queryClient.clear();
  const second = showLayout();
  // The strip isn't drawn, yet its 48 px are kept, so the header doesn't jump if the strip comes.
  expect([strip.query(), left()]).toEqual([null, 48]);
  await knobs.release();
  await expect.poll(left).toBe(0);
  second.remove();
  showLayout();
  // No waiting here: the third layout must start without the room, since the server's refusal was
  // remembered.
  expect(left()).toBe(0);
});

test.each(['refuses to tell the services', 'is too old for them'])(
  'no empty room stays if the server %s',
  async (why) => {
    const { knobs } = stage.server;
    await knobs.openSuiteTo();
    await knobs.answerWith({ path: '/document/settings', status: 403, times: 9 });
    loginUserManager.updateUser({ provider: { providerType: 'NERLO_OMBRA' } });
    // Puts the layout in the state after an earlier visit with the strip, so it starts with the
    // room reserved.
    stripRoom.remember(true);
    appStateManager.setSystemInfo(undefined);
    showLayout();
    const left = () => page.getByRole('banner').element().getBoundingClientRect().left;
    expect(left()).toBe(48);
    // With 1.11.0 the services are asked for and refused with 403. With 1.10.4 the version alone
    // rules them out. Both must end without the room.
    runsVersion(why.startsWith('refuses') ? '1.11.0' : '1.10.4');
    await expect.poll(left).toBe(0);
  },
);

describe('the header', () => {
  test('closes and opens the sidebar by keyboard', async () => {
    showLayout();
    await expect.element(button('Hide the sidebar')).toBeVisible();
    // The focus is set by script, so the button is worked without a mouse.
    (button('Hide the sidebar').element() as HTMLElement).focus();
    await userEvent.keyboard('{Enter}');
    expect(page.getByRole('navigation').query()).toBeNull();

    // Nothing sets the focus again, so this Enter works only if the focus was kept when the
    // sidebar closed.
    await userEvent.keyboard('{Shift}{Enter}');
    await expect.element(page.getByRole('navigation')).toBeVisible();
  });

  test('gives a guest no search, no dialer, no create button and only the chats', () => {
    // Type 4 is a guest.
    loginUserManager.updateUser({ type: 4 });
    showLayout();
    expect([page.getByRole('searchbox').query(), button('new').query(), button('Dial a number').query()]).toEqual([
      null,
      null,
      null,
    ]);
    expect(page.getByRole('navigation').getByRole('link').elements()).toHaveLength(1);
  });

  test('shows the dialer only on a server with telephony, and keeps its place on any other', async () => {
    // The create button's left edge is compared between two layouts. If the dialer's place weren't
    // reserved on a server without telephony, the edge would move.
    const createButtonLeft = () => button('new').element().getBoundingClientRect().left;
    appStateManager.setTelephony({ name: 'telephony', enabled: 0 });
    const without = showLayout();
    expect(button('Dial a number').query()).toBeNull();
    const left = createButtonLeft();
    without.remove();

    appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
    showLayout();

    await expect.element(button('Dial a number')).toBeVisible();
    expect(createButtonLeft()).toBe(left);
  });

  test('makes room for one audio player, whose service runs for as long as the header lives', async () => {
    const [init, destroy] = [vi.spyOn(GroupMediaAudioService, 'init'), vi.spyOn(GroupMediaAudioService, 'destroy')];
    const clip = { messageId: '1', soundId: '1', soundPath: '/clip.mp3', soundName: 'Minutes.mp3' };
    SoundPlayerStore.setState({ soundSource: clip });
    // The store outlives the test, so the clip has to be taken out again.
    onTestFinished(() => SoundPlayerStore.getState().reset());
    const layout = showLayout();
    // Forgets the calls made so far, so that the check below counts only what the redraw does.
    destroy.mockClear();
    layout.handleLanguageChange();
    await expect.element(page.getByText('Minutes.mp3')).toBeVisible();
    // A header whose content is as wide as the page doesn't overflow, even with the player in it.
    expect(page.getByRole('banner').element().scrollWidth).toBe(stage.page.clientWidth);
    // One init and no destroy after a redraw mean that the service ran on and wasn't started anew.
    expect(init).toHaveBeenCalledOnce();
    expect(destroy).not.toHaveBeenCalled();

    layout.remove();

    expect(destroy).toHaveBeenCalledOnce();
  });

  test.for([800, 720])(
    "keeps the user's menu in sight beside a small call and the suite's strip, %i px wide",
    async (width) => {
      // The viewport is shared with the tests that follow, so its size is put back.
      onTestFinished(() => page.viewport(800, 650));
      await page.viewport(width, 650);
      showLayout();
      // Plain boxes stand in for the strip and the small call, so neither has to run for the
      // header to lose their 48 and 235 px.
      $('.super-app-tab').html('<div style="width: 48px">');
      $('#conference-small-mode').html('<div style="width: 235px">');
      $('.js-create').text('Создать');
      const header = page.getByRole('banner').element();
      // In a page 800 px wide the header gets 800 - 48 = 752 px, and its content may need no more
      // than that, or the menu at its end would be pushed out.
      expect([header.clientWidth, header.scrollWidth]).toEqual([stage.page.clientWidth - 48, header.clientWidth]);
    },
  );

  test('passes a query on, and drops it when asked to finish', async () => {
    showLayout();
    await page.getByRole('searchbox').fill('budget');
    await expect.element(page.getByText('Select a chat in the search results')).toBeVisible();

    // Finishing must clear both the box and the search that the content shows, so both are
    // checked.
    channel('search-channel').request(APP_EVENTS.HEADER_SEARCH_FINISH);

    await expect.element(page.getByRole('searchbox')).toHaveValue('');
    await expect.element(page.getByText('Select a chat to start messaging')).toBeVisible();
  });

  test('drops the query at a change of route', async () => {
    const layout = showLayout();
    await page.getByRole('searchbox').fill('budget');
    // A redraw with new content is a change of route and drops the query, unlike the change of
    // language in the next test.
    layout.redraw({ mainContent: ChatContentView });
    await expect.element(page.getByRole('searchbox')).toHaveValue('');
  });

  test('goes on with a search when new formats draw the page anew', async () => {
    const layout = showLayout();
    const hasHits = () => expect.element(page.getByText('Select a chat in the search results')).toBeVisible();
    await page.getByRole('searchbox').fill('budget');
    await hasHits();
    layout.handleLanguageChange();
    await expect.element(page.getByRole('searchbox')).toHaveValue('budget');
    // The text in the box alone wouldn't prove that the search goes on, so the content is checked
    // a second time.
    await hasHits();
  });

  test("lends the search area to a chat's own search, and gets its text back", async () => {
    showLayout();
    await page.getByRole('searchbox').fill('ab');

    // The chat's search takes over the same box with its own text, while the user's own query has
    // to be kept aside.
    setSearchDialogMessageInitialized(true, 'plan', {
      chatType: 3,
      roomId: `3-${stage.server.roomId}`,
      _id: stage.server.roomId,
    });
    await expect.element(page.getByRole('searchbox')).toHaveValue('plan');

    // The end of the chat's search brings back the text typed before it.
    setSearchDialogMessageInitialized(false);
    await expect.element(page.getByRole('searchbox')).toHaveValue('ab');
  });

  test('opens one create modal however often it is asked, and keeps it at a change of route', async () => {
    const layout = showLayout();
    // Both clicks ask for the modal. A second dialog would break the locator below, and would also
    // survive the single Escape at the end.
    await button('new').dblClick();
    await expect.element(dialog()).toBeVisible();

    layout.redraw({ mainContent: ChatContentView });
    await expect.element(dialog()).toBeVisible();
    await userEvent.keyboard('{Escape}');
    expect(dialog().query()).toBeNull();
  });

  test("shows the user's fresh record", async () => {
    // The old name is only local, so the button can show the right one only after the server's
    // record has replaced it.
    loginUserManager.updateUser({ name: 'Stale' });
    showLayout();
    await expect.element(button(stage.server.accounts[0].name)).toBeVisible();
  });

  test("drops the previous user's record when it arrives late", async () => {
    const [anna, ben] = stage.server.accounts;
    // Anna's record is held until Ben is signed in, which makes it arrive for the wrong user.
    await stage.server.knobs.hold(`/user/detail/${anna.id}`);
    const answered = vi.fn();
    // The user's id is already right before the late answer comes, so the test has to know when
    // that answer was handled. Otherwise the last check would pass too early.
    $(document).on('ajaxComplete.test', (_event, _request, { url }) => url.includes('/user/detail/') && answered());
    onTestFinished(() => void $(document).off('.test'));
    showLayout();

    await stage.signIn(ben);
    await stage.server.knobs.release();

    await expect.poll(() => answered).toHaveBeenCalled();
    expect(loginUserManager.getUserId()).toBe(ben.id);
  });

  test('takes its question about the user along when it goes, and logs no failure', async () => {
    const path = `/user/detail/${stage.server.accounts[0].id}`;
    await stage.server.knobs.hold(path);
    const endings: string[] = [];
    $(document).on(
      'ajaxComplete.test',
      (_event, { statusText }, { url }) => url.includes(path) && endings.push(statusText),
    );
    const logError = vi.spyOn(console, 'error');
    onTestFinished(() => {
      $(document).off('.test');
      logError.mockRestore();
    });
    const layout = showLayout();
    // Waits until the server has the request, so that there is something to abort.
    await expect.poll(() => stage.server.requests(path)).toHaveLength(1);

    layout.remove();

    // jQuery reports an aborted request at once, with the status text "abort", so nothing has to
    // be awaited.
    expect([endings, logError.mock.calls]).toEqual([['abort'], []]);
  });

  test("offers the suite's other modules on the web only", async () => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    onTestFinished(() => open.mockRestore());
    const entry = { Title: null, Url: 'https://cloud.example', Icon: null, HasAccess: true, ShowItem: true };
    // Only Ombra passes the filter: Cordo is left out by name, Pintel lacks access, and Trap has
    // an address that isn't a proper link.
    const ModuleUrls = [
      { ...entry, Name: 'Cordo' },
      { ...entry, Name: 'Ombra' },
      { ...entry, Name: 'Pintel', HasAccess: false },
      { ...entry, Name: 'Trap', Url: 'javascript:alert(1)' },
    ];
    // The fresh record would replace the provider set in the next line, so it is held back.
    await stage.server.knobs.hold(`/user/detail/${stage.server.accounts[0].id}`);
    loginUserManager.updateUser({ provider: { providerType: 'NERLO_OMBRA' } });
    appStateManager.setNerloDocuments({ name: 'nerlo-documents', enabled: 1 });
    showLayout();
    appStateManager.setNerloModules({ ModuleSettings: { ModuleUrls } });
    // The target isn't the web yet, so the modules alone offer no menu.
    expect(button('Applications').query()).toBeNull();

    injector.set('app.target', AppTarget.WEB);
    // Storing the modules again gives the header an occasion to decide anew under the changed
    // target.
    appStateManager.setNerloModules({ ModuleSettings: { ModuleUrls } });
    await button('Applications').click();
    // Title is null in the entry, so its Name serves as the label. A second item would make the
    // locator fail.
    await expect.element(page.getByRole('menuitem')).toHaveTextContent('Ombra');
    await page.getByRole('menuitem').click();

    expect(open).toHaveBeenCalledExactlyOnceWith('https://cloud.example', '_blank', 'noopener');
  });

  test('signs out on the server, then on the page', async () => {
    const loggedOut = vi.fn();
    // The listener is added before the click so that the event can't be missed.
    eventBus.on(APP_EVENTS.USER_LOGOUT, loggedOut);
    showLayout();
    await button(stage.server.accounts[0].name).click();
    await button('Logout').click();

    // The page looks first whether anything waits to be sent.
    await expect.poll(() => loggedOut.mock.calls.length).toBe(1);
    // Expects exactly one sign-out request, and one that the server has answered with success.
    await expect.poll(() => stage.server.requests('/user/signout')).toMatchObject([{ status: 200 }]);
  });
});
