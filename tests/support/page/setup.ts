// Test files that run one after another share an origin, and stores read storage when their module loads.
localStorage.clear();
sessionStorage.clear();
// Nobody waits for the end of it: whoever opens one of them comes after its removal, however long the file before still
// holds it.
for (const { name } of await indexedDB.databases()) indexedDB.deleteDatabase(String(name));

// What the file before has written reaches this page as another window's doing, late on a busy machine.
addEventListener(
  'storage',
  (event) => {
    if (event.url.includes('iframeId=')) event.stopImmediatePropagation();
  },
  { capture: true },
);

// Each file lies in a frame of its own, which nobody has clicked. Its user is there.
document.hasFocus = () => true;

// The runner would wait for ever for a page that has left.
navigation.addEventListener('navigate', (event) => {
  if (event.hashChange || event.destination.sameDocument || event.downloadRequest !== null) return;
  event.preventDefault();
  throw new Error(`The page wanted to leave for ${event.destination.url}`);
});

// A dialog hears Enter once it has come into sight, and nobody waits for that in every test.
const atOnce = new CSSStyleSheet();
atOnce.replaceSync(
  ':is(.ui-backdrop, .popup-layout, .ui-dialog, .popup, .cropper-dialog) { animation: none !important }',
);
document.adoptedStyleSheets.push(atOnce);

declare class MediaStreamTrackProcessor {
  constructor(options: { track: MediaStreamTrack; maxBufferSize: number });
  readonly readable: ReadableStream;
}

// The pages of all files that run beside each other share the engine's cameras. It pauses a camera that one page keeps on
// without showing it, and whoever opens that one meanwhile gets no picture. So each camera has somebody who looks at it.
const watched = new WeakMap<MediaStreamTrack, ReadableStream>();
const { getUserMedia } = MediaDevices.prototype;
MediaDevices.prototype.getUserMedia = async function (constraints) {
  const captured = await getUserMedia.call(this, constraints);
  for (const track of captured.getVideoTracks())
    watched.set(track, new MediaStreamTrackProcessor({ track, maxBufferSize: 1 }).readable);
  return captured;
};

export {};
