/*
 * Runs the whole info panel in a real browser and checks it mostly by the lines a user can see.
 * Each test gets a fresh panel in a column, a signed-in user and a server version; chats come in
 * by selection, and changes through the bus or the socket. Later groups cover opening and closing
 * at wide and narrow window sizes, focus, the release of records and listeners, and the place of a
 * docked call. Window width matters throughout: 1200 px leaves room beside the chat, at 800 px the
 * panel covers it.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, describe, expect, test } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { CallHistoryChatModel, getCallManager } from '../../records/calls';
import { type ChatAttributes, ChatModel, type ChatRoom, toggleChatInfoPanel } from '../../records/chats';
import { groupEntry, onBus, onSocket, privateEntry } from '../../records/chats/chats.fixture';
import { MessageModel } from '../../records/messages';
import { recordCalls, stageEachTest, visibleLines, watchListeners } from '../../testing';
import { mountPanel, selectChat } from '../panel.fixture';
import { ChatInfoPanelView } from './ChatInfoPanelView';

const stage = stageEachTest();
/**
 * Would become an element if any view put it in as HTML; the tests expect it back as plain text.
 */
const MARKUP = '<img src=x onerror=alert(1)>';
const GROUP = ['Information about the group', 'team', '2 participants'];
const SWITCH = 'Show notifications';
const MEDIA = ['Photos', 'Files', 'Audio files', 'Video files', 'Links'];
/**
 * Link, its time limit and the extension number, in this order: a test cuts off the last one.
 */
const WAYS_IN = ['http://127.0.0.1:9/#join/code', 'no time limit', '12'];
const ACTIONS = ['Participants', '2', 'Leave group'];
const userDetail = { _id: 'ben', name: 'ben', userid: 'benjamin' };
/**
 * Room first, unlike groupEntry, because most tests vary the room.
 */
const group = (room?: ChatRoom, fields?: ChatAttributes) => groupEntry('team', fields, room);
const updateRoom = (changes: ChatRoom) => onSocket('UPDATE_CHAT', { roomID: '3-team', ...changes });

let column: HTMLElement;
let panel: ChatInfoPanelView;
const lines = () => visibleLines(panel.el);
/**
 * Plain objects can be compared by value with toEqual.
 */
const boxOf = (element?: Element) => element?.getBoundingClientRect().toJSON();

beforeEach(async () => {
  // Tests that narrow the window rely on this to start wide again.
  await page.viewport(1200, 700);
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  runServerVersion('1.11.0');
  ({ column, panel } = mountPanel(stage.page));
  stage.onClose(() => panel.remove());
});

