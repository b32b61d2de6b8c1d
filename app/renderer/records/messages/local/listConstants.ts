export const MESSAGE_LIST_ITEM_TYPE = { MESSAGE: 0, DATE: 1, TOP_ANCHOR: 2, BOTTOM_ANCHOR: 3, TOP_SPACING: 4 } as const;

export const MESSAGE_ROUNDING_TYPE = { ONE_CORNER: 'oneCorner', TWO_CORNERS: 'twoCorners' } as const;

export const MESSAGE_AVATAR_TYPE = { USER: 0, SYSTEM: 1, FAVOURITES: 2 } as const;

export const MESSAGE_DIRECTION_TYPE = { INCOMING: 'incoming', OUTGOING: 'outgoing', SERVICE: 'service' } as const;

/** The `source` of the socket's "updatemessages". */
export const MESSAGE_UPDATE_SOURCE_TYPE = { EDIT: 'edit', REPLIED_ID_CHANGED: 'replied_id_changed' } as const;

/** Milliseconds. */
export const SCROLLING_ANIMATION_DELAY = { APPEAR: 100, DISAPPEAR: 1500 } as const;

/** Whole minutes between two messages of a sender beyond which a new run begins. */
export const TIME_EXCEEDED_GAP = 15;

export const MESSAGES_PAGE_SIZE = 100;
