/*
 * Builds the icons around chats and their messages: kinds of chat, row marks, delivery states and
 * message actions. Shared glyphs arrive as path data, are scaled into a small box by `centred` or
 * `placed`, and are mostly turned into areas by `contour` before `shape` paints them. Colour comes
 * by one of two routes, as an argument to the shape itself or from a surrounding group. A shape
 * without a colour therefore depends on the group it is in.
 */
import {
  centred,
  circle,
  contour,
  DANGER,
  disc,
  element,
  FINE_PEN_WIDTH,
  gradient,
  group,
  line,
  MUTE,
  PAPER,
  pen,
  placed,
  polygon,
  SECONDARY,
  shape,
  solid,
  WHITE,
} from '../drawing';
import {
  AT_SIGN,
  CHEVRON,
  CLOCK,
  FORWARD_ARROW,
  HANDSET,
  LOUDSPEAKER,
  PIN,
  READ_TICK,
  REPLY_ARROW,
  SENT_TICK,
  SHEET,
  SOLID_PAIR,
} from '../glyphs';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';
import { silencedLoudspeaker } from './sharedPictures';

/**
 * Goes on a group whose shapes name no colour and so inherit the text colour. A shape with a fill
 * of its own would no longer follow it.
 */
const REPAINTED = { class: 'svg-icon__element--fill', fill: 'currentcolor' };
/**
 * Holds classes only; the arrows still pass `SECONDARY` as their colour.
 */
const REPAINTED_ARROW = { class: 'svg-icon__element svg-icon__element--fill' };
/**
 * Shared by `pin` and `mute`, so the two marks match.
 */
const ROW_MARK = 'var(--main-color-btn-mute)';
/**
 * Read and unread messages both use this colour. The second tick is what tells them apart.
 */
const TICK_COLOUR = 'var(--message-unread)';

/**
 * Symmetric about x 12. The head ends at y 13.3 and the body starts at 14.7, so the gap between
 * them belongs to the path.
 */
const ONE_IN_FRONT = `${circle(12, 10, 3.3)}M6 19.3a4.6 4.6 0 0 1 4.6-4.6h2.8a4.6 4.6 0 0 1 4.6 4.6 1.2 1.2 0 0 1-1.2 1.2H7.2A1.2 1.2 0 0 1 6 19.3z`;
/**
 * The left figure; a mirrored copy serves as the right one. The inward curve from 8.8 13.4 to 5.1
 * 16.5 cuts its shoulder away where the front figure stands. All three figures share one colour,
 * so without that cut they would merge into a single blot.
 */
const ONE_BEHIND = `${circle(5.2, 6.8, 2.7)}M.5 15.3a4.2 4.2 0 0 1 4.2-4.2h1.4a4 4 0 0 1 2.7 2.3 6.2 6.2 0 0 0-3.7 3.1H1.7A1.2 1.2 0 0 1 .5 15.3z`;

/**
 * Some entries lean on inheritance or on uneven numbers. In `scroll-down` the group's stroke
 * outlines the disc and also colours the chevron, which passes `undefined` for that reason. In
 * `mention` the text has its baseline at y 33, below the middle at 26.5, because `y` places the
 * foot of the letters and not their centre. `go-to-chat` turns the downward chevron by -90 to
 * point right. `message-failed` takes its colour from the callback's argument, while its
 * exclamation mark stays white.
 */
