/*
 * Builds the small conference icons, chiefly pairs that show a device switched on or off. They
 * come in two styles: buttons put a device picture on a coloured disc, and indicators draw it bare
 * as a line in a given colour. A few factories turn a name and a `Device` into a finished icon, so
 * a new device needs only its glyph and calls to them. The bare off states add a strike through
 * `struck`, which must get the same placement as the picture it crosses.
 */
import {
  ACCENT,
  centred,
  contour,
  disc,
  EVEN_ODD,
  FINE_PEN_WIDTH,
  INK,
  line,
  MUTE,
  PAPER,
  type Placement,
  placed,
  plate,
  shape,
  struck,
  WHITE,
} from '../drawing';
import {
  BLOCK_SHARE_ARROW,
  CAMERA,
  type Device,
  HAND,
  HANDSET,
  LOUDSPEAKER,
  logoMark,
  MICROPHONE,
  SCREEN,
  SHARE_ARROW,
  SHEET,
  SOLID_HAND,
  SOLID_SCREEN,
} from '../glyphs';
import { type IconForm, icon, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { BUTTON_EDGE, deviceOff, deviceOn, hangUpButton } from './sharedPictures';

/**
 * The default colour of the off indicators; the off buttons fall back to `MUTE` instead.
 */
const INACTIVE = 'var(--main-color-btn-no-active)';
/**
 * On a grid of 24 this gives a square of about 16.3. Its corners lie 11.5 from the middle, just
 * inside the disc's radius of 11.75, so a picture cannot stick out.
 */
const ON_BUTTON: Placement = { scale: 0.68 };
/**
 * Puts the middle at 10, for a box of 20. The scaled grid is about 21.1 wide, slightly more than
 * the box, so a glyph that touched the edge of its grid would be clipped.
 */
const BARE: Placement = { x: 10, scale: 0.88 };
/**
 * Screen and arrow form one path. Under the even-odd rule the arrow becomes a hole in the white
 * screen, and the disc's colour shows through it.
 */
const SHARING_SCREEN = SOLID_SCREEN + BLOCK_SHARE_ARROW;

/**
 * `name` only builds the class: `micro` gives `micro-on-button-mini`. The colours are fixed,
 * unlike those of `buttonOff`.
 */
function buttonOn(name: string, device: Device): IconTemplate {
  return icon(
    { box: 24, classes: `${name}-on-button-mini` },
    () => disc(24, 11.75, ACCENT, BUTTON_EDGE) + deviceOn(device, WHITE, ON_BUTTON, FINE_PEN_WIDTH),
  );
}

/**
 * `form` is spread last and can replace the box or the classes. The camera uses it to become
 * sizable with a colour of its own.
 */
function buttonOff(name: string, device: Device, form?: Partial<IconForm>): IconTemplate {
  // The microphone and loudspeaker forms set no colour, so `MUTE` steps in here. The colour goes
  // to the disc only, not to the picture.
  return icon(
    { box: 24, classes: `${name}-off-button-mini`, ...form },
    (color) => disc(24, 11.75, color || MUTE, BUTTON_EDGE) + deviceOff(device, ON_BUTTON, FINE_PEN_WIDTH),
  );
}

/**
 * `form` overrides the defaults: `share-screen-off` swaps the box for 24 and sets a size of 20.
 * Passing `classes` would drop the class built from `name`.
 */
function indicator(name: string, form: Partial<IconForm>, draw: (color: string) => string): IconTemplate {
  return icon({ box: 20, classes: `${name}-indicator`, isSizable: true, ...form }, draw);
}

/** Beside names and in menus, as a line. The disc of a button carries the filled picture. */
const bare = ({ body, lines }: Device, color: string) => line(placed(body + lines, BARE), color);

const indicatorOn = (name: string, device: Device) =>
  indicator(`${name}-on`, { color: ACCENT }, (color) => bare(device, color));

/**
 * Picture and strike both use `BARE`. Changing the placement of one alone would pull the line off
 * the picture.
 */
const indicatorOff = (name: string, device: Device) =>
  indicator(`${name}-off`, { color: INACTIVE }, (color) => struck(bare(device, color), color, BARE));

/**
 * A size of `1em` follows the font size of the surrounding text. `isSizable` is left to the
 * entries, because the off indicator does not set it.
 */
const handForm = { size: '1em', classes: 'hand-rising' };

/**
 * The placement of a strike depends on how the picture was drawn. Pictures left on the grid of 24
 * get a strike with a scale of 1.1, while the `stroke` variant of `micro-off-mini` extends `BARE`
 * and mirrors it, so that its strike runs along the other diagonal.
 */
export const conferenceToolsMini = {
  'micro-on-mini': buttonOn('micro', MICROPHONE),
  'micro-off-mini': variants(buttonOff('micro', MICROPHONE), {
    stroke: icon({ box: 20 }, () => struck(bare(MICROPHONE, INK), INK, { ...BARE, isMirrored: true })),
  }),
  'micro-on-indicator': indicatorOn('micro', MICROPHONE),
  'micro-off-indicator': indicatorOff('micro', MICROPHONE),
  'camera-on-mini': buttonOn('camera', CAMERA),
  'camera-on-indicator': indicatorOn('camera', CAMERA),
  'camera-off-mini': buttonOff('camera', CAMERA, { isSizable: true, color: MUTE }),
  'camera-off-indicator': indicatorOff('camera', CAMERA),
  'audio-call-mini': icon(
    { box: 20, classes: 'audio-call-button' },
    () => disc(20, 10, ACCENT) + shape(centred(HANDSET, 20, 0.62), WHITE),
  ),
  'audio-on-mini': buttonOn('audio', LOUDSPEAKER),
  'audio-off-mini': buttonOff('audio', LOUDSPEAKER),
  'share-screen-mini': variants(
    icon(
      { box: 20, classes: 'share-screen-button', isSizable: true, color: ACCENT },
      (color) => disc(20, 10, color) + shape(centred(SHARING_SCREEN, 20, 0.6), WHITE, EVEN_ODD),
    ),
    {
      stroke: icon({ box: 20, isSizable: true, color: INK }, (color) =>
        shape(contour(centred(SCREEN + SHARE_ARROW, 20, 0.95)), color),
      ),
    },
  ),
  'share-screen-on-indicator': indicator('share-screen-on', { color: ACCENT }, (color) =>
    line(placed(SCREEN + SHARE_ARROW, BARE), color),
  ),
  'share-screen-off-indicator': indicator('share-screen-off', { box: 24, size: 20, color: INACTIVE }, (color) =>
    struck(line(SCREEN + SHARE_ARROW, color), color, { scale: 1.1 }),
  ),
  'share-document-off-indicator': indicator('share-document-off', { box: 24, color: INACTIVE }, (color) =>
    struck(line(SHEET, color) + shape(logoMark(6, 12, 15), color), color, { scale: 1.1 }),
  ),
  'switch-to-modal-mini': icon(
    { box: 24, classes: 'svg-icon__switch-to-modal' },
    () => plate(24, 4, PAPER) + line('m9 9 9 9m0-6v6h-6', INK),
  ),
  'hand-rising-on-indicator': variants(
    icon({ ...handForm, box: 20, isSizable: true }, () => shape(placed(SOLID_HAND, BARE), 'currentColor')),
    { stroke: icon({ ...handForm, box: 24, isSizable: true }, () => line(HAND, 'currentColor')) },
  ),
  'hand-rising-off-indicator': icon({ ...handForm, box: 24 }, () =>
    struck(line(HAND, 'currentColor'), 'currentColor', { scale: 1.1 }),
  ),
  'finish-call-mini': icon({ box: 24, size: 20, classes: 'svg-icon__call-end' }, hangUpButton),
} satisfies IconMap;
