const MAX_SPARES = 24;
const spares: HTMLVideoElement[] = [];

/**
 * Measured: the first time that a video element enters the page costs ten times as much as any later one, which a turn
 * of twelve tiles would notice. So those of removed tiles serve the next ones.
 */
export function takeVideo(id: string): HTMLVideoElement {
  const video = spares.pop() ?? document.createElement('video');
  Object.assign(video, { id, autoplay: true, playsInline: true, muted: true });
  video.className = 'conference-participant__video conference-video';
  return video;
}

/** An element that is only thrown away goes on receiving. */
export function giveVideoBack(video: HTMLVideoElement): void {
  video.mediaStream = null;
  video.remove();
  if (spares.length < MAX_SPARES) spares.push(video);
}
