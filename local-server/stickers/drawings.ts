/** Our own stickers: each figure in each mood. All are drawn around the middle of a square of 256. */

const INK = '#4a3222';

const line = (path: string, width = 7, color = INK) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
const shape = (path: string, color: string) => `<path d="${path}" fill="${color}"/>`;
const dot = (x: number, y: number, radius: number, color = INK) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${color}"/>`;
const at = (x: number, y: number, drawing: string, scale = 1) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${drawing}</g>`;

const HEART = shape('M0 13C-24-3-13-20 0-8 13-20 24-3 0 13z', '#e8505b');
const STAR = shape('M0-15 4.5-5 15-4 7 3l2.5 11L0 8.5-9.5 14-7 3l-8-7 10.5-1z', '#f08a24');
const DROP = shape('M0-12C12 4 8 12 0 12S-12 4 0-12z', '#4aa3e8');
const EYE = dot(0, 0, 8) + dot(2.5, -3, 2.5, '#fff');
const EYES = at(-23, -8, EYE) + at(23, -8, EYE);
const GLAD_EYES = line('M-32-5q9-13 18 0M14-5q9-13 18 0');
const SMILE = line('M-16 16q16 17 32 0');
const GRIN = shape('M-22 10h44a22 22 0 0 1-44 0z', INK) + shape('M-12 28q12-12 24 0-12 8-24 0z', '#f0806c');
const CHEEKS = `<g opacity=".55">${dot(-42, 13, 9, '#f0806c')}${dot(42, 13, 9, '#f0806c')}</g>`;
const CONFETTI = [
  [-92, -70, '#e56b8f'],
  [-104, -20, '#4aa3e8'],
  [96, -44, '#3fb68b'],
  [70, -96, '#9b7be8'],
  [102, 10, '#e56b8f'],
] as const;

const MOODS = {
  glad: GLAD_EYES + SMILE + CHEEKS,
  laughing: line('M-33-15l16 8-16 8M33-15l-16 8 16 8') + GRIN + at(-48, 8, DROP, 0.8) + at(48, 8, DROP, 0.8),
  loving: at(-24, -8, HEART) + at(24, -8, HEART) + SMILE + at(84, -84, HEART, 1.5) + at(-88, -70, HEART),
  winking: at(-23, -8, EYE) + line('M14-6q9-9 18 0') + line('M-14 18q18 14 32-4') + CHEEKS,
  cool: shape('M-48-22h96v8c-2 30-38 30-43 2h-10c-5 28-41 28-43-2z', '#27303f') + line('M-10 24q16 6 28-6'),
  amazed: at(-24, -8, STAR) + at(24, -8, STAR) + GRIN + at(88, -80, STAR, 1.3) + at(-92, -62, STAR),
  surprised: EYES + line('M-32-26q9-6 16-3M32-26q-9-6-16-3', 5) + dot(0, 22, 11),
  puzzled: EYES + line('M-12 22l26-5') + line('M74-92c2-20 32-18 30 2-1 12-15 10-15 24M89-50v1', 9, '#4a9be3'),
  sleepy:
    line('M-32-8q9 9 18 0M14-8q9 9 18 0') +
    dot(0, 20, 6) +
    line('M58-70h18l-18 20h18M84-104h24l-24 26h24', 7, '#7d8fe0'),
  sad: EYES + line('M-34-22l16-7M34-22l-16-7', 5) + line('M-14 26q14-14 28 0') + at(32, 14, DROP),
  cross:
    EYES +
    line('M-36-28l22 11M36-28l-22 11') +
    line('M-14 24q14-9 28 0') +
    line('M70-84q12 0 12-12M94-96q0 12 12 12M106-72q-12 0-12 12M82-60q0-12-12-12', 6, '#e8505b'),
  festive:
    GLAD_EYES +
    GRIN +
    CHEEKS +
    CONFETTI.map(([x, y, color]) => at(x, y, shape('M-8-4 4-9l5 12-12 5z', color))).join(''),
};

const RAYS = Array.from(
  { length: 12 },
  (_, ray) => `<rect x="-8" y="-104" width="16" height="26" rx="8" fill="#f5a93b" transform="rotate(${ray * 30})"/>`,
);

const FIGURES = {
  Sunny: RAYS.join('') + dot(0, 0, 70, '#ffd25e'),
  Whiskers:
    shape('M-72-20-66-88q3-7 10-3l42 32h28l42-32q7-4 10 3l6 68c22 62-22 90-72 90s-94-28-72-90z', '#f3b98b') +
    shape('M-58-44-55-74l24 19zM58-44l-3-30-24 19z', '#ee8f86') +
    line('M-12-56v14M0-56v18M12-56v14', 6, '#d98f54') +
    line('M-60 22l-34-3M-60 34l-30 10M60 22l34-3M60 34l30 10', 4, '#b9794a'),
  Teacup:
    line('M66-26c54-6 50 66-8 62', 16, '#5cb8d4') +
    line('M-30-68c-14-16 12-22 0-40M0-68c-14-16 12-22 0-40M30-68c-14-16 12-22 0-40', 8, '#a9b6c8') +
    line('M-80 82H80', 16, '#3f92b0') +
    shape('M-74-52H74v64a62 62 0 0 1-62 62h-24a62 62 0 0 1-62-62z', '#7fd0e8'),
};

export const PACK_NAMES = Object.keys(FIGURES);

export const MOOD_NAMES = Object.keys(MOODS);

const picture = (drawing: string, viewBox = '-128 -128 256 256') =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="${viewBox}">${drawing}</svg>`;

/** `isClose` leaves out the room around the figure, for a picture that is shown small. */
export function drawSticker(pack: string, mood: string, isClose = false): string | undefined {
  if (!PACK_NAMES.includes(pack) || !MOOD_NAMES.includes(mood)) return undefined;
  const drawing = FIGURES[pack as keyof typeof FIGURES] + MOODS[mood as keyof typeof MOODS];
  return picture(drawing, isClose ? '-108 -112 216 216' : undefined);
}

export const RECENT_ICON = picture(
  `<circle r="76" fill="none" stroke="#8791a8" stroke-width="16"/>${line('M0-42V0l30 22', 16, '#8791a8')}`,
);
