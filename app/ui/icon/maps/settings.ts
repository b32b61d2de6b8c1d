/*
 * Draws the icons of the settings screen. Section icons share one build: section paints a full
 * disc of 36 and adds the white picture on top. Details inside a picture are either holes made by
 * the even-odd rule or shapes in the disc's colour, and both let the disc seem to show through.
 * The remaining icons are separate drawings with boxes of their own.
 */
import {
  box,
  centred,
  circle,
  contour,
  disc,
  EVEN_ODD,
  FINE_PEN_WIDTH,
  group,
  line,
  PANEL_INK,
  pen,
  placed,
  shape,
} from '../drawing';
import { GEAR, MAP_PIN, MAP_PIN_EYE, PLAY, PLUS, SHIELD, SOLID_PERSON } from '../glyphs';
import { icon } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';

/**
 * Used for the disc and again for the play sign, so the two must stay the same colour for the sign
 * to look cut out.
 */
const MEDIA_GREEN = '#81C784';
const LOCALIZATION_RED = '#FE9596';

function section(color: string, draw: () => string): IconTemplate {
  return icon({ box: 36 }, () => disc(36, 18, color) + draw());
}

/**
 * One path holds the window and all its details, and the even-odd rule turns whatever lies inside
 * the frame into a hole. The details must not overlap one another, as a doubly covered area would
 * be filled again. The buttons start 2.2 apart and are 1.3 wide, which leaves gaps of 0.9.
 */
function browserWindow(): string {
  const buttons = [11.6, 13.8, 16].map((x) => box(x, 12.2, 1.3, 1.3, 0.3)).join('');
  const content = `M11.5 20.8l3.5-3.8 2.4 2.5 1.4-1.2 2.4 2.5z${circle(22.6, 17.4, 1.2)}${box(11.5, 22.1, 8, 1.2, 0.6)}`;
  return shape(`${box(10, 11, 16, 14)}${buttons}M10 14.5h16v.8H10z${content}`, 'white', EVEN_ODD);
}

function globe(): string {
  const lands = 'M19 12.5h3l3 3.5-2.5 1.5-2.5-1 .5-2zM16.5 19.5l3-.8 2.5 2.3-1.5 4-2.2.3.2-2.8z';
  // The pin's stroke has the colour of the disc and is painted before the fill, which then covers
  // its inner half. Of the width of 2, 1 stays visible and separates the pin from the globe.
  const pin = (part: string) => placed(part, { x: 13.7, y: 14.7, scale: 0.55 });
  return (
    shape(contour(circle(19, 19, 6.5), FINE_PEN_WIDTH) + lands, 'white') +
    shape(pin(MAP_PIN + MAP_PIN_EYE), 'white', { ...EVEN_ODD, ...pen(LOCALIZATION_RED, 2), 'paint-order': 'stroke' })
  );
}

/**
 * In system-settings the circle is a hole in the gear. The transform takes the centre at 32 to
 * 10.67 + 32 × 0.66 = 31.79, so the reduced gear stays almost in the middle of the box of 64.
 */
export const settings = {
  profile: section('#FFD181', () => shape(centred(SOLID_PERSON, 36, 0.94), 'white')),
  interface: section('#7A8BEE', browserWindow),
  media: section(
    MEDIA_GREEN,
    () => shape(box(10, 12, 16, 12, 2.5), 'white') + shape(centred(PLAY, 36, 0.58), MEDIA_GREEN),
  ),
  localization: section(LOCALIZATION_RED, globe),
  privacy: section('#95C5FE', () =>
    shape(centred(`${SHIELD}M11.1 12.3a2 2 0 1 1 1.8 0l.4 3.2h-2.6z`, 36, 1), 'white', EVEN_ODD),
  ),
  'system-settings': icon(
    { box: 64, size: 36 },
    () =>
      disc(64, 32, '#C8A2C8') +
      shape(centred(GEAR, 64, 3) + circle(32, 32, 12), 'white', {
        ...EVEN_ODD,
        transform: 'translate(10.67 10.67) scale(.66)',
      }),
  ),
  permissions: icon({ box: 24, classes: 'svg-icon__permissions', isSizable: true, color: PANEL_INK }, (color) =>
    shape(
      contour('M10.3 10.3a5.3 5.3 0 1 1 3.4 3.4L12 15.4H9.8v2.4H7.4v2.7H3.5v-3.4z') + circle(16.6, 7.4, 1.2),
      color,
    ),
  ),
  return: icon({ box: 25, left: -0.5, size: 26 }, () =>
    group(
      { 'stroke-miterlimit': 10 },
      ...['M2 6.6h9', 'M2 12.5h9', 'M2 18.4h9', 'M14.5 6.6H16a5.9 5.9 0 0 1 0 11.8h-1.5', 'M17.5 3.6l-3 3 3 3'].map(
        (stroke) => line(stroke, '#0F0F0F'),
      ),
    ),
  ),
  'add-image': icon({ box: 32 }, () => {
    // The frame breaks off between (13, 5.5) and (19.5, 12) to leave the corner to the plus.
    const picture =
      'M13 5.5H5.5a2 2 0 0 0-2 2v11a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V12M3.5 17 8.5 12l8.5 8.5M13.5 17l2.5-2.5 3.5 3';
    return line(centred(picture + placed(PLUS, { x: 19, y: 6, scale: 0.65 }), 32, 1.2), PANEL_INK);
  }),
} satisfies IconMap;
