/*
 * Runs the small pages in a browser, with their own markup, their bridge scripts and a fake host
 * behind these. `open` puts the markup into the document and starts the bridge; a test starts the
 * page after that, because the page looks up both. From there the test plays the host through
 * `emit` and `answer` and the user through clicks and keys, and compares what is shown and what
 * was sent. Mocks and the clock are put back after each test.
 */
import './common/look';
import './call-request/call-request.css';
import './desktop-capture/desktop-capture.css';
import { page, userEvent } from '@vitest/browser/context';
import type { ComponentType } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import * as bridges from '../../bridge/smallPageBridges';
import { createFakePageRuntime } from '../../bridge/testing/FakePageRuntime';
import type { PageRuntime } from '../../runtime/api/page';
import { buildSettings } from '../../shared/buildSettings';
import { Container } from '../../shared/container';
import type { CaptureSourceRecord, MediaAccessStatus, Page } from '../../shared/records';
import { bindTargets } from '../../shared/targets';
import { startBrowserPanelPage } from './browser-panel/startBrowserPanelPage';
import { startCallRequestPage } from './call-request/startCallRequestPage';
import { find } from './common/dom';
import { startDesktopCapturePage } from './desktop-capture/startDesktopCapturePage';
import { renderSmallPage } from './kit';
import { MediaTroubleshootingView } from './media-troubleshooting/MediaTroubleshootingView';
import { SplashView } from './splash/SplashView';

/**
 * The raw text of the pages' HTML, read when this module loads, under keys such as
 * `./splash/splash.html`.
 */
const markup = import.meta.glob<string>('./*/*.html', { query: '?raw', import: 'default', eager: true });

function open(name: Page, startBridge: (runtime: PageRuntime) => void, platform?: string) {
  const source = markup[`./${name.replace('.html', '')}/${name}`] ?? '';
  // Just the body is taken over, so the style sheets have to be imported above. Scripts parsed
  // this way do not run, and each test starts its page itself.
  document.body.replaceWith(new DOMParser().parseFromString(source, 'text/html').body);
  document.documentElement.lang = 'en';
  // A page must not close the window that the tests run in.
  vi.spyOn(window, 'close').mockImplementation(() => {});
  const { host, runtime } = createFakePageRuntime(name, platform);
  // Keys come back in brackets, so a text such as `[app-full-name]` proves that it was asked of
  // the host.
  host.answer('i18n-event-get-translation', (key) => `[${key}]`);
  startBridge(runtime);
  return host;
}

/** With a container of its own: the pages' one keeps the platform that it saw first. */
function render(View: ComponentType): void {
  const container = new Container();
  bindTargets(container, 'renderer');
  const root = renderSmallPage(View, container);
  onTestFinished(() => root.unmount());
}

afterEach(() => {
  vi.restoreAllMocks();
  // A clock left faked would stand still for the next test.
  vi.useRealTimers();
});

test('the splash shows what the host could tell when one of its answers fails', async () => {
  const host = open('splash.html', bridges.startSplashBridge);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  host.answer('ipc-config-get-application-description', () => Promise.reject(new Error('Broken')));
  host.answer('ipc-config-get-application-version', () => '1.11.0');
  render(SplashView);
  const lines = () => [...document.querySelectorAll('h1, p')].map(({ textContent }) => textContent);
  // The failed description leaves its line empty and holds back neither the name nor the version.
  await expect.poll(lines).toEqual(['[app-full-name]', '', '1.11.0']);
});

test("a call request shows the caller as text, keeps the host's texts and passes on the answer", async () => {
  const host = open('call-request.html', bridges.startCallRequestBridge);
  startCallRequestPage();
  // Plays the host, which writes this text itself. The data below have no `callName`, so it has to
  // stay.
  find('#incoming_call_title').textContent = 'Incoming call...';
  host.emit('set-conference-data', {
    confName: '<i>Anna</i>',
    confIsPrivate: true,
    confAvatar: 'data:image/png,broken',
  });

  // Markup in a name has to be shown as typed and not become an element.
  expect(find('.calls-modal__name').textContent).toBe('<i>Anna</i>');
  expect(find('#incoming_call_title').textContent).toBe('Incoming call...');
  expect(find('#participants_title').checkVisibility()).toBe(false);
  // The broken picture fires `error`, which puts the default one in its place. A natural width
  // above zero tells that this one has loaded.
  await expect.poll(() => find<HTMLImageElement>('.calls-modal__avatar').naturalWidth).toBeGreaterThan(0);
  await page.getByRole('button', { name: 'Answer' }).click();
  await page.getByRole('button', { name: 'Decline' }).click();
  expect(host.sent.map(({ channel }) => channel)).toEqual(['conference-answer-voice', 'conference-discard']);
});

