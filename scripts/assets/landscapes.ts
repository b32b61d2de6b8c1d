/*
 * Draws a landscape as SVG from nothing but a seed and a frame size. The seed picks a light and a
 * scene and starts a small random sequence, which `drawLandscape` hands to the scene's parts
 * through a shared `Canvas`. The parts return markup that is joined from back to front, so later
 * pieces cover earlier ones. They all draw from the same sequence, so adding, removing or
 * reordering a call to `between` changes whatever is drawn after it.
 */
import { fade, repeat, svg } from './sampleDrawings';

/** From the top of the sky to the nearest ground. */
const LIGHTS = [
  { sky: '#4f66b8', haze: '#ffd0a0', far: '#a98bb8', near: '#1f2748', sun: '#fff3d1' },
  { sky: '#5db4e6', haze: '#eaf7f4', far: '#9fcfc4', near: '#1d5a4c', sun: '#fffbe0' },
  { sky: '#0c1438', haze: '#41609f', far: '#34487f', near: '#080d24', sun: '#eef2ff', isNight: true },
  { sky: '#e2586c', haze: '#ffe0a3', far: '#ee9a76', near: '#4d1f3f', sun: '#fff8dd' },
  { sky: '#8fb9de', haze: '#fdeee6', far: '#c5cfe6', near: '#35507c', sun: '#ffffff' },
  { sky: '#2f9c9c', haze: '#fcefb9', far: '#e8bd78', near: '#8a3d26', sun: '#fffdf0' },
  { sky: '#2a1b58', haze: '#f08fa5', far: '#96589f', near: '#1a1138', sun: '#ffe9d6', isNight: true },
  { sky: '#f2b45c', haze: '#fff4d8', far: '#c9c68a', near: '#3d5a35', sun: '#ffffff' },
];

/** Every scene is 1000 high; its width follows the picture's. */
interface Canvas {
  width: number;
  sun: string;
  /**
   * Shared so that the glints on the water lie beneath the sun.
   */
  sunX: number;
  /**
   * Each call moves the shared sequence on by one step.
   */
  between(low: number, high: number): number;
  /** The ground's colour, from 0 at the horizon to 1 in front. */
  depth(share: number): string;
}

/**
 * Blends two colours channel by channel; share 0 gives `from`, 1 gives `to`. Both must be written
 * as # and six hex digits, since the channels are cut out at positions 1, 3 and 5. Half way from
 * white to black gives rgb(128,128,128).
 */
function mix(from: string, to: string, share: number): string {
  const part = (color: string, at: number) => Number.parseInt(color.slice(at, at + 2), 16);
  return `rgb(${[1, 3, 5].map((at) => Math.round(part(from, at) * (1 - share) + part(to, at) * share))})`;
}

function ridge({ width, between, depth }: Canvas, y: number, height: number, share: number): string {
  // One point more than the width needs, so the last lies at or past the right edge: a width of
  // 1778 gives 18 points, ending at 1870.
  const count = Math.ceil(width / 110) + 1;
  // Every third point may rise to the full height and the others to half of it, which makes
  // separate peaks.
  const points = repeat(count, (index) => `L${index * 110} ${y - between(0, height * (index % 3 === 1 ? 1 : 0.5))}`);
  return `<path d="M0 1000${points}V1000z" fill="${depth(share)}"/>`;
}

function slope({ width, between, depth }: Canvas, y: number, share: number): string {
  // Each call gives a new height within 70 of `y`, so the points of the curve differ from each
  // other.
  const at = () => y + between(-70, 70);
  const curve = `C${width * 0.2} ${at() - 90} ${width * 0.35} ${at()} ${width * 0.55} ${at()}S${width * 0.85} ${at()} ${width} ${at()}`;
  return `<path d="M0 1000V${at()}${curve}V1000z" fill="${depth(share)}"/>`;
}

function firs({ width, between, depth }: Canvas, y: number, height: number, share: number): string {
  const gap = height / 3.2;
  const fir = (index: number) =>
    `<path transform="translate(${index * gap + between(-10, 10)} ${y + 20}) scale(${between(0.6, 1) * (height / 100)})" d="M0-100l14 32H7l16 30H12l20 38h-64l20-38h-11l16-30h-7z"/>`;
  // The trees stand 20 units below the ground line, and the ground is painted after them, so their
  // flat feet disappear into it.
  return `<g fill="${depth(share)}">${repeat(Math.ceil(width / gap) + 1, fir)}<path d="M0 ${y}h${width}V1000H0z"/></g>`;
}

/**
 * Fills itself from the gradient `water`, which `drawLandscape` defines. Going down, the eight
 * glints tend to get shorter and fade from 0.8 to about 0.22; the shortest possible is still 60 -
 * 42 = 18 long.
 */
function water({ width, sun, sunX, between }: Canvas, y: number): string {
  const glint = (row: number) => {
    const length = between(60, 190) - row * 6;
    return `<rect x="${sunX - length / 2 + between(-20, 20)}" y="${y + 16 + row * 30}" width="${length}" height="7" rx="4" fill="${sun}" opacity="${0.8 - row / 12}"/>`;
  };
  return `<path d="M0 ${y}h${width}V1000H0z" fill="url(#water)"/>${repeat(8, glint)}`;
}

/**
 * Towers stand on 740 in slots of 84, with 8 left between them. The row is shifted left by its
 * share, so a near row does not line up with a far one.
 */
