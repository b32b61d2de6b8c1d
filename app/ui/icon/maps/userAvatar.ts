/*
 * Builds five icon templates around avatars: four lay a coloured disc and then a glyph over it, in
 * that order because later SVG elements cover earlier ones, while user-avatar is a bare white
 * outline.
 */
import { box, centred, circle, contour, DANGER, disc, group, line, PAPER, pen, shape, solid, WHITE } from '../drawing';
import { BOOKMARK, CROSS, logoMark } from '../glyphs';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

/**
 * A disc with radius 22 fills its box of 44, and the close mark's radius of 9.25 leaves 0.75 on
 * each side of its box of 20.
 */
export const userAvatar = {
  'archive-avatar': icon(
    { box: 44 },
    () => disc(44, 22, 'var(--main-archive-avatar)') + shape(solid(centred(BOOKMARK, 44, 1.15)), WHITE),
  ),
  'system-avatar': icon({ box: 44 }, () => disc(44, 22, 'var(--blue-1700)') + shape(logoMark(22, 22, 20), WHITE)),
  'user-avatar': icon({ box: 80, size: 60 }, () =>
    line(`${box(19, 27, 42, 30, 5)}M26 21.5h9${circle(40, 42, 8)}`, WHITE, 2.6),
  ),
  'user-avatar-close': icon({ box: 20, classes: 'svg-icon__avatar-close' }, () =>
    group({}, disc(20, 9.25, DANGER, pen(PAPER)), line(centred(CROSS, 20, 0.65), WHITE)),
  ),
  'plus-seven': icon(
    { box: 44 },
    () => disc(44, 22, '#DBDCE3') + shape(contour('M14.5 22h6m-3-3v6M23.5 18h5.5l-3.5 8'), 'white'),
  ),
} satisfies IconMap;
