/*
 * Works out what the message menu says about reading, from the record, the number of users and the
 * type of chat. The flags are computed first, and `describe` then picks one line from them.
 */
import { CHAT_TYPES, singleUserCount } from '../../../core/consts';
import { formatFullDate } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import type { MessageRecord } from '../wire/MessageRecord';

export interface ReadingDetails {
  /** The menu's line about who has read the message. */
  description: string;
  isUserSingleInChat: boolean;
  seenBySomeone: boolean;
  isSeenByFeatureAvailable: boolean;
  isReactionExist: boolean;
}

const words = (key: string) => localizationManager.get(key);

function describeReadByAuthor(created: number | undefined): string {
  const [day, time] = [formatFullDate(created, 'LL'), formatFullDate(created, 'LT')];
  return `${words('message-model-read')} ${day} ${words('last-seen-at')} ${time}`;
}

export function readDetails(record: MessageRecord, usersCount: number, chatType: number): ReadingDetails {
  const isPrivate = chatType === CHAT_TYPES.PRIVATE;
  const hasMembers = chatType === CHAT_TYPES.ROOM || chatType === CHAT_TYPES.CHANNEL;
  const isReactionExist = Boolean(record.reactions?.length);
  // A missing count becomes NaN, and the comparison gives false.
  const seenBySomeone = Number(record.seenByCount) >= 1;
  // The count matters only in rooms and channels; a private chat never sets this flag.
  const isUserSingleInChat = hasMembers && usersCount === singleUserCount;

  const describe = () => {
    if (isPrivate)
      return words(seenBySomeone ? 'message-was-read-by-chat-partner' : 'message-not-read-by-chat-partner');
    if (!hasMembers) return '';
    // Has to come before the check for details: with no other member there is nobody to list, so
    // the line gives the time of writing.
    if (isUserSingleInChat) return describeReadByAuthor(record.created);
    // In a room a reaction opens the details even at a count of 0; in a channel only the count
    // does.
    const hasDetails = seenBySomeone || (isReactionExist && chatType === CHAT_TYPES.ROOM);
    return words(hasDetails ? 'message-seen-by-details' : 'message-not-ready-by-someone');
  };

  return {
    description: describe(),
    isUserSingleInChat,
    seenBySomeone,
    isSeenByFeatureAvailable: (isPrivate || hasMembers) && seenBySomeone,
    isReactionExist,
  };
}
