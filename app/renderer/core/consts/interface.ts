/**
 * Holds the fixed values of the interface: key codes, sizes, style names, search kinds and the
 * steps of the group dialogs. The key codes are those of the old `keyCode` property, not of `key`
 * or `code`. `ADD` and `SUBTRACT` are the keys of the number pad; plus and minus in the main block
 * report other codes.
 */
export const KEY_CODES = {
  TAB: 9,
  ENTER: 13,
  ESCAPE: 27,
  SPACE: 32,
  BACKSPACE: 8,
  ARROW_LEFT: 37,
  ARROW_UP: 38,
  ARROW_RIGHT: 39,
  ARROW_DOWN: 40,
  KEY_V: 86,
  ADD: 107,
  SUBTRACT: 109,
  F11: 122,
  KEY_Z: 90,
  KEY_Y: 89,
} as const;

/** Pixels. */
export const CONFIRMATION_MODAL_MAX_WIDTH = {
  OPENING_NERLO_DOCUMENT: 396,
  MEDIA_DIAGNOSTICS: 430,
  CREATE_NERLO_DOCUMENT: 438,
  UPLOAD_NERLO_DOCUMENT1: 451,
  CLOSE_MESSAGE_FORWARDING: 600,
  NERLO_FILE_MANAGER: 967,
} as const;

/**
 * Values for the CSS flex alignment properties, usable as they are.
 */
export const CONFIRMATION_MODAL_SUBVIEW_ALIGN_CONTENT = {
  LEFT: 'flex-start',
  CENTER: 'center',
  RIGHT: 'flex-end',
} as const;

export const VISIBILITY_TOOLTIP = { HIDDEN: 0, VISIBLE: 1 } as const;

export const TABS_FONT_SIZE = { SMALL: 'small', MEDIUM: 'medium', LARGE: 'large' } as const;

export const TOOLTIP_NAME = 'tooltip-melbo';
export const TOOLTIP_DATA_ATTR = 'data-melbo-title';

/**
 * Names of CSS custom properties, not colours: a style needs them inside `var()`. The same holds
 * for the two tables that follow.
 */
export const AVATAR_COLORS = {
  COLOR_1: '--contact-avatar-icon-1',
  COLOR_2: '--contact-avatar-icon-2',
  COLOR_3: '--contact-avatar-icon-3',
  COLOR_4: '--contact-avatar-icon-4',
  COLOR_5: '--contact-avatar-icon-5',
  COLOR_6: '--contact-avatar-icon-6',
  COLOR_7: '--contact-avatar-icon-7',
  COLOR_8: '--contact-avatar-icon-8',
  COLOR_9: '--contact-avatar-icon-9',
  COLOR_10: '--contact-avatar-icon-10',
  COLOR_11: '--contact-avatar-icon-11',
  COLOR_12: '--contact-avatar-icon-12',
  COLOR_13: '--contact-avatar-icon-13',
  COLOR_14: '--contact-avatar-icon-14',
  COLOR_15: '--contact-avatar-icon-15',
  COLOR_16: '--contact-avatar-icon-16',
  COLOR_17: '--contact-avatar-icon-17',
  COLOR_18: '--contact-avatar-icon-18',
} as const;

/**
 * A call and "do not disturb" share one property, so the colour does not tell which of them it
 * stands for.
 */
export const USER_MOOD_COLORS = {
  OTHER: '--color-status-other',
  DO_NOT_DISTURB: '--color-status-do-not-disturb',
  ONLINE: '--color-status-online',
  IN_CALL: '--color-status-do-not-disturb',
} as const;

export const CHAT_FILE_COLORS = {
  TEXT: '--color-text-file',
  TABLE: '--color-table-file',
  PRESENTATION: '--color-presentation-file',
  PDF: '--color-pdf-file',
  OTHER: '--color-other-file',
} as const;

/** Results per category in a search's first view, and per page of a full list. */
export const SEARCH_SIZE = { minNumber: 3, maxNumber: 50 } as const;

/**
 * Not interchangeable with `CALLS_SEARCH_TYPE`, although the first three entries agree: 3 means
 * messages here and phones there.
 */
export const SEARCH_TYPE = {
  CUSTOM: 0,
  USERS: 1,
  GROUPS: 2,
  MESSAGES: 3,
  CHANNELS: 4,
  SIP_CONTACTS: 5,
  FAVORITES: 6,
} as const;

export const CALLS_SEARCH_TYPE = { CUSTOM: 0, USERS: 1, GROUPS: 2, PHONES: 3 } as const;

export const CHAT_SEARCH_CATEGORIES = {
  FAVORITES: 'favorites',
  USERS: 'users',
  GROUPS: 'groups',
  MESSAGES: 'messages',
} as const;

export const ITEM_APPEND_DIRECTION = { APPEND: 'append', PREPEND: 'prepend' } as const;
/**
 * The same object under another name, so a change to `ITEM_APPEND_DIRECTION` reaches both lists.
 */
export const CHAT_RENDER_DIRECTION = ITEM_APPEND_DIRECTION;
export const USER_RENDER_DIRECTION = ITEM_APPEND_DIRECTION;

export const NEW_GROUP_STEPS = { BASE: 0, DETAILS: 1, PERMISSIONS: 2, ADD_MEMBERS: 3 } as const;

/**
 * Steps shared with `NEW_GROUP_STEPS` have other numbers here: `PERMISSIONS` is 4 instead of 2 and
 * `ADD_MEMBERS` 6 instead of 3. A step is therefore to be compared with the table of its own
 * dialog.
 */
export const EDIT_GROUP_STEPS = {
  BASE: 0,
  CALL_TYPES: 1,
  EXTERNAL_LINK: 2,
  EXTENSION_NUMBER: 3,
  PERMISSIONS: 4,
  GROUP_MEMBERS: 5,
  ADD_MEMBERS: 6,
} as const;
