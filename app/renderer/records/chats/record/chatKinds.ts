/** The kinds as component screens know them: to those a channel is a room that is read-only. */
export const CHAT_TYPES = { PHONE: 0, PRIVATE: 1, GROUP: 2, ROOM: 3, PERSONAL: 4, SYSTEM: 5 } as const;

export const CHAT_MUTED_STATE = { UNMUTED: 0, MUTED: 1 } as const;

export const CHAT_PIN_STATE = { UNPINNED: 0, PINNED: 1 } as const;

export const LAST_OUTGOING_MESSAGE_SEEN_BY_STATE = { UNSEEN: 0, SEEN: 1 } as const;
