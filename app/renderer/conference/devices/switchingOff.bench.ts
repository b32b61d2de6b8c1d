/*
 * Measures how long a click on the microphone or camera tool takes to switch that device off,
 * until the state says so and no captured track is live. The setup joins a tools bar and the
 * user's own media through one state, with capture replaced by generated tracks. Each round
 * switches the device on, may leave a device listing pending, times the second click and then
 * restores the provider. The medians are set against the length of a frame.
 */
import { type Figure, median } from '../../../shared/Figure';
import { ConferenceStateModel, VeskoSDK, VeskoSDKOptions } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { injector } from '../../core/injector';
import { recordCalls } from '../../testing/recordCalls';
import { toolsCall } from '../testing/toolsCall';
import { ConferenceHeaderView } from '../tools';
import { plugInDevices } from '../tools/devices.fixture';
import { OwnMedia } from './OwnMedia';

const ROUNDS = 100;
/**
 * About 16.7 ms, the length of one frame at 60 frames a second.
 */
const FRAME_MS = 1000 / 60;

type Device = 'microphone' | 'camera';

/** A tone and a blank picture: the machine need not have devices. */
function captureSamples(): MediaStreamTrack[] {
  const tracks: MediaStreamTrack[] = [];
  const sound = new AudioContext().createMediaStreamDestination().stream;
  const canvas = document.createElement('canvas');
  canvas.getContext('2d');
  // Each capture gets a track of its own: the sound is cloned, so stopping one track leaves the
  // source usable for the next round. Tracks are never removed from the list, so a round also
  // waits for those of earlier rounds.
  navigator.mediaDevices.getUserMedia = async (wish) => {
    const [track] = wish?.video ? canvas.captureStream().getVideoTracks() : sound.clone().getAudioTracks();
    if (!track) throw new Error('There is no sample to capture');
    tracks.push(track);
    return new MediaStream([track]);
  };
  return tracks;
}

async function openCall() {
  const { model, conference } = toolsCall();
  const state = new ConferenceStateModel({ confId: 'call', fullScreen: true, screenSharingParticipants: [] });
  const { signal } = new AbortController();
  const media = new OwnMedia({ state, signal, onChange() {} });
  // Without this link a click would change the state alone, and the media would not be told.
  state.on('change:microphone change:camera', () => media.update());
  media.publish({ setMediaStream() {} } as unknown as Parameters<typeof media.publish>[0]);
  const bar = new ConferenceHeaderView({ model, state, conference });
  bar.$el.appendTo('#page');
  await bar.render().renderTools();
  return { state, media, toolOf: (device: Device) => bar.$(`.js-tools-${device}`)[0] as HTMLElement };
}

const nextTurn = () => new Promise((resolve) => setTimeout(resolve));

/** From the click to the end of everything that was captured, and the tool that shows it. */
export default async function measureSwitchingOff(): Promise<Figure[]> {
  recordCalls({ onClose() {} });
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  plugInDevices();
  await VeskoSDK.initialize(new VeskoSDKOptions());
  const tracks = captureSamples();
  const { state, media, toolOf } = await openCall();

  async function timeMs(device: Device, isListing: boolean): Promise<number> {
    const provider = injector.get('device.provider');
    const { getAudioInput, getVideoInput } = provider;
    toolOf(device).click();
    // The tool toggles, so the timed click switches off only once the device is really on.
    while (state.getDeviceUse(device) !== 'on') await nextTurn();
    if (isListing) {
      // Promises that never settle keep the listing unfinished for the whole timed part.
      Object.assign(provider, {
        getAudioInput: () => new Promise(() => {}),
        getVideoInput: () => new Promise(() => {}),
      });
      media.handleSettingsChange();
    }
    const start = performance.now();
    toolOf(device).click();
    while (state.getDeviceUse(device) !== 'off' || tracks.some(({ readyState }) => readyState === 'live'))
      await nextTurn();
    const passedMs = performance.now() - start;
    // The real functions go back first, so that this settings change lists devices with them again
    // and the next round starts from a normal provider.
    Object.assign(provider, { getAudioInput, getVideoInput });
    media.handleSettingsChange();
    return passedMs;
  }

  const figures: Figure[] = [];
  for (const [device, isListing] of [
    ['microphone', false],
    ['microphone', true],
    ['camera', false],
    ['camera', true],
  ] as const) {
    const times: number[] = [];
    // One round after another, since they share the state, the tracks and the provider.
    for (let round = 0; round < ROUNDS; round++) times.push(await timeMs(device, isListing));
    const moment = isListing ? ', while the devices are listed' : '';
    const name = `From the click to the end of the ${device}${moment}, against a frame`;
    figures.push({ name, value: median(times), unit: 'ms', against: FRAME_MS, limit: 1 });
  }
  return figures;
}
