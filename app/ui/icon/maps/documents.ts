import { centred, contour, EVEN_ODD, INK, PANEL_INK, placed, polygon, shape } from '../drawing';
import { BLOCK_PLUS, logoMark, logoParts, SHEET, SOLID_FOLD, SOLID_SHEET } from '../glyphs';
import { type IconForm, icon, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { anySuiteDocument, suiteDocument } from './suiteDocument';

const extensionForm: IconForm = { box: 24, classes: 'svg-icon__nerlodocument-extension', isSizable: true };

function command(name: string, draw: () => string): IconTemplate {
  return icon({ box: 24, classes: `svg-icon__${name}-document` }, draw);
}

export const documents = {
  'nerlo-document': suiteDocument,
  'nerlo-document-all-types': anySuiteDocument,
  'nerlo-document-extension': variants(
    icon({ ...extensionForm, color: INK }, (color) => shape(SOLID_SHEET + logoMark(8, 12, 14.7), color, EVEN_ODD)),
    {
      stroke: icon(
        { ...extensionForm, color: PANEL_INK },
        (color) =>
          logoParts(7.5, 12, 14.3)
            .map((part) => shape(part, color))
            .join('') + shape(contour(centred(SHEET, 24, 1.08)), color),
      ),
    },
  ),
  'convert-to-document': icon({ box: [20, 16], classes: 'svg-icon__convert-to-document' }, () => {
    const arrow = contour('M7.3 7.8a6.3 6.3 0 0 1 11 3.7', 2) + polygon(0.5, [14.4, 11], [22.2, 11], [18.3, 15.4]);
    return [0, 180].map((turn) => shape(placed(arrow, { x: 10, y: 8, turn }), INK)).join('');
  }),
  'copy-document': command('copy', () =>
    shape(
      placed(SOLID_SHEET, { x: 13.5, y: 10.5, scale: 0.85 }) + contour('M4.7 7.5v11A2.5 2.5 0 0 0 7.2 21h8.3'),
      INK,
    ),
  ),
  'upload-document': command(
    'upload',
    () =>
      shape(contour('M17.5 12V8.5l-5-5h-6a2 2 0 0 0-2 2v13a2 2 0 0 0 2 2h8m-2-17v3a2 2 0 0 0 2 2h3'), INK) +
      shape(contour('M15.5 17h6M19 14.5l2.5 2.5-2.5 2.5'), INK) +
      shape(logoMark(6.5, 10.3, 13.7), INK),
  ),
  'open-document': command('open', () =>
    shape(
      `M7 2.75h5.5V7a2.75 2.75 0 0 0 2.75 2.75h4V13H14a2 2 0 0 0-2 2v6.25H7A2.25 2.25 0 0 1 4.75 19V5A2.25 2.25 0 0 1 7 2.75z${SOLID_FOLD}${contour('M14.8 19.8v-4h4m-4 0 5 5')}`,
      INK,
    ),
  ),
  'delete-document': command('delete', () =>
    shape(SOLID_SHEET + placed(BLOCK_PLUS, { x: 12, y: 15.3, scale: 0.8, turn: 45 }), INK, EVEN_ODD),
  ),
} satisfies IconMap;