describe('its sections', () => {
  const waysIn = { link: { url: 'code' }, extensionNumber: '12' };
  // Each row gives the viewer's type, the chat and the full list of lines, so an extra section
  // fails as well as a missing one. The first guest sees no ways in; the second sees them but no
  // media. The first room has guests, yet no line says so, since that line is for internal users.
  // A waiting request leaves nothing but the header and its cancelling.
  test.each<[string, number, () => ChatAttributes, string[]]>([
    ['a group', 1, () => group(waysIn), [...GROUP, SWITCH, ...MEDIA, ...WAYS_IN, ...ACTIONS]],
    ['a guest', 4, () => group({ ...waysIn, hasGuests: true }), [...GROUP, SWITCH, ...MEDIA, ...ACTIONS]],
    [
      'a guest who may not read',
      4,
      () => group({ ...waysIn, guestMessageAccessForbidden: 1 }),
      [...GROUP, SWITCH, ...WAYS_IN, ...ACTIONS],
    ],
    ['a waiting request', 1, () => group(waysIn, { waitingForJoinApprove: 1 }), [...GROUP, 'Cancel request']],
    ['saved messages', 1, () => ({ chatType: 4, roomID: '4-a' }), ['Information', 'Saved Messages', ...MEDIA, 'Clear']],
    ['the system chat', 1, () => ({ chatType: 5, roomID: '5-a' }), ['Information', 'Notifications', SWITCH]],
    ['a phone', 1, () => privateEntry('112', { userDetail }, { type: 3 }), ['Information', '112', 'never been seen']],
  ])('what shows for %s', (_name, type, entry, expected) => {
    // The type comes before the selection, as the sections are chosen for the user who is signed
    // in then.
    loginUserManager.setUser({ _id: 'anna', type });
    selectChat(entry());
    expect(lines()).toEqual(expected);
  });

  test('name no extension where telephony is off', () => {
    appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 0 });
    // Telephony is shared state, so it is put back for the tests that follow.
    stage.onClose(() => appStateManager.setTelephony(undefined));
    selectChat(group(waysIn));
    // The first two ways in stay: just the extension, '12', is gone.
    expect(lines()).toEqual([...GROUP, SWITCH, ...MEDIA, ...WAYS_IN.slice(0, 2), ...ACTIONS]);
  });

  test("come and go with the room's settings", () => {
    selectChat(group(waysIn));
    // One update takes away both ways in, adds a description and turns the group into a channel,
    // which changes the wording of the first and last lines too.
    updateRoom({ description: MARKUP, link: null, extensionNumber: 0, readOnly: 1 });
    const channelLines = ['Information about the channel', 'team', '2 participants'];
    expect(lines()).toEqual([
      ...channelLines,
      'Description',
      MARKUP,
      SWITCH,
      ...MEDIA,
      ...ACTIONS.slice(0, 2),
      'Leave channel',
    ]);
    updateRoom({ description: '', readOnly: 0 });
    // The ways in stay away, because this update did not bring back the link or the extension.
    expect(lines()).toEqual([...GROUP, SWITCH, ...MEDIA, ...ACTIONS]);
    updateRoom({ mobileOnlyMessageAccess: 1 });
    expect(lines()).toEqual([...GROUP, SWITCH, ...ACTIONS]);
  });

  test('rights that changed during an outage show once the chat is fetched again', () => {
    const chat = selectChat(group({}, { waitingForJoinApprove: 1 }));
    // Takes the path of a fetched chat, parse and then set, instead of a socket update.
    chat.set(chat.parse(group()));
    expect(lines()).toEqual([...GROUP, SWITCH, ...MEDIA, ...ACTIONS]);
    chat.set(chat.parse(group({ mobileOnlyMessageAccess: 1 })));
    expect(lines()).toEqual([...GROUP, SWITCH, ...ACTIONS]);
  });
});

test.each<[ChatRoom, string[]]>([
  [{ userStatus: 3 }, ['You are the owner of this group']],
  [{ userStatus: 6, readOnly: 1 }, ['You are the administrator of this channel']],
  [{ userStatus: 4, supportedCallTypes: ['conference'] }, ['You are the speaker of this group']],
  [{ userStatus: 1, supportedCallTypes: ['conference'] }, ['You are a listener of this group']],
  [{ userStatus: 4, hasGuests: true }, ['There are guest users']],
])('the header follows %j', (changes, expected) => {
  // Selected without a role first, so that the line has to come from the update.
  selectChat(group());
  updateRoom(changes);
  // Cuts out what stands between the participants, index 2, and the switch. In the last row no
  // role line is expected, since status 4 names a speaker only where conferences are supported.
  expect(lines().slice(GROUP.length, lines().indexOf(SWITCH))).toEqual(expected);
});

test('the badge shows a mood and do-not-disturb, but not mere presence; the picture stays in place', () => {
  const chat = selectChat(privateEntry('ben', { userDetail }, { onlineStatus: 1 }));
  const picture = column.querySelector('.contact-icon__avatar');
  // The badge is read straight after each change, so the header has to follow at once. The empty
  // first result is mere presence.
  const badges = [{}, { mood: { type: 2, text: MARKUP } }, { doNotDisturb: true }].map((user) => {
    chat.handleUserDataChange({ _id: 'ben', user });
    return column.querySelector('.js-user-mood')?.textContent;
  });
  expect(badges).toEqual(['', `On vacation ${MARKUP}`, 'Do not disturb']);
  // The same element is still in the page, so three changes did not redraw the picture.
  expect(picture?.isConnected).toBe(true);
});

