/*
 * Runs the conference header with its tools in a browser page and checks which tools it offers,
 * what they ask for and what remains after removal. Each test starts with faked devices, a
 * logged-in user and a socket whose emits land in requests. show builds the call, puts the header
 * on the stage and waits for the tools; noteRequests then adds bus and channel events to the same
 * list, so requests to the server and to the window are compared in one order. It is called after
 * show, which keeps events from the first drawing out of the list.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ConferenceAttributes, ConferenceStateAttributes } from '../../call-engine';
import { keepKeyboard } from '../../components/focus';
import { BasePopupView } from '../../components/popup';
import { View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { injector } from '../../core/injector';
import { router } from '../../core/navigation';
import { ChatModel } from '../../records/chats';
import { groupEntry, onSocket, privateEntry } from '../../records/chats/chats.fixture';
import { recordCalls, stageEachTest, watchListeners } from '../../testing';
import { toolsCall } from '../testing/toolsCall';
import { ConferenceHeaderView } from '.';
import { ClickBursts } from './ClickBursts';
import { device, plugInDevices } from './devices.fixture';

const stage = stageEachTest();
/**
 * Used as a name of a call and of a user: when a test finds it as visible text, it was not parsed
 * into an element.
 */
const MARKUP = '<img src=x onerror=alert(1)>';
const MODERATED = { callType: 'conference' };
const PRIVATE = { typeUnion: 1 };
/**
 * FULL, DOCKED and SMALL are the window's three forms here. The same tool can send a different
 * event, or another selector with it, in each.
 */
const FULL = { fullScreen: true, modal: false };
const DOCKED = { fullScreen: false, modal: true };
const ROOM = [APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID: '3-team' }];
const SMALL = { fullScreen: false, modal: false };

/**
 * A bare popup that takes the place of the real settings in the focus test.
 */
@View({ className: 'popup-layout' })
class Settings extends BasePopupView {}

let devices: ReturnType<typeof plugInDevices>;
/**
 * Holds socket emits from the start of a test, and bus events only once noteRequests was called.
 */
let requests: unknown[][];
beforeEach(() => {
  recordCalls(stage);
  devices = plugInDevices();
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  // The default version; the table of tools sets its own before it calls show.
  runServerVersion('1.11.0');
  requests = [];
  // The request is only noted and never reaches the socket. void keeps the new length that push
  // returns from becoming the result of emit.
  vi.spyOn(socketIOManager, 'emit').mockImplementation((...request) => void requests.push(request));
  // Vitest runs a function returned from beforeEach after the test, so no spy lasts into the next
  // one.
  return () => vi.restoreAllMocks();
});

/**
 * The attributes go to the call model and the facts to its state. The result holds the call's own
 * parts beside the view, so a test can change the model or the state and watch the bar follow.
 */
async function show(attributes?: Partial<ConferenceAttributes>, facts?: ConferenceStateAttributes) {
  const call = toolsCall(attributes, facts);
  stage.onClose(() => call.model.destroy());
  const view = stage.show(new ConferenceHeaderView(call));
  await view.renderTools();
  return { ...call, view };
}

const button = (name: string | RegExp) => page.getByRole('button', { name });
/**
 * Gives the titles in document order and leaves out tools that are in the document but hidden. An
 * exact comparison therefore covers presence, visibility and order together.
 */
const tools = () =>
  [...stage.page.querySelectorAll<HTMLElement>('.conference-tools [data-melbo-title]')]
    .filter((tool) => tool.checkVisibility())
    .map((tool) => tool.dataset.melboTitle);

/** Notes what the bar asks of the window, by the event's own name. */
function noteRequests(): void {
  // An 'all' listener gets the event's name first and its values after it. Null and undefined
  // values are dropped, so an event sent with an undefined value is noted as its name alone.
  const note = (name: string, ...values: unknown[]) =>
    requests.push([name, ...values.filter((value) => value != null)]);
  eventBus.on('all', note);
  channel('app-channel').on('all', note);
  channel('chats-channel').on('all', note);
}

/**
 * These titles show the state that show gives by default: camera off, microphone on and no screen
 * shared.
 */
const DEVICES = ['Turn on camera', 'Turn off microphone', 'Start screen sharing'];
const ALWAYS = ['Turn off speakers', 'Hang up', 'Connection quality: Good'];
const LAST = [
  'Camera and microphone settings',
  'Show beside the chat',
  'Minimize the call',
  'Switch to speaker mode',
  'Full-screen video',
];

