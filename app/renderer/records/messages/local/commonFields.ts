/*
 * Builds the parts that local messages of different kinds have in common out of a wire record.
 * Identity and forward are read the same way for whole messages and for those that cannot be
 * shown; the base adds status, quote and reactions. Absent values mostly become null, so that
 * components have one empty case to handle.
 */
import { asRecord } from '../../../connection/session';
import { decipher } from '../decipher';
import type { MessageRecord, MessageUser } from '../wire/MessageRecord';
import { applyFormatting, getFlatMetadataUrls } from './intervals';
import type { LinkedText, MessageBase, MessageForwarded, MessageIdentity, UnshowableMessage } from './LocalMessage';
import { readQuote } from './readQuote';

export function readIdentity(record: MessageRecord): MessageIdentity {
  const { _id, localID, created, userID = null } = record;
  // The cast hides that a broken record may lack `_id`, `localID` or `created`; only `userID` gets
  // a fallback.
  return { _id, localID, created, userID, originMessage: record } as MessageIdentity;
}

function readForward(record: MessageRecord): MessageForwarded | null {
  const { forwardFromCreatedAt, forwardFromUser, forwardFromUserId } = record;
  const isWhole = forwardFromCreatedAt && forwardFromUser && forwardFromUserId;
  return isWhole ? { forwardFromCreatedAt, forwardFromUser, forwardFromUserId } : null;
}

/**
 * Sorts the record's own reactions by falling count, so 1, 3, 2 becomes 3, 2, 1 in the record too.
 */
export function readBase(record: MessageRecord): MessageBase {
  return {
    ...readIdentity(record),
    messageStatus: {
      isRead: Boolean(record.seenByCount),
      isEdited: Boolean(record.lastUpdated),
      isPinned: Boolean(record.pinnedForSelf || record.pinnedForAll),
      isFailed: false,
      isUploading: false,
    },
    messageReplied: readQuote(record),
    messageForwarded: readForward(record),
    // In place: the menu reads the original's list, and must show the same order as the chips.
    reactions: record.reactions?.length ? record.reactions.sort((one, other) => other.count - one.count) : null,
  };
}

export function readText(record: MessageRecord): LinkedText {
  const text = decipher(record.message);
  if (!text) return { formattedMessageText: null, metadataUrls: null };
  // A copy, because the addresses that are found get added to it.
  const entities = [...(record.entities ?? [])];
  // Both calls get the same copy, and they run in this order, so the second sees whatever the
  // first has added.
  return { formattedMessageText: applyFormatting(text, entities), metadataUrls: getFlatMetadataUrls(text, entities) };
}

/**
 * A quote whose original was deleted is still an object, so it counts as a header too.
 */
export function hasHeader({ messageForwarded, messageReplied }: MessageBase): boolean {
  return Boolean(messageForwarded || messageReplied);
}

function readUserName({ _id, name, color, isDeleted }: MessageUser): UnshowableMessage['userData']['userName'] {
  // `isDeleted` is tested by its type because 0 is a valid value that a truth test would reject.
  return _id && name && color && typeof isDeleted === 'number' ? { _id, name, color, isDeleted } : null;
}

/** What is left of a record that cannot be shown, whatever it is: its row still says who sent it. */
export function toUnshowable(value: unknown, localType: UnshowableMessage['localType']): UnshowableMessage {
  const record: MessageRecord = asRecord(value);
  // Without a user the empty object leads to a null avatar and a null name instead of an error.
  const user = record.user ?? {};
  return {
    ...readIdentity(record),
    localType,
    userData: { avatar: user.avatar ?? null, userName: readUserName(user) },
    messageForwarded: readForward(record),
  };
}
