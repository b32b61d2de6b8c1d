/*
 * Checks the facade and its options without opening a session: which addresses are refused, what a
 * repeated start keeps, when starting or making a stream throws, and what a copy of the options
 * holds. The device registry and global options live in modules and outlast a single test, while
 * spies and stubbed globals are undone after each.
 */
import { afterEach, expect, test, vi } from 'vitest';
import library, { SessionOptions, VeskoSDK, VeskoSDKOptions } from '.';

const ID = '0a1b2c3d-0000-4000-8000-00000000abcd';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

// Each address breaks one rule: empty, wrong scheme, an extra path segment, one identifier
// missing, capitals in an identifier, two closing slashes.
test.each([
  '',
  `ws://calls.example/${ID}/${ID}`,
  `https://calls.example/vesko/${ID}/${ID}`,
  `https://calls.example/${ID}`,
  `https://calls.example/${ID}/${ID.toUpperCase()}`,
  `https://calls.example/${ID}/${ID}//`,
])('refuses the address "%s" at once', (uri) => {
  // The error comes from the call itself and not from a rejected promise, so nothing is awaited.
  expect(() => VeskoSDK.join(uri, 'token', new SessionOptions())).toThrow('Conference URI is malformed');
});

test('a second start keeps the devices and takes a copy of the new options', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  await library.initialize();
  const registry = library.getDeviceRegistry();
  const options = new VeskoSDKOptions();
  options.setUseVp9ForSendingVideo(true);
  await library.initialize(options);
  options.setUseVp9ForSendingVideo(false);

  // Still true although the caller's object was set to false after the start, which proves the
  // copy.
  expect(VeskoSDK.getOptions()?.isUseVp9ForSendingVideo()).toBe(true);
  expect(library.getCameras()).toBe(registry.getCameras());
  // The first text comes from the start without options, the second from getCameras(). The start
  // with options and the registry's own getter add none.
  expect(warn.mock.calls.flat()).toEqual([
    'VeskoSDK: You should pass `options` argument into VeskoSDK.initialize(options) method',
    'VeskoSDK: VeskoSDK.getCameras() is deprecated and will be removed in the Vesko Web SDK 6.0.0',
  ]);
});

test('refuses to start on an engine without media connections', () => {
  vi.stubGlobal('RTCPeerConnection', undefined);
  expect(() => VeskoSDK.initialize(new VeskoSDKOptions())).toThrow('no media connections');
});

test('a stream needs at least one supplier', () => {
  expect(() => VeskoSDK.createMediaStream(null)).toThrow(
    "Can't create MediaStream of `null` audio supplier and `undefined` video supplier",
  );
});

test('a copy of the options has the TURN password, and their printed form has not', () => {
  const options = new SessionOptions();
  options.setTurnServer('turn:relay.example', 'anna', 'open sesame');
  const copy = new SessionOptions(options);
  expect([copy.getTurnServerUsername(), copy.getTurnServerPassword()]).toEqual(['anna', 'open sesame']);
  // JSON.stringify sees the ordinary fields but no #private one.
  expect(JSON.stringify(copy)).not.toContain('sesame');
});
