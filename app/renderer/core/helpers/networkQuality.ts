import { NETWORK_QUALITY } from '../consts';

const BITRATE_LIMITS = [
  { minHeight: 1080, good: 4000, average: 1000 },
  { minHeight: 720, good: 2000, average: 500 },
  { minHeight: 480, good: 1200, average: 400 },
];
const SMALL_FRAME_LIMITS = { good: 700, average: 200 };

function grade(isGood: boolean, isAverage: boolean): number {
  if (isGood) return NETWORK_QUALITY.GOOD;
  return isAverage ? NETWORK_QUALITY.AVERAGE : NETWORK_QUALITY.BAD;
}

export function checkBitrate(bitrate: number, frameHeight?: number | null): number {
  const { good, average } =
    BITRATE_LIMITS.find(({ minHeight }) => (frameHeight ?? 0) >= minHeight) ?? SMALL_FRAME_LIMITS;
  return grade(bitrate > good, bitrate > average);
}

export function checkRate(framesPerSecond: number): number {
  return grade(framesPerSecond > 20, framesPerSecond > 10);
}

export function checkRtt(roundTripMs: number): number {
  return grade(roundTripMs < 100, roundTripMs <= 500);
}

export function checkDelay(delayMs: number): number {
  return grade(delayMs < 300, delayMs < 1000);
}

export function checkLosses(lossPercent: number): number {
  return grade(lossPercent < 1, lossPercent <= 5);
}
