// The round buttons of the call's tool bar. Where a device can be chosen, a small "more" button bites into them.

import {
  ACCENT,
  circle,
  disc,
  EVEN_ODD,
  element,
  FINE_PEN_WIDTH,
  group,
  line,
  MUTE,
  type Placement,
  placed,
  shape,
  WHITE,
} from '../drawing';
import {
  BLOCK_SHARE_ARROW,
  CAMERA,
  CHEVRON,
  type Device,
  LOUDSPEAKER,
  MICROPHONE,
  SCREEN,
  SCREEN_STAND,
  SOLID_SCREEN,
  SOLID_SCREEN_STAND,
} from '../glyphs';
import { byFlag, icon } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { BUTTON_EDGE, deviceOff, deviceOn } from './sharedPictures';

interface Tool {
  /** The parameter that asks for the "more" part. */
  flag: string;
  /** The class by which the tool bar tells a click on that part. */
  selectClass: string;
  pictogram(isOn: boolean, placement: Placement): string;
  /** Has an edge in every state, and keeps its size without the "more" part. */
  isWide?: boolean;
}

const BITTEN_DISC = 'M27.59 44.42A22.5 22.5 0 1 1 42.97 31.83 10 10 0 0 0 27.59 44.42z';
/** Smaller by half the edge, which would be cut off at the view box. */
const EDGED_BITTEN_DISC = 'M27.45 44.19A22.25 22.25 0 1 1 42.78 31.65 10 10 0 0 0 27.45 44.19z';

/** Beside the strike, which would leave nothing of an arrow in the middle. */
const OFF_ARROW = 'M7.5 11.5V7.3M5.8 8.9l1.7-1.7 1.7 1.7';

function toolButton(name: string, tool: Tool, isOn: boolean): IconTemplate {
  const classes = `${name}-button`;
  const color = isOn ? ACCENT : MUTE;
  const edge = tool.isWide || !isOn ? BUTTON_EDGE : undefined;
  const split = icon(
    { box: [45, 48], classes },
    () =>
      group(
        { class: 'main-button' },
        shape(edge ? EDGED_BITTEN_DISC : BITTEN_DISC, color, edge),
        tool.pictogram(isOn, { x: 22.5, y: 22, scale: 1.05 }),
      ) +
      group(
        { class: `more-button ${tool.selectClass}` },
        element('circle', { cx: 36.5, cy: 39.5, r: edge ? 8.25 : 8.5, fill: color, ...edge }),
        line(placed(CHEVRON, { x: 36.5, y: 39.6, scale: 0.85 }), WHITE),
      ),
  );
  const plain = tool.isWide
    ? icon({ box: [47, 45], classes }, () =>
        group(
          { class: 'main-button' },
          shape(circle(23.5, 22.5, 22.25), color, BUTTON_EDGE),
          tool.pictogram(isOn, { x: 23.5, y: 22.5, scale: 1.05 }),
        ),
      )
    : icon({ box: 40, classes }, () => disc(40, 19.75, color, BUTTON_EDGE) + tool.pictogram(isOn, { x: 20 }));
  return byFlag(tool.flag, split, plain);
}

function deviceTool(device: Device, flag: string, selectClass: string): Tool {
  return {
    flag,
    selectClass,
    pictogram: (isOn, placement) => (isOn ? deviceOn(device, WHITE, placement) : deviceOff(device, placement)),
  };
}

const microphone = deviceTool(MICROPHONE, 'isMicroSettingAvailable', 'js-tools-micro-select');
const camera = deviceTool(CAMERA, 'isCameraSettingAvailable', 'js-tools-camera-select');
const speaker = deviceTool(LOUDSPEAKER, 'isAudioSettingAvailable', 'js-tools-audio-select');
const sharing: Tool = {
  flag: 'isSharingSettingsAvailable',
  selectClass: 'js-tools-screen-select',
  isWide: true,
  pictogram: (isOn, placement) =>
    isOn
      ? shape(placed(SOLID_SCREEN + SOLID_SCREEN_STAND + BLOCK_SHARE_ARROW, placement), WHITE, EVEN_ODD)
      : deviceOff({ body: SCREEN + SCREEN_STAND, lines: '' }, placement) +
        line(placed(OFF_ARROW, placement), WHITE, FINE_PEN_WIDTH),
};

export const toolButtons = {
  'micro-on': toolButton('micro-on', microphone, true),
  'micro-off': toolButton('micro-off', microphone, false),
  'camera-on': toolButton('camera-on', camera, true),
  'camera-off': toolButton('camera-off', camera, false),
  'audio-on': toolButton('audio-on', speaker, true),
  'audio-off': toolButton('audio-off', speaker, false),
  'screen-shared-on': toolButton('screen-shared-on', sharing, true),
  'screen-shared-off': toolButton('screen-shared-off', sharing, false),
} satisfies IconMap;
