/**
 * A drawn screen, beeping microphones and drawn cameras. The second one draws depths, which can't be sent to others.
 * Measured in a call: 20 pictures a second took a quarter more processor time than 5. Fewer than these 10 would not do:
 * a test looks for 150 ms whether a camera sends.
 */
export const drawDevices = (cameras: number) => `--use-fake-device-for-media-stream=device-count=${cameras},fps=10`;

/** What a test's own browser needs for calls: the devices, all granted. */
export const mediaSwitches = [
  drawDevices(2),
  '--use-fake-ui-for-media-stream',
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
];
