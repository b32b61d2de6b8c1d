/*
 * Draws the logo in its coloured, plain and wordmark forms. The coloured mark is built part by
 * part, each with a gradient of its own, while the plain mark is one path in one colour. The
 * wordmark places a coloured mark beside a name set letter by letter from the paths in LETTERS.
 * Gradient ids are shared by the whole page, so each coloured logo passes its own prefix.
 */
import { contour, gradient, group, PAPER, placed, shape } from '../drawing';
import { logoMark, logoParts } from '../glyphs';
import { icon, variants } from '../icon';
import type { IconMap } from '../iconTypes';

const LETTER_GAP = 3.75;

/** Capitals 10 high, drawn with the icons' round pen: the line, and how far it advances. */
const LETTERS: Readonly<Record<string, readonly [path: string, width: number]>> = {
  N: ['M0 10V0l7.4 10V0', 7.6],
  E: ['M6 0H0v10h6M0 5h5', 6],
  R: ['M0 10V0h3.8a2.9 2.9 0 0 1 0 5.8H0m3.8 0 3 4.2', 6.8],
  L: ['M0 0v10h5.8', 4.8],
  O: ['M0 4a4.1 4.1 0 0 1 8.2 0v2A4.1 4.1 0 0 1 0 6z', 8],
  '-': ['M0 5.5h3.2', 3.2],
  C: ['M7.4 1.6A4.1 4.1 0 0 0 0 4v2a4.1 4.1 0 0 0 7.4 2.4', 7],
  D: ['M0 0h3.2a4.5 4.5 0 0 1 4.5 4.5v1A4.5 4.5 0 0 1 3.2 10H0z', 7.5],
};

/**
 * Sets the letters from left to right by moving x on after each one, so they must be handled in
 * order. From 41.5 the N advances 7.6 plus the gap of 3.75, which puts the E at 52.85. The eleven
 * characters of the wordmark end near 153 in a box 154 wide, so a longer name needs a wider box.
 */
function lettering(text: string, left: number, top: number): string {
  let x = left;
  return [...text]
    .map((letter) => {
      // A character without an entry draws nothing and has no width, but x still moves on by the
      // gap.
      const [path, width] = LETTERS[letter] ?? ['', 0];
      // The letters start at their own zero point, hence grid 0.
      const drawn = shape(contour(placed(path, { grid: 0, x, y: top }), 1.7), 'var(--auth-icon-logo)');
      x += width + LETTER_GAP;
      return drawn;
    })
    .join('');
}

/**
 * With an underlay, each part is first painted in that plain colour and then again with its
 * gradient on top.
 */
function colourMark(id: string, parts: string[], underlay?: string): string {
  return parts
    .map((part, index) => {
      // Each part uses two numbered colours in a row: part 0 takes 1 and 2, part 1 takes 3 and 4.
      const stop = (offset: number) => `var(--auth-logo-nerlo-gradient-${index * 2 + offset})`;
      // The gradient runs upwards, from y = 1 to y = 0, so the first colour lies at the bottom.
      const blend = gradient(`${id}-${index}`, { x1: 0, y1: 1, x2: 0, y2: 0 }, stop(1), stop(2));
      // The id may resolve to a copy in a hidden icon, which paints nothing: then the first colour steps in.
      return blend + (underlay ? shape(part, underlay) : '') + shape(part, `url(#${id}-${index}) ${stop(1)}`);
    })
    .join('');
}

const plainMark = (color: string) => icon({ box: 64, classes: 'svg-icon__logo' }, () => shape(logoMark(64), color));

export const logo = {
  logo: icon({ box: 44, classes: 'svg-icon__logo svg-icon__logo--nerlo' }, () =>
    colourMark('logo-nerlo', logoParts(44), '#FFF'),
  ),
  'logo-sidebar-nerlo': icon({ box: 44, classes: 'svg-icon__logo svg-icon__logo--sidebar' }, () =>
    colourMark('logo-sidebar', logoParts(44), '#FFF'),
  ),
  'logo-nerlo-office': icon({ box: [25, 24], classes: 'svg-icon__logo svg-icon__logo--nerlo-office' }, () =>
    colourMark('logo-office', logoParts(21, 12.5, 12)),
  ),
  'logo-white': variants(plainMark('#FFF'), { light: plainMark(PAPER) }),
  'logo-sidebar-nerlo-cordo': icon(
    { box: [154, 32], classes: 'svg-icon__logo svg-icon__logo--nerlo-cordo' },
    () =>
      group({ class: 'logo-nerlo-cordo__icon' }, colourMark('logo-wordmark', logoParts(32), 'white')) +
      group({ class: 'logo-nerlo-cordo__name' }, lettering('NERLO-CORDO', 41.5, 11)),
  ),
} satisfies IconMap;
