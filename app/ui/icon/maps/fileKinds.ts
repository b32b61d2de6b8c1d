/*
 * Draws the badges for files: a sheet with the extension written on it, and round badges for video
 * and audio. The sheet is a variable icon because its callback reads the label and the colour from
 * the values it receives, while the two round ones take nothing.
 */
import { centred, contour, disc, edged, element, escaped, shape, WHITE } from '../drawing';
import { CAMERA, FILE_SHEET, LOUDSPEAKER } from '../glyphs';
import { icon, variableIcon } from '../icon';
import type { IconMap } from '../iconTypes';
import { deviceOn } from './sharedPictures';

/** Four wide letters would run over the sheet's edges. */
const SQUEEZED = { textLength: 25, lengthAdjust: 'spacingAndGlyphs' };

export const fileKinds = {
  'file-extension': variableIcon(
    { box: [30, 36], classes: 'svg-icon__file-extension' },
    ({ fileExtensions, colorFileExtensions }) => {
      const label = String(fileExtensions ?? '');
      const type = { 'font-family': 'Roboto-Medium, Roboto', 'font-size': 12, 'font-weight': 400 };
      // A label such as docx has four letters and is set to a length of 25 in the box of 30. With
      // pdf the condition is false, and spreading false adds nothing.
      const place = { x: '50%', y: 24, 'text-anchor': 'middle', ...(label.length > 3 && SQUEEZED) };
      // The label comes from the caller, so it passes through escaped before it joins the markup
      // string.
      return (
        shape(FILE_SHEET.sheet, String(colorFileExtensions ?? '')) +
        shape(FILE_SHEET.flap, WHITE, { 'fill-opacity': 0.5 }) +
        element('text', { ...place, ...type, fill: WHITE }, ` ${escaped(label)}`)
      );
    },
  ),
  'file-video': icon(
    { box: 44, classes: 'svg-icon__file-video' },
    () => disc(44, 22, WHITE) + deviceOn(CAMERA, 'var(--main-color-btn-call-panel)', { x: 22, scale: 1.15 }),
  ),
  'file-audio': icon({ box: 34, classes: 'svg-icon__file-audio' }, () => {
    // Radius 16 in a box of 34 leaves 1 unit around the disc for its stroke.
    const color = 'var(--main-audio-file-icon)';
    return (
      disc(34, 16, color, { stroke: color }) +
      shape(centred(LOUDSPEAKER.body, 34, 1), WHITE) +
      edged(contour(centred(LOUDSPEAKER.lines, 34, 1), 1), WHITE, 0.5)
    );
  }),
} satisfies IconMap;
