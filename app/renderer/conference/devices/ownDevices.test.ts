/*
 * Runs calls in a browser and checks that the icons for microphone, camera and screen sharing
 * agree with what is really captured or sent. A test joins a call, clicks the tools, and may hold
 * back a browser or server step behind a gate that it opens later. `tracks`, renewed before each
 * test, tells what is captured. Checks right after a click happen in the same turn, while results
 * that take time are polled with `eventually`.
 */
import { page } from '@vitest/browser/context';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { callManager } from '../../call-engine';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { PATIENTLY } from '../../call-engine/testing/sights';
import { watchCapture } from '../../call-engine/testing/watchCapture';
import { APP_EVENTS, channel } from '../../core/bus';
import { CHANGE_PARTICIPANT_MEDIA } from '../../core/consts';
import { injector } from '../../core/injector';
import { EffectType } from '../../records/settings';
import { loadConferenceView } from '..';
import type { ConferenceView } from '../window/ConferenceView';

const stage = callStageEachTest({ loadConferenceView });
const view = () => callManager.conferenceView as ConferenceView;
const state = () => callManager.conferenceState;
const eventually = <Value>(read: () => Value) => expect.poll(read, PATIENTLY);
const hangUp = () => callManager.finishConference(callManager.conference?.attributes ?? {});

const TOOLS = { microphone: '.js-tools-microphone', camera: '.js-tools-camera' };
type Device = keyof typeof TOOLS;

let tracks: MediaStreamTrack[];
/**
 * Goes by the kind of track alone, so for `camera` a live screen capture counts, too.
 */
const isLive = (device: Device) =>
  tracks.some(({ kind, readyState }) => kind === (device === 'camera' ? 'video' : 'audio') && readyState === 'live');

beforeEach(() => {
  tracks = watchCapture();
  for (const id of ['conference-small-mode', 'conference-full-mode']) {
    stage.page.append(Object.assign(document.createElement('div'), { id }));
  }
});
afterEach(() => vi.restoreAllMocks());

/** What the tool looks like. */
function lookOf(device: Device | 'screenShared'): string {
  // A tool that is missing from the page has no marks and reads as off, just like one without the
  // mark of its device.
  const marks = view().$(`.conference-tools__item--${device} .conference-tools__link`)[0]?.classList;
  if (!marks?.contains(`conference-tools__link--${device}`)) return 'off';
  return marks.contains('conference-tools__link--opening') ? 'opening' : 'on';
}

/** Holds every icon against the track behind it. */
function expectTruth(moment: string): void {
  const me = view().conference?.getMe();
  const sent = { microphone: me?.isStreamingAudio(), camera: me?.isStreamingVideo() };
  for (const device of ['microphone', 'camera'] as const) {
    // Either sign is enough for `on`, so an icon that is off demands both that no track is live
    // and that nothing is sent. While opening, either may be the case, and the icon is not held
    // against them.
    const truth = isLive(device) || sent[device] ? 'on' : 'off';
    const look = lookOf(device);
    if (look !== 'opening') expect(`${device} ${look}`, moment).toBe(`${device} ${truth}`);
  }
}

function click(device: Device): void {
  view().$(TOOLS[device])[0]?.click();
  // Nothing is awaited between click and check: a device that is switched off must have ended its
  // track within the same turn.
  expectTruth(`right after a click on the ${device}`);
}

async function join(): Promise<string> {
  await stage.call(stage.idOf('benjamin'));
  const confId = String(callManager.conference?.id);
  await stage.server.knobs.joinCall(confId, stage.idOf('benjamin'));
  await eventually(() => view()?.isRendered).toBe(true);
  return confId;
}

function muteAll(): void {
  const order = { conferenceId: callManager.conference?.id, media: { audio: CHANGE_PARTICIPANT_MEDIA.OFF } };
  channel('socket-channel').trigger(APP_EVENTS.CONFERENCE_MEDIA_MODIFY, order);
}

type Asynchronous = (...values: unknown[]) => Promise<unknown>;

/** From now on the step waits for `letGo`, which may also let it fail. */
function holdBack(owner: object, name: string) {
  const before = (owner as Record<string, Asynchronous>)[name] as Asynchronous;
  // The method may be mocked already, as when one test holds the device list twice. The
  // implementation beneath is taken then, because a mock that called itself would never end.
  const step = (vi.isMockFunction(before) && (before.getMockImplementation() as Asynchronous | undefined)) || before;
  let letGo: (error?: Error) => void = () => {};
  const gate = new Promise<void>((resolve, reject) => {
    letGo = (error) => (error ? reject(error) : resolve());
  });
  // A failure that nobody has waited for is none.
  gate.catch(() => {});
  // A plain `function` passes on the receiver, without which browser methods such as
  // `getUserMedia` fail.
  vi.spyOn(owner as Record<string, Asynchronous>, name).mockImplementation(async function (this: unknown, ...values) {
    // The gate is settled once: after `letGo()` later calls pass straight through, after
    // `letGo(error)` they fail as well.
    await gate;
    return step.apply(this, values);
  });
  return letGo;
}