// The lists are exact, so a tool that is added, missing or moved fails its row. An empty object
// stands for the administrator, as the other rows override the defaults of the call. The member
// runs at 1.10.3 and has no 'Raise your hand'; the listener at 1.10.4 has it, but gets the devices
// only with isTempSpeaker.
test.each<[string, Partial<ConferenceAttributes>, string, string[]]>([
  [
    'an administrator of a group',
    {},
    '1.10.4',
    [...DEVICES, ...ALWAYS, 'Raise your hand', 'Start call recording', 'Add participants', ...LAST],
  ],
  ['a member of a group', { userStatus: 0 }, '1.10.3', [...DEVICES, ...ALWAYS, 'Start call recording', ...LAST]],
  ['a listener', { ...MODERATED, userStatus: 0 }, '1.10.4', [...ALWAYS, 'Raise your hand', ...LAST]],
  [
    'a listener who has the floor',
    { ...MODERATED, userStatus: 0, isTempSpeaker: true },
    '1.10.4',
    [...DEVICES, ...ALWAYS, 'Raise your hand', ...LAST],
  ],
  ['a private call', PRIVATE, '1.10.4', [...DEVICES, ...ALWAYS, 'Start call recording', ...LAST]],
])('the tools of %s', async (_who, attributes, version, expected) => {
  runServerVersion(version);
  await show(attributes);
  expect(tools()).toEqual(expected);
});

// Type 4 is the guest here. In the call's info the user is the one with type 4 and the other side
// has type 1, and the tool is offered, so it is the other side's type that counts.
test('a private call can take in others once the other side is known not to be a guest', async () => {
  const { state, model } = await show(PRIVATE);
  expect(tools()).not.toContain('Add participants');
  // The chat of a first call knows nobody.
  model.set({ info: { initiator: { _id: 'anna', type: 4 }, user: { _id: 'ben', type: 1 } } });
  // The list is read right after the event without waiting, so the bar has to be up to date when
  // trigger returns.
  eventBus.trigger(APP_EVENTS.CHAT_MODEL_UPDATED);
  expect(tools()).toContain('Add participants');
  // The guest comes first: the tool, offered a moment ago, has to go and then come back.
  for (const [type, isOffered] of [
    [4, false],
    [1, true],
  ] as const) {
    state.set({ chatModel: new ChatModel(privateEntry('ben', {}, { type })) });
    eventBus.trigger(APP_EVENTS.CHAT_MODEL_UPDATED);
    expect(tools().includes('Add participants')).toBe(isOffered);
  }
});

// One title can mean two requests. 'Minimize the call' collapses the view from the full page, but
// from the docked window it asks for the modal view with '.js-tools-pin'. 'Show beside the chat'
// asks for the modal view both times, with '.js-tools-modal' from the full page and
// '.js-tools-pin' from the small window.
test.each<[string, ConferenceStateAttributes, unknown[]]>([
  ['Start screen sharing', FULL, [APP_EVENTS.CALL_TOOLS_SCREEN_SHARE]],
  ['Start call recording', FULL, ['conference_record', { confId: 'call', status: 1 }]],
  ['Stop call recording', { isRecording: true }, ['conference_record', { confId: 'call', status: 0 }]],
  ['Raise your hand', FULL, ['conference_raise_hand', { conferenceId: 'call' }]],
  ['Put your hand down', { isHandRaised: true }, ['conference_lower_hand', { conferenceId: 'call', toUserId: 'anna' }]],
  ['Add participants', FULL, [APP_EVENTS.CALL_TOOLS_ADD_USERS]],
  [
    'Return screen control',
    { remoteControl: { status: 'MASTER' } as never },
    [APP_EVENTS.CONFERENCE_REMOTE_CONTROL_STOP],
  ],
  ['Show beside the chat', FULL, [APP_EVENTS.APP_MODAL_CALL_VIEW, '.js-tools-modal']],
  ['Minimize the call', FULL, [APP_EVENTS.APP_COLLAPSE_CALL_VIEW]],
  ['Minimize the call', DOCKED, [APP_EVENTS.APP_MODAL_CALL_VIEW, '.js-tools-pin']],
  ['Show beside the chat', SMALL, [APP_EVENTS.APP_MODAL_CALL_VIEW, '.js-tools-pin']],
  ['Back to the call', { isFullVideo: true }, [APP_EVENTS.CALL_TOOLS_TOGGLE_FULL_SCREEN, true]],
])('"%s" with %j', async (name, facts, request) => {
  await show({}, facts);
  noteRequests();
  // Keeps to one element where a name matches several buttons.
  const tool = button(name).first().element() as HTMLElement;
  tool.click();
  // Some clicks wait before they are acted on, so the list is polled. It has to equal the one
  // request, with nothing noted beside it.
  await expect.poll(() => requests).toEqual([request]);
});

