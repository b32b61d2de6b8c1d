import { expect, onTestFinished, vi } from 'vitest';
import type { VeskoMediaStream } from '../library';

/** Media need the machine's time: looking more often would take it from them. */
export const PATIENTLY = { interval: 100 };

/** A busy machine may need longer for a model or a first picture than users should wait. */
export const waitWithoutLimit = () => vi.spyOn(AbortSignal, 'timeout').mockReturnValue(new AbortController().signal);

/** An element that plays the stream until the test ends. */
export function play<Tag extends 'audio' | 'video'>(tag: Tag, stream?: VeskoMediaStream | null) {
  const element = document.body.appendChild(document.createElement(tag));
  element.autoplay = true;
  element.mediaStream = stream ?? null;
  onTestFinished(() => {
    element.mediaStream = null;
    element.remove();
  });
  return element;
}

/** What the element shows now, scaled down. Statistics would also count frames that nobody sees. */
export function pixelsOf(video: HTMLVideoElement): Uint8ClampedArray {
  const context = new OffscreenCanvas(64, 36).getContext('2d', { willReadFrequently: true });
  context?.drawImage(video, 0, 0, 64, 36);
  return context?.getImageData(0, 0, 64, 36).data ?? new Uint8ClampedArray();
}

/** Waits for three different pictures that are not black, of that size if one is named ("640x360"). */
export async function seesMovingPicture(video: HTMLVideoElement, size?: string): Promise<void> {
  const pictures = new Set<string>();
  const look = () => {
    const pixels = pixelsOf(video);
    const shownSize = `${video.videoWidth}x${video.videoHeight}`;
    const isLit = pixels.some((value, index) => index % 4 !== 3 && value > 40);
    if (isLit && shownSize === (size ?? shownSize)) pictures.add(pixels.join());
    return pictures.size >= 3 ? 'moving' : `${pictures.size} pictures, now ${shownSize}`;
  };
  await expect.poll(look, PATIENTLY).toBe('moving');
}

/** Measures the track's loudest sample of the last 0.7 s, from 0 to 1. */
export function listenTo(track: MediaStreamTrack | undefined): () => number {
  const context = new AudioContext();
  const analyser = new AnalyserNode(context, { fftSize: 32768 });
  const samples = new Float32Array(analyser.fftSize);
  context.createMediaStreamSource(new MediaStream(track ? [track] : [])).connect(analyser);
  onTestFinished(() => context.close());
  return () => {
    analyser.getFloatTimeDomainData(samples);
    return samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);
  };
}

export async function hearsSound(element: HTMLMediaElement): Promise<void> {
  const track = () => (element.srcObject as MediaStream | null)?.getAudioTracks()[0];
  await expect.poll(track, PATIENTLY).toBeDefined();
  await expect.poll(listenTo(track()), PATIENTLY).toBeGreaterThan(0.02);
}
