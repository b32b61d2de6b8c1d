/*
 * Builds the document icons: file types, and commands such as copy, upload and delete. The two
 * suite icons are imported ready-made, and the rest combine a sheet outline with the logo mark, an
 * arrow or a cross. Most paths go through `contour`, so lines end up as filled areas that take one
 * ink.
 */
import { centred, contour, INK, PANEL_INK, placed, polygon, shape } from '../drawing';
import { logoMark, logoParts, SHEET } from '../glyphs';
import { type IconForm, icon, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { anySuiteDocument, suiteDocument } from './suiteDocument';

/** With room for a sign at its lower right. */
const OPEN_SHEET = 'M18.5 11.5v-3l-5-5h-6a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2h4M13.5 3.5v3a2 2 0 0 0 2 2h3';

/**
 * Leaves out the colour on purpose of use: the default adds `INK` and the `stroke` variant
 * `PANEL_INK`, which is their only difference.
 */
const extensionForm: IconForm = { box: 24, classes: 'svg-icon__nerlodocument-extension', isSizable: true };

/**
 * The sheet is appended to the logo's parts, so one `map` paints them all in the colour that the
 * icon receives.
 */
const markedSheet = (color: string) =>
  [...logoParts(7.5, 12, 14.3), contour(centred(SHEET, 24, 1.08))].map((part) => shape(part, color)).join('');

/**
 * The name is put before `-document`: `copy` gives `svg-icon__copy-document`.
 */
function command(name: string, draw: () => string): IconTemplate {
  return icon({ box: 24, classes: `svg-icon__${name}-document` }, draw);
}

export const documents = {
  'nerlo-document': suiteDocument,
  'nerlo-document-all-types': anySuiteDocument,
  'nerlo-document-extension': variants(icon({ ...extensionForm, color: INK }, markedSheet), {
    stroke: icon({ ...extensionForm, color: PANEL_INK }, markedSheet),
  }),
  'convert-to-document': icon({ box: [20, 16], classes: 'svg-icon__convert-to-document' }, () => {
    // Arc and head are one path, so they turn together.
    const arrow = contour('M7.3 7.8a6.3 6.3 0 0 1 11 3.7', 2) + polygon(0.5, [14.4, 11], [22.2, 11], [18.3, 15.4]);
    // The second copy is turned by 180 about 10 8, the middle of the box, which sends the tip from
    // 18.3 15.4 to 1.7 0.6. The two arrows chase each other in a ring.
    return [0, 180].map((turn) => shape(placed(arrow, { x: 10, y: 8, turn }), INK)).join('');
  }),
  'copy-document': command('copy', () =>
    shape(contour(`${placed(SHEET, { x: 13.5, y: 10.5, scale: 0.9 })}M4.2 7.5V19a2 2 0 0 0 2 2h8.8`), INK),
  ),
  'upload-document': command(
    'upload',
    () =>
      shape(contour(placed(OPEN_SHEET, { x: 11, y: 12 })), INK) +
      shape(contour('M15.5 17h6M19 14.5l2.5 2.5-2.5 2.5'), INK) +
      shape(logoMark(6.5, 10.3, 13.7), INK),
  ),
  'open-document': command('open', () => shape(contour(`${OPEN_SHEET}M14.5 18.7v-4h4m-4 0 6 6`), INK)),
  'delete-document': command('delete', () => shape(contour(`${SHEET}M10 12.5l4 4m0-4-4 4`), INK)),
} satisfies IconMap;
