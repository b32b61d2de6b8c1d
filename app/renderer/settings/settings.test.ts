/*
 * Drives the settings dialog in a real browser and compares what is on screen with the settings
 * model and the stored JSON. beforeEach wraps getUserMedia so that the tracks it hands out are
 * collected in `tracks`, from which live() tells which devices are still on. The helpers open the
 * dialog, make the camera fail, feed a picture to the file input or swap the list of sections.
 * What they change globally is put back when the test finishes, and dialogs from open() are
 * removed with the stage.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { VeskoSDK, VeskoSDKOptions } from '../call-engine';
import { BaseView } from '../components/view';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { attention } from '../core/attention';
import { injector } from '../core/injector';
import { localStorageManager } from '../core/storage';
import { BackgroundType, CHAT_BACKGROUNDS, CHAT_PATTERN, EffectType } from '../records/settings';
import { closeAlert, hearDialogs, stageEachTest } from '../testing';
import { SettingsMainView, type SettingsOptions } from './SettingsMainView';
import { SETTINGS_SECTION_TYPE, SETTINGS_SECTIONS } from './sections';

const stage = stageEachTest();
const tracks: MediaStreamTrack[] = [];

beforeEach(async () => {
  await VeskoSDK.initialize(new VeskoSDKOptions());
  await injector.get('resources.model').fetch();
  // Empties the stored chat backgrounds, so that the picture numbers in the tests below start from
  // the same count.
  await settings().gui.saveBackgrounds({});
  tracks.length = 0;
  const { mediaDevices } = navigator;
  // Taken before the spy is set, or the wrapper would call itself; bound, because getUserMedia
  // fails without its MediaDevices object.
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  vi.spyOn(mediaDevices, 'getUserMedia').mockImplementation(async (wanted) => {
    const stream = await capture(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  });
  // Also restores the spies that single tests add, such as those on document.hidden and
  // Worker.prototype.
  onTestFinished(() => void vi.restoreAllMocks());
});

const open = (options: SettingsOptions = {}) => {
  const dialog = new SettingsMainView(options).open();
  stage.onClose(() => void dialog.remove());
  return dialog;
};
const settings = () => injector.get('settings.model');
const isOpen = () => document.querySelector('.settings-popup') !== null;
/**
 * A stopped track is 'ended' and drops out. The kinds come in the order in which the tracks were
 * handed out, so a test that compares them sorts first.
 */
const live = () => tracks.filter(({ readyState }) => readyState === 'live').map(({ kind }) => kind);
/**
 * With nothing stored this is undefined, which is how a test sees that no save has happened yet.
 */
const storedMedia = () => JSON.parse(localStorageManager.get('ls_settings') ?? '{}').media;
const video = () => document.querySelector<HTMLVideoElement>('.settings-list__video');
const button = (name: string) => page.getByRole('button', { name, exact: true });

async function seeDevices() {
  // videoWidth is 0 until the stream delivers its dimensions, and the meter stays at 0 without
  // sound. Both above 0 means that the devices are really at work.
  await expect.poll(() => video()?.videoWidth).toBeGreaterThan(0);
  await expect.poll(() => document.querySelector('meter')?.value).toBeGreaterThan(0);
}

function occupyCamera(): () => void {
  const { mediaDevices } = navigator;
  // The wrapper from beforeEach goes on serving requests for sound alone, so their tracks are
  // still collected. The function returned at the end puts it back in full.
  const capture = vi.mocked(mediaDevices.getUserMedia).getMockImplementation() as MediaDevices['getUserMedia'];
  vi.mocked(mediaDevices.getUserMedia).mockImplementation(async (wanted) => {
    // Browsers report a device held by another program in this way. A request for camera and
    // microphone together fails as a whole.
    if (wanted?.video) throw new DOMException('busy', 'NotReadableError');
    return capture(wanted);
  });
  return () => void vi.mocked(mediaDevices.getUserMedia).mockImplementation(capture);
}

