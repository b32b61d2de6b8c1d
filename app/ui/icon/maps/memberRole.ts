/*
 * Draws the signs for a member's role, in two families. The badges are white figures on a coloured
 * disc, and the indicators are bare lines for use beside text. A demoted role reuses the figure of
 * the role and passes it through struck. Placements kept as constants hold the figures of one
 * family at the same spot and scale.
 */
import {
  ACCENT,
  circle,
  contour,
  disc,
  FINE_PEN_WIDTH,
  group,
  line,
  type Placement,
  placed,
  shape,
  struck,
  WHITE,
} from '../drawing';
import { CROWN, HEAD, keypad, OPEN_CROWN, SHOULDERS } from '../glyphs';
import { type IconForm, icon } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';

const BADGE = 'var(--color-active)';
/**
 * Shrinks a figure drawn for a box of 24 to 14.4, which fits within the disc of 20; BARE, at 0.88,
 * is for figures without a disc.
 */
const IN_BADGE: Placement = { x: 10, y: 9.8, scale: 0.6 };
const BARE: Placement = { x: 10.5, y: 10, scale: 0.88 };
const STRIKE_ACROSS: Placement = { scale: 1.1 };

/**
 * The head and shoulders are placed first and the microphone stand is then added in final
 * coordinates, so moving the person does not move the stand.
 */
const OPEN_SPEAKER = `${placed(HEAD + SHOULDERS, { x: 9, y: 12.5, scale: 0.92 })}M20.5 19.6V14L18 11`;
const FLOOR_HOLDER = `${circle(14, 8.3, 3.6)}M4.5 4a1.5 1.5 0 0 1 3 0v6a3.5 3.5 0 0 0 3.5 3.5h5a5 5 0 0 1 5 5v.5a1.5 1.5 0 0 1-1.5 1.5h-10A1.5 1.5 0 0 1 8 19v-3.2A6.5 6.5 0 0 1 4.5 10z`;

/** The body with the microphone, then the head. */
function speaker(color: string, placement: Placement): string {
  const person = { x: 9, y: 12.5, scale: 0.92 };
  // The stand has the normal pen and the short stroke above it a width of 3.4, which makes the
  // thick head of the microphone. Both become outlines before the outer placement, so they shrink
  // with the figure: at 0.6 the 3.4 comes out as 2.04. In openSpeaker the placement comes first,
  // and the pen width stays the same at any scale.
  const microphone = contour('M21 19.6V14l-2.5-3') + contour('M17 9.2l1.2 1.4', 3.4);
  return [placed(SHOULDERS, person) + microphone, placed(HEAD, person)]
    .map((part) => shape(placed(part, placement), color))
    .join('');
}

/** The same as a line, for chips and menus. */
const openSpeaker = (color: string, placement: Placement) =>
  shape(contour(placed(OPEN_SPEAKER, placement), FINE_PEN_WIDTH), color);

/**
 * The drawing gets its colour as an argument from icon, so it should use that argument and not
 * name ACCENT itself.
 */
function indicator(name: string, size: IconForm['box'], draw: (color: string) => string): IconTemplate {
  return icon({ box: size, classes: `svg-icon__${name}-indicator`, isSizable: true, color: ACCENT }, draw);
}

/**
 * Unlike the indicators above, this form names no colour, and the two icons that use it pass none
 * to shape or struck. Its size of 1em follows the font size of the text around it.
 */
const floorForm = { size: '1em', classes: 'ui-kit-icon__temp-speaker' };

export const memberRole = {
  admin: icon({ box: 20, classes: 'svg-icon__admin' }, () =>
    group({}, disc(20, 10, BADGE), shape(placed(CROWN, IN_BADGE), WHITE)),
  ),
  'admin-indicator': indicator('admin', [21, 20], (color) => shape(contour(placed(OPEN_CROWN, BARE)), color)),
  'demoted-admin-indicator': indicator('demoted-admin', 24, (color) =>
    struck(shape(contour(OPEN_CROWN), color), color, STRIKE_ACROSS),
  ),
  speaker: icon({ box: 20, classes: 'svg-icon__speaker' }, () => disc(20, 10, BADGE) + speaker(WHITE, IN_BADGE)),
  'speaker-indicator': indicator('speaker', [21, 20], (color) => openSpeaker(color, BARE)),
  'demoted-speaker-indicator': indicator('demoted-speaker', 24, (color) =>
    struck(openSpeaker(color, {}), color, { x: 10, y: 14.5, scale: 0.95 }),
  ),
  'temp-speaker-indicator': icon({ ...floorForm, box: [21, 20] }, () =>
    shape(contour(placed(FLOOR_HOLDER, BARE), FINE_PEN_WIDTH)),
  ),
  'demoted-temp-speaker-indicator': icon({ ...floorForm, box: 24 }, () =>
    struck(shape(contour(FLOOR_HOLDER)), undefined, { x: 10, y: 14.5, scale: 0.95 }),
  ),
  phone: icon({ box: 12, classes: 'svg-icon__phone' }, () => line(keypad(6, 3, 1.6, 0.4), ACCENT, 0.7)),
} satisfies IconMap;
