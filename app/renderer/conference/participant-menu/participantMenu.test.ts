/*
 * Checks the participant menu in a browser page, from the entries offered to the dialogs and
 * events that follow a choice. openMenu builds a sample call, applies the overrides of the case
 * and shows the menu; the tests then click by visible English names and look at the state, the
 * events or the saved file. The last table goes past the menu and opens the statistics dialog
 * directly. Platform and overrides have to be in place before the menu is shown, since its entries
 * are worked out on render.
 */
import { page } from '@vitest/browser/context';
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { DeviceTypeProvider } from '../../core/device';
import { injector } from '../../core/injector';
import { stageEachTest, visibleLines } from '../../testing';
import { type SampleParticipant, sampleCall } from '../testing/sampleCall';
import { ConferenceParticipantMenuView, openStatistics } from '.';

const stage = stageEachTest();
/**
 * An attendee without the floor: the rows below show that this alone takes remote control away.
 */
const ATTENDEE = { callType: 'conference', userStatus: 0 };

beforeEach(() => {
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  // Keeps the messages in the test and records them for the pinning case.
  vi.spyOn(socketIOManager, 'emit').mockImplementation(() => {});
});
afterEach(() => {
  // The report case replaces setTimeout, and a later test that waits would hang on the fake one.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The third argument overrides attributes of the conference, the fourth its state. Both are
 * applied before the view is shown.
 */
function openMenu(id = 'p1', attributes: object = {}, state: object = {}) {
  const call = sampleCall(2, { audio: true, video: true, screen: true }, attributes);
  // Everybody shares a screen unless the case says otherwise, so remote control depends on the
  // other conditions.
  call.state.set({ screenSharingParticipants: call.people as never, ...state });
  const model = call.members.get(id) as NonNullable<ReturnType<typeof call.members.get>>;
  // Carries the container class itself, which is enough for the upward search in setSpeakerMode.
  const $targetEl = $('<div class="conference-window__container">').appendTo(stage.page);
  const { conference, state: conferenceState } = call;
  const menu = stage.show(new ConferenceParticipantMenuView({ model, conference, conferenceState, $targetEl }));
  return { ...call, menu, model, $targetEl };
}

const entries = () =>
  $('#context-menu-wrapper [data-option]')
    .toArray()
    .map(({ textContent }) => textContent?.trim());
/**
 * The exact name matters, as one title may be part of another.
 */
const choose = (name: string) => page.getByRole('menuitem', { name, exact: true }).click();
const useWindows = () => injector.set('device.type.provider', new DeviceTypeProvider({ platform: 'win32' }));

/**
 * The two entries that have no condition.
 */
const ALWAYS = ['Full-screen video', 'Connection statistics'];
const REPORT = 'Report a problem';
const MODE = 'Switch to Speaker mode';
const CONTROL = 'Request remote control';
const PICTURE = 'Switch video';
/**
 * Any status other than NONE withdraws the entry for remote control.
 */
const CONTROLLED = { remoteControl: { status: 'SLAVE' } };

// Each row holds a member, attributes of the conference, state and the expected entries in menu
// order. For oneself the report and remote control fall away, and with mosaic off the speaker mode
// does too, which leaves the two fixed entries and the switch of pictures.
test.each([
  ['an administrator', 'p1', {}, {}, ['Pin to all', MODE, ...ALWAYS, REPORT, CONTROL, PICTURE]],
  ['a member', 'p1', { userStatus: 0 }, {}, [MODE, ...ALWAYS, REPORT, CONTROL, PICTURE]],
  ['a listener', 'p1', ATTENDEE, {}, [MODE, ...ALWAYS, REPORT, PICTURE]],
  [
    'a listener who has the floor',
    'p1',
    { ...ATTENDEE, isTempSpeaker: true },
    {},
    [MODE, ...ALWAYS, REPORT, CONTROL, PICTURE],
  ],
  ['somebody who is controlled', 'p1', { userStatus: 0 }, CONTROLLED, [MODE, ...ALWAYS, REPORT, PICTURE]],
  ['oneself', 'p0', { userStatus: 0 }, { isMosaicVideo: false }, [...ALWAYS, PICTURE]],
])('offers %s on Windows', (_who, id, attributes, state, expected) => {
  // Has to come before the menu opens, because the platform is read while the entries are built.
  useWindows();
  openMenu(id, attributes, state);
  expect(entries()).toEqual(expected);
});

test('pinning tells the server and brings the participant to the front in speaker mode', async () => {
  const fronted = vi.fn();
  channel('app-channel').on(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, fronted);
  const { state } = openMenu();
  await choose('Pin to all');
  // The id is the time of the click, so only its type can be compared.
  const operationId = expect.any(Number);
  expect(vi.mocked(socketIOManager.emit).mock.calls).toEqual([
    ['conference_spotlite', { operationId, conferenceId: 'call', veskoUserId: 'p1' }],
  ]);
  // The last call is the one to look at: pinning raises the event once plainly, and again with
  // isSpotlight when it leaves mosaic.
  expect([state.get('isMosaicVideo'), fronted.mock.lastCall]).toEqual([
    false,
    [{ conferenceId: 'call', userId: 'p1', veskoUserId: 'p1', isSpotlight: true }],
  ]);
});

test('asks for control only while the screen is still there', async () => {
  useWindows();
  const asked = vi.fn();
  eventBus.on(APP_EVENTS.CONFERENCE_REMOTE_CONTROL_REQUEST, asked);
  const { state, people, menu } = openMenu();
  const request = page.getByRole('button', { name: 'Request', exact: true });
  await choose(CONTROL);
  // The question is already open when p1 drops out of the sharing members, so consent comes too
  // late and no event may follow.
  state.set({ screenSharingParticipants: [people[2]] as never });
  await request.click();
  expect(asked).not.toHaveBeenCalled();

  state.set({ screenSharingParticipants: people as never });
  // Builds the menu anew from the restored state for the second attempt.
  menu.render();
  await choose(CONTROL);
  await request.click();
  // One call in all shows that the first attempt sent nothing, even late. The id is the user's,
  // not p1.
  expect(asked.mock.calls).toEqual([[{ userId: 'benjamin' }]]);
});

test('the problem report names the problems in the order of ticking, and holds two looks and no token', async () => {
  const files: Blob[] = [];
  const names: string[] = [];
  // Push returns the new length, so the first file gets the address blob:1 and is kept for reading
  // at the same time.
  vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => `blob:${files.push(file as Blob)}`);
  // A plain function, because this must be the anchor that is clicked. Nothing is really
  // downloaded.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    names.push(this.download);
  });
  // The token is planted in the conference so that the finished file can be searched for it.
  const { model, people, $targetEl } = openMenu('p1', { participantToken: 'SECRET', veskoConfId: 'media' });
  const video = $('<video class="conference-participant__video">').appendTo($targetEl)[0] as HTMLVideoElement;
  video.mediaStream = (people[1] as SampleParticipant).getMediaStream();

  await choose(REPORT);
  const start = page.getByRole('button', { name: 'Start' });
  // The reverse of the order in which the view lists them, so the report can show that ticking
  // decides.
  const [deaf, blind] = ["I don't hear the user", "I don't see the user"].map((name) =>
    page.getByRole('checkbox', { name }),
  );
  await expect.element(start).toBeDisabled();
  // Two clicks tick and untick, which must disable the button again. The third click ticks it for
  // good before the other problem follows.
  await deaf?.click();
  await deaf?.click();
  await expect.element(start).toBeDisabled();
  await deaf?.click();
  await blind?.click();

  // Only the pause between the two looks is put under control, and only after the clicks through
  // the page are done.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  (start.element() as HTMLElement).click();
  // Checked straight after a direct click: the member is already marked, while the file waits for
  // the second look.
  expect([model.get('isProblemBeginDiagnosed'), files]).toEqual([true, []]);
  // Matches the pause of the report. The async form also lets the promises behind the timer go on.
  await vi.advanceTimersByTimeAsync(3000);
  video.mediaStream = null;

  const text = (await files[0]?.text()) ?? '';
  const report = JSON.parse(text);
  expect([names, text.includes('SECRET')]).toEqual([['mediaDiagnosticReport.json'], false]);
  // Compares the full list of keys, so a field added to the report fails here until it is named.
  expect(Object.keys(report)).toEqual([
    'conferenceId',
    'veskoConferenceId',
    'initiator',
    'userFor',
    'actionBtn',
    'audioReport1',
    'videoReport1',
    'audioReport2',
    'videoReport2',
  ]);
  expect(report).toMatchObject({
    veskoConferenceId: 'media',
    initiator: { userId: 'anna', veskoUserId: 'p0' },
    userFor: { userId: 'benjamin', veskoUserId: 'p1' },
    actionBtn: "I don't hear the user, I don't see the user",
    audioReport1: null,
    videoReport2: { type: 'VIDEO', mediaStream: { videoStatistics: { rtt: 0 } } },
  });
  // The mark is gone once the report is finished, and the menu can offer it again.
  expect(model.get('isProblemBeginDiagnosed')).toBe(false);
});

