/*
 * Draws the icons for kinds of content, such as files, photos, sound, video and places, as lines
 * in the kit's pen.
 */
import { MAP_PIN, MAP_PIN_EYE, SHEET } from '../../../../ui/icon/glyphs';
import { drawIcon, line } from './drawIcon';

export const FileIcon = drawIcon('ui-kit-icon__file', line(SHEET));
export const NerloDocumentIcon = drawIcon('ui-kit-icon__nerlo-document', line(`${SHEET}M9 13h6M9 16.5h4`));
export const PhotoIcon = drawIcon(
  'ui-kit-icon__photo',
  line(
    'M5.5 4.5h13a2 2 0 0 1 2 2v11a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2v-11a2 2 0 0 1 2-2zM3.5 16 9 11l8.5 8.5M14 16l2.5-2.5 4 3.5M14.3 9a1.2 1.2 0 1 0 2.4 0 1.2 1.2 0 1 0-2.4 0',
  ),
);
export const AudioIcon = drawIcon(
  'ui-kit-icon__audio',
  line(
    'M4.5 17a2.5 2.5 0 1 0 5 0 2.5 2.5 0 1 0-5 0M14 15.5a2.5 2.5 0 1 0 5 0 2.5 2.5 0 1 0-5 0M9.5 17V6.5L19 4.5v11M9.5 10.5l9.5-2',
  ),
);
/**
 * The triangle is filled and also keeps the pen's stroke, so its corners come out rounded and it
 * is slightly larger than its path.
 */
export const VideoIcon = drawIcon(
  'ui-kit-icon__video',
  <>
    <rect x={3.5} y={5} width={17} height={14} rx={2} />
    <path d="M10.5 9.5v5l4-2.5z" fill="currentColor" />
  </>,
);
export const LocationIcon = drawIcon('ui-kit-icon__location', line(MAP_PIN + MAP_PIN_EYE));
