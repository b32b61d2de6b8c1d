/*
 * Draws the icons of the sidebar, mostly as strokes inside a group without fill. The pen sits on
 * the group or comes from line, so the shapes need no colour of their own.
 */
import { EVEN_ODD, element, group, INK, line, pen, placed, shape } from '../drawing';
import { CHAT_BUBBLE, HANDSET } from '../glyphs';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

const UNFILLED = { fill: 'none', ...EVEN_ODD };

/**
 * The contacts-no-active picture is filled, not stroked: the thickness of its lines is part of the
 * path, and a change of pen width does not reach it. The events drawing covers 20 by 20 from its
 * own zero point, and the shift of 6 centres it in the box of 32.
 */
export const sidebar = {
  calls: icon({ box: 32 }, () => group(UNFILLED, line(placed(HANDSET, { x: 16, scale: 1.15, isMirrored: true }), INK))),
  chat: icon({ box: 32, classes: 'svg-icon__chat' }, () => group(UNFILLED, line(CHAT_BUBBLE, INK))),
  contacts: icon({ box: 32 }, () =>
    group(
      { ...UNFILLED, ...pen(INK) },
      shape('M8 23V9a3 3 0 0 1 3-3h11a2 2 0 0 1 2 2v12'),
      shape('M24 20H11a3 3 0 0 0 0 6h13M12 23h10.5'),
      shape('M16 6v7.5l2.25-1.7 2.25 1.7V6'),
    ),
  ),
  'contacts-no-active': icon({ box: 32 }, () =>
    shape(
      'M11 5.25h4v9.5l3.25-2.4 3.25 2.4v-9.5h.5A2.75 2.75 0 0 1 24.75 8v11H11a4.5 4.5 0 0 0-3.75 2V9A3.75 3.75 0 0 1 11 5.25zM16.25 5.25h4v7l-2-1.5-2 1.5zM11 20.25h13.75v2.6H11.5a.65.65 0 0 0 0 1.3h13.25v2.6H11a3.25 3.25 0 0 1 0-6.5z',
      'var(--main-sidebar-icon-color)',
      { 'fill-rule': 'nonzero' },
    ),
  ),
  events: icon({ box: 32 }, () =>
    group(
      { ...UNFILLED, ...pen(INK), transform: 'translate(6 6)' },
      element('rect', { width: 20, height: 14, rx: 3 }),
      shape('M3 17h14M5 20h10'),
    ),
  ),
} satisfies IconMap;
