import { vi } from 'vitest';

/** All tracks that the page has captured since then, in the order of their coming. */
export function watchCapture(): MediaStreamTrack[] {
  const tracks: MediaStreamTrack[] = [];
  for (const name of ['getUserMedia', 'getDisplayMedia'] as const) {
    const capture = navigator.mediaDevices[name];
    vi.spyOn(navigator.mediaDevices, name).mockImplementation(async (...wish) => {
      const stream = await capture.apply(navigator.mediaDevices, wish);
      tracks.push(...stream.getTracks());
      return stream;
    });
  }
  return tracks;
}
