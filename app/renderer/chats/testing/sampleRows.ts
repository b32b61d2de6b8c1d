/*
 * Builds chat list entries for tests, with encrypted last messages that are incoming, outgoing or
 * files.
 */
import { encryptText } from '../../core/cipher';
import type { ChatAttributes, ChatMessage } from '../../records/chats';
import { groupEntry, incoming, outgoing, privateEntry } from '../../records/chats/chats.fixture';

const withLast = (lastMessage: ChatMessage): ChatAttributes => ({ lastMessage, lastUpdateUser: lastMessage.user });

/**
 * `fields` is spread last and may replace the text: `said('', fileOf('image/png'))` ends up with
 * the empty message of the file.
 */
export const said = (text: string, fields?: ChatMessage) =>
  withLast(incoming('', 1, { message: encryptText(text), created: Date.now(), ...fields }));

export const sent = (text: string, fields?: ChatMessage) =>
  withLast(outgoing('', 1, { message: encryptText(text), created: Date.now(), ...fields }));

export const fileOf = (mimeType: string, originalName = 'Budget.xlsx'): ChatMessage => ({
  type: 2,
  message: '',
  file: { file: { mimeType, originalName } },
});

/** Newest first. Three of five are private, as in the large account. */
export function manyEntries(count: number): ChatAttributes[] {
  // Shared by all entries; only `lastUpdate` differs. For a count of 5 it runs from 5 down to 1,
  // and indexes 3 and 4 are groups.
  const fields = said('See you at ten in the small room, and bring the figures');
  return Array.from({ length: count }, (_none, index) =>
    (index % 5 < 3 ? privateEntry : groupEntry)(String(index), { ...fields, lastUpdate: count - index }),
  );
}
