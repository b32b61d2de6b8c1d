/**
 * Number pairs for a chat's two-way states, with 0 for "not so".
 */
export const CHAT_MUTED_STATE = { UNMUTED: 0, MUTED: 1 } as const;

export const CHAT_PIN_STATE = { UNPINNED: 0, PINNED: 1 } as const;

export const LAST_OUTGOING_MESSAGE_SEEN_BY_STATE = { UNSEEN: 0, SEEN: 1 } as const;
