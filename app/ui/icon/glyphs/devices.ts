import { box, polygon } from '../drawing';

/** The body is filled while the device is on, and hollow while it is off. */
export interface Device {
  body: string;
  lines: string;
}

export const MICROPHONE: Device = { body: box(9, 3.5, 6, 11, 3), lines: 'M6 11.5a6 6 0 0 0 12 0M12 17.5v3' };
export const CAMERA: Device = { body: `${box(3, 6.5, 13, 11)}M16 10.5 21 8v8l-5-2.5z`, lines: '' };
export const LOUDSPEAKER: Device = {
  body: polygon(0.8, [3.5, 9.2], [7.3, 9.2], [12.5, 4.7], [12.5, 19.3], [7.3, 14.8], [3.5, 14.8]),
  lines: 'M15.8 9.2a4 4 0 0 1 0 5.6M18.4 6.5a7.8 7.8 0 0 1 0 11',
};

export const SCREEN = `${box(3, 4.5, 18, 12)}M8.5 20h7`;
export const SCREEN_STAND = 'M12 16.5V20';
export const SHARE_ARROW = 'M12 13.5V8m-2.5 2.3L12 7.8l2.5 2.5';
export const SOLID_SCREEN = box(2.25, 3.75, 19.5, 13.5, 2.5) + box(7.75, 19.25, 8.5, 1.5, 0.75);
export const SOLID_SCREEN_STAND = 'M11.25 17.25h1.5v2h-1.5z';
/** One outline, to be cut out of the filled screen. */
export const BLOCK_SHARE_ARROW = polygon(
  0.4,
  [12, 6.2],
  [16, 10.8],
  [13, 10.8],
  [13, 14.5],
  [11, 14.5],
  [11, 10.8],
  [8, 10.8],
);

/** Earpiece at the upper left. */
export const HANDSET =
  'M6 4h2a1.5 1.5 0 0 1 1.4 1l1 2.8a1.5 1.5 0 0 1-.4 1.6l-1.3 1.2a11 11 0 0 0 4.7 4.7l1.2-1.3a1.5 1.5 0 0 1 1.6-.4l2.8 1a1.5 1.5 0 0 1 1 1.4v2a2 2 0 0 1-2.1 2A14.8 14.8 0 0 1 4 6.1 2 2 0 0 1 6 4z';
/** The turn that lays the handset down. */
export const HUNG_UP = 135;
export const HUNG_UP_ON_BUTTON = { x: 12, y: 12.5, scale: 0.75, turn: HUNG_UP };

/** Three rows of three keys, and one below. */
export function keypad(middle: number, step: number, key: number, radius: number): string {
  const places = [-1.5, -0.5, 0.5].flatMap((row) => [-1, 0, 1].map((column) => [column, row] as const));
  return [...places, [0, 1.5] as const]
    .map(([column, row]) => box(middle + column * step - key / 2, middle + row * step - key / 2, key, key, radius))
    .join('');
}
