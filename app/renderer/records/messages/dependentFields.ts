import _ from 'underscore';
import type { ShownChange } from './userChange';
import type { MessageRecord, MessageUser } from './wire/MessageRecord';

// What a message shows of other records, as it is after their change. Empty where it shows none of it.

export function fieldsAfterUserChange(message: MessageRecord, change: ShownChange): Partial<MessageRecord> {
  const { userID, user, repliedMessageId, repliedMessage: quoted, forwardFromUserId, forwardFromUser } = message;
  const changed = (person?: MessageUser) => ({ ...person, ...change.user });
  const isQuoted = repliedMessageId && quoted?.userID === change._id;
  return {
    ...(userID === change._id && { user: changed(user) }),
    ...(isQuoted && { repliedMessage: { ...quoted, user: changed(quoted?.user) } }),
    ...(forwardFromUserId === change._id && { forwardFromUser: changed(forwardFromUser) }),
  };
}

/** The server sends the edited message alone, without those that quote it. */
export function fieldsAfterQuotedEdit(
  { repliedMessage }: MessageRecord,
  edited: MessageRecord,
): Partial<MessageRecord> {
  return repliedMessage ? { repliedMessage: { ...repliedMessage, ..._.pick(edited, 'message', 'entities') } } : {};
}
