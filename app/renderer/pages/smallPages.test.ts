import './common/look';
import './desktop-capture/desktop-capture.css';
import { page, userEvent } from '@vitest/browser/context';
import { afterEach, expect, test, vi } from 'vitest';
import * as bridges from '../../bridge/smallPageBridges';
import { createFakePageRuntime } from '../../bridge/testing/FakePageRuntime';
import type { PageRuntime } from '../../runtime/api/page';
import type { CaptureSourceRecord, MediaAccessStatus, Page } from '../../shared/records';
import { startBrowserPanelPage } from './browser-panel/startBrowserPanelPage';
import { startCallRequestPage } from './call-request/startCallRequestPage';
import { find } from './common/dom';
import { startDesktopCapturePage } from './desktop-capture/startDesktopCapturePage';
import { startMediaTroubleshootingPage } from './media-troubleshooting/startMediaTroubleshootingPage';
import { startSplashPage } from './splash/startSplashPage';

const markup = import.meta.glob<string>('./*/*.html', { query: '?raw', import: 'default', eager: true });

function open(name: Page, startBridge: (runtime: PageRuntime) => void, platform?: string) {
  const source = markup[`./${name.replace('.html', '')}/${name}`] ?? '';
  document.body.replaceWith(new DOMParser().parseFromString(source, 'text/html').body);
  document.documentElement.lang = 'en';
  vi.spyOn(window, 'close').mockImplementation(() => {});
  const { host, runtime } = createFakePageRuntime(name, platform);
  host.answer('i18n-event-get-translation', (key) => `[${key}]`);
  startBridge(runtime);
  return host;
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('the splash shows what the host could tell when one of its answers fails', async () => {
  const host = open('splash.html', bridges.startSplashBridge);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  host.answer('ipc-config-get-application-description', () => Promise.reject(new Error('Broken')));
  host.answer('ipc-config-get-application-version', () => '1.11.0');
  startSplashPage();
  await expect.poll(() => document.body.textContent?.trim().split(/\s+/)).toEqual(['[app-full-name]', '1.11.0']);
});

test("a call request shows the caller as text, keeps the host's texts and passes on the answer", async () => {
  const host = open('call-request.html', bridges.startCallRequestBridge);
  startCallRequestPage();
  find('#incoming_call_title').textContent = 'Incoming call...';
  host.emit('set-conference-data', {
    confName: '<i>Anna</i>',
    confIsPrivate: true,
    confAvatar: 'data:image/png,broken',
  });

  expect(find('.calls-modal__name').textContent).toBe('<i>Anna</i>');
  expect(find('#incoming_call_title').textContent).toBe('Incoming call...');
  expect(find('#participants_title').checkVisibility()).toBe(false);
  await expect.poll(() => find<HTMLImageElement>('.calls-modal__avatar').naturalWidth).toBeGreaterThan(0);
  await page.getByRole('button', { name: 'Answer' }).click();
  await page.getByRole('button', { name: 'Decline' }).click();
  expect(host.sent.map(({ channel }) => channel)).toEqual(['conference-answer-voice', 'conference-discard']);
});

const sources: CaptureSourceRecord[] = [
  { id: 'screen:7:0', name: 'Left', display_id: '7', thumbnailDataUrl: 'data:,left' },
  { id: 'screen:8:0', name: 'Right', display_id: '8', thumbnailDataUrl: 'data:,right' },
  { id: 'window:3:0', name: '<b>Editor</b>', display_id: '', thumbnailDataUrl: 'data:,editor' },
];

async function openPicker(platform: string, listSources = () => sources) {
  const host = open('desktop-capture.html', bridges.startDesktopCaptureBridge, platform);
  host.answer('capture-sources-get', listSources);
  host.answer('primary-display-get', () => ({ id: 8 }));
  await startDesktopCapturePage();
  return host;
}

test('the picker offers the first source, silent where the host removed the sound switch', async () => {
  const host = await openPicker('linux');
  expect(host.sentOn('desktop-capture-ready')).toHaveLength(1);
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
  await page.getByRole('combobox').click();
  await userEvent.keyboard('{Escape}');
  expect(host.sentOn('to-main')).toEqual([]);
  await userEvent.keyboard('{Escape}');
  expect(host.sentOn('to-main')).toEqual([[{ command: 'cancel-share' }]]);
});

test('a picker without sources cancels the share and reports it', async () => {
  const host = await openPicker('linux', () => []);
  expect(host.sent.slice(1).map(({ channel, args }) => [channel, ...args])).toEqual([
    ['to-main', { command: 'cancel-share' }],
    ['desktop-capture-error', expect.any(Error)],
  ]);
});

test('troubleshooting notices a permission that is granted while it is open', () => {
  vi.useFakeTimers();
  const host = open('media-troubleshooting.html', bridges.startMediaTroubleshootingBridge, 'darwin');
  let camera: MediaAccessStatus = 'denied';
  host.answer('media-access-status-get', (kind) => (kind === 'camera' ? camera : 'restricted'));
  startMediaTroubleshootingPage();
  camera = 'granted';
  vi.advanceTimersByTime(10_000);
  expect([...document.querySelectorAll('dd')].map((row) => row.textContent)).toEqual(
    ['restricted', 'granted', 'restricted'].map((status) => `[os-device-permission-status-${status}]`),
  );
});

test('the navigation bar offers only the steps that its page can take', async () => {
  const host = open('browser-panel.html', bridges.startBrowserPanelBridge);
  await startBrowserPanelPage();
  const enabled = () => [...document.querySelectorAll('button:enabled')].map(({ id }) => id);
  const state = { canGoBack: true, canGoForward: false, url: 'https://docs.example/1' };

  host.emitRpc('onNavigationStateChanged', { ...state, isLoading: true });
  expect(enabled()).toEqual([]);
  host.emitRpc('onNavigationStateChanged', { ...state, isLoading: false });
  expect([enabled(), find('#address').textContent]).toEqual([['back', 'reload'], state.url]);
  await page.getByRole('button', { name: 'Back' }).click();
  expect(host.rpcCalls.map(({ path }) => path)).toEqual(['invokeHistoryGoBack']);
});
