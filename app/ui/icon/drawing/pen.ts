/** Glyphs are drawn on a square of this many units. */
export const GRID = 24;
export const PEN_WIDTH = 1.5;
/** For icons of 16 px and less, and for pictograms on small buttons. */
export const FINE_PEN_WIDTH = 1.2;
export const CORNER_RADIUS = 2;

/** The attributes of a line. Without a colour, the line takes that of its group or of the styles. */
export function pen(color?: string, width = PEN_WIDTH) {
  return { stroke: color, 'stroke-width': width, 'stroke-linecap': 'round', 'stroke-linejoin': 'round' };
}
