import { afterEach, expect, test, vi } from 'vitest';
import { log } from '../logging';
import { SoundManager } from './soundManager';

const NAMES = ['notification', 'startCall', 'finishCall', 'ringtone'];

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** A manager on real audio elements, which play slowly enough to be caught at it. */
function openSounds(path?: string) {
  const elements: HTMLAudioElement[] = [];
  vi.stubGlobal(
    'Audio',
    class extends Audio {
      constructor() {
        super();
        elements.push(this);
      }
    },
  );
  const sounds = new SoundManager();
  sounds.init(log, path);
  const loaded = elements.map(
    (audio) => new Promise((resolve) => audio.addEventListener('canplaythrough', resolve, { once: true })),
  );
  for (const audio of elements) audio.defaultPlaybackRate = 0.1;
  const playing = () => NAMES.filter((_name, index) => !elements[index]?.paused);
  return { sounds, elements, ringtone: elements[3] as HTMLAudioElement, loaded: Promise.all(loaded), playing };
}

test.each([
  ['is heard as soon as it can be', false, ['ringtone']],
  ['stays silent when it has ended by then', true, []],
])('a ring that begins before the sounds have loaded %s', async (_case, hasEnded, heard) => {
  const { sounds, loaded, playing } = openSounds('/assets/sounds/');
  sounds.startRingtone();
  if (hasEnded) sounds.stopRingtone();
  expect(playing()).toEqual([]);
  await loaded;
  expect(playing()).toEqual(heard);
  sounds.stopRingtone();
});

test('the ringtone starts once, and anew after a stop; a stop without it silences the rest', async () => {
  const { sounds, ringtone, loaded, playing } = openSounds('/assets/sounds/');
  await loaded;

  sounds.startRingtone();
  ringtone.currentTime = 1;
  sounds.startRingtone();
  expect(ringtone.currentTime).toBe(1);

  sounds.notification();
  sounds.startStartCall();
  sounds.startFinishCall();
  sounds.stopRingtone();
  expect(playing()).toEqual(['notification', 'startCall', 'finishCall']);
  sounds.stopRingtone();
  expect(playing()).toEqual([]);

  sounds.startRingtone();
  expect([playing(), ringtone.currentTime]).toEqual([['ringtone'], 0]);
  sounds.stopRingtone();
});

test('a ringtone that plays without having been started stops at the end of its round', async () => {
  const { ringtone, loaded, playing } = openSounds('/assets/sounds/');
  const debug = vi.spyOn(log, 'debug');
  await loaded;
  ringtone.currentTime = ringtone.duration - 0.01;
  await new Promise((resolve) => ringtone.addEventListener('seeked', resolve));
  ringtone.play().catch(() => {});
  await expect.poll(playing).toEqual([]);
  expect(debug).toHaveBeenCalledWith('Fallback "ringtone" sound stopping');
});

test('sounds that are missing in every format stay silent and fail nobody', async () => {
  const { sounds, elements, ringtone } = openSounds('/nowhere/');
  await expect.poll(() => elements.every((audio) => audio.currentSrc.endsWith('.aac'))).toBe(true);
  sounds.notification();
  sounds.startRingtone();
  expect(ringtone.paused).toBe(true);
  sounds.stopRingtone();
});