function towers({ width, between, depth, sun }: Canvas, height: number, share: number): string {
  const tower = (index: number) => {
    const top = 740 - between(0.3, 1) * height;
    // Windows come three to a row. At share 0.85 about a quarter are lit, at 0.15 about one in
    // twenty, so distant towers stay mostly dark.
    const pane = (place: number) =>
      between(0, 1) < 0.3 * share
        ? `<rect x="${index * 84 + 13 + (place % 3) * 20}" y="${top + 16 + Math.floor(place / 3) * 26}" width="9" height="12" fill="${sun}"/>`
        : '';
    return `<path d="M${index * 84} 740V${top}h76V740z" fill="${depth(share)}"/>${repeat(Math.floor((720 - top) / 26) * 3, pane)}`;
  };
  return `<g transform="translate(${-40 * share})">${repeat(Math.ceil(width / 84) + 1, tower)}</g>`;
}

/**
 * There are three colours, so `index` runs from 0 to 2; it also spreads the balloons to 0.2, 0.5
 * and 0.8 of the width.
 */
function balloon({ width, between, sun, depth }: Canvas, index: number): string {
  const color = ['#e5566f', '#f5a93b', '#4a9be3'][index];
  return `<g transform="translate(${width * (0.2 + index * 0.3)} ${between(200, 420)}) scale(${between(0.7, 1.5)})">
  <path d="M-14 76C-90 10-70-70 0-70S90 10 14 76z" fill="${color}"/><path d="M-6 76C-36 10-30-70 0-70S36 10 6 76z" fill="${sun}" opacity=".8"/>
  <path d="M-12 76l3 16M12 76l-3 16" stroke="${depth(1)}" stroke-width="2"/><rect x="-11" y="90" width="22" height="16" rx="3" fill="${depth(1)}"/></g>`;
}

const boat = ({ width, between, depth }: Canvas) =>
  `<path transform="translate(${width * between(0.2, 0.7)} ${between(780, 880)}) scale(1.4)" d="M0 0h110L92 20H16zM52-6v-92l46 92zM45-6v-66L11-6z" fill="${depth(1)}"/>`;

/**
 * Within a scene the far pieces come first and have the lower share. The water of the last scene
 * starts at 740 because the towers stand there.
 */
const SCENES: ((canvas: Canvas) => string)[] = [
  (canvas) => repeat(5, (row) => ridge(canvas, 600 + row * 95, 260 - row * 40, row / 4)),
  (canvas) => ridge(canvas, 650, 90, 0.2) + water(canvas, 650) + boat(canvas),
  (canvas) =>
    ridge(canvas, 620, 260, 0) + repeat(3, (row) => firs(canvas, 730 + row * 125, 130 + row * 65, 0.3 + row * 0.35)),
  (canvas) =>
    repeat(4, (row) => slope(canvas, 660 + row * 90, row / 3.5)) + repeat(3, (index) => balloon(canvas, index)),
  (canvas) => towers(canvas, 380, 0.15) + towers(canvas, 260, 0.85) + water(canvas, 740),
];

/** The same number always gives the same picture, and no two of the first forty share scene and light. */
export function drawLandscape(seed: number, frame: { width: number; height: number }): string {
  // Multiplying by 3 makes seeds with the same scene differ in light: 0 and 5 both show ridges, in
  // lights 0 and 7. The seed has to be a whole number from 0 up, or the lookup finds nothing.
  const { sky, haze, far, near, sun, isNight } = LIGHTS[(seed * 3) % LIGHTS.length] as (typeof LIGHTS)[2];
  const width = Math.ceil((1000 * frame.width) / frame.height);
  // The 17 keeps the start above zero for seed 0; from zero the multiplication below would never
  // leave zero.
  let state = seed * 7919 + 17;
  const between = (low: number, high: number) => {
    // A multiplicative generator with a prime modulus. The product stays far below 2 ** 53, so it
    // is exact in a plain number.
    state = (state * 48_271) % 2_147_483_647;
    // The last three digits choose the place in the range. Seed 0 first gives state 820607, so
    // `between(0.25, 0.75)` is 0.25 + 0.5 * 0.607, rounded to 0.55.
    return Number((low + ((high - low) * (state % 1000)) / 1000).toFixed(2));
  };
  const [sunX, sunY] = [width * between(0.25, 0.75), between(260, 420)];
  const canvas = { width, sun, sunX, between, depth: (share: number) => mix(far, near, share) };

  const star = () =>
    `<circle cx="${between(0, width)}" cy="${between(0, 480)}" r="${between(1, 2.6)}" fill="#fff" opacity=".8"/>`;
  const cloud = () =>
    `<path transform="translate(${between(0, width)} ${between(90, 330)}) scale(${between(0.7, 1.5)})" d="M-90 0a24 24 0 0 1 22-34a42 42 0 0 1 78-14a32 32 0 0 1 52 14a18 18 0 0 1 8 34z" fill="#fff" opacity=".4"/>`;
  // The scene is scaled from 1000 units to the frame's height. For 1280 by 720 the width is
  // rounded up to 1778, which scales to just over 1280 and leaves no strip bare.
  return svg(
    frame.width,
    frame.height,
    `${fade('sky', sky, haze)}${fade('water', far, near)}<g transform="scale(${frame.height / 1000})">
    <path d="M0 0h${width}v1000H0z" fill="${haze}"/><path d="M0 0h${width}v700H0z" fill="url(#sky)"/>
    ${isNight ? repeat(Math.ceil(width / 16), star) : repeat(Math.ceil(width / 450), cloud)}
    <g fill="${sun}"><circle cx="${sunX}" cy="${sunY}" r="125" opacity=".2"/><circle cx="${sunX}" cy="${sunY}" r="76"/></g>
    ${SCENES[seed % SCENES.length]?.(canvas)}</g>`,
  );
}
