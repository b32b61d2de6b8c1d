/** A Y value followed by an X value names the style property of the menu corner that points at the anchor. */
export const ARROW_POSITION_Y = { TOP: 'borderTop', BOTTOM: 'borderBottom' } as const;
export const ARROW_POSITION_X = { LEFT: 'LeftRadius', RIGHT: 'RightRadius' } as const;