function drawPicture(): Promise<Blob> {
  // Even an undrawn canvas is encoded as a proper PNG, so no picture file is needed.
  const canvas = Object.assign(document.createElement('canvas'), { width: 64, height: 36 });
  return new Promise((resolve) => canvas.toBlob((blob) => resolve(blob as Blob)));
}

const pictureInput = () => document.querySelector('#newImage') as HTMLInputElement;

function choosePicture(content: BlobPart, input = pictureInput()): void {
  // A file input accepts only a FileList, which a DataTransfer can build. Assigning it fires no
  // event, so the change is dispatched by hand. The file is labelled as PNG whatever it holds,
  // which lets a test offer one that is no picture.
  const files = new DataTransfer();
  files.items.add(new File([content], 'a.png', { type: 'image/png' }));
  input.files = files.files;
  input.dispatchEvent(new Event('change', { bubbles: true }));
}

/** Beside the media section alone: the others have tests of their own. */
function putBeforeMedia() {
  const save = vi.fn();
  class Other extends BaseView<undefined> {
    save = save;
  }
  const media = SETTINGS_SECTIONS.filter(({ type }) => type === 'media');
  const other = {
    type: SETTINGS_SECTION_TYPE.INTERFACE,
    title: 'settings-interface',
    description: 'cancel',
    View: Other,
  };
  // The array is changed in place, because the dialog reads this same exported one. splice returns
  // the former entries, and these go back when the test finishes.
  const all = SETTINGS_SECTIONS.splice(0, SETTINGS_SECTIONS.length, other, ...media);
  onTestFinished(() => void SETTINGS_SECTIONS.splice(0, SETTINGS_SECTIONS.length, ...all));
  return save;
}

test('shows camera and microphone at work, and saves what is in use', async () => {
  const onSubmit = vi.fn();
  open({ isSingleSetting: true, active: 'media', onSubmit });
  await seeDevices();
  await page.getByText('Noise suppression', { exact: true }).click();
  // The switch has been turned, but nothing is stored before the button is pressed.
  expect(storedMedia()).toBeUndefined();

  await button('Join the call').click();
  expect(onSubmit).toHaveBeenCalledOnce();
  // No device was picked by hand, yet its id is stored, since it was the one in use.
  expect(storedMedia()).toMatchObject({ videoInputId: expect.any(String), RNNoiseSuppression: false });
  expect(isOpen()).toBe(false);
  await expect.poll(live).toEqual([]);
});

test('the settings make way for a chat that the user asks for, but not with what they have changed', async () => {
  open({ active: 'media' });
  await seeDevices();
  attention.uncover();
  expect(isOpen()).toBe(false);

  open({ active: 'media' });
  await seeDevices();
  // The one difference from the first dialog: an unsaved change, which now keeps the settings
  // open.
  await page.getByText('Noise suppression', { exact: true }).click();
  attention.uncover();
  expect(isOpen()).toBe(true);
});

test.each<[string, () => unknown]>([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['Enter', () => userEvent.keyboard('{Enter}')],
  ['Cancel', () => button('Cancel').click()],
  ['a logout', () => loginUserManager.clear()],
])('%s right after opening leaves no device on', async (_, close) => {
  open({ active: 'media' });
  // Waits until a device has been asked for, not until it is there, so that the dialog closes in
  // between.
  await expect.poll(() => vi.mocked(navigator.mediaDevices.getUserMedia).mock.calls.length).toBeGreaterThan(0);
  // Without this, Enter could press whichever control has the focus.
  (document.activeElement as HTMLElement | null)?.blur();
  await close();
  expect(isOpen()).toBe(false);
  expect(appStateManager.getCurrentContainer()).toBe(false);
  // These are the promises that getUserMedia returned. Until they settle, live() may be empty
  // merely because no stream has come yet, and the last check would prove nothing.
  const answers = vi.mocked(navigator.mediaDevices.getUserMedia).mock.results.map(({ value }) => value);
  await Promise.allSettled(answers);
  await expect.poll(live).toEqual([]);
});