test('a click too many asks for nothing more', async () => {
  await show();
  noteRequests();
  for (const name of ['Start screen sharing', 'Raise your hand', 'Start call recording']) await button(name).dblClick();
  // Waits for the tool clicked last. The names are compared in full afterwards, so a second
  // request from one of the earlier tools would show up between them.
  await expect.poll(() => requests.at(-1)).toEqual(['conference_record', { confId: 'call', status: 1 }]);
  expect(requests.map(([name]) => name)).toEqual([
    APP_EVENTS.CALL_TOOLS_SCREEN_SHARE,
    'conference_raise_hand',
    'conference_record',
  ]);
});

test('a double click opens the list of devices, and may turn a device off, but never on again', async () => {
  const { state } = await show({}, { microphone: true });
  // Makes microphoneUse follow each switch of the microphone within this test: true gives 'on' and
  // false gives 'off'.
  state.on('change:microphone', () => state.set({ microphoneUse: state.get('microphone') ? 'on' : 'off' }));
  const arrow = page.elementLocator(stage.page.querySelector('.js-tools-micro-select') as Element);
  await arrow.dblClick();
  await expect.element(page.getByRole('option', { name: 'Microphone headset' })).toBeVisible();
  await arrow.click();

  // In the first round the microphone is on, and the double click turns it off without turning it
  // on again. In the second it is off already, and the double click leaves it so. Both rounds
  // therefore end with false and a button that offers to turn it on.
  for (const name of ['Turn off microphone', 'Turn on microphone']) {
    await button(name).dblClick();
    expect([state.get('microphone'), button('Turn on microphone').query() !== null]).toEqual([false, true]);
  }
});

test.each<[string, object, ConferenceStateAttributes, string, unknown[]]>([
  ['the full page makes room for it', {}, FULL, 'chats', [ROOM, [APP_EVENTS.APP_COLLAPSE_CALL_VIEW]]],
  ['a docked call stays', {}, DOCKED, 'chats', [ROOM]],
  ['the chats are opened first', {}, FULL, 'contacts', [['#chats', '3-team']]],
])('to the chat of the call: %s', async (_case, attributes, facts, currentPage, expected) => {
  // The page the user is on decides the way: from 'chats' the room is asked for by an event, from
  // 'contacts' the router has to go to '#chats' first.
  vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage });
  // The current chat is read at the moment of navigating. Finding '3-team' there proves that the
  // chat was set before the page changed, not after.
  vi.spyOn(router, 'navigate').mockImplementation(
    (page) => void requests.push([page, appStateManager.getCurrentChatID()]),
  );
  await show(attributes, facts);
  noteRequests();
  await button('Go to the calling chat').click();
  expect(requests).toEqual(expected);
});

test.each(['isExternal', 'isExternalTelephony'])(
  'a call with an outside number (%s) has no chat to go to',
  async (flag) => {
    // Either flag alone has to take the button away, even on the full page.
    await show({ [flag]: true }, FULL);
    expect(button('Go to the calling chat').query()).toBeNull();
  },
);

test('a listener sees that the call is recorded, and cannot stop it', async () => {
  const { state } = await show({ ...MODERATED, userStatus: 0 });
  state.set({ isRecording: true });
  // The element is kept because its visibility is checked again after the recording has ended,
  // when a search by role might no longer find it.
  const mark = button('This call is being recorded').element() as HTMLElement;
  // A click that does nothing gives nothing to wait for. The hand is raised after it for that
  // reason: its request is awaited, and a recording request from the mark would stand in the list
  // beside it. Only socket requests are noted here.
  mark.click();
  await button('Raise your hand').click();
  await expect.poll(() => requests).toEqual([['conference_raise_hand', { conferenceId: 'call' }]]);
  state.set({ isRecording: false });
  expect(mark.checkVisibility()).toBe(false);
});

