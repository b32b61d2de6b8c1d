/** The theme's colours that many icons share. */
export const INK = 'var(--color-default)';
/**
 * These are references, not values: the browser looks them up in the page, so a change of theme
 * recolours icons without new markup. The table of agreed icons lists the same variables by bare
 * name, here basic-color.
 */
export const PAPER = 'var(--basic-color)';
export const WHITE = 'var(--white)';
export const ACCENT = 'var(--main-color-btn)';
export const MUTE = 'var(--color-mute)';
export const SECONDARY = 'var(--color-descr)';
export const DANGER = 'var(--red-800)';
export const PANEL_INK = 'var(--main-info-icon)';
