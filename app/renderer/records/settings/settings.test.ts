/*
 * Runs the settings as the page does, from what is stored to what the document, the host and the
 * picture database show. Each test begins with an empty picture database and calls `start`, often
 * twice, so that the second call plays a later run of the page. Bad stored values, the theme
 * shared with the host, uploads and the permission watch are covered in turn.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Theme } from '../../../shared/records';
import { APP_EVENTS, channel } from '../../core/bus';
import { DeviceTypeProvider } from '../../core/device';
import { injector } from '../../core/injector';
import { stageEachTest } from '../../testing';
import { BackgroundType, type PermissionSource, ResourcesModel, settingsServices, startSettings } from '.';
import { PICTURE_DATABASE } from './pictureStore';

const stage = stageEachTest();
const root = document.documentElement;
const picture = (text: string) => `data:image/png;base64,${btoa(text)}`;
/**
 * The address within the style variable, or undefined when the variable is empty or not set.
 */
const chatPicture = () => /^url\("(.*)"\)$/.exec(root.style.getPropertyValue('--chat-bg-image'))?.[1];
/**
 * What is stored when nothing was chosen. The device ids are missing because null ones are left
 * out.
 */
const DEFAULTS = {
  media: { effect: { type: 'noop' }, RNNoiseSuppression: true },
  gui: {
    theme: { value: 'classic' },
    themeBackground: { type: 'none' },
    backgroundCover: { value: 'settings-list__chat--not-cover' },
    transparency: { value: 1 },
  },
};

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The handler is attached in the same turn as the request is made, so the event cannot be
  // missed. A database left by an earlier test would add its pictures to this one.
  await new Promise((resolve) => Object.assign(indexedDB.deleteDatabase(PICTURE_DATABASE), { onsuccess: resolve }));
});
afterEach(() => {
  // The theme on the document counts as the host's at the next start, so it must not outlast a
  // test.
  delete root.dataset.theme;
  vi.restoreAllMocks();
});

/** As a new run of the page does. */
function start(stored?: unknown) {
  // A string goes in as it is, which lets a test store broken JSON such as a lone brace. Without
  // an argument, what is already stored stays.
  if (stored) localStorage.setItem('ls_settings', typeof stored === 'string' ? stored : JSON.stringify(stored));
  injector.register(settingsServices);
  startSettings();
  return injector.get('settings.model');
}

/**
 * Reads through a fresh model, so the answer comes from the database and not from the memory of
 * the one under test.
 */
async function storedChatPictures(): Promise<[string, unknown][]> {
  const resources = new ResourcesModel();
  await resources.fetch();
  return Object.entries(resources.backgroundTheme.attributes);
}

test.each<unknown>([
  undefined,
  '{',
  [1],
  { gui: null, media: 'x' },
  { gui: { theme: { value: 'pink' }, transparency: { value: 'x' }, backgroundCover: { value: 'a b' } } },
  { gui: { transparency: { value: 7 }, themeBackground: { type: 'default', background: "a'), url('//b.example" } } },
  { media: { effect: { type: 'sparkle' }, audioInputId: 5, RNNoiseSuppression: 'no' } },
  { media: { effect: { type: 'chromakey', background: 'https://b.example/a.jpg', uploaded: false } } },
])('the page starts with the defaults when %j is stored', (stored) => {
  expect(start(stored).toJSON()).toEqual(DEFAULTS);
  expect([root.dataset.theme, chatPicture()]).toEqual(['classic', undefined]);
});

test('a bad value costs no other', () => {
  const { gui, media } = start({
    gui: { theme: { value: 'dark' }, transparency: 7 },
    media: { videoInputId: 'c', effect: 1 },
  });
  // The plain number 7 is no valid transparency and falls back to the default, while the theme and
  // the camera beside it are kept.
  expect([gui.theme, gui.transparency, media.videoInputId]).toEqual([{ value: 'dark' }, { value: 1 }, 'c']);
});

test.each([
  [undefined, 'dark'],
  [{ media: { videoInputId: 'camera' } }, 'dark'],
  [{ gui: { theme: { value: 'classic' } } }, 'classic'],
])('with %j stored and a dark host, page and host are %s, also after a save', (stored, theme) => {
  // Stands for what the bridge does before the page starts.
  root.dataset.theme = Theme.Dark;
  start(stored).save();
  // The host is told twice, at the start and after the save, which with the document makes three
  // equal values. In the last case the stored theme wins over the dark host.
  expect([root.dataset.theme, ...stage.host.sentOn('set-initial-theme').flat()]).toEqual([theme, theme, theme]);
});

test('every save replaces the parts and gives page, title bar and host the theme; default devices are not stored', () => {
  const settings = start();
  // These two are set to show that they do not reach the storage, since only the two parts are
  // written.
  settings.set({ visibility: true, 'visibility:media': true });
  settings.media.set({ audioInputId: 'default', audioOutputId: '', videoInputId: 'camera' });
  settings.gui.theme = { value: Theme.Dark };
  const events: string[] = [];
  // Listening begins after the changes above, so only the events of the two saves are counted.
  settings.on('all', (name) => name.startsWith('change') && events.push(name));
  settings.save();
  settings.save();

  // The second save changes no value, yet both parts are new objects again and the same three
  // events follow.
  expect(events).toEqual(['change:media', 'change:gui', 'change', 'change:media', 'change:gui', 'change']);
  expect(settings.stored()).toEqual({
    media: { ...DEFAULTS.media, videoInputId: 'camera' },
    gui: { ...DEFAULTS.gui, theme: { value: 'dark' } },
  });
  // The title bar is drawn once at the start and once for each save. The default microphone was
  // not stored and so comes back as null.
  expect([settings.media.audioInputId, root.dataset.theme, stage.host.titleBar.renderings]).toEqual([null, 'dark', 3]);
  expect(stage.host.sentOn('set-initial-theme').flat()).toEqual(['classic', 'dark', 'dark']);
});

