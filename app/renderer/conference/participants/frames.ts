import type { VeskoMediaStream } from '../../call-engine';

/** Whether it has a picture to show. A stream may be bound for seconds before its first one comes, and then this is told. */
export function hasFrame(video: HTMLVideoElement, onFirst: () => void): boolean {
  const isThere = video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && video.videoWidth > 0;
  // Measured: on a busy machine the element's own events came up to a second after its picture.
  if (!isThere) video.requestVideoFrameCallback(onFirst);
  return isThere;
}

/** Tells whenever a video in the element has got its first picture, also in a hidden window, or lost its last. */
export function followFrames(element: Element, onChange: (video: EventTarget | null) => void): void {
  // Capturing, because these events don't bubble.
  for (const event of ['loadeddata', 'resize', 'emptied']) {
    element.addEventListener(event, ({ target }) => onChange(target), true);
  }
}

/** What another video of the element shows of the same stream at this moment. */
export function copyFrame(element: Element, stream: VeskoMediaStream): HTMLCanvasElement | undefined {
  const source = [...element.querySelectorAll('video')].find(
    (video) => video.mediaStream === stream && video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA,
  );
  if (!source?.videoWidth) return undefined;
  const copy = Object.assign(document.createElement('canvas'), {
    width: source.videoWidth,
    height: source.videoHeight,
  });
  copy.getContext('2d')?.drawImage(source, 0, 0);
  return copy;
}
