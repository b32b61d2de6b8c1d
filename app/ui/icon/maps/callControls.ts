// The namespaces of one or two icons that serve the call screens.

import {
  box,
  centred,
  contour,
  DANGER,
  edged,
  group,
  INK,
  line,
  MUTE,
  PAPER,
  pen,
  placed,
  polygon,
  shape,
} from '../drawing';
import { CROSS, HANDSET, HUNG_UP, keypad, SOLID_PAIR } from '../glyphs';
import { icon, variants } from '../icon';
import type { IconMap } from '../iconTypes';

const historyHandset = (color: string) => icon({ box: 11 }, () => shape(centred(HANDSET, 11, 0.66), color));

export const callsHistoryTypes = {
  'audio-call': variants(historyHandset(INK), { gray: historyHandset(MUTE) }),
  'video-call': icon({ box: 16 }, () =>
    shape(box(2, 4, 8, 8) + polygon(0.5, [10.7, 6.8], [14.3, 4.5], [14.3, 11.5], [10.7, 9.2]), INK),
  ),
} satisfies IconMap;

export const callDropMenu = {
  'leave-conference': icon({ box: [21, 10] }, () =>
    edged(placed(HANDSET, { x: 10.5, y: 5.4, scale: 0.88, turn: HUNG_UP }), DANGER, 1.4),
  ),
  'close-conference': icon(
    { box: [26, 18] },
    () =>
      shape(placed(SOLID_PAIR.join(''), { x: 10, y: 8.6, scale: 0.9 }), DANGER) +
      shape(placed(HANDSET, { x: 18, y: 14.2, scale: 0.64, turn: HUNG_UP }), DANGER, {
        ...pen(PAPER, 2),
        'paint-order': 'stroke',
      }),
  ),
} satisfies IconMap;

export const dialer = {
  dialer: icon({ box: 24, size: 34, classes: 'svg-icon__dialer' }, () => shape(keypad(12, 4.4, 3, 1))),
  delete: icon({ box: [33, 24] }, () =>
    group(
      {},
      shape(polygon(3, [0, 12], [10, 1], [32, 1], [32, 23], [10, 23]), 'var(--main-color-btn-call-panel)'),
      shape(contour(placed(CROSS, { x: 19.5, y: 12, scale: 0.9 }), 1.8), INK),
    ),
  ),
} satisfies IconMap;

export const connectionQuality = {
  'connection-quality': icon({ box: 30, classes: 'svg-icon__quality' }, () =>
    ['junior', 'middle', 'senior']
      .map((level, index) => {
        const height = 8 + index * 6;
        const bar = box(6 + index * 7, 25 - height, 4, height);
        return shape(bar, 'var(--conference-connection-icon)', { class: `${level}-level` });
      })
      .join(''),
  ),
} satisfies IconMap;

export const headingTools = {
  'audio-call': icon({ box: 24, classes: 'svg-icon__heading-call' }, () => line(HANDSET, INK)),
} satisfies IconMap;
