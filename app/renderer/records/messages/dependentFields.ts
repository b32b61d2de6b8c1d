import _ from 'underscore';
import { changedUserFields, type UserChangedEvent } from '../users';
import { applyUserChange } from './userChange';
import type { MessageRecord, MessageUser } from './wire/MessageRecord';

// What a message shows of other records, as it is after their change. Empty where it shows none of it.

export function fieldsAfterUserChange(message: MessageRecord, change: UserChangedEvent): Partial<MessageRecord> {
  const { userID, user, repliedMessageId, repliedMessage, forwardFromUserId, forwardFromUser } = message;
  const isQuoted = repliedMessageId && repliedMessage?.userID === change._id;
  return {
    ...(userID === change._id && { user: applyUserChange(user, change) }),
    ...(isQuoted && { repliedMessage: { ...repliedMessage, user: applyUserChange(repliedMessage?.user, change) } }),
    ...(forwardFromUserId === change._id && {
      forwardFromUser: { ...forwardFromUser, ...changedUserFields(change) } as MessageUser,
    }),
  };
}

/** The server sends the edited message alone, without those that quote it. */
export function fieldsAfterQuotedEdit(
  { repliedMessage }: MessageRecord,
  edited: MessageRecord,
): Partial<MessageRecord> {
  return repliedMessage ? { repliedMessage: { ...repliedMessage, ..._.pick(edited, 'message', 'entities') } } : {};
}
