/** A drawn screen, beeping microphones and drawn cameras. The second one draws depths, which can't be sent to others. */
export const drawDevices = (cameras: number) => `--use-fake-device-for-media-stream=device-count=${cameras}`;

/** What a test's own browser needs for calls: the devices, all granted. */
export const mediaSwitches = [
  drawDevices(2),
  '--use-fake-ui-for-media-stream',
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
];
