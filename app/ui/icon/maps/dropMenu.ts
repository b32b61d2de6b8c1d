import {
  around,
  box,
  centred,
  circle,
  contour,
  EVEN_ODD,
  edged,
  group,
  INK,
  line,
  PAPER,
  PEN_WIDTH,
  placed,
  SECONDARY,
  STRIKE,
  shape,
  solid,
} from '../drawing';
import {
  BLOCK_ARROW,
  BOOKMARK,
  BUBBLE,
  CROWN,
  HANDSET,
  HEAD,
  LOUDSPEAKER,
  PENCIL,
  PUSH_PIN,
  READ_TICK,
  SENT_TICK,
  SHOULDERS,
  SMALL_TICK,
} from '../glyphs';
import { icon } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { pushPin, silencedLoudspeaker } from './sharedPictures';

const BAN = { ring: circle(17.5, 17.5, 3.8), bar: 'm15 15 5 5' };
const CURVED_ARROW =
  'M13 8.5V5.4a.8.8 0 0 1 1.4-.6l6.3 6a1 1 0 0 1 0 1.4l-6.3 6a.8.8 0 0 1-1.4-.6v-3.1A11 11 0 0 0 4.4 19a.5.5 0 0 1-.9-.4A10.5 10.5 0 0 1 13 8.5z';

const inGroup = (draw: () => string) => icon({ box: 24 }, () => group({}, shape(draw(), INK)));

function banned(...parts: string[]): IconTemplate {
  return icon({ box: 24 }, () => [...parts, BAN.ring, BAN.bar].map((part) => shape(contour(part), INK)).join(''));
}

const pinnedPerson = icon({ box: 24 }, () => {
  const person = { x: 10.5, y: 13.6, scale: 0.52 };
  const pin = (part: string) => placed(part, { x: 16, y: 8.3, scale: 0.38, turn: 35 });
  return (
    edged(placed(HEAD, person), INK, 0.5) +
    edged(placed(SHOULDERS, person), INK, 0.5) +
    shape(contour(around('M2.5 6.5v-2a2 2 0 0 1 2-2h2', 4)), INK) +
    shape(pin(PUSH_PIN.head + PUSH_PIN.brim), INK) +
    line(pin('M9 4h6'), INK, 1) +
    line(pin(PUSH_PIN.needle), INK, 1.1)
  );
});

export const dropMenu = {
  'archive-message': inGroup(() => solid(BOOKMARK)),
  copy: icon({ box: 24 }, () =>
    group(
      {},
      group(
        { fill: INK },
        shape(box(3.5, 8, 12.5, 12.5, 2.5)),
        shape(
          'M10.5 3.5H18A2.5 2.5 0 0 1 20.5 6v7.5A2.5 2.5 0 0 1 18 16h-.5v-5.5a4 4 0 0 0-4-4H8V6a2.5 2.5 0 0 1 2.5-2.5z',
        ),
      ),
    ),
  ),
  delete: icon({ box: 24, classes: 'svg-icon__delete' }, () =>
    edged(
      'M5.5 5.5h4l.6-1.5h3.8l.6 1.5h4a.75.75 0 0 1 0 1.5h-13a.75.75 0 0 1 0-1.5zM6.5 9.5h11l-.7 8.7a2 2 0 0 1-2 1.8H9.2a2 2 0 0 1-2-1.8z',
      INK,
    ),
  ),
  download: icon({ box: 24, classes: 'svg-icon__download' }, () =>
    group(
      { fill: INK },
      shape(placed(BLOCK_ARROW, { turn: 90, scale: 0.8, x: 12, y: 10.2 }) + box(4.5, 18.5, 15, 2, 1)),
    ),
  ),
  edit: icon({ box: 24, classes: 'svg-icon__edit' }, () => shape(PENCIL, INK)),
  forward: inGroup(() => BLOCK_ARROW),
  'read-message': icon({ box: [19, 10] }, () =>
    group({ fill: 'var(--color-active)' }, shape(contour(SENT_TICK + READ_TICK))),
  ),
  reply: icon({ box: 24 }, () => group({ transform: 'matrix(-1 0 0 1 24 0)' }, shape(CURVED_ARROW, INK))),
  select: icon({ box: 16 }, () =>
    group({}, shape(circle(8, 8, 8), INK), edged(contour(centred(SMALL_TICK, 16, 1), 0.5), PAPER)),
  ),
  'unread-message': icon({ box: [19, 10] }, () => shape(contour(SENT_TICK), SECONDARY, { 'fill-opacity': 0.6 })),
  'more-tools': icon({ box: 24, classes: 'svg-icon__more-tools' }, () =>
    shape([5.5, 12, 18.5].map((x) => circle(x, 12, 1.8)).join(''), INK),
  ),
  'make-admin': inGroup(() => CROWN),
  call: icon({ box: 16, size: [24, 16] }, () => group({}, shape(centred(HANDSET, 16, 0.98), INK))),
  disable: icon({ box: 24 }, () => silencedLoudspeaker(INK, 24, PEN_WIDTH)),
  enable: icon({ box: 24 }, () => group({}, shape(solid(LOUDSPEAKER.body), INK), line(LOUDSPEAKER.lines, INK))),
  pin: icon({ box: 24 }, () => pushPin(INK, {})),
  'pin-user': pinnedPerson,
  spotlight: pinnedPerson,
  unpin: icon({ box: 24 }, () => group({}, pushPin(INK, {}), shape(contour('m6 4.2 14 14'), PAPER), line(STRIKE, INK))),
  leave: icon(
    { box: 24 },
    () =>
      shape(box(3.5, 3.5, 10, 17) + circle(10.5, 12, 1), INK, EVEN_ODD) +
      shape(contour('M15.5 12H21m-3-3 3 3-3 3'), INK),
  ),
  'go-to-message': icon({ box: 24, size: 30 }, () =>
    group(
      {},
      shape(solid(placed(BUBBLE, { x: 11, y: 10, scale: 0.8 })), INK),
      group({ fill: INK }, shape(contour('M20.5 19h-8')), shape(contour('M14.7 16.7 12.4 19l2.3 2.3'))),
    ),
  ),
  'micro-off': banned(box(7, 3, 6, 10.5, 3), 'M4 10.5a6 6 0 0 0 6 6v4M16 9v2'),
  'camera-off': banned('M11 16H4.5a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2h9a2 2 0 0 1 2 2v4m0-2 5-2.5v5'),
  info: icon({ box: [24, 25], classes: 'svg-icon__delete' }, () =>
    shape(circle(12, 12.5, 9) + circle(12, 8.4, 1.2) + box(11, 11, 2, 6.5, 1), INK, EVEN_ODD),
  ),
} satisfies IconMap;
