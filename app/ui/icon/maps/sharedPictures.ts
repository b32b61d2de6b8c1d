import {
  ACCENT,
  centred,
  circle,
  contour,
  DANGER,
  disc,
  edged,
  GRID,
  gapped,
  group,
  line,
  PEN_WIDTH,
  type Placement,
  placed,
  STRIKE,
  shape,
  struck,
  WHITE,
} from '../drawing';
import { type Device, HANDSET, HUNG_UP_ON_BUTTON, LINK_HOOK, LOUDSPEAKER, PAUSE, PLAY } from '../glyphs';

/** The two halves of a chain link that rises to the right. */
export function chainLink(color: string, placement: Placement, width?: number): string {
  return [-45, 135].map((turn) => shape(contour(placed(LINK_HOOK, { ...placement, turn }), width), color)).join('');
}

/** Without its waves, and moved to the middle of the grid, the loudspeaker struck through. */
export function silencedLoudspeaker(color: string, size: number, width: number): string {
  const placement = { x: size / 2, scale: size / GRID };
  const body = placed(LOUDSPEAKER.body, { x: size * 0.64, y: size / 2, scale: size / 22 });
  return group(
    {},
    gapped(shape(contour(body, width), color), placement),
    line(placed(STRIKE, placement), color, width),
  );
}

export function playButton(): string {
  return group({}, edged(circle(17.5, 17.5, 15), 'var(--gray-icon)'), shape(centred(PLAY, 35, 1.1), WHITE));
}

export function pauseButton(): string {
  return group({}, edged(circle(17.5, 17.5, 15), ACCENT), group({}, shape(centred(PAUSE, 35, 1.1), WHITE)));
}

export function deviceOn({ body, lines }: Device, color: string, placement: Placement, width = PEN_WIDTH): string {
  return edged(placed(body, placement), color, width) + (lines && line(placed(lines, placement), color, width));
}

/** As the buttons show it: hollow, with a strike that rises to the right. */
export function deviceOff({ body, lines }: Device, placement: Placement, width = PEN_WIDTH): string {
  return struck(line(placed(body + lines, placement), WHITE, width), WHITE, { ...placement, isMirrored: true }, width);
}

export const BUTTON_EDGE = { stroke: 'var(--conference-main-icon)', 'stroke-width': 0.5, 'stroke-opacity': 0.2 };

export function hangUpButton(): string {
  return disc(24, 12, DANGER) + shape(placed(HANDSET, HUNG_UP_ON_BUTTON), WHITE);
}