test('the floor brings the devices, all off; without it they are gone', async () => {
  const facts = { microphone: false, camera: false };
  const { model } = await show({ ...MODERATED, userStatus: 0 }, facts);
  model.set({ isTempSpeaker: true });
  // The devices come to the front in the order of DEVICES, but with the microphone off, since the
  // facts said so.
  expect(tools().slice(0, 3)).toEqual(['Turn on camera', 'Turn on microphone', 'Start screen sharing']);
  await expect.element(page.getByText('You have the floor')).toBeVisible();

  model.set({ isTempSpeaker: false });
  // With the devices gone, the first title of ALWAYS leads the list again.
  expect(tools()[0]).toBe('Turn off speakers');
});

test('while nobody can be seen there is no other layout, whatever role the user gets meanwhile', async () => {
  const { model } = await show(MODERATED);
  noteRequests();
  channel('app-channel').trigger(APP_EVENTS.IS_VISIBLE_CONFERENCE_PARTICIPANTS, true);
  // The role changes after the notice about the participants, so the bar has to keep what it was
  // told when it adapts to the new role.
  model.set({ userStatus: 0 });
  (button('Switch to speaker mode').element() as HTMLElement).click();
  // The list is not empty here, as the channel event triggered above was noted too. Only the
  // request for another layout must be missing.
  expect(requests.map(([name]) => name)).not.toContain(APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC);
});

test('each click at a device counts at once, so the last one decides; a shared screen ends with the first', async () => {
  const { state } = await show({}, { isScreenShared: true });
  noteRequests();
  // A click through the DOM takes effect before the next statement runs, which lets the state be
  // read after each click with no pause between them.
  const clickOn = (tool: string) => stage.page.querySelector<HTMLElement>(`.js-tools-${tool}`)?.click();
  const heard = [1, 2, 3, 4].map(() => {
    clickOn('microphone');
    return state.get('microphone');
  });
  // The microphone starts on, so four clicks give off, on, off, on: none is swallowed as part of a
  // double click.
  expect(heard).toEqual([false, true, false, true]);

  clickOn('share-screen');
  // Stopping does not wait, so the request is there as soon as click returns.
  expect(requests).toEqual([[APP_EVENTS.CALL_TOOLS_SCREEN_SHARE]]);
  // Sharing has ended by now, so the next click would mean a start if it were taken on its own.
  state.set({ isScreenShared: false });
  // The second click of a double click asks for no other screen.
  vi.useFakeTimers();
  clickOn('share-screen');
  // Gives a click that was put off the time to come through; the count below shows that none did.
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  expect(requests).toHaveLength(1);
});

// The first run only waits. The second, with true as its third argument, calls stop at once and
// drops the waiting openMenu. The third belongs to the same burst and is swallowed, so the counts
// end at 0 and 1.
test('what has to end at once does so also right after a click that still waits', () => {
  vi.useFakeTimers();
  const clicks = new ClickBursts();
  const [openMenu, stop] = [vi.fn(), vi.fn()];
  clicks.run('share', openMenu);
  clicks.run('share', stop, true);
  expect(stop).toHaveBeenCalledOnce();
  clicks.run('share', stop, true);
  // Lets the remaining timers run out before counting, so that a late call could not be missed.
  vi.runAllTimers();
  vi.useRealTimers();
  expect([openMenu.mock.calls.length, stop.mock.calls.length]).toEqual([0, 1]);
});

test('hands follow the server, and only those of this call', async () => {
  const chatModel = new ChatModel(groupEntry('team', {}, { userStatus: 2 }));
  const { state } = await show({}, { chatModel });
  // The given fields are spread last and can replace the conference, as the first message does
  // with 'other'.
  const tell = (event: string, fields: object) => onSocket(event as never, { conferenceId: 'call', ...fields });
  tell('CONFERENCE_HAND_RAISED', { userId: 'anna', conferenceId: 'other' });
  // The hand of the same user in another call must change nothing; a value that was never set
  // passes as well.
  expect(state.get('isHandRaised')).toBeFalsy();
  tell('CONFERENCE_HAND_RAISED', { userId: 'anna' });
  tell('CONFERENCE_HAND_RAISED', { userId: 'ben', userName: MARKUP });
  await expect.element(page.getByText(`${MARKUP} raised their hand`)).toBeVisible();
  await expect.element(button('Put your hand down')).toBeVisible();

  // Both sides of the limit: 99 is still written out and 100 becomes '99+'. With 0 the count stays
  // empty instead of showing a zero.
  for (const [raisedHands, shown] of [
    [0, ''],
    [99, '99'],
    [100, '99+'],
  ] as const) {
    tell('CONFERENCE_RAISED_HAND_COUNTER', { raisedHands });
    expect(stage.page.querySelector('.js-raise-hand-count')?.textContent).toBe(shown);
  }
  // Told twice on purpose. The second time the hand is down already, so just one message may be on
  // the page.
  tell('CONFERENCE_HANDE_LOWERED_ALL', {});
  tell('CONFERENCE_HANDE_LOWERED_ALL', {});
  await expect.element(page.getByText('Your hand is down')).toBeVisible();
  expect([state.get('isHandRaised'), page.getByText('Your hand is down').elements().length]).toEqual([false, 1]);
});