type LetGo = (error?: Error) => unknown;

/**
 * Each entry holds back one step and answers with the function that ends the hold. It has to be
 * called after joining, because the last one needs the id of the running call.
 */
const STEPS: [string, () => LetGo | Promise<LetGo>][] = [
  ['the list of the devices', () => holdBack(navigator.mediaDevices, 'enumerateDevices')],
  ['the capture', () => holdBack(navigator.mediaDevices, 'getUserMedia')],
  ['the noise filter', () => holdBack(Worklet.prototype, 'addModule')],
  ['the permissions', () => holdBack(navigator.permissions, 'query')],
  [
    'the media service',
    async () => {
      await stage.server.knobs.holdOffers(String(callManager.conference?.get('veskoConfId')));
      return () => stage.server.knobs.release();
    },
  ],
];

test.each(STEPS.flatMap(([name, hold]) => [true, false].map((isFailing) => ({ name, hold, isFailing }))))(
  'the icons tell the truth at every click while $name is held back, and after it (failing: $isFailing)',
  async ({ hold, isFailing }) => {
    await join();
    await eventually(() => lookOf('microphone')).toBe('on');
    // Held only once the microphone is on, so the changes of settings below, not the first
    // opening, run into the gate.
    const letGo = await hold();
    view().screens.renderTools();
    const { media } = injector.get('settings.model');
    for (const chosen of ['one', 'another']) {
      // Whatever was looked up has to be looked up again.
      media.set({ RNNoiseSuppression: chosen === 'one', videoInputId: chosen });
      injector.get('settings.model').trigger('change');
      for (const device of ['microphone', 'camera', 'microphone', 'camera', 'microphone'] as const) click(device);
    }
    const wishes = { microphone: state().get('microphone'), camera: state().get('camera') };
    // Two rounds of five clicks: the microphone gets 3 + 3 and, on at first, is wanted again; the
    // camera gets 2 + 2 and is unwanted again.
    expect(wishes).toEqual({ microphone: true, camera: false });

    await letGo(isFailing ? new DOMException('It is in use', 'NotReadableError') : undefined);
    await eventually(() => [lookOf('microphone'), lookOf('camera')]).not.toContain('opening');
    expectTruth('afterwards');
    // After a failure the outcome is left open, and only the match of icon and track is required.
    if (!isFailing) expect([lookOf('microphone'), lookOf('camera')]).toEqual(['on', 'off']);
    if (lookOf('microphone') === 'on') click('microphone');
    expect([lookOf('microphone'), isLive('microphone')]).toEqual(['off', false]);
  },
);

test('a click ends the sharing of a screen whose capture only begins', async () => {
  await join();
  const letGo = holdBack(navigator.mediaDevices, 'getDisplayMedia');
  const clickOnSharing = () => view().$('.js-tools-share-screen')[0]?.click();
  clickOnSharing();
  await eventually(() => stage.host.sentOn('to-main').length).toBe(1);
  stage.host.emit('capture', { command: 'start-share', captureId: 'screen:0:0', isSoundEnabled: false });
  await eventually(() => lookOf('screenShared')).toBe('opening');
  clickOnSharing();
  expect(lookOf('screenShared')).toBe('off');
  letGo();
  // The capture still succeeds after the click that ended the sharing. Its track has to appear
  // first, or the check for a live one would pass without proving anything.
  await eventually(() => tracks.filter(({ kind }) => kind === 'video').length).toBe(1);
  expect([lookOf('screenShared'), isLive('camera')]).toEqual(['off', false]);
});

test('a wish ends with its call: what was clicked on in one does not go on by itself in the next', async () => {
  await join();
  const letGo = holdBack(navigator.mediaDevices, 'enumerateDevices');
  injector.get('settings.model').trigger('change');
  click('camera');
  expect(lookOf('camera')).toBe('opening');
  hangUp();
  expect([isLive('camera'), isLive('microphone')]).toEqual([false, false]);

  await join();
  // Lets the lookups of both calls through while the second one is running. The microphone coming
  // on shows that the answer has arrived.
  letGo();
  await eventually(() => lookOf('microphone')).toBe('on');
  expect([lookOf('camera'), isLive('camera')]).toEqual(['off', false]);
});