test('is drawn anew only for another chat or kind of record, and lets go of the one before', () => {
  const first = selectChat(group());
  const header = column.querySelector('.info-panel-header');
  // A second record of the same room: the header stays, and the panel keeps holding the first
  // record.
  selectChat(group());
  expect([header?.isConnected, first.hasEnded]).toEqual([true, false]);

  const calls = new CallHistoryChatModel(group({ name: 'From the calls' }));
  onBus('CALL_CONTACT_SELECTED', calls);
  // Gives up the test's own hold, so that the panel alone keeps the record alive.
  calls.release();
  // A call history record is another kind, so the panel is drawn anew and the first record, which
  // nobody holds any more, has ended.
  expect([lines()[1], first.hasEnded, calls.hasEnded]).toEqual(['From the calls', true, false]);
  onBus('DELETE_ROOM', { roomID: '3-team' });
  expect(calls.hasEnded).toBe(true);
});

test('closes to a strip and opens again, and never covers a chat that was just chosen', async () => {
  selectChat(group());
  await page.getByRole('button', { name: 'Close' }).click();
  // 20 px is the width of the closed strip, which itself can be clicked to open the panel.
  await expect.poll(() => column.offsetWidth).toBe(20);
  await userEvent.click(column);
  await expect.element(page.getByText(SWITCH)).toBeVisible();

  await page.viewport(800, 650);
  // Choosing a chat in a narrow window closes the panel that was open a moment ago.
  selectChat(groupEntry('other'));
  await expect.poll(() => column.offsetWidth).toBe(20);
  toggleChatInfoPanel();
  await expect.element(page.getByText(SWITCH)).toBeVisible();
  // Opened over the chat, the panel takes the focus, and Escape closes it.
  await expect.element(page.getByRole('button', { name: 'Close' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => column.offsetWidth).toBe(20);
});

test('its lines go through to the edge, and the scroll bar comes in over them without moving anything', async () => {
  selectChat(group());
  const [scroller] = column.children;
  const edge = boxOf(column).right;
  // How far the scrolling area reaches past the column's edge: 10 px at rest, where the bar is out
  // of sight, and 0 once it has come in.
  const barPlace = () => boxOf(scroller).right - edge;
  const rows = () => [...panel.el.querySelectorAll('.info-panel-settings, .component-ui__switch')].map(boxOf);
  // Moves the pointer away from the column, since hovering is what brings the bar in.
  await userEvent.hover(document.body, { position: { x: 5, y: 5 } });
  expect(barPlace()).toBe(10);
  const atRest = rows();
  expect(atRest.at(-1).right).toBe(edge);

  await userEvent.hover(column);
  expect(barPlace()).toBe(0);
  // Equal boxes mean that neither the position nor the width of a row changed.
  expect(rows()).toEqual(atRest);
});

test.each(['GO_TO_MESSAGE', 'REPLY_MESSAGE'] as const)(
  'uncovers the chat in a narrow window, and stays beside it in a wide one, at %s',
  async (event) => {
    selectChat(group());
    onBus(event, new MessageModel());
    // At 1200 px the first event must leave the panel open; the second, at 800 px, has to close
    // it.
    await expect.element(page.getByText(SWITCH)).toBeVisible();
    await page.viewport(800, 650);
    onBus(event, new MessageModel());
    await expect.poll(() => column.offsetWidth).toBe(20);
  },
);

test('over the chat it has the keyboard, and gives it back when the user goes to a shared message', async () => {
  const button = stage.page.appendChild(document.createElement('button'));
  await page.viewport(800, 650);
  selectChat(group());
  // The panel has to remember this button as the place to return the focus to.
  button.focus();
  toggleChatInfoPanel(false);
  await expect.element(page.getByRole('button', { name: 'Close' })).toHaveFocus();
  onBus('GO_TO_MESSAGE', 'message');
  expect(document.activeElement).toBe(button);
});

test('in a profile it shows neither title bar nor switch, follows no selection, and leaves no listener', async () => {
  const calls = recordCalls(stage);
  // Starts watching before the profile is built, so that its listeners are included.
  const leftOver = watchListeners();
  const model = new ChatModel(privateEntry('ben', { userDetail }));
  const profile = stage.show(new ChatInfoPanelView({ model, isUserProfile: true }));
  // The profile must go on showing ben, though a group is selected elsewhere.
  selectChat(group());
  expect(visibleLines(profile.el)).toEqual([
    'ben',
    'never been seen',
    'Message',
    'Call',
    'Login',
    'benjamin',
    'User info',
    ...MEDIA,
    'Shared groups',
    'Share contact',
  ]);
  for (const isCalling of [true, false]) {
    if (isCalling) calls.ring('3-other');
    else calls.end();
    // Polled, because the header brings its call button up to date in a microtask after the
    // conference list changes.
    await expect.poll(() => profile.el.querySelector('.js-btn-audiocall')?.ariaDisabled).toBe(String(isCalling));
  }

  // Both holds have to go, the test's own and the profile's, before the record can end.
  model.release();
  profile.remove();
  // A panel that never showed a chat must clean up after itself as well.
  mountPanel(stage.page).panel.remove();
  expect([model.hasEnded, leftOver()]).toEqual([true, []]);
});

describe('a docked call', () => {
  const placement = () => (getCallManager().isCallingModal() ? 'docked' : 'small');

  async function dockCall() {
    const calls = recordCalls(stage);
    const dock = column.querySelector('#conference-modal-mode') as HTMLElement;
    // Plays the part of the call window: changes its placement, fills the dock with a block of 366
    // px or empties it, and announces the change.
    const move = () => {
      calls.place(placement() === 'docked' ? 'small' : 'docked');
      dock.innerHTML = placement() === 'docked' ? '<div style="height: 366px"></div>' : '';
      channel('group-media').trigger(APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE);
    };
    await calls.join('3-other', 'small');
    // Docks the call before the panel's requests are listened to; from then on each request flips
    // the placement.
    move();
    channel('app-channel').on(APP_EVENTS.APP_MODAL_CALL_VIEW, move);
    return { dock, area: dock.parentElement as HTMLElement };
  }

  test('floats while its dock is scrolled away, and the panel keeps its place', async () => {
    // Sixty lines make the area long enough to scroll the dock out of sight.
    selectChat(group({ description: 'A line\n'.repeat(60) }));
    const { dock, area } = await dockCall();
    expect(getComputedStyle(dock).borderBottomWidth).toBe('0px');
    const scrollTo = async (top: number, expected: string) => {
      area.scrollTop = top;
      await expect.poll(placement).toBe(expected);
    };
    await scrollTo(500, 'small');
    // The dock keeps its 366 px although its content has left; otherwise everything below would
    // jump up and the scroll position with it.
    expect([dock.clientHeight, Math.abs(area.scrollTop - 500) <= 1]).toEqual([366, true]);
    // At 100 px, 266 of the dock's 366 are still in view and the call returns; at 330 just 36 are
    // left, and it floats again.
    await scrollTo(100, 'docked');
    // The edge that is left of it has no tools.
    await scrollTo(330, 'small');
    eventBus.trigger(APP_EVENTS.CONFERENCE_END);
    expect(dock.childElementCount).toBe(0);
  });

  test('makes way for the details, and they for a call that the user wants there', async () => {
    selectChat(privateEntry('ben', { userDetail }));
    await dockCall();
    const isOpen = () => column.querySelector('.info-panel-details--open') !== null;
    await page.getByRole('button', { name: 'User info' }).click();
    await expect.poll(isOpen).toBe(true);
    // Opening the details has sent the call out of its dock.
    expect(placement()).toBe('small');
    channel('app-channel').trigger(APP_EVENTS.APP_MODAL_CALL_VIEW, '.js-tools-pin');
    // The user's explicit wish for the dock wins, and the details close.
    expect([placement(), isOpen()]).toEqual(['docked', false]);
  });

  test('takes the place of no panel that is scrolled over the chat in a narrow window', async () => {
    selectChat(group({ description: 'A line\n'.repeat(60) }));
    const { area } = await dockCall();
    // Makes the call small while the window is still wide, so that any docking later on would come
    // from the scrolling.
    channel('app-channel').trigger(APP_EVENTS.APP_MODAL_CALL_VIEW);
    await page.viewport(800, 650);
    for (const top of [500, 0]) {
      // Set up before the scroll, so that its event cannot be missed. Nothing is supposed to
      // change here, so there is no new state to poll for, and the event marks the moment to
      // check.
      const scrolled = new Promise((resolve) => area.addEventListener('scroll', resolve, { once: true }));
      area.scrollTop = top;
      await scrolled;
      expect(placement()).toBe('small');
    }
  });
});