/**
 * Rows copy this and change only what they are about, such as rtt to 900, so the changed values
 * alone account for a worse word.
 */
const GOOD_SOUND = { bitrate: 40_000, rate: 48_000, rtt: 20, delay: 10, losses: 0 };
/**
 * Zeros throughout mean that there is no measurement yet. Beside good sound they must not count as
 * a bad picture.
 */
const NOTHING_YET = { bitrate: 0, rate: 0, rtt: 0, delay: 0, losses: 0 };

// Being offline wins over good values and gives 'Bad'. A picture with losses of 3 brings good
// sound down to 'Average', so the sound alone does not decide.
test.each<[string, Parameters<typeof Object.assign>[1], boolean, string]>([
  ['nothing sent', {}, false, 'Good'],
  ['nothing sent, offline', {}, true, 'Bad'],
  ['good sound', { audio: GOOD_SOUND }, false, 'Good'],
  ['good sound, offline', { audio: GOOD_SOUND }, true, 'Bad'],
  [
    'good sound and a lossy picture',
    { audio: GOOD_SOUND, video: { ...GOOD_SOUND, rate: 30, losses: 3 } },
    false,
    'Average',
  ],
  ['a slow answer', { audio: { ...GOOD_SOUND, rtt: 900 } }, false, 'Bad'],
  ['a picture that is not measured yet', { audio: GOOD_SOUND, video: NOTHING_YET }, false, 'Good'],
])('the connection with %s', async (_case, sent, isOffline, word) => {
  // Faked before show, because the bar has to start its interval on the fake clock. Only the
  // interval functions are replaced, which leaves the other timers running while show is awaited.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const { sending } = await show();
  // The object is changed in place, so whoever already holds it sees the new values.
  Object.assign(sending, sent);
  vi.spyOn(offlineManager, 'showStatus', 'get').mockReturnValue(isOffline);
  // The values and the offline status are set by now, so the measurement that falls due within
  // this second reads both.
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  expect(tools()).toContain(`Connection quality: ${word}`);
});