test('noise suppression is off on macOS on arm64, also when it was stored as on', () => {
  // Has to be set before the start, because the defaults ask the provider as soon as the media
  // settings are made.
  injector.set('device.type.provider', new DeviceTypeProvider({ platform: 'darwin', arch: 'arm64' }));
  expect(start().media.RNNoiseSuppression).toBe(false);
  // The second start finds suppression stored as on and corrects the stored value itself, leaving
  // the rest as it was.
  expect(start(DEFAULTS).stored()).toEqual({ ...DEFAULTS, media: { ...DEFAULTS.media, RNNoiseSuppression: false } });
});

test('an uploaded picture is shown after a new start, and given back when it goes', async () => {
  const { gui, media } = start();
  // Both saves run at once on the same resources, which put the writes one after the other.
  await Promise.all([
    gui.saveBackgrounds({ b: picture('B'), a: picture('A') }),
    media.saveBackgrounds({ c: picture('C') }),
  ]);

  const settings = start({ gui: { themeBackground: { type: 'loaded', background: 'a' } } });
  // The pictures are read from the database after the start, so the address appears only later.
  await expect.poll(chatPicture).toMatch(/^blob:/);
  const address = chatPicture() ?? '';
  expect(await (await fetch(address)).text()).toBe('A');
  // The order of uploading, not of the alphabet.
  expect(settings.gui.loadedBackgrounds().map(({ background }) => background)).toEqual(['b', 'a']);
  // Skips the two plain effects and the three shipped backgrounds.
  expect(settings.media.effects().slice(5)).toEqual([{ type: 'chromakey', background: 'c', uploaded: true }]);
  expect(settings.media.backgroundSource('c')).toBe(picture('C'));

  // Every plain object inherits a property of this name. It must not be taken for an uploaded
  // picture.
  settings.gui.themeBackground = { type: BackgroundType.Loaded, background: 'constructor' };
  settings.save();
  expect([chatPicture(), settings.gui.themeBackground.background]).toEqual([undefined, 'constructor']);
  // An object address that has been given back can no longer be loaded.
  await expect(fetch(address)).rejects.toThrow();
});

test('only changed pictures are written, and a save before they were read erases none', async () => {
  await start().gui.saveBackgrounds({ a: picture('A'), b: picture('B') });
  // Spied on only now, so the two pictures saved above are not counted.
  const add = vi.spyOn(IDBObjectStore.prototype, 'add');
  const { gui } = start();
  // Called right after the start, when the stored pictures need not be in memory yet. The save
  // waits for the reading, which adds A and B to the map before anything is compared.
  await gui.saveBackgrounds({ c: picture('C') });
  const { b, ...others } = gui.listBackgrounds();
  // Leaves out B, which takes a deletion and no addition.
  await gui.saveBackgrounds(others);

  expect(await storedChatPictures()).toEqual([
    ['a', picture('A')],
    ['c', picture('C')],
  ]);
  // The one addition is C: A was stored already and is not written again.
  expect(add).toHaveBeenCalledOnce();
});

test('a write that fails is reported, and what was stored stays', async () => {
  const { gui } = start();
  await gui.saveBackgrounds({ a: picture('A') });
  // Throws inside the transaction, as a full disk quota would.
  vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await expect(gui.saveBackgrounds({ b: picture('B') })).rejects.toThrow('full');
  // Memory and database are compared with the same list: the failed picture is gone from both, and
  // the earlier one is in both.
  expect([Object.entries(gui.listBackgrounds()), await storedChatPictures()]).toEqual(
    Array(2).fill([['a', picture('A')]]),
  );
});

test('the permission watch begins when the devices are first used, and does not load them', async () => {
  const camera: { state: string; onchange: (() => void) | null } = { state: 'prompt', onchange: null };
  // The microphone has no `onchange` at all, unlike the camera, whose handler is merely null. That
  // difference decides which of the two is marked as not supported.
  const provider: PermissionSource = { requestPermissions: async () => ({ camera, microphone: { state: 'granted' } }) };
  const makeProvider = vi.fn(() => provider);
  injector.set('device.provider' as never, makeProvider as never);
  start();
  expect(makeProvider).not.toHaveBeenCalled();

  injector.get('device.provider' as never);
  // The permissions are asked for asynchronously, so the flag is not there in the same turn.
  await expect.poll(() => provider.isMicrophonePermissionOnChangeEventNotSupported).toBe(true);
  const changed = vi.fn();
  channel('app-channel').on(APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED, changed);
  camera.state = 'denied';
  // Calls the handler that the watch has put there, as the browser would after a change.
  camera.onchange?.();
  expect([changed.mock.calls, provider.isCameraPermissionOnChangeEventNotSupported]).toEqual([[['denied']], false]);
});
