/** Whether it has a picture to show. A stream may be bound for seconds before its first one comes. */
export function hasFrame(video: HTMLVideoElement): boolean {
  return video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && video.videoWidth > 0;
}

/** Tells whenever a video in the element has got its first picture, or lost its last. */
export function followFrames(element: Element, onChange: (video: EventTarget | null) => void): void {
  // Capturing, because these events don't bubble.
  for (const event of ['loadeddata', 'resize', 'emptied']) {
    element.addEventListener(event, ({ target }) => onChange(target), true);
  }
}