test('a device is chosen at its arrow, by mouse or keyboard, without switching it', async () => {
  const { state } = await show();
  const settings = injector.get('settings.model');
  await userEvent.click(stage.page.querySelector('.js-tools-micro-select') as Element);
  await page.getByRole('option', { name: 'Microphone headset' }).click();
  // The second device is chosen without the mouse: the focus is on the camera tool itself, and the
  // keys lead from there to the option 'desk'.
  (button('Turn on camera').element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  expect(settings.media.toJSON()).toMatchObject({ audioInputId: 'headset', videoInputId: 'desk' });
  // The microphone is still on and the camera still off, as after show, so neither choice switched
  // its device.
  expect([state.get('microphone'), state.get('camera')]).toEqual([true, false]);
});

test('a device that is chosen while the devices are being listed stays chosen', async () => {
  await show();
  // Serves as a gate: the listing below is held until the test sends 'end'.
  const listing = new EventTarget();
  const listed = new Promise((resolve) => listing.addEventListener('end', resolve));
  // Only the next listing is held up. It has to be set before the change is announced, since the
  // announcement is what starts that listing.
  vi.spyOn(injector.get('device.provider'), 'audioInput').mockImplementationOnce(async () => {
    await listed;
    return devices.microphone as MediaDeviceInfo[];
  });
  devices.announceChange();
  await userEvent.click(stage.page.querySelector('.js-tools-micro-select') as Element);
  await page.getByRole('option', { name: 'Microphone headset' }).click();
  // The late list arrives only now, after the user has chosen. This is the order in which it could
  // overwrite the choice.
  listing.dispatchEvent(new Event('end'));
  // One timer turn later the steps that awaited the listing have run, so the check sees their
  // result.
  await new Promise((resolve) => setTimeout(resolve));
  expect(injector.get('settings.model').media.audioInputId).toBe('headset');
});

test('a new role takes the focus to no other tool', async () => {
  const { model, view } = await show({ ...MODERATED, userStatus: 4 });
  const focusOn = (name: string) => (button(name).element() as HTMLElement).focus();
  // This tool stands in the bar in both roles, so it has to keep the focus through the change and
  // back.
  focusOn('Turn off speakers');
  model.set({ userStatus: 0 });
  await expect.element(button('Turn off speakers')).toHaveFocus();
  model.set({ userStatus: 4 });
  await expect.element(button('Turn off speakers')).toHaveFocus();
  // This one is lost with the role. The focus then has to leave the bar, for on a neighbouring
  // tool the next key press would act on something the user did not choose.
  focusOn('Turn off microphone');
  model.set({ userStatus: 0 });
  expect(tools()).not.toContain('Turn off microphone');
  expect(view.el.contains(document.activeElement)).toBe(false);
});

test('unplugging shows in the lists; what stands in for the chosen device is stored only when the user picks it', async () => {
  const { media } = injector.get('settings.model');
  // The choice is stored before the bar is shown; the headset is then taken away below.
  media.set({ audioInputId: 'headset' });
  await show();
  const arrows = () => stage.page.querySelectorAll('.js-tools-audio-select').length;
  // Arrows have to be there first, or the later count of 0 would prove nothing.
  await expect.poll(arrows).toBeGreaterThan(0);
  devices.speaker = [];
  devices.camera = [];
  devices.microphone = [device('Microphone', 'desk')];
  // Comes after the lists were replaced, so that a bar which lists the devices anew finds only the
  // microphone 'desk'.
  devices.announceChange();
  await expect.poll(arrows).toBe(0);
  await userEvent.click(stage.page.querySelector('.js-tools-micro-select') as Element);
  // The option is shown as selected while the stored id is still 'headset'. Only the click further
  // down writes 'desk', so a headset that is plugged in again would still be the stored choice
  // until then.
  const standIn = page.getByRole('option', { name: 'Microphone desk', selected: true });
  await expect.element(standIn).toBeVisible();
  expect(media.audioInputId).toBe('headset');
  await standIn.click();
  expect(media.audioInputId).toBe('desk');
});

test.each([
  ['a refusal', { camera: { state: 'denied' }, microphone: { state: 'granted' } }, ['camera']],
  ['a failure', undefined, ['camera', 'microphone']],
])('after %s the tool says what is not allowed, and offers no device', async (_case, permissions, missing) => {
  // Set before show, because the permissions are asked for while the tools are being rendered.
  devices.permissions = permissions;
  await show();
  const hints = missing.map((name) => `You have not provided access to the ${name} in browser settings`);
  // The hints are compared as a list, so in the first row the granted microphone must not carry
  // one.
  expect(tools().filter((text) => text?.includes('not provided'))).toEqual(hints);
  // The camera is not allowed in either row, so its arrow must be missing in both.
  expect(stage.page.querySelectorAll('.js-tools-camera-select')).toHaveLength(0);
});

test('the user is told of a microphone that is off, and of one that is on for as long as a key is held', async () => {
  const { state } = await show({}, { microphone: false });
  const off = page.getByText('Your microphone is off');
  const held = page.getByText('Your microphone is temporarily turned on');
  await expect.element(off).toBeVisible();
  // The hint gives way while the pointer is on another tool and returns when it leaves.
  for (const tool of ['Turn off speakers', 'Connection quality']) {
    await userEvent.hover(button(tool));
    await expect.element(off).not.toBeVisible();
    // Takes the pointer to the lower left corner of the stage, away from the tools.
    await userEvent.hover(stage.page, { position: { x: 1, y: stage.page.clientHeight - 1 } });
    await expect.element(off).toBeVisible();
  }

  state.set({ microphone: true, tempMicrophoneEnabled: true });
  // A change of another tool must not take away the message about the held key.
  state.set({ speaker: false });
  await expect.element(held).toBeInTheDocument();
  state.set({ microphone: false, tempMicrophoneEnabled: false });
  // Read without waiting: right after the key is let go neither message stands, although the
  // microphone is off again.
  expect([off.query(), held.query()]).toEqual([null, null]);
});

test('a group call has a menu of layouts, which hides and shows those without picture and sound', async () => {
  await show();
  noteRequests();
  // The first round hides and the second shows again, both through the same entry of the menu.
  for (const isHiding of [true, false]) {
    // Nobody can be seen any more. The way back has to stay open.
    channel('app-channel').trigger(APP_EVENTS.IS_VISIBLE_CONFERENCE_PARTICIPANTS, isHiding);
    await button('Switch to speaker mode').click();
    await page.getByText('Hide participants without video and audio').click();
    // Only the last entry counts, as the channel event sent by the test is in the list too.
    expect(requests.at(-1)).toEqual([APP_EVENTS.CALL_TOOLS_TOGGLE_HIDE_PARTICIPANTS, isHiding]);
  }
});

test('the head names the call as text, warns of guests, and tells of new messages', async () => {
  const chatModel = new ChatModel(groupEntry('team'));
  const { model } = await show({ name: MARKUP }, { chatModel });
  // Runs of whitespace between the elements are made into single spaces, so the layout of the
  // markup does not matter.
  expect(stage.page.querySelector('.conference-header__info')?.textContent?.replace(/\s+/g, ' ').trim()).toBe(
    `${MARKUP} 12 / 24 participants 12:34`,
  );
  model.set({ name: 'Launch', usersCount: 25 });
  chatModel.handleGuestsDetected({ roomID: '3-team', hasGuests: true });
  expect(stage.page.querySelector('[data-melbo-title="There are guest users"]')).not.toBeNull();

  const badge = stage.page.querySelector<HTMLElement>('.js-message-notification');
  // A missing badge would give true and so fail the first of the checks below.
  const isShownAfter = (event: 'NEW_MESSAGE' | 'READ_MESSAGES', fields: object) => {
    eventBus.trigger(APP_EVENTS[event], { roomID: '3-team', ...fields });
    return !badge?.hidden;
  };
  // The four events act on one badge, so their order matters. The user's own message leaves it
  // hidden and one from ben shows it. Reading without an unreadCount changes nothing; only a count
  // of 0 hides it again.
  expect([
    isShownAfter('NEW_MESSAGE', { userID: 'anna' }),
    isShownAfter('NEW_MESSAGE', { userID: 'ben' }),
    isShownAfter('READ_MESSAGES', {}),
    isShownAfter('READ_MESSAGES', { unreadCount: 0 }),
  ]).toEqual([false, true, true, false]);
});

test('the settings take the keyboard from who is writing, for they were asked for', async () => {
  // Resolves a timer turn later, so the settings appear after the click is over and have to fetch
  // the focus themselves.
  const loadSettingsView = () => new Promise((resolve) => setTimeout(resolve, 0, Settings));
  injector.set('call.screens', { loadSettingsView } as never);
  // What keepKeyboard returns is run when the stage closes.
  stage.onClose(keepKeyboard());
  await show();
  const field = Object.assign(document.createElement('div'), { contentEditable: 'true', textContent: 'Half a' });
  field.dataset.messageField = '';
  stage.page.append(field);
  // The field has to hold the focus before the click, or there would be no keyboard to take over.
  field.focus();
  await button('Camera and microphone settings').click();
  const settings = page.getByRole('dialog');
  await expect.element(settings).toHaveFocus();
  expect(settings.element().ariaModal).toBe('true');
});

test('a removed bar does nothing more, and leaves nothing behind', async () => {
  // Starts before show, so that the listeners the bar adds are among those watched.
  const listenersLeft = watchListeners();
  const { view } = await show({}, { microphone: false });
  noteRequests();
  vi.useFakeTimers();
  // This click is still waiting for its timer when the bar is removed.
  (button('Start screen sharing').element() as HTMLElement).click();
  // Deliberately not awaited yet: the view is removed while the tools are being rendered a second
  // time, so the rest of that work meets a removed view.
  const permissionsAsked = view.renderTools();
  view.remove();
  await permissionsAsked;
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
  // After a second of fake time there is no request, no device listener and no other listener
  // left, and the late rendering has not put the element back.
  expect([requests, devices.listeners.size, listenersLeft(), view.el.isConnected]).toEqual([[], 0, [], false]);
});
