/*
 * Builds the icons for general actions, from closing and copying to loading and file transfer.
 * Most entries hand `icon` a form, with the box, classes and size, and a callback that returns
 * markup as a string. Parts are joined with `+`, so later parts paint over earlier ones and their
 * order matters. Small factories cover the families that differ only in a path or a transform, and
 * `variants` hangs alternates on a default icon. Path coordinates are tied to the box in the same
 * call, so the two have to change together.
 */
import {
  ACCENT,
  box,
  centred,
  circle,
  contour,
  DANGER,
  disc,
  FINE_PEN_WIDTH,
  group,
  INK,
  line,
  PAPER,
  pen,
  placed,
  plate,
  SECONDARY,
  shape,
  WHITE,
} from '../drawing';
import { CHEVRON, CROSS, LETTER_I, MAGNIFIER, PENCIL, PLUS, RING, SMALL_TICK } from '../glyphs';
import { type IconForm, icon, printName, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';

/**
 * The transfer buttons and `reload` share this shade and thin it to an opacity of 0.55 where they
 * use it.
 */
const MEDIA_SHADE = 'var(--main-download-color)';
const EYELID =
  'M3.5 9a9.6 9.6 0 0 0 17 0M12 14.2v2.6M7.9 13.3l-1.1 2.3M16.1 13.3l1.1 2.3M4.6 10.8l-1.9 1.6M19.4 10.8l1.9 1.6';
/**
 * The frame starts at 11 5.5 and stops at 19.5 13.5, which leaves its upper right corner open for
 * the round bubble. Closing the frame would run a line through the bubble.
 */
const INVITATION = 'M11 5.5H5a2 2 0 0 0-2 2V15a2 2 0 0 0 2 2h12.5a2 2 0 0 0 2-2v-1.5M13.5 7a4 4 0 1 1 4 4h-4zM8 20.5h7';
/**
 * Both forms of `copy-invite` draw this same picture. They differ in the form alone: the default
 * passes `callerClass`, and `stroke` brings a class of its own.
 */
const invitation = () => shape(contour(INVITATION), INK);

/**
 * Has no box, so whoever spreads it must add one: 22 for the transfer buttons, 44 for `reload`.
 */
const overMedia = {
  classes: 'download-icon download-icon--active',
  // An inline picture stands on the text baseline and can leave a gap beneath it; block display
  // removes that gap.
  root: () => ({ style: 'display: block' }),
} satisfies Partial<IconForm>;

/**
 * Shared by both loaders, which add their own boxes. The `new` one draws in a box of 50 but keeps
 * the size of 35, so it comes out at 0.7 of its drawn measures.
 */
const loaderForm = { size: 35, isSizable: true, color: INK } satisfies Partial<IconForm>;

/**
 * `prev` reuses the path of `next` through a matrix that maps x to 22 - x, so the tip at 19 moves
 * to 3. Without the shift by 22 the mirrored arrow would fall left of the box.
 */
function galleryArrow(transform?: string): IconTemplate {
  // `opacity` fades fill and stroke as one, so the places where they overlap do not show darker.
  // Separate fill and stroke opacities would lose that.
  return icon({ box: [22, 40] }, () =>
    shape(contour('M3 2l16 18L3 38', 2), WHITE, { stroke: WHITE, opacity: 0.5, transform }),
  );
}

/**
 * `sign` is path data for a box of 22, centred on 11. `upload` passes a cross from 8 to 14, and
 * `download-file` passes an arrow pointing down.
 */
function transferButton(sign: string): IconTemplate {
  // The middle disc starts with a fill opacity of 0 and is found by its class. The turn of -90
  // about 11 11 brings the start of a circle's outline from the right to the top. It has to stay
  // between the shade and the sign, or it could cover the sign once it shows.
  return icon(
    { ...overMedia, box: 22, size: 44 },
    () =>
      disc(22, 11, MEDIA_SHADE, { 'fill-opacity': 0.55 }) +
      disc(22, 9, MEDIA_SHADE, { class: 'loader-icon-upload', 'fill-opacity': 0, transform: 'rotate(-90 11 11)' }) +
      line(sign, WHITE),
  );
}

/**
 * `edge` moves width from the contour to the stroke around it while the total stays at 1.6: the
 * plus has 0.8 + 0.8, the minus 1.2 + 0.4. Keep it below 1.6, or no contour width is left.
 */
function signOnDisc(name: string, sign: string, edge: number): IconTemplate {
  // The disc follows the text colour, and the sign is cut out of it visually in the page's colour.
  // With this paint order the stroke goes down first and the fill covers its inner half.
  return icon(
    { box: 24, classes: `svg-icon__${name}-circle-filled` },
    () =>
      disc(24, 10, 'currentColor') +
      shape(contour(sign, 1.6 - edge), PAPER, { ...pen(PAPER, edge), 'paint-order': 'stroke' }),
  );
}

/** The product's one busy sign, on any canvas: the length that the styles count in is the same for all. */
const busyRing = (size: number) =>
  disc(size, size * 0.4, 'none', { class: 'loader-spinner__circle', 'stroke-width': size / 10, pathLength: 126 });

/**
 * `satisfies` checks the entries against `IconMap` and still keeps their exact keys in the type.
 * `password-visible` is the closed eyelid turned by 180 with a pupil added, so editing `EYELID`
 * alters both eyes.
 */
export const actions = {
  close: icon({ box: 24, classes: 'svg-icon__close' }, () =>
    line(circle(12, 12, 10) + centred(CROSS, 24, 0.75), 'var(--keyboard-panel-button)', 1.3),
  ),
  'close-gallery': icon({ box: 30 }, () => line('m2 2 26 26m0-26L2 28', WHITE, 3, { 'stroke-opacity': 0.5 })),
  next: galleryArrow(),
  prev: galleryArrow('matrix(-1 0 0 1 22 0)'),
  remove: icon(
    { box: 20, root: printName },
    () => disc(20, 9, DANGER, pen(WHITE, 2)) + line(centred(CROSS, 20, 0.65), WHITE),
  ),
  add: icon({ box: 16, classes: 'svg-icon__add' }, () => shape(contour(centred(PLUS, 16, 1.55)), ACCENT)),
  info: icon({ box: 16, classes: 'svg-icon__info' }, () =>
    shape(contour(centred(RING + LETTER_I, 16, 0.84), FINE_PEN_WIDTH), '#ffffff'),
  ),
  edit: icon({ box: 24, classes: 'svg-icon__edit' }, () => shape(PENCIL, ACCENT)),
  search: icon({ box: 24, classes: 'svg-icon__search' }, () => line(MAGNIFIER, INK)),
  clear: icon({ box: 24, classes: 'svg-icon__clear' }, () => line(CROSS, INK)),
  copy: icon({ box: 24, classes: 'svg-icon__copy' }, () =>
    shape(contour(`${box(4, 8, 12, 12)}M8.2 5.2A2 2 0 0 1 10 4h8a2 2 0 0 1 2 2v8a2 2 0 0 1-1.2 1.8`), '#112D60'),
  ),
  'copy-invite': variants(icon({ box: 24, callerClass: 'dropped' }, invitation), {
    stroke: icon({ box: 24, classes: 'svg-icon__copy' }, invitation),
  }),
  delete: variants(
    icon({ box: 12 }, () => shape(contour(centred(CROSS, 12, 1), 2), INK)),
    {
      small: icon(
        { box: 12, classes: 'svg-icon__close-small', callerClass: 'last' },
        () => plate(12, 1) + shape(contour(centred(CROSS, 12, 0.55), FINE_PEN_WIDTH), INK),
      ),
    },
  ),
  details: icon({ box: 16 }, () => line(centred(CHEVRON, 16, 1), INK, FINE_PEN_WIDTH, { 'stroke-linecap': 'square' })),
  loader: variants(
    icon({ ...loaderForm, box: 35, classes: 'loader-icon' }, (color) => group({ stroke: color }, busyRing(35))),
    {
      new: icon(
        {
          ...loaderForm,
          box: 50,
          classes: 'svg-icon__loader-spinner loader-spinner',
          // The stroke sits on the root here, and the ring inherits it, whereas the default loader
          // sets it on a group. An empty colour falls back to `INK` as well, because of `||`. The
          // picture is hidden from assistive technology.
          root: ({ options }) => ({ stroke: options?.color || INK, 'aria-hidden': true }),
        },
        () => busyRing(50),
      ),
    },
  ),
  back: icon({ box: 24, classes: 'svg-icon__back' }, () =>
    shape(contour(placed(CHEVRON, { turn: 90, scale: 1.6 }), 1.8), INK),
  ),
  'password-hidden': icon({ box: 24, classes: 'svg-icon__eye svg-icon__eye--close' }, () => line(EYELID, SECONDARY)),
  'password-visible': icon(
    { box: 24, classes: 'svg-icon__eye svg-icon__eye--open' },
    () => line(placed(EYELID, { turn: 180, x: 12, y: 10.8 }), INK) + shape(circle(12, 14.6, 3), INK),
  ),
  more: icon({ box: [4, 18] }, () => shape(circle(2, 2, 2) + circle(2, 9, 2) + circle(2, 16, 2), INK)),
  upload: transferButton('m8 8 6 6m0-6-6 6'),
  'download-file': transferButton('M11 7v8m-3.2-3.2L11 15l3.2-3.2'),
  reload: icon(
    { ...overMedia, box: 44, size: 30 },
    () =>
      disc(44, 22, MEDIA_SHADE, { 'fill-opacity': 0.55 }) +
      shape(contour('M27 30.66A10 10 0 1 1 32 22v1.5m-4-3.8 4 4 4-4', 2.4), WHITE),
  ),
  'plus-circle-filled': signOnDisc('plus', PLUS, 0.8),
  'minus-circle-filled': signOnDisc('minus', 'M7.5 12h9', 0.4),
  'check-circle-filled': signOnDisc('check', SMALL_TICK, 0.4),
} satisfies IconMap;
