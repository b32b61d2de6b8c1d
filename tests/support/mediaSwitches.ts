/**
 * A drawn screen, three drawn cameras and beeping microphones. Three, because the second camera gives depth pictures,
 * which can be seen but not sent, and a page without a choice takes the last.
 */
export const drawnDevices = '--use-fake-device-for-media-stream=device-count=3';

/** What a test's own browser needs for calls: the devices, all granted. */
export const mediaSwitches = [
  drawnDevices,
  '--use-fake-ui-for-media-stream',
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
];
