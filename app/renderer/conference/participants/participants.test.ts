/*
 * Tests the grid, its tiles and the sound of a call in a real browser, on sample calls whose
 * people can join, leave and change what they send. `showGrid` sets up the call and the grid, and
 * the small helpers below read the result from the document by the ids of the elements. The first
 * render and page turns happen at once, while events soon after a render wait for the rest of a
 * 300 ms pause. Tests that depend on this pause use fake timers and advance them by that much.
 */
import { page, userEvent } from '@vitest/browser/context';
import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { type ConferenceMemberModel, ConferenceService } from '../../call-engine';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { injector } from '../../core/injector';
import { stageEachTest } from '../../testing';
import { Pins } from '../main-area/Pins';
import { type SampleParticipant, sampleCall } from '../testing/sampleCall';
import { ConferenceAudioView, ConferenceParticipantsView, selectMember } from '.';
import { fitTiles } from './fitTiles';

const CAMERA = { audio: true, video: true };
const SILENT = { audio: false, video: false };
const LECTURE = { callType: 'conference' };

const stage = stageEachTest();
let askForInfo: MockInstance<typeof ConferenceService.getParticipantsInfo>;

beforeEach(() => {
  // No answer ever comes by itself. A test that needs one calls the callbacks that the spy has
  // recorded.
  askForInfo = vi.spyOn(ConferenceService, 'getParticipantsInfo').mockReturnValue(undefined as never);
});
afterEach(() => {
  // Also after a failed test, or the next one would wait on a clock that nobody advances.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * `others` doesn't count the user, who is `p0`: `showGrid(12)` makes 13 people, `p0` to `p12`.
 */
function showGrid(others: number, sent: object = CAMERA, attributes?: object) {
  const call = sampleCall(others, sent, attributes);
  const place = stage.page.appendChild(document.createElement('div'));
  place.className = 'conference-window__container';
  place.style.cssText = 'width: 800px; height: 500px';
  // The grid itself doesn't listen to the pin events that some tests send, so `Pins` works beside
  // it on the same conference and state.
  const pins = new Pins(call.conference, call.state);
  stage.onClose(() => pins.end());
  const grid = stage.show(new ConferenceParticipantsView(call.gridOptions), place);
  const person = (index: number) => call.people[index] as SampleParticipant;
  return { ...call, grid, place, person };
}

/**
 * The 12 characters cut off are `participant-`, so `participant-p12` becomes `p12`. The order is
 * that of the document, which makes the string a check of the tiles' order as well.
 */
const tileIds = () => [...document.querySelectorAll('.conference-participant')].map(({ id }) => id.slice(12)).join(' ');
const tileOf = ({ id }: SampleParticipant) => document.getElementById(`participant-${id}`) as HTMLElement;
const cameraOf = ({ id }: SampleParticipant) => document.getElementById(`${id}-video`) as HTMLVideoElement;
const screenOf = ({ id }: SampleParticipant) => document.getElementById(`${id}-video-secondary`);
const capOf = (participant: SampleParticipant) => participant.getMediaStream().getMaxVideoBitrate();
const selectedIds = ({ members }: Pick<ReturnType<typeof sampleCall>, 'members'>) =>
  members.where({ selected: true }).map(({ id }) => id);

function shownPicture(participant: SampleParticipant): string {
  // Tiles hide a picture with `visibility`, which `checkVisibility` ignores unless it is told to
  // look at that property.
  const isSeen = (element: Element | null) => element?.checkVisibility({ visibilityProperty: true });
  if (isSeen(screenOf(participant))) return 'screen';
  // The avatar is inferred from the lack of a visible video, not looked up.
  return isSeen(cameraOf(participant)) ? 'camera' : 'avatar';
}

// Each row is count, width, height and the expected columns. Two tiles on 1600 x 900: one column
// allows 792 x 446, two columns allow 796 x 597, which is the larger area, so two is right.
test.each([
  [1, 1600, 900, 1],
  [2, 1600, 900, 2],
  [2, 1264, 728, 2],
  [2, 400, 900, 1],
  [5, 1600, 900, 3],
  [7, 1600, 900, 3],
  [12, 1600, 900, 4],
  [6, 200, 600, 1],
])('%i tiles on %i x %i stand in %i columns, as large as they can', (count, width, height, columns) => {
  const gap = 8;
  const { tileWidth, sideSpace } = fitTiles(count, { width, height, gap });
  // The expected width is worked out from the column count of the row alone, without the search
  // over columns that `fitTiles` makes.
  const rows = Math.ceil(count / columns);
  const [usedWidth, usedHeight] = [columns, rows].map((lines) => gap * (lines - 1));
  const widest = Math.min((width - (usedWidth ?? 0)) / columns, (((height - (usedHeight ?? 0)) / rows) * 16) / 9);
  expect(tileWidth).toBe(Math.floor(widest));
  // `fitTiles` doesn't return its columns, so they are recovered from the side space. For two
  // tiles on 1600 x 900 that is (1600 - 0 + 8) / (796 + 8) = 2. Rounding down absorbs the pixels
  // that whole widths leave over.
  expect(Math.floor((width - 2 * sideSpace + gap) / (tileWidth + gap))).toBe(columns);
});

test('limits the cameras of a full page, but neither the own one nor whoever the main area shows', () => {
  const { state, grid, person } = showGrid(12);
  // The first page holds `p0` to `p11`, and 12 tiles bring the cap for more than six. `p0` is the
  // user, whose own camera stays without one.
  expect([0, 1, 11].map((index) => capOf(person(index)))).toEqual([Infinity, 120_000, 120_000]);

  tileOf(person(1)).click();
  state.set({ isMosaicVideo: false });
  // Leaving the mosaic renders at once, now with six tiles and therefore a higher cap. `p1`, who
  // was clicked, is the large one and has none.
  expect([1, 2].map((index) => capOf(person(index)))).toEqual([Infinity, 480_000]);
  tileOf(person(2)).click();
  expect([1, 2].map((index) => capOf(person(index)))).toEqual([480_000, Infinity]);
  expect(grid.pageSize).toBe(6);

  // Nobody sees the tile of somebody on another page, nor any tile beside a picture that fills the window.
  channel('app-channel').trigger(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, { conferenceId: 'call', veskoUserId: 'p9' });
  // The strip's first page ends with `p5`, so `p9` has no tile that could lift the cap. The grid
  // does it through `limitSelected`.
  expect(capOf(person(9))).toBe(Infinity);
  state.set({ isMosaicVideo: true });
  expect(capOf(person(9))).toBe(120_000);
  state.set({ isFullVideo: true });
  expect(capOf(person(9))).toBe(Infinity);
});

test('a page turn shows the next people at once, stops receiving the former ones, and steps back from an empty page', () => {
  const { person, leave } = showGrid(12);
  const camera = cameraOf(person(3));
  expect(camera.mediaStream).toBe(person(3).getMediaStream());

  const next = page.getByRole('button', { name: 'Next participants' });
  // The element's own `click` is synchronous, unlike the one of the page object, so the next line
  // sees what the handler has done without any waiting.
  (next.element() as HTMLElement).click();
  // The second page starts at index 12 and holds only the thirteenth person. The arrow is hidden
  // there, and a query by role doesn't find hidden buttons.
  expect([tileIds(), camera.mediaStream, next.query()]).toEqual(['p12', null, null]);

  // The page turn has reset the throttle, so this departure renders at once. Twelve people are
  // left, a start of 12 is past the end, and the page settles at 0.
  leave(person(12));
  expect(tileIds().split(' ').length).toBe(12);
});

test('leaving the mosaic on its second page shows the first people with their own pictures', () => {
  const { person, state } = showGrid(20);
  (page.getByRole('button', { name: 'Next participants' }).element() as HTMLElement).click();
  state.set({ isMosaicVideo: false });
  const shown = [1, 2, 3, 4, 5].map(person);
  // The turn to the second page had removed these tiles and detached their streams, so the new
  // tiles have to attach them again.
  expect(shown.map((each) => cameraOf(each).mediaStream)).toEqual(shown.map((each) => each.getMediaStream()));
});

test('the strip that follows a wide mosaic cuts no tile', async () => {
  const { place, person, state } = showGrid(20);
  const widths = () => [tileOf(person(1)), tileOf(person(1)).parentElement].map((element) => element?.clientWidth ?? 0);
  Object.assign(place.style, { width: '1720px', height: '1000px' });
  // The tile layout learns the new size from a `ResizeObserver`, which reports only after the
  // browser's layout, so the widths are polled.
  await expect.poll(() => widths()[0]).toBeGreaterThan(300);

  state.set({ isMosaicVideo: false });
  await expect.poll(widths).toEqual([180, 180]);
});

test('a double click on the strip hides the tiles, and the next one brings them back', async () => {
  const { person, state } = showGrid(2);
  state.set({ isMosaicVideo: false });
  const strip = page.getByRole('button', { name: 'Participants' });
  for (const isShown of [false, true]) {
    await strip.dblClick();
    expect([strip.element().ariaExpanded, tileOf(person(1)).checkVisibility()]).toEqual([String(isShown), isShown]);
  }
});

test('once removed, the grid neither receives nor shows anybody', () => {
  // Comes before the grid is made, so that its first render and the pause after it run on the fake
  // clock.
  vi.useFakeTimers();
  const { grid, join, person, members } = showGrid(2);
  const camera = cameraOf(person(1));
  // Falls into the pause after the first render and leaves one pending, which `remove` has to
  // cancel. The join after the removal tries the listeners instead.
  join();
  grid.remove();
  join();
  vi.advanceTimersByTime(300);
  expect([tileIds(), camera.mediaStream, members.where({ isRendered: true }).length]).toEqual(['', null, 0]);
});

test('events in a row neither put the render off for ever nor cost one each', () => {
  vi.useFakeTimers();
  const { join, grid } = showGrid(2, { audio: true });
  // The joins come at 0, 100, 200 and 300 ms. The pause that began with the first render ends at
  // 300 ms and shows those who have come by then. A render that waited for quiet would still show
  // three tiles.
  for (let step = 0; step < 4; step++) {
    join();
    vi.advanceTimersByTime(100);
  }
  expect(document.querySelectorAll('.conference-participant').length).toBeGreaterThan(3);

  const renderTiles = vi.spyOn(grid, 'renderTiles' as never);
  for (let count = 0; count < 5; count++) join();
  // The 3 people of the start, 4 and then 5 newcomers make 12, just a full page. The five joins
  // share the render that was already pending.
  vi.advanceTimersByTime(300);
  expect(tileIds().split(' ').length).toBe(12);
  expect(renderTiles.mock.calls.length).toBeLessThan(3);
});

test('whoever is pinned stays through the leaving and muting of others, until they go themselves', () => {
  vi.useFakeTimers();
  // In a call of this type whoever sends nothing has no tile, so muting can cost somebody their
  // place.
  const call = showGrid(5, CAMERA, LECTURE);
  const { person, leave, send, state } = call;
  const pin = (conferenceId: string, veskoUserId: string) =>
    channel('socket-channel').trigger(APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT, { conferenceId, veskoUserId });

  // A pin that names another conference must change nothing here.
  pin('another', 'p2');
  expect(state.get('isMosaicVideo')).toBe(true);
  pin('call', 'p4');
  expect([state.get('isMosaicVideo'), selectedIds(call)]).toEqual([false, ['p4']]);

  leave(person(1));
  send(person(2), SILENT);
  vi.advanceTimersByTime(300);
  // `p1` has left and `p2` is silent, so both tiles are gone, but `p4` still has a place and stays
  // large.
  expect([tileIds(), selectedIds(call)]).toEqual(['p0 p3 p4 p5', ['p4']]);

  send(person(3), { screen: true });
  // Pinned again after the screen of `p3` has come, so that what frees the large place below is
  // the silence of `p4`.
  pin('call', 'p4');
  send(person(4), SILENT);
  vi.advanceTimersByTime(300);
  expect([tileIds(), selectedIds(call)]).toEqual(['p0 p3 p5', ['p3']]);
});

test('in a private call the user alone decides who is shown large', () => {
  const call = showGrid(1, CAMERA, { typeUnion: 1 });
  // The same message goes out on both channels. From the socket it is ignored in a private call;
  // on the app channel it stands for the user's own choice and is followed.
  const spotlight = { conferenceId: 'call', veskoUserId: 'p0' };
  channel('socket-channel').trigger(APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT, spotlight);
  expect([call.state.get('isMosaicVideo'), selectedIds(call)]).toEqual([true, ['p1']]);
  channel('app-channel').trigger(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, spotlight);
  expect([call.state.get('isMosaicVideo'), selectedIds(call)]).toEqual([false, ['p0']]);
});

test('whoever is shown large from another page gives way once they send nothing more', () => {
  vi.useFakeTimers();
  const call = showGrid(13, CAMERA, LECTURE);
  channel('socket-channel').trigger(APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT, {
    conferenceId: 'call',
    veskoUserId: 'p13',
  });
  expect(selectedIds(call)).toEqual(['p13']);
  // `p13` has no tile on the first page, but the grid remembers the people of all pages as shown,
  // so it notices that they lose their place.
  call.send(call.person(13), SILENT);
  vi.advanceTimersByTime(300);
  expect(selectedIds(call)).toEqual(['p1']);
});

test('oneself is shown large only for want of others, or by an own click', () => {
  vi.useFakeTimers();
  const call = showGrid(0, { audio: true });
  const { join, send, person, people } = call;
  expect(selectedIds(call)).toEqual(['p0']);
  // The newcomer is put into the list that `person` reads, so that `person(1)` finds them below.
  people.push(join());
  vi.advanceTimersByTime(300);
  expect(selectedIds(call)).toEqual(['p1']);

  tileOf(person(0)).click();
  send(person(1), { video: true });
  vi.advanceTimersByTime(300);
  // Without a pin the grid gives the user's large place to somebody else at the next chance. That
  // `p0` stays shows that the click has pinned them.
  expect(selectedIds(call)).toEqual(['p0']);
});

test('whoever is shown large without a picture gives way to one that comes, unless the user chose them', () => {
  vi.useFakeTimers();
  const call = showGrid(3, { audio: true });
  const { send, person } = call;
  // Advancing by the whole pause makes sure that the render caused by the change has happened
  // before the selection is read.
  const sendAndLook = (index: number, media: object) => {
    send(person(index), media);
    vi.advanceTimersByTime(300);
    return selectedIds(call);
  };
  expect(selectedIds(call)).toEqual(['p1']);
  // The user's own camera is no reason to replace `p1`, although `p1` sends no picture.
  expect(sendAndLook(0, CAMERA)).toEqual(['p1']);
  expect(sendAndLook(2, CAMERA)).toEqual(['p2']);
  // `p2` already has a picture, so another camera doesn't take the place. Only when `p2` switches
  // theirs off does `p3` get it.
  expect(sendAndLook(3, CAMERA)).toEqual(['p2']);
  expect(sendAndLook(2, { video: false })).toEqual(['p3']);

  tileOf(person(1)).click();
  expect(sendAndLook(2, CAMERA)).toEqual(['p1']);
  // A screen goes before the user's choice. When it ends, `p3` has neither screen nor camera, and
  // `p2` with a camera follows.
  expect(sendAndLook(3, { screen: true, video: false })).toEqual(['p3']);
  expect(sendAndLook(3, { screen: false })).toEqual(['p2']);

  // The user's own screen has ended, and leaves its place to whoever has a camera then.
  selectMember(call.members, call.members.get('p3') as ConferenceMemberModel);
  expect(sendAndLook(2, CAMERA)).toEqual(['p2']);
});

test('a conference in which nobody sends anything says so, and goes to the mosaic', () => {
  // One spy serves both events, so its calls also show that nothing was told twice. It listens
  // before the grid exists, because the first render already tells something.
  const told = vi.fn();
  channel('app-channel').on(APP_EVENTS.IS_VISIBLE_CONFERENCE_PARTICIPANTS, told);
  eventBus.on(APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC, told);
  vi.useFakeTimers();
  const { state, person, send } = showGrid(1, {}, LECTURE);
  // The first render, in the mosaic, has told that the grid is empty. This one finds it still
  // empty and only asks for the mosaic, which makes the two calls expected below.
  state.set({ isMosaicVideo: false });
  const notice = () => page.getByText('Microphone and camera are turned off for all participants').query();
  expect([notice()?.checkVisibility(), told.mock.calls]).toEqual([true, [[true], [true]]]);

  send(person(1), { audio: true });
  vi.advanceTimersByTime(300);
  expect([notice()?.checkVisibility(), told.mock.lastCall, tileIds()]).toEqual([false, [false], 'p1']);
});

test.each([
  ['a camera', CAMERA, 'camera', 'avatar'],
  ['a screen', { screen: true }, 'screen', 'avatar'],
  ['both', { ...CAMERA, screen: true }, 'screen', 'camera'],
  ['nothing', {}, 'avatar', 'avatar'],
])('of %s a tile shows what the main area does not', (_what, sent, inMosaic, beside) => {
  const { state, person } = showGrid(1, sent);
  // The click makes `p1` the large one. Outside the mosaic the main area then has their screen, or
  // else their camera, and the tile shows what is left: with both, the camera.
  tileOf(person(1)).click();
  expect(shownPicture(person(1))).toBe(inMosaic);
  state.set({ isMosaicVideo: false });
  expect(shownPicture(person(1))).toBe(beside);
  state.set({ isMosaicVideo: true, fullScreen: false });
  expect(shownPicture(person(1))).toBe('avatar');
});

test.each([
  ['screen', { screen: false }, 'camera'],
  ['camera', { video: false }, 'screen'],
])('swapped pictures stay swapped until the %s ends, and the keyboard stays in the tile', async (_what, end, left) => {
  const { members, person, send } = showGrid(1, { ...CAMERA, screen: true });
  const report = () => [shownPicture(person(1)), members.get('p1')?.get('isForceSwitchVideo')];

  tileOf(person(1)).querySelector<HTMLElement>('.js-switch-media')?.focus();
  await userEvent.keyboard('{Enter}');
  // An unrelated change. The tile wants the same pictures as before, so `show` leaves the swap
  // alone; only the end of one of the pictures undoes it.
  send(person(1), { audio: false });
  expect(report()).toEqual(['camera', { state: true, mode: 'primary' }]);
  send(person(1), end);
  expect(report()).toEqual([left, { state: false, mode: null }]);
  // A control that is hidden loses the focus with the next frame.
  await new Promise(requestAnimationFrame);
  // The callback of a frame runs before that frame is drawn, so only the second one is sure to
  // come after the hidden button has lost the focus.
  await new Promise(requestAnimationFrame);
  expect(document.activeElement).toBe(tileOf(person(1)));
});

test('a face stays until its picture has come, also the second time, and a screen shows that it is on its way', async () => {
  const { person, send, holdPictures } = showGrid(1, { audio: true });
  const ben = person(1);
  const sight = () => ({
    face: tileOf(ben).querySelector('.conference-avatar')?.checkVisibility(),
    isScreenComing: tileOf(ben).querySelector('[aria-busy="true"]') !== null,
  });
  // The second round meets a video element that has already shown a picture, which must not pass
  // for the new one.
  for (const _ of ['first', 'second']) {
    const letCome = holdPictures(ben);
    send(ben, { video: true });
    // Waits until the element holds no picture data, so that the next check is about a picture
    // still to come.
    await expect.poll(() => cameraOf(ben).readyState).toBe(0);
    expect(sight()).toEqual({ face: true, isScreenComing: false });
    letCome();
    await expect.poll(sight).toEqual({ face: false, isScreenComing: false });
    send(ben, { video: false });
    expect(sight().face).toBe(true);
  }

  const letCome = holdPictures(ben);
  send(ben, { screen: true });
  // A screen doesn't wait behind the face as a camera does: the face goes at once and the tile is
  // marked as busy.
  expect(sight()).toEqual({ face: false, isScreenComing: true });
  letCome();
  await expect.poll(sight).toEqual({ face: false, isScreenComing: false });
});

test('a tile tells the state of its member, and takes a name as text', async () => {
  const { members, person, send, grid } = showGrid(1);
  const member = members.get('p1');
  const hasMark = (name: string) => page.getByRole('img', { name }).elements().length > 0;
  expect([hasMark('The microphone is off'), hasMark('Raised hand')]).toEqual([false, false]);

  send(person(1), { audio: false });
  // The search by text below finds this name only if it stands in the tile as text and not as an
  // element.
  member?.set({ handRaisedAt: 5, name: '<img src=x onerror=alert(1)>' });
  grid.toggleMemberActiveClass('p1', true);
  expect([hasMark('The microphone is off'), hasMark('Raised hand')]).toEqual([true, true]);
  await expect.element(page.getByText('<img src=x onerror=alert(1)>')).toBeVisible();
  // As white as the name beside it.
  expect(tileOf(person(1)).querySelector('.js-participant-micro')?.innerHTML).toContain('currentColor');
  expect(tileOf(person(1)).matches('.conference-participant--active')).toBe(true);

  tileOf(person(1)).focus();
  await userEvent.keyboard('{Enter}');
  expect(member?.get('selected')).toBe(true);
  // Both tiles may offer a menu. `p1` comes after the user, so the last button is theirs.
  await page.getByRole('button', { name: 'Participant menu' }).last().click();
  await expect.element(page.getByText('Connection statistics')).toBeVisible();
});

test('asks once who somebody is, and again after a failure or when they come back', () => {
  const { members, join, leave, grid, conference } = showGrid(1);
  const asked = () => askForInfo.mock.calls.map(([id, ids]) => [id, ids]);
  const newcomer = join();
  const { id } = newcomer;
  // A member is asked about only while one of avatar, name and `userId` is missing.
  members.get(id)?.unset('userId');
  // On the first page this is simply a render without the pause: the start becomes -12 and settles
  // at 0.
  grid.renderPrevPage();
  // The request carries the id of the media session, not `call`, the one that the pin events use.
  expect(asked()).toEqual([['media', [id]]]);

  // The fourth argument is the callback for failures, which forgets the members again, so the next
  // render repeats the request.
  askForInfo.mock.calls[0]?.[3]?.({} as never);
  grid.renderPrevPage();
  // The third argument takes the answer, whose records are matched to members by `veskoUserId`.
  askForInfo.mock.calls[1]?.[2]?.([{ veskoUserId: id, name: 'Benny', userId: 'ben' }]);
  grid.renderPrevPage();
  expect([members.get(id)?.get('name'), asked().length]).toEqual(['Benny', 2]);

  leave(newcomer);
  // The same person gets a new member record under the old id. What has been asked is remembered
  // by record, so this one counts as unknown.
  conference.onParticipantJoined(newcomer as never);
  grid.renderPrevPage();
  expect(asked().length).toBe(3);
});

test('asks who is shown large, whatever page they are on', () => {
  const { members } = showGrid(13);
  members.get('p13')?.unset('avatar');
  const spotlight = { conferenceId: 'call', veskoUserId: 'p13' };
  channel('socket-channel').trigger(APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT, spotlight);
  // The pin selects `p13` and also leaves the mosaic, and the grid asks on both occasions. The
  // second time `p13` is already remembered as asked.
  expect(askForInfo.mock.calls.map(([, ids]) => ids)).toEqual([['p13']]);
});

test('a chosen headset that is back at once is played by again', async () => {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const headset = devices.findLast(({ kind }) => kind === 'audiooutput') as MediaDeviceInfo;
  const lookUp = vi.spyOn(injector.get('device.provider'), 'getAudioOutput').mockResolvedValue(headset);
  const { conference, members, state } = sampleCall(1);
  const sound = stage.show(new ConferenceAudioView({ conference, members, state }));
  const output = () => sound.el.querySelector('audio')?.sinkId;
  await expect.poll(output).toBe(headset.deviceId);

  const change = () => navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  // Taken before the spy replaces it, so that the implementation below can still do the real
  // switch.
  const { setSinkId } = HTMLMediaElement.prototype;
  const switched = vi.spyOn(HTMLMediaElement.prototype, 'setSinkId').mockImplementationOnce(function (
    this: HTMLMediaElement,
    id,
  ) {
    // The headset comes back while the switch to the default device is still running. The element
    // then still reports the headset as its `sinkId`, so comparing at this moment would find
    // nothing to do, and the sound would end up on the default device.
    change();
    return setSinkId.call(this, id);
  });
  // Only the next look-up answers with the default device. Later ones get the headset again from
  // the lasting mock above.
  lookUp.mockResolvedValueOnce({ ...headset, deviceId: 'default' });
  change();
  // Without this wait the last check could pass too early, on the headset's id from before the
  // switch.
  await expect.poll(() => switched.mock.settledResults[0]?.type).toBe('fulfilled');
  await expect.poll(output).toBe(headset.deviceId);
});

test('everybody else is heard on every page, by the chosen device, and nobody with the speaker off', async () => {
  const lookUp = vi.spyOn(injector.get('device.provider'), 'getAudioOutput');
  // No device is called `headset`, so the real method would fail. The calls are counted instead.
  const setSinkId = vi.spyOn(HTMLMediaElement.prototype, 'setSinkId').mockResolvedValue();
  lookUp.mockResolvedValue({ deviceId: 'headset', groupId: '', kind: 'audiooutput', label: '' });
  const { conference, members, state, join, people, send, leave } = sampleCall(2);
  const sound = stage.show(new ConferenceAudioView({ conference, members, state }));
  const elements = () => [...sound.el.querySelectorAll('audio')];
  // One call for each of the two others; the user has no audio element.
  await expect.poll(() => setSinkId.mock.calls.length).toBe(2);
  expect([lookUp.mock.calls.length, setSinkId.mock.lastCall]).toEqual([1, ['headset']]);

  const late = join();
  state.set({ speaker: false });
  // The speaker is already off when this second element of `p3` gets its stream, so it has to be
  // muted as it is attached.
  send(late, { screenAudio: true });
  expect(elements().map(({ id, muted }) => `${id} ${muted}`)).toContain('p3-audio-secondary true');
  expect(elements().every(({ muted }) => muted)).toBe(true);

  // Kept from before the departure, because afterwards the element is no longer found in the view.
  const [first] = elements();
  expect(first?.mediaStream).toBe(people[1]?.getMediaStream());
  leave(people[1] as SampleParticipant);
  // One element of `p2` and two of `p3` are left.
  expect([first?.mediaStream, elements().length]).toEqual([null, 3]);
});
