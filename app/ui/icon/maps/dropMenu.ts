/*
 * Builds the icons for the entries of drop-down menus. Most are a glyph or a joined path that
 * `lined` passes to `lines`, where `contour` turns it into an area in one ink. Pictures that need
 * several widths, another colour or a strike call `icon` themselves. `banned` builds on `lined`
 * and adds a ban sign at the lower right.
 */
import {
  around,
  box,
  centred,
  circle,
  contour,
  FINE_PEN_WIDTH,
  group,
  INK,
  PEN_WIDTH,
  placed,
  SECONDARY,
  shape,
  struck,
} from '../drawing';
import {
  BIN,
  BIN_RIBS,
  BOOKMARK,
  BUBBLE,
  DOOR_OUT,
  DOWN_TO_TRAY,
  FORWARD_ARROW,
  HANDSET,
  HEAD,
  LETTER_I,
  LOUDSPEAKER,
  OPEN_CROWN,
  PEN,
  PIN,
  READ_TICK,
  REPLY_ARROW,
  RING,
  SENT_TICK,
  SHOULDERS,
  SMALL_TICK,
} from '../glyphs';
import { type IconForm, icon } from '../icon';
import type { IconMap } from '../iconTypes';
import { silencedLoudspeaker } from './sharedPictures';

/**
 * The ring covers 13.7 to 21.3 both ways, so a picture beneath it must leave that corner free. The
 * bar reaches about 3.5 from the middle and thus ends just inside the radius of 3.8.
 */
const BAN = { ring: circle(17.5, 17.5, 3.8), bar: 'M15 15l5 5' };

/** A menu shows one kind of icons: lines. As areas, for the styles recolour their fill. */
const lines = (path: string, width?: number) => shape(contour(path, width), INK);
/**
 * `form` follows the box of 24 and can replace it, as `select` and `call` do with 16. The path
 * from `draw` must then be written for the new box.
 */
const lined = (draw: () => string, form: Partial<IconForm> = {}) => icon({ box: 24, ...form }, () => lines(draw()));
/**
 * The parts are joined into one path without separators, so a part has to open with an absolute
 * `M`. A relative move would start from the end of the part before it.
 */
const banned = (...parts: string[]) => lined(() => [...parts, BAN.ring, BAN.bar].join(''));

/**
 * `pin-user` and `spotlight` both point to this one template, so a change shows in both.
 */
const pinnedPerson = icon({ box: 24 }, () => {
  // At 0.55 the grid of 24 shrinks to about 13 units. Set low and left of the middle, the person
  // leaves the upper right to the pin at 16.4 8.
  const person = { x: 10.5, y: 13.6, scale: 0.55 };
  return (
    lines(placed(HEAD + SHOULDERS, person), 1.2) +
    lines(around('M2.5 6.5v-2a2 2 0 0 1 2-2h2', 4)) +
    lines(placed(PIN, { x: 16.4, y: 8, scale: 0.38 }), 1.1)
  );
});

/**
 * The tick icons have a flat box of 19 by 10 and colours of their own, so they bypass `lined`.
 * `call` draws in a square of 16 but takes a size of 24 by 16, which makes it as wide as the icons
 * with a box of 24. The dots of `more-tools` stand 6.5 apart about the middle, 12.
 */
export const dropMenu = {
  'archive-message': lined(() => BOOKMARK),
  copy: lined(() => `${box(3.5, 8, 12.5, 12.5)}M8 8V5.5a2 2 0 0 1 2-2h8.5a2 2 0 0 1 2 2V14a2 2 0 0 1-2 2H16`),
  delete: lined(() => BIN + BIN_RIBS, { classes: 'svg-icon__delete' }),
  download: lined(() => DOWN_TO_TRAY, { classes: 'svg-icon__download' }),
  edit: lined(() => PEN, { classes: 'svg-icon__edit' }),
  forward: lined(() => FORWARD_ARROW),
  'read-message': icon({ box: [19, 10] }, () =>
    group({ fill: 'var(--color-active)' }, shape(contour(SENT_TICK + READ_TICK))),
  ),
  reply: lined(() => REPLY_ARROW),
  select: lined(() => centred(RING + SMALL_TICK, 16, 0.85), { box: 16 }),
  'unread-message': icon({ box: [19, 10] }, () => shape(contour(SENT_TICK), SECONDARY, { 'fill-opacity': 0.6 })),
  'more-tools': icon({ box: 24, classes: 'svg-icon__more-tools' }, () =>
    shape([5.5, 12, 18.5].map((x) => circle(x, 12, 1.8)).join(''), INK),
  ),
  'make-admin': lined(() => OPEN_CROWN),
  call: lined(() => centred(HANDSET, 16, 0.86), { box: 16, size: [24, 16] }),
  disable: icon({ box: 24 }, () => silencedLoudspeaker(INK, 24, PEN_WIDTH)),
  enable: lined(() => LOUDSPEAKER.body + LOUDSPEAKER.lines),
  pin: lined(() => PIN),
  'pin-user': pinnedPerson,
  spotlight: pinnedPerson,
  unpin: icon({ box: 24 }, () => struck(lines(PIN), INK)),
  leave: lined(() => DOOR_OUT),
  'go-to-message': icon({ box: 24, size: 30 }, () =>
    lines(placed(`${BUBBLE}M8.5 10.8h7M13 8.3l2.5 2.5-2.5 2.5`, { scale: 0.85 }), FINE_PEN_WIDTH),
  ),
  'micro-off': banned(box(7, 3, 6, 10.5, 3), 'M4 10.5a6 6 0 0 0 6 6v4M16 9v2'),
  'camera-off': banned('M11 16H4.5a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2h9a2 2 0 0 1 2 2v4m0-2 5-2.5v5'),
  info: lined(() => placed(RING + LETTER_I, { x: 12, y: 12.5 }), { box: [24, 25], classes: 'svg-icon__delete' }),
} satisfies IconMap;
