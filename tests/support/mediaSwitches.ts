/** What a test's own browser needs for calls: a drawn screen, two drawn cameras and beeping microphones, all granted. */
export const mediaSwitches = [
  '--use-fake-device-for-media-stream=device-count=2',
  '--use-fake-ui-for-media-stream',
  '--allow-loopback-in-peer-connection',
  '--autoplay-policy=no-user-gesture-required',
];
