/** Formats, links and mentions of one message. A text with more of them is sent, and shown, as plain text. */
export const ENTITY_LIMIT = 2000;