test('a chosen microphone that drops out is used again when it is back; a camera that nobody has chosen is not', async () => {
  const all = await navigator.mediaDevices.enumerateDevices();
  // The last of each kind is the one left out of the list at times, so the browser must offer at
  // least two microphones and two cameras for another to remain.
  const lastOf = (wanted: string) => all.findLast(({ kind }) => kind === wanted) as MediaDeviceInfo;
  const [chosen, newCamera] = [lastOf('audioinput'), lastOf('videoinput')];
  const listing = vi.spyOn(navigator.mediaDevices, 'enumerateDevices');
  listing.mockResolvedValue(all.filter((device) => device !== newCamera));
  injector.get('settings.model').media.set({ audioInputId: chosen.deviceId });
  await join();
  const used = (wanted: string) => tracks.findLast(({ kind, readyState }) => kind === wanted && readyState === 'live');
  const microphone = () => used('audio')?.getSettings().deviceId;
  await eventually(microphone).toBe(chosen.deviceId);
  click('camera');
  await eventually(() => lookOf('camera')).toBe('on');
  const camera = used('video');

  listing.mockResolvedValue(all.filter((device) => device !== newCamera && device !== chosen));
  // The event is dispatched by hand, because stopping a track from code fires no `ended`.
  used('audio')?.dispatchEvent(new Event('ended'));
  await eventually(() => [lookOf('microphone'), microphone() === chosen.deviceId]).toEqual(['on', false]);
  listing.mockResolvedValue(all);
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  await eventually(microphone).toBe(chosen.deviceId);
  await eventually(() => lookOf('microphone')).toBe('on');
  // The same track object, not just the same device: the camera was not reopened, although the
  // complete list now offers another one.
  expect(used('video')).toBe(camera);
});

test.each([
  ['goes on when it is back', () => {}, 'on'],
  ['stays off when the user has been muted since', muteAll, 'off'],
  ['stays off when the user has switched it off since', () => click('microphone'), 'off'],
])('the only microphone, unplugged during a call, %s', async (_case, meanwhile, expected) => {
  const all = await navigator.mediaDevices.enumerateDevices();
  const listing = vi.spyOn(navigator.mediaDevices, 'enumerateDevices').mockResolvedValue(all);
  await join();
  await eventually(() => lookOf('microphone')).toBe('on');

  const notice = page.getByText('No microphone is connected');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  listing.mockResolvedValue(all.filter(({ kind }) => kind !== 'audioinput'));
  tracks.findLast(({ kind }) => kind === 'audio')?.dispatchEvent(new Event('ended'));
  await expect.element(notice).toBeVisible();
  // 15 seconds exceed the 10 that a notice with a closing time is shown, so only one that waits
  // for the device is still there. The timers are faked before the loss so that such a closing
  // time would run on this clock.
  vi.advanceTimersByTime(15_000);
  vi.useRealTimers();
  await new Promise((settled) => setTimeout(settled, 500));
  await expect.element(notice).toBeVisible();
  // `giveUp` does not close a lost device that is still wanted. It stays at `opening`, which is
  // what lets `takeChosenBack` look for any microphone.
  expect([lookOf('microphone'), isLive('microphone')]).toEqual(['opening', false]);
  meanwhile();
  listing.mockResolvedValue(all);
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  await eventually(() => lookOf('microphone')).toBe(expected);
  // An expected `off` holds even before the device is back, so time has to pass in which it could
  // wrongly come on.
  await new Promise((settled) => setTimeout(settled, 200));
  expectTruth('afterwards');
  expect(lookOf('microphone')).toBe(expected);
  await expect.element(notice).not.toBeInTheDocument();
});

test('an answered call waits for no device list: the microphone follows it, or the user learns why it does not', async () => {
  let letGo = holdBack(navigator.mediaDevices, 'enumerateDevices');
  await join();
  expect(lookOf('microphone')).toBe('opening');
  letGo();
  await eventually(() => lookOf('microphone')).toBe('on');
  hangUp();

  letGo = holdBack(navigator.mediaDevices, 'enumerateDevices');
  // The gate fails before the call is joined, so lookups are refused from the start. An error
  // without one of the known names leads to the general text.
  letGo(new Error('The devices cannot be listed'));
  await join();
  await expect
    .element(page.getByText('The microphone could not be turned on. The call goes on without it.'))
    .toBeVisible();
  expect([callManager.isCalling, lookOf('microphone')]).toEqual([true, 'off']);
});

test('a camera whose background cannot be loaded says so, and is offered without it', async () => {
  const { media } = injector.get('settings.model');
  media.set({ effect: { type: EffectType.ChromaKey, background: 'gone', uploaded: true } });
  await join();
  click('camera');
  const offer = page.getByRole('button', { name: 'Turn on without a background' });
  await expect.element(offer).toBeVisible();
  expect([lookOf('camera'), isLive('camera')]).toEqual(['off', false]);
  // Taking the offer remembers this effect as forgone and sets the camera's flag, so
  // `chooseCamera` goes on with `Noop` in its place.
  await offer.click();
  await eventually(() => lookOf('camera')).toBe('on');
  expectTruth('without the background');
  expect(offer.query()).toBeNull();
  // What was chosen stays chosen.
  expect(media.effect.type).toBe(EffectType.ChromaKey);
});