/**
 * The bitrate is in bits: 80,000 / 8 = 10,000 bytes, which at 1024 to a KB is shown as 9.8 KB/s.
 */
const FIGURES = { timestamp: 5, rtt: 45, bitrate: 80_000, delay: 20, losses: 0, rate: 48_000 };

// In the last row the sound has nothing but a timestamp and zeros, so it adds no rows. The picture
// has a bitrate of 0, shown as a dash, but its other figures count as measured.
test.each([
  ['nothing sent', {}, {}, {}, ['Microphone and camera data are not available']],
  [
    'only sound',
    { audio: true },
    { ...FIGURES, level: 7 },
    {},
    ['Good', '45 ms', '9.8 KB/s', '20 ms', '0 %', '7 %', '48000 Hz'],
  ],
  [
    'a poor picture, and sound that is not measured yet',
    { audio: true, video: true },
    { timestamp: 5, rtt: 0, bitrate: 0 },
    { ...FIGURES, bitrate: 0, losses: 9, rate: 5, width: 640, height: 360 },
    ['Bad', '640 x 360 px', '45 ms', '-', '20 ms', '9 %', '5 FPS'],
  ],
])('the statistics of %s', (_what, sent, audio, video, expected) => {
  const { members, people, conference } = sampleCall(1);
  const participant = people[1] as SampleParticipant;
  participant.sent = sent;
  // Replaces the sample's figures before the dialog opens, since they are read just once.
  Object.assign(participant.getMediaStream(), { audioStatistics: audio, videoStatistics: video });
  openStatistics(members.get('p1') as never, conference);
  // Titles and the time of day are filtered out. What is left must have the expected values in the
  // expected order, repeats included.
  const values = visibleLines(document.querySelector('#main-modal .popup') as HTMLElement).filter((line) =>
    expected.includes(line),
  );
  expect(values).toEqual(expected);

  // With the member gone from the collection, the dialog has to close by itself.
  members.remove('p1');
  expect(document.querySelector('#main-modal .popup')).toBeNull();
});