test('a call that takes the place of another shows nothing of that one, and no press that was meant for it', async () => {
  const host = open('call-request.html', bridges.startCallRequestBridge);
  startCallRequestPage();
  const shown = () => [find('.calls-modal__name').textContent, find<HTMLImageElement>('.calls-modal__avatar').src];
  host.emit('set-conference-data', { confId: 'first' });
  // The first call brings no picture, so this is the address of the default one.
  const [, noPicture] = shown();
  host.emit('set-conference-data', {
    confId: 'second',
    confName: 'Ben',
    confAvatar: 'data:image/png,ben',
    confIsPrivate: true,
  });
  // Taken from the second call. The third replaces the buttons by a copy, so this one is then out
  // of the document but still bound to 'second'.
  const answer = find('.js-start-audio-call');
  host.emit('set-conference-data', { confId: 'third' });
  // The third call gives neither name nor picture, so those of the second must be gone, and the
  // participants are visible again because it is not private.
  expect([shown(), find('#participants_title').hidden]).toEqual([['', noPicture], false]);

  const { x, y } = find('.js-finish-call').getBoundingClientRect();
  // Just after the change, a point 20 pixels inside the new button must not hit it yet, so that a
  // press aimed at the call before is lost. The click on Decline below comes later and gets
  // through.
  expect(document.elementFromPoint(x + 20, y + 20)?.closest('button')).toBeNull();
  // A click by script reaches the detached button too, and its answer must still name the second
  // call.
  answer.click();
  await page.getByRole('button', { name: 'Decline' }).click();
  // The last argument of an answer is the `confId` of its call.
  expect(host.sent.map(({ channel, args }) => [channel, args.at(-1)])).toEqual([
    ['conference-answer-voice', 'second'],
    ['conference-discard', 'third'],
  ]);
});

test.each([100, 125, 150])('a call request tells who calls at a zoom of %i %%', async (percent) => {
  const [width, height] = [innerWidth, innerHeight];
  // Gives the next tests the old size back, also after a failure.
  onTestFinished(() => page.viewport(width, height));
  // A larger zoom leaves the page fewer pixels: 376 by 310 at 100 percent, but 300 by 248 at 125,
  // rounded down.
  await page.viewport(Math.floor(37_600 / percent), Math.floor(31_000 / percent));
  const host = open('call-request.html', bridges.startCallRequestBridge);
  startCallRequestPage();
  find('#incoming_call_title').textContent = 'Incoming call...';
  host.emit('set-conference-data', { confName: 'Anna', confIsPrivate: true, confAvatar: 'data:image/png,broken' });

  const [name, answer] = [find('.calls-modal__name'), find('.js-start-audio-call').getBoundingClientRect()];
  // Equal heights mean that no part of the name is cut off. The buttons must also end above the
  // window's lower edge.
  expect(name.clientHeight).toBe(name.scrollHeight);
  expect(answer.bottom).toBeLessThan(innerHeight);
});

/**
 * Two screens and a window. The window has an empty `display_id`, and its name holds markup that
 * has to appear as text.
 */
const sources: CaptureSourceRecord[] = [
  { id: 'screen:7:0', name: 'Left', display_id: '7', thumbnailDataUrl: 'data:,left' },
  { id: 'screen:8:0', name: 'Right', display_id: '8', thumbnailDataUrl: 'data:,right' },
  { id: 'window:3:0', name: '<b>Editor</b>', display_id: '', thumbnailDataUrl: 'data:,editor' },
];

async function openPicker(platform: string, listSources = () => sources) {
  const host = open('desktop-capture.html', bridges.startDesktopCaptureBridge, platform);
  // The answers must be there before the page starts, as it asks for the sources at once. The
  // start is awaited, so a test finds the list filled.
  host.answer('capture-sources-get', listSources);
  // Makes 'Right' the primary screen, which is not the first source, so that its place in the list
  // cannot pass for the reason.
  host.answer('primary-display-get', () => ({ id: 8 }));
  await startDesktopCapturePage();
  return host;
}