export const chatDetails = {
  channel: icon({ box: 16, classes: 'svg-icon__channel' }, () =>
    group(
      REPAINTED,
      shape(
        solid(centred(LOUDSPEAKER.body, 16, 0.7), 1) +
          contour(centred('M16.5 8.3 19.8 6M17 12h4M16.5 15.7l3.3 2.3', 16, 0.7), FINE_PEN_WIDTH),
      ),
    ),
  ),
  group: icon({ box: 16, classes: 'svg-icon__group' }, () =>
    group(REPAINTED, shape(centred(SOLID_PAIR.join(''), 16, 0.7))),
  ),
  'group-call-type-conference': icon({ box: 16, classes: 'svg-icon__conference-chat svg-icon__conference' }, () =>
    [ONE_BEHIND, placed(ONE_BEHIND, { isMirrored: true }), ONE_IN_FRONT]
      .map((figure) => shape(centred(figure, 16), 'currentcolor'))
      .join(''),
  ),
  'drag-and-drop': icon({ box: [44, 60] }, () =>
    shape(contour(placed(SHEET, { x: 22, y: 30, scale: 3.15 }), 2.5), 'var(--popup-drag-icon)'),
  ),
  pin: icon({ box: 16 }, () => shape(contour(centred(PIN, 16), FINE_PEN_WIDTH), ROW_MARK)),
  mute: icon({ box: 16, classes: 'svg-icon__muted' }, () => silencedLoudspeaker(ROW_MARK, 16, FINE_PEN_WIDTH)),
  'read-message': icon({ box: [19, 10], classes: 'svg-icon__read-msg' }, () =>
    group({ fill: TICK_COLOUR }, shape(contour(SENT_TICK)), shape(contour(READ_TICK))),
  ),
  'unread-message': icon({ box: [19, 10], classes: 'svg-icon__unread-msg' }, () =>
    shape(contour(SENT_TICK), TICK_COLOUR),
  ),
  'message-failed': icon(
    { box: 16, classes: 'svg-icon__failed', isSizable: true, color: DANGER },
    (color) =>
      shape(polygon(1.3, [8, 1.2], [14.9, 13.5], [1.1, 13.5]), color) +
      shape(`M7.2 6a.8.8 0 0 1 1.6 0l-.25 3.1a.55.55 0 0 1-1.1 0z${circle(8, 11.3, 0.8)}`, WHITE),
  ),
  mention: icon({ box: 53, size: 55 }, () =>
    group(
      {},
      disc(53, 26, WHITE, { stroke: MUTE }),
      element(
        'text',
        { x: 26.5, y: 33, fill: MUTE, 'font-size': 24, 'letter-spacing': -0.579, 'text-anchor': 'middle' },
        '@',
      ),
    ),
  ),
  'mention-small': icon({ box: 20 }, () => shape(contour(centred(AT_SIGN, 20)), PAPER)),
  'message-load': icon(
    { box: 16, classes: 'svg-icon__load svg-icon--rotate' },
    () =>
      gradient(
        'message-load-gradient',
        { x1: 0, y1: 1, x2: 1, y2: 0 },
        'var(--color-active-gr)',
        'var(--color-mute-gr)',
      ) +
      group(
        { fill: 'none' },
        shape(circle(13.5, 8, 1.5), 'var(--color-active-gr)'),
        shape(contour(circle(8, 8, 5.5), FINE_PEN_WIDTH)),
      ),
  ),
  'message-reply': icon({ box: 16 }, () =>
    shape(contour(centred(REPLY_ARROW, 16, 0.72), FINE_PEN_WIDTH), SECONDARY, REPAINTED_ARROW),
  ),
  'message-forward': icon({ box: 16 }, () =>
    shape(contour(centred(FORWARD_ARROW, 16, 0.72), FINE_PEN_WIDTH), SECONDARY, REPAINTED_ARROW),
  ),
  'message-calls': icon({ box: 16, classes: 'svg-icon__message-calls' }, () =>
    shape(contour(centred(HANDSET, 16, 0.72), FINE_PEN_WIDTH), MUTE),
  ),
  'scroll-down': icon({ box: 54, size: 55 }, () =>
    group({ stroke: MUTE }, disc(54, 26.5, WHITE), line(centred(CHEVRON, 54), undefined, 2)),
  ),
  time: icon({ box: [13, 14], size: [13, 17] }, () =>
    shape(contour(placed(CLOCK, { x: 6.5, y: 7, scale: 0.68 }), FINE_PEN_WIDTH), MUTE),
  ),
  'go-to-chat': icon(
    { box: 28, classes: 'svg-icon__go-to-chat' },
    () =>
      disc(28, 13.7, 'var(--go-to-icon-fill-default)', pen('var(--go-to-icon-stroke-default)', 0.6)) +
      group(
        { opacity: 0.7 },
        shape(contour(placed(CHEVRON, { x: 14.3, y: 14, turn: -90, scale: 1.3 })), 'var(--go-to-icon-arrow-default)'),
      ),
  ),
  'waiting-approve': icon({ box: 16 }, () =>
    line('M4 2.5h8m-8 11h8M5 2.5v2L8 8l3-3.5v-2m-6 11v-2L8 8l3 3.5v2', MUTE, FINE_PEN_WIDTH),
  ),
} satisfies IconMap;
