import { crossed, drawIcon, drawVariants, line } from './drawIcon';
import { ICON_TYPE } from './IconWrapper';

const MICROPHONE = 'M9 6.5a3 3 0 0 1 6 0v5a3 3 0 0 1-6 0zM6 11.5a6 6 0 0 0 12 0M12 17.5v3';
const CAMERA = 'M5 6.5h9a2 2 0 0 1 2 2v7a2 2 0 0 1-2 2h-9a2 2 0 0 1-2-2v-7a2 2 0 0 1 2-2zM16 10.5 21 8v8l-5-2.5';
const SCREEN = 'M5 4.5h14a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-14a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2zM8.5 20h7';
const SHARE_ARROW = 'M12 13.5V8m-2.5 2.3L12 7.8l2.5 2.5';
const DISC = 'M0 12a12 12 0 1 0 24 0 12 12 0 1 0-24 0';
const BUTTON = { viewBox: '0 0 24 24', fill: 'none' };

export const MicrophoneIcon = drawIcon('ui-kit-icon__microphone', line(MICROPHONE));
export const MicrophoneCrossedIcon = drawIcon('ui-kit-icon__microphone-crossed', crossed(line(MICROPHONE)));
export const CameraIcon = drawIcon('ui-kit-icon__camera', line(CAMERA));
export const CameraCrossedIcon = drawIcon('ui-kit-icon__camera-crossed', crossed(line(CAMERA)));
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
    <path
      className="call-start-handset"
      d="M8 6.5h1.2l1.3 3.2-1.3 1.2a8 8 0 0 0 3.9 3.9l1.2-1.3 3.2 1.3V16a1.5 1.5 0 0 1-1.6 1.5 10.2 10.2 0 0 1-9.4-9.4A1.5 1.5 0 0 1 8 6.5"
    />
  </>,
  BUTTON,
);
export const CallEndIcon = drawIcon(
  'ui-kit-icon__call-end',
  <>
    <path d={DISC} />
    <path d="M5.5 11.8a10.2 10.2 0 0 1 13 0 1.5 1.5 0 0 1 .1 2.2l-.8.8-3.1-1.3v-1.7a8 8 0 0 0-5.4 0v1.7l-3.1 1.3-.8-.8a1.5 1.5 0 0 1 .1-2.2" />
  </>,
  BUTTON,
);