test('the picker offers the first source, silent where the host removed the sound switch', async () => {
  const host = await openPicker('linux');
  expect(host.sentOn('desktop-capture-ready')).toHaveLength(1);
  // Removed after the start, which is early enough: the page looks for the switch when the share
  // button is pressed, and takes a missing one as no sound.
  find('#checkbox-holder').remove();
  await userEvent.click(find('#share-button'));
  expect(host.sentOn('to-main')).toEqual([
    [{ command: 'start-share', captureId: 'screen:7:0', isSoundEnabled: false }],
  ]);
  expect(window.close).toHaveBeenCalled();
});

test('on Windows the picker marks the primary screen and shares the chosen source with sound', async () => {
  const host = await openPicker('win32');
  expect([...find<HTMLSelectElement>('select').options].map(({ text }) => text)).toEqual([
    'Left',
    'Right ([remote-control-screen-supported-by-remote-control])',
    '<b>Editor</b>',
  ]);
  await page.getByRole('combobox').selectOptions('window:3:0');
  expect(find<HTMLImageElement>('#captureSourcePreview').src).toBe('data:,editor');
  await page.getByRole('switch').click();
  await userEvent.click(find('#share-button'));
  expect(host.sentOn('to-main')).toEqual([[{ command: 'start-share', captureId: 'window:3:0', isSoundEnabled: true }]]);
});

test("Escape closes the picker's open list first, and then cancels", async () => {
  const host = await openPicker('linux');
  // The click opens the list, so the first Escape belongs to it and must not reach the listener on
  // the body. The second finds the list closed and cancels.
  await page.getByRole('combobox').click();
  await userEvent.keyboard('{Escape}');
  expect(host.sentOn('to-main')).toEqual([]);
  await userEvent.keyboard('{Escape}');
  expect(host.sentOn('to-main')).toEqual([[{ command: 'cancel-share' }]]);
});

test('a picker without sources cancels the share and reports it', async () => {
  const host = await openPicker('linux', () => []);
  // The first entry came before the failure and is skipped. An empty list counts as a failure, so
  // the cancel and the error follow, and no message that the picker is ready.
  expect(host.sent.slice(1).map(({ channel, args }) => [channel, ...args])).toEqual([
    ['to-main', { command: 'cancel-share' }],
    ['desktop-capture-error', expect.any(Error)],
  ]);
});

/**
 * Windows has no address for the screen, so it gives two help links where the Mac gives three.
 */
const HELP = {
  mediaHelpUrl: 'https://help.example/media',
  permissionHelpUrls: {
    win32: { microphone: 'https://windows.example/microphone', camera: 'https://windows.example/camera' },
    darwin: { microphone: 'https://mac.example/1', camera: 'https://mac.example/2', screen: 'https://mac.example/3' },
  },
};

function openTroubleshooting(platform: string, statusOf: (kind: string) => MediaAccessStatus, help: object = HELP) {
  // The tests share one settings object, so each call writes its addresses into it before
  // rendering.
  Object.assign(buildSettings, help);
  const host = open('media-troubleshooting.html', bridges.startMediaTroubleshootingBridge, platform);
  host.answer('media-access-status-get', statusOf);
  render(MediaTroubleshootingView);
  return host;
}

/**
 * `document.links` leaves out anchors without `href`, so a warning without an address does not
 * count.
 */
const linkAddresses = () => [...document.links].map(({ href }) => href);

test('troubleshooting notices a permission that is granted while it is open, and drops its help', async () => {
  // Faked before the page starts its timer, and limited to intervals, so that other timers run as
  // usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // Read anew at each question, so changing it later plays the user who grants the permission.
  let camera: MediaAccessStatus = 'denied';
  openTroubleshooting('darwin', (kind) => (kind === 'camera' ? camera : 'restricted'));
  // Three rows without a grant give a help link each, and the warning is the fourth.
  await expect.poll(linkAddresses).toHaveLength(4);

  camera = 'granted';
  // One full default interval of `useOSMediaPermissions`, after which it asks again.
  vi.advanceTimersByTime(10_000);
  await expect
    .poll(() => [...document.querySelectorAll('dd')].map((row) => row.textContent))
    .toEqual(['restricted', 'granted', 'restricted'].map((status) => `[os-device-permission-status-${status}]`));
  expect(linkAddresses()).not.toContain(HELP.permissionHelpUrls.darwin.camera);
});