test('no device is on in a hidden window, and both come back with it', async () => {
  const hide = (isHidden: boolean) => {
    // document.hidden cannot be assigned, so its getter is replaced, and the event that a browser
    // would send is dispatched by hand.
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  open({ active: 'media' });
  await seeDevices();
  const inUse = live().sort();
  expect(inUse).toEqual(['audio', 'video']);
  await button('Test the sound').click();
  await expect.element(button('Stop the test sound')).toBeVisible();
  // The user may be reading in another window, with this one in sight.
  window.dispatchEvent(new Event('blur'));
  expect(live()).toHaveLength(2);
  hide(true);
  // Checked without polling: the tracks must have stopped by the time the event has been handled.
  expect(live()).toEqual([]);
  // The test sound has ended too, as its button offers to start it again.
  await expect.element(button('Test the sound')).toBeVisible();
  hide(false);
  await expect.poll(() => live().sort()).toEqual(inUse);
});

test('a camera is off with the dialog, also while its background loads and never comes', async () => {
  settings().media.effect = { type: EffectType.Bokeh };
  // The message never reaches the worker, so the effect stays in loading for the whole test.
  const load = vi.spyOn(Worker.prototype, 'postMessage').mockReturnValue();
  const dialog = open({ active: 'media' });
  await expect.poll(() => load.mock.calls.length).toBe(1);
  expect(live()).toContain('video');
  dialog.remove();
  // Again without polling: remove() itself has to switch the camera off.
  expect(live()).toEqual([]);
});

test('a busy camera is reported, holds the full dialog open, and is forgotten when the camera works', async () => {
  const freeCamera = occupyCamera();
  open({ active: 'media' });
  const alert = page.getByText('It looks like the camera is already in use');
  await expect.element(alert).toBeVisible();
  await button('Save').click();
  expect(isOpen()).toBe(true);

  freeCamera();
  await page.getByRole('combobox', { name: 'Camera:' }).click();
  await page.getByRole('option', { name: 'fake_device_0' }).click();
  // The element must still be there with its text emptied; a missing one would give undefined and
  // fail.
  await expect.poll(() => document.querySelector('.settings-list__error-message')?.textContent).toBe('');
  await button('Save').click();
  expect(isOpen()).toBe(false);
});

test('without a device there is a note with one button, until one is plugged in', async () => {
  const devices = vi.spyOn(navigator.mediaDevices, 'enumerateDevices').mockResolvedValue([]);
  open({ active: 'media', isSingleSetting: true });
  await expect.element(button('Close')).toBeVisible();
  await expect.element(button('Save')).not.toBeInTheDocument();
  // The height tells the two layouts apart: below 240 pixels for the note, above 400 for the full
  // form.
  const height = () => document.querySelector('.settings-popup')?.clientHeight;
  expect(height()).toBeLessThan(240);

  // The real listing has to be back before the event, since the event is what makes the dialog
  // look again.
  devices.mockRestore();
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  await expect.element(button('Save')).toBeVisible();
  await expect.element(button('Cancel')).toBeVisible();
  expect(height()).toBeGreaterThan(400);
});

test('a saved microphone that is gone for a moment stays saved, unless the user picks another', async () => {
  // An id that matches none of the devices present.
  injector.get('settings.model').media.set({ audioInputId: 'headset' });
  // The first round saves without touching the microphone, and the second starts from the
  // 'headset' kept by the first and picks another. The comparison below is therefore expected to
  // be true, then false.
  for (const isPicking of [false, true]) {
    open({ active: 'media', isSingleSetting: true });
    await seeDevices();
    if (isPicking) {
      await page.getByRole('combobox', { name: 'Microphone' }).click();
      await page.getByRole('option', { name: 'Fake Audio Input 1' }).click();
    }
    await button('Save').click();
    expect(storedMedia().audioInputId === 'headset').toBe(!isPicking);
  }
});

test('a background that was chosen stays when the devices change', async () => {
  occupyCamera();
  open({ active: 'media', isSingleSetting: true });
  await button('Picture 1').click();
  const listing = vi.spyOn(navigator.mediaDevices, 'enumerateDevices');
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  // The chosen picture is pressed before the event as well. Waiting for a listing to settle, and
  // then for one turn of the timer, gives the dialog time to react, so that the check does not
  // pass too early.
  await expect.poll(() => listing.mock.settledResults.length).toBeGreaterThan(0);
  await new Promise((resolve) => setTimeout(resolve));
  await expect.element(button('Picture 1')).toHaveAttribute('aria-pressed', 'true');
});

test('only the section on screen is saved, and guests see only theirs', async () => {
  const saveOther = putBeforeMedia();
  open({ active: 'interface' });
  await page.getByText('Sound and video').click();
  await button('Save').click();
  // The interface section was opened first but left before Save, so its save() has not run, while
  // the media section was saved and the dialog closed.
  expect([saveOther.mock.calls.length, isOpen()]).toEqual([0, false]);

  loginUserManager.setUser({ _id: 'guest', type: 4 });
  // The section put before media has no isForGuests, so it is filtered out here and the dialog
  // shows media, although interface was asked for.
  open({ active: 'interface' });
  expect(document.querySelector('.settings-popup__title')?.textContent).toBe('Sound and video');
  expect(document.querySelector('.settings-menu-list')?.textContent).not.toMatch(/Profile|Privacy|System/);
});

const preview = () => document.querySelector<HTMLElement>('.settings-list__chat');
/**
 * An unset custom property reads as '', which is how the tests recognise a preview without a
 * picture.
 */
const previewPicture = () => preview()?.style.getPropertyValue('--chat-bg-image');
/** Theme, picture, transparency and layout, as the controls show them. */
const choices = () => [
  ...[...document.querySelectorAll('[aria-pressed="true"]')].map((tile) => tile.ariaLabel ?? tile.textContent?.trim()),
  document.querySelector('.slider-range__value')?.textContent,
  document.querySelector(':checked')?.parentElement?.textContent?.trim(),
];

test('the interface section opens with what is saved, and drops what is not', async () => {
  open({ active: 'interface' });
  expect(choices()).toEqual(['Classic', 'No background', '100%', 'Tile the background']);
  await button('Cancel').click();

  const { gui } = settings();
  // 0.29 * 100 is 28.999999999999996 in floating point, so cutting off the decimals would show 28%
  // where 29% is expected.
  gui.set({ transparency: { value: 0.29 }, themeBackground: { type: BackgroundType.Loaded, background: 'b' } });
  // Two pictures are built in here, so the stored 'a' becomes Picture 3 and 'b', the chosen one,
  // Picture 4.
  await gui.saveBackgrounds({ a: 'data:image/png;base64,QQ==', b: 'data:image/png;base64,Qg==' });
  open({ active: 'interface' });
  const saved = ['Classic', 'Picture 4', '29%', 'Tile the background'];
  // Polled, because the stored pictures are read asynchronously and may come after the first
  // drawing.
  await expect.poll(choices).toEqual(saved);
  expect(previewPicture()).toMatch(/^url\("blob:/);

  await button('Delete picture 4').click();
  await page.getByText('Dark').click();
  expect(choices().slice(0, 2)).toEqual(['Dark', 'No background']);
  expect([previewPicture(), preview()?.dataset.theme]).toEqual(['', 'dark']);
  // Going to another section and back draws this one anew from what is saved, so neither the
  // deletion nor the dark theme survives.
  await page.getByText('Sound and video').click();
  await page.getByText('Interface').click();
  await expect.poll(choices).toEqual(saved);
  expect(settings().gui.theme.value).toBe('classic');
});

test('a chat is plain unless the user chooses the pattern, which takes the colour of the theme', async () => {
  open({ active: 'interface' });
  // The pattern is a mask on a pseudo-element, which no selector can fetch; only its computed
  // style can be read.
  const pattern = () => getComputedStyle(preview() as Element, '::before').maskImage;
  expect(pattern()).toBe('none');
  await button('Pattern').click();
  expect([pattern(), previewPicture()]).toEqual([expect.stringContaining(CHAT_PATTERN), '']);
  await button('Picture 1').click();
  expect([pattern(), previewPicture()]).toEqual(['none', expect.stringContaining('option_1')]);
});

test('Save waits for a chat background that is still being read', async () => {
  const dialog = open({ active: 'interface' });
  choosePicture(await drawPicture());
  // Neither call is awaited, so both arrive while the picture is still being read. The second must
  // not upset the first.
  void dialog.handleSubmit();
  void dialog.handleSubmit();
  await expect.poll(isOpen).toBe(false);
  expect(settings().gui.backgroundTheme()).toMatch(/^data:image\/png/);
});

test('a picture counts also when the stored ones come while the user is choosing it', async () => {
  await settings().gui.saveBackgrounds({ a: 'data:image/png;base64,QQ==' });
  open({ active: 'interface' });
  // Held from before the stored picture appears, as an open file chooser would hold it. When
  // Picture 3 is there the section has been redrawn, and the change still comes from this earlier
  // element.
  const input = pictureInput();
  await expect.element(button('Picture 3')).toBeVisible();
  choosePicture(await drawPicture(), input);
  await expect.element(button('Picture 4')).toHaveAttribute('aria-pressed', 'true');
});

test('a chat background that cannot be stored leaves the earlier one', async () => {
  // Saved first, so that there is a stored choice to return to when the new picture fails.
  settings().gui.themeBackground = { type: BackgroundType.Default, background: CHAT_BACKGROUNDS[0] };
  settings().save();
  // The pictures are kept in IndexedDB, and this is the error of a full store.
  vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  const alert = vi.fn();
  hearDialogs(alert);
  open({ active: 'interface' });
  choosePicture(await drawPicture());
  // The picture can be chosen and shown all the same; the failure comes only with Save.
  await expect.element(button('Picture 3')).toHaveAttribute('aria-pressed', 'true');
  await button('Save').click();
  await expect.poll(() => alert.mock.calls[0]?.[0].title).toBe('Saving error. Try again later');
  expect(settings().gui.themeBackground.background).toBe(CHAT_BACKGROUNDS[0]);
});

test("a picture of the user's own is kept by Save, and its removal brings back the bare picture", async () => {
  // What is behind a person is not looked for without a camera, which keeps this quick.
  occupyCamera();
  open({ active: 'media', isSingleSetting: true });
  await expect.element(button('Add a picture of your own')).toBeVisible();
  choosePicture('no picture');
  await expect.element(page.getByText('The file could not be loaded')).toBeVisible();
  closeAlert();
  choosePicture(await drawPicture());
  // Unlike the chat backgrounds, the media section has three pictures before the first of the
  // user's own.
  await expect.element(button('Picture 4')).toHaveAttribute('aria-pressed', 'true');
  await button('Save').click();
  const { media } = injector.get('settings.model');
  expect(media.effect).toMatchObject({ type: EffectType.ChromaKey, uploaded: true });
  expect(media.backgroundSource(media.effect.background ?? '')).toMatch(/^data:image\/png/);

  open({ active: 'media', isSingleSetting: true });
  await button('Delete picture 4').click();
  await expect.element(button('No background')).toHaveAttribute('aria-pressed', 'true');
  await button('Save').click();
  // Both have to go: the effect that used the picture, and the picture itself from the list of
  // uploads.
  expect([storedMedia().effect, injector.get('settings.model').media.listBackgrounds()]).toEqual([
    { type: 'noop' },
    {},
  ]);
});
