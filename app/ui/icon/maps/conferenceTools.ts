/*
 * Builds the full-size icons of the conference screen and joins them with the entries of
 * `toolButtons`. Two factories make the plain line icons and the window switches, the latter on a
 * plate; the remaining entries call `icon` directly. Glyphs and local paths are scaled to the box,
 * then stroked with `line` or filled with `shape`. Backgrounds come first in the string, since
 * later parts cover earlier ones.
 */
import {
  ACCENT,
  around,
  box,
  centred,
  circle,
  contour,
  disc,
  edged,
  FINE_PEN_WIDTH,
  INK,
  line,
  PAPER,
  PEN_WIDTH,
  pen,
  placed,
  plate,
  shape,
  solid,
  WHITE,
} from '../drawing';
import { BUBBLE, GEAR, HANDSET, PAIR, SCREEN, SCREEN_STAND, SHARE_ARROW, SOLID_SCREEN } from '../glyphs';
import { icon, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { BUTTON_EDGE, hangUpButton } from './sharedPictures';
import { toolButtons } from './toolButtons';

/**
 * One wide box above two small ones, filling 4 to 20 both ways with gaps of 3. The default icon
 * strokes this path, and the variant named `stroke` fills it through `solid`.
 */
const SPEAKER_LAYOUT = box(4, 4, 16, 7.5) + box(4, 14.5, 6.5, 5.5, 1.5) + box(13.5, 14.5, 6.5, 5.5, 1.5);
/**
 * Spans 2.5 to 20.5 across and 4 to 17 down. The `stroke` variant of `remote-control` repeats
 * these edges in a path of its own, left open at the lower right for the pointer, so a change here
 * must be made there too.
 */
const CONTROLLED_SCREEN = box(2.5, 4, 18, 13);
/**
 * The tip is at 15 13. The `stroke` variant uses these coordinates as they are, whereas the
 * default moves and enlarges the pointer.
 */
const POINTER = 'M15 13l7 2.7-3 1.3-1.3 3z';
/**
 * Stands one unit left of the screen's middle at x 11.5, away from the pointer.
 */
const controlArrow = () => placed(SHARE_ARROW, { x: 10.5, y: 12 });

/**
 * `size` sets the box, so `draw` must return path data for that same measure. The ink is fixed;
 * only the width can be changed, as `settings` does with 1.4.
 */
function lineTool(name: string, size: number, draw: () => string, width = PEN_WIDTH): IconTemplate {
  return icon({ box: size, classes: `svg-icon__${name}` }, () => line(draw(), INK, width));
}

/**
 * The plate has to come before the line, or an opaque one would hide it. `switch-to-small` passes
 * `transparent`, so what lies behind the icon shows through.
 */
function windowSwitch(name: string, plateColor: string, draw: () => string, width = PEN_WIDTH): IconTemplate {
  return icon({ box: 24, classes: `svg-icon__${name}` }, () => plate(24, 4, plateColor) + line(draw(), INK, width));
}

/**
 * `toolButtons` is spread first, so an entry below with the same key would replace the one from
 * there. In `share-screen` the stroke follows the spread of `BUTTON_EDGE` for the same reason: it
 * overrides any stroke set there.
 */
export const conferenceTools = {
  ...toolButtons,
  'audio-call': icon(
    { box: 40, size: 34, classes: 'svg-icon svg-icon__audiocall audio-call-button' },
    () => disc(40, 19.5, ACCENT) + shape(centred(HANDSET, 40, 1.15), WHITE),
  ),
  'switch-to-modal': windowSwitch('switch-to-modal', PAPER, () => centred(BUBBLE, 24, 0.85), 1.25),
  'switch-to-small': windowSwitch('switch-to-small', 'transparent', () => 'M7 7h10'),
  'switch-to-full': windowSwitch('switch-to-full', PAPER, () => `m6 6 12 12${around('M6 11V6h5', 2)}`),
  'finish-call': icon({ box: 24, size: 20, classes: 'svg-icon__call-end' }, hangUpButton),
  recording: icon(
    { box: 30, classes: 'svg-icon__recording' },
    () => line(circle(15, 15, 10.5), INK, 1.3) + disc(30, 5, INK),
  ),
  'share-screen': icon(
    { box: 20, classes: 'share-screen-button' },
    () =>
      disc(20, 9.75, ACCENT, { ...BUTTON_EDGE, stroke: ACCENT }) +
      shape(centred(SOLID_SCREEN, 20, 0.6), WHITE) +
      line(centred(SHARE_ARROW, 20, 0.6), ACCENT, 1),
  ),
  'screen-shared': lineTool('screen-shared', 30, () => centred(SCREEN + SCREEN_STAND + SHARE_ARROW, 30)),
  'add-user': icon({ box: 30, classes: 'svg-icon__add-user' }, () => edged(contour(centred(PAIR, 30), 1), INK, 0.5)),
  settings: lineTool('settings', 26, () => centred(GEAR + circle(12, 12, 2.8), 26, 1.15), 1.4),
  'switch-to-mosaic-video': lineTool('switch-to-mosaic-video', 24, () => around(box(4, 4, 6.5, 6.5), 4)),
  'switch-to-full-video': variants(
    lineTool('switch-to-full-video', 24, () => SPEAKER_LAYOUT),
    { stroke: icon({ box: 24 }, () => shape(solid(SPEAKER_LAYOUT), INK)) },
  ),
  'switch-to-full-screen': lineTool('switch-to-full-screen', 24, () => around('M4 8.5V4h4.5M4 4l5.5 5.5', 4)),
  reduce: lineTool('reduce', 24, () => around('M9 4v3a2 2 0 0 1-2 2H4', 4)),
  'remote-control': variants(
    // The details take the page's colour: plain white would vanish on the light ink of the dark theme.
    icon(
      { box: 24, classes: 'svg-icon__remote-control svg-icon__remote-control--fill' },
      () =>
        edged(CONTROLLED_SCREEN, INK, PEN_WIDTH) +
        line(controlArrow(), PAPER) +
        shape(placed(POINTER, { x: 10, y: 10.6, scale: 1.25 }), PAPER, pen(INK, FINE_PEN_WIDTH)),
    ),
    {
      stroke: lineTool(
        'remote-control',
        24,
        () => `M20.5 12V6a2 2 0 0 0-2-2h-14a2 2 0 0 0-2 2v9a2 2 0 0 0 2 2H13${controlArrow()}${POINTER}`,
      ),
    },
  ),
} satisfies IconMap;