// Windows asks about three devices but has addresses for two. Linux shows no rows, so it asks
// nothing and keeps just the link of the warning.
test.for([
  ['win32', 3, Object.values(HELP.permissionHelpUrls.win32)],
  ['linux', 0, []],
] as const)('troubleshooting on %s asks about %i devices', async ([platform, count, helpUrls]) => {
  const host = openTroubleshooting(platform, () => 'denied');
  // The rows stand before the warning in the document, so their addresses come first.
  await expect.poll(linkAddresses).toEqual([...helpUrls, HELP.mediaHelpUrl]);
  expect(host.sentOn('media-access-status-get')).toHaveLength(count);
  await page.getByRole('button', { name: '[release-notes-window-close]' }).click();
  expect(window.close).toHaveBeenCalled();
});

test('troubleshooting has no link where the build names no address', async () => {
  // An empty address has to count as none, even though 'denied' would otherwise bring a help link.
  openTroubleshooting('darwin', () => 'denied', { mediaHelpUrl: '', permissionHelpUrls: { darwin: { camera: '' } } });
  // Waited for first, because a page that has not rendered yet has no links either.
  await expect.element(page.getByText('[media-troubleshooting-warning]')).toBeVisible();
  expect(linkAddresses()).toEqual([]);
});

const enabledButtons = () => [...document.querySelectorAll('button:enabled')].map(({ id }) => id);

async function openNavigationBar() {
  const host = open('browser-panel.html', bridges.startBrowserPanelBridge);
  startBrowserPanelPage();
  // States reported before the page has subscribed would not reach it. The clock is faked only
  // after this, so the start runs in real time.
  await expect.poll(() => host.sentOn('rpc-subscribe')).toHaveLength(1);
  vi.useFakeTimers();
  const report = (url: string, isLoading: boolean) =>
    host.emitRpc('onNavigationStateChanged', { canGoBack: true, canGoForward: false, url, isLoading });
  return { host, report };
}

test('the navigation bar shows an address at once, and the last state of a burst after half a second', async () => {
  const { host, report } = await openNavigationBar();
  report('https://docs.example/1', true);
  report('https://docs.example/2', false);
  // The address is already that of the second report, while the buttons wait for the half second
  // to pass.
  expect([enabledButtons(), find('#address').textContent]).toEqual([[], 'https://docs.example/2']);
  vi.advanceTimersByTime(500);
  // `canGoForward` is false in the report, so the list has no button for going forward.
  expect(enabledButtons()).toEqual(['back', 'reload', 'copy']);

  find('#back').click();
  // A press disables the buttons at once, before the host has answered.
  expect(enabledButtons()).toEqual([]);
  // Moves the clock by nothing, but lets waiting promises settle, so that the call has reached the
  // host.
  await vi.advanceTimersByTimeAsync(0);
  expect(host.rpcCalls.map(({ path }) => path)).toEqual(['invokeHistoryGoBack']);
});

test('the copy button rests for a second after a copy, and not after a failure', async () => {
  const { report } = await openNavigationBar();
  const failure = new Error('Denied');
  // The single failure is used up first, and each later copy succeeds.
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue().mockRejectedValueOnce(failure);
  const logError = vi.spyOn(console, 'error').mockImplementation(() => {});
  report('https://docs.example/1', false);

  // Three clicks make two copies: the first fails and leaves the button usable, the second
  // succeeds and disables it, and the third therefore does nothing.
  for (let click = 0; click < 3; click++) {
    find('#copy').click();
    await vi.advanceTimersByTimeAsync(0);
  }
  expect(logError.mock.calls).toEqual([['Failed while tryong to copy url', failure]]);
  expect(writeText.mock.calls).toEqual([['https://docs.example/1'], ['https://docs.example/1']]);
  vi.advanceTimersByTime(1000);
  expect(enabledButtons()).toContain('copy');
});
