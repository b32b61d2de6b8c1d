/**
 * Holds the values by which the menu's model, layout and placement choose their cases, and derives
 * union types from three of the tables, so that a new table entry widens its type by itself.
 */
export const CONTEXT_MENU_POSITION = { DEFAULT: 'default', TOP: 'top', BOTTOM: 'bottom', AUTO: 'auto' } as const;

/** For icons that are smaller and paler elsewhere. */
export const MENU_ICON_OPTIONS = { color: 'var(--color-default)', size: { width: 24, height: 24 } };

/** Pixels. */
export const CONTEXT_MENU_WIDTH = { MICRO: 150, SMALL: 200, MIDDLE: 240, LARGE: 300 } as const;

export const STATE_ITEM = { SINGLE: 'single', MULTIPLE: 'multiple' } as const;

/**
 * The value ends up in a class name, such as `context-menu__box--with-offset`, and anything but
 * the default shifts the submenus of first and last entries.
 */
export const INNER_OFFSETS = {
  DEFAULT: 'default',
  WITH_OFFSETS: 'with-offset',
  OMBRA_OFFSETS: 'ombra-offset',
} as const;

export const SUBVIEW_POSITION = { TOP: 'top', BOTTOM: 'bottom', LEFT: 'left', RIGHT: 'right' } as const;

type ValueOf<Table> = Table[keyof Table];

export type ContextMenuPosition = ValueOf<typeof CONTEXT_MENU_POSITION>;
export type InnerOffsets = ValueOf<typeof INNER_OFFSETS>;
export type SubviewPosition = ValueOf<typeof SUBVIEW_POSITION>;
