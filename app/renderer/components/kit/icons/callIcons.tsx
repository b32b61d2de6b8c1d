/*
 * Draws the icons of a call: microphone, camera, screen sharing, layout modes, and the buttons
 * that start and end it. Most are lines in the kit's pen, and a crossed one reuses the picture of
 * its plain counterpart. The two call buttons replace the pen with a bare canvas and place a
 * handset on a disc.
 */
import { placed } from '../../../../ui/icon/drawing';
import { CAMERA, HANDSET, HUNG_UP_ON_BUTTON, MICROPHONE, SCREEN, SHARE_ARROW } from '../../../../ui/icon/glyphs';
import { crossed, drawIcon, drawVariants, line } from './drawIcon';
import { ICON_TYPE } from './IconWrapper';

/**
 * One element serves both the plain and the crossed icon, so a change to the glyph reaches both.
 */
const microphone = line(MICROPHONE.body + MICROPHONE.lines);
const camera = line(CAMERA.body);
/**
 * With a radius of 12 around 12, 12 the disc touches all four edges of the canvas.
 */
const DISC = 'M0 12a12 12 0 1 0 24 0 12 12 0 1 0-24 0';
/**
 * Takes the place of the whole pen and isn't merged with it. The shapes get no stroke and an empty
 * fill, so a stylesheet has to colour them.
 */
const BUTTON = { viewBox: '0 0 24 24', fill: 'none' };

export const MicrophoneIcon = drawIcon('ui-kit-icon__microphone', microphone);
export const MicrophoneCrossedIcon = drawIcon('ui-kit-icon__microphone-crossed', crossed(microphone));
export const CameraIcon = drawIcon('ui-kit-icon__camera', camera);
export const CameraCrossedIcon = drawIcon('ui-kit-icon__camera-crossed', crossed(camera));
export const ScreenSharingIcon = drawVariants('ui-kit-icon__screen-sharing', ICON_TYPE.FILLED, {
  [ICON_TYPE.FILLED]: (
    <>
      <path d={SCREEN} fill="currentColor" fillOpacity={0.2} />
      {line(SHARE_ARROW)}
    </>
  ),
  [ICON_TYPE.OUTLINED]: line(SCREEN + SHARE_ARROW),
});
export const ScreenSharingCrossedIcon = drawIcon('ui-kit-icon__screen-sharing-crossed', crossed(line(SCREEN)));
export const SpeakerModeIcon = drawIcon(
  'ui-kit-icon__speaker-mode',
  line(
    'M5.5 4.5h13a2 2 0 0 1 2 2v11a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2v-11a2 2 0 0 1 2-2zM3.5 15h17M9.2 15v4.5M14.8 15v4.5',
  ),
);
export const MosaicModeIcon = drawIcon(
  'ui-kit-icon__mosaic-mode',
  line('M5.5 4.5h13a2 2 0 0 1 2 2v11a2 2 0 0 1-2 2h-13a2 2 0 0 1-2-2v-11a2 2 0 0 1 2-2zM3.5 12h17M12 4.5v15'),
);
export const CallStartIcon = drawIcon(
  'ui-kit-icon__call-start',
  <>
    <path className="call-start-wrapper" d={DISC} />
    <path className="call-start-handset" d={placed(HANDSET, { scale: 0.7 })} />
  </>,
  BUTTON,
);
export const CallEndIcon = drawIcon(
  'ui-kit-icon__call-end',
  <>
    <path d={DISC} />
    <path d={placed(HANDSET, HUNG_UP_ON_BUTTON)} />
  </>,
  BUTTON,
);
