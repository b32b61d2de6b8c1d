/*
 * Starts the conference library with spies on the browser's device calls. One test holds the first
 * page back and lets it come later, to see what the start does at once and what it puts off. The
 * other makes the start fail and reads the stored verdict.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { VeskoSDK } from '../call-engine';
import { LocalIsVeskoSDKInitialized } from '../core/consts';
import { localStorageManager } from '../core/storage';
import { stageEachTest } from '../testing';
import { startConferenceLibrary } from './startConferenceLibrary';

stageEachTest();

const canCall = () => localStorageManager.getFromJson(LocalIsVeskoSDKInitialized);

test('calls can be made before there is a page, and only the list of the devices waits for it', async () => {
  const list = vi.spyOn(navigator.mediaDevices, 'enumerateDevices');
  const watch = vi.spyOn(navigator.mediaDevices, 'addEventListener');
  // The promise runs its executor at once, so `showPage` is the real `resolve` before the library
  // starts.
  let showPage = (): void => {};
  const firstPage = new Promise<void>((resolve) => {
    showPage = resolve;
  });
  startConferenceLibrary(firstPage);
  expect([canCall(), VeskoSDK.getDeviceRegistry().getScreen()]).toEqual([true, expect.anything()]);
  // Long enough for whatever else might have it listed.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect([list.mock.calls, watch.mock.calls]).toEqual([[], []]);

  // An idle callback still stands between the page and the list, hence the poll.
  showPage();
  await expect.poll(() => list.mock.calls.length).toBe(1);
});

test('the verdict is that of this start', () => {
  // Left as by an earlier start that went well: if a failure wrote nothing, `canCall` would still
  // give true.
  localStorageManager.set(LocalIsVeskoSDKInitialized, true);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.stubGlobal('RTCPeerConnection', undefined);
  onTestFinished(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });
  startConferenceLibrary(Promise.resolve());
  expect(canCall()).toBe(false);
});
