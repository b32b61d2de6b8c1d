/*
 * Collects what the heading of a chat shows. headingInfo starts with neutral defaults and spreads
 * the details of a private chat or of a room over them; those come from privateInfo and roomInfo,
 * which turn presence, counts and the end of a link into localized text. User, date format and
 * language are read at the time of the call, so the result is a snapshot and does not follow later
 * changes.
 */
import { loginUserManager } from '../../../connection/session';
import { appStateManager } from '../../../core/app-state';
import {
  CHAT_TYPES,
  CONFERENCE_TYPES,
  DATE_FORMAT,
  IN_CALL,
  ONLINE_STATUS,
  SHOW_CALL_STATUS,
  TIME_FORMAT,
} from '../../../core/consts';
import { formatFullDate, formatLastSeenDate, isOwner } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import type { RoomLink } from '../../rooms';
import type { ChatUser, SharedChatAttributes } from '../record/attributes';
import type { ChatFacts } from '../record/ChatFacts';
import { type PersonalInfo, personalInfo } from './personalInfo';

type Chat = ChatFacts<SharedChatAttributes>;

/** What a heading and the info panel show of any chat. Its texts are plain, not markup. */
export interface HeadingInfo {
  avatar: string | null;
  title?: string | null;
  description: string | null;
  chatType?: number;
  muted: boolean;
  isAdmin: boolean;
  supportedCallTypes: string[];
  CHAT_TYPES: typeof CHAT_TYPES;
  CONFERENCE_TYPES: typeof CONFERENCE_TYPES;
  personalInfo?: PersonalInfo;
  isOwner?: boolean;
  isWaitingRoomAvailable?: boolean;
  link?: (RoomLink & { validity: string; href: string | null }) | null;
}

/**
 * The first match wins: nothing known, in a call, online, last seen. A hidden call passes the
 * first test, as something is known, and then falls through; if the user is also offline and has
 * no lastSeen, the result is null.
 */
export function describePresence({ lastSeen, onlineStatus, inCall, showCallStatus }: ChatUser = {}): string | null {
  if (!lastSeen && !onlineStatus && !inCall) return localizationManager.get('not-yet-online');
  if (inCall === IN_CALL.ACTIVE && showCallStatus === SHOW_CALL_STATUS.ENABLED)
    return localizationManager.get('in-call');
  if (onlineStatus === ONLINE_STATUS.ACTIVE) return localizationManager.get('online');
  return lastSeen ? `${localizationManager.get('last-seen')} ${formatLastSeenDate(lastSeen)}` : null;
}

/**
 * Only undefined means that there is no limit. Any number is formatted as a moment in time.
 */
export function describeValidity(end: number | undefined): string {
  if (end === undefined) return localizationManager.get('no-time-limit');
  const { dateFormatID = 1, timeFormatID = 1 } = appStateManager.getLocalTimeAndDateFormat().attributes;
  // The defaults above cover ids that are not set; these cover ids that the tables don't have.
  // Both end at format 1.
  const [date, time] = [DATE_FORMAT[dateFormatID] ?? DATE_FORMAT[1], TIME_FORMAT[timeFormatID] ?? TIME_FORMAT[1]];
  return formatFullDate(end, `${date} ${time}`);
}

function privateInfo({ attributes: { user, userDetail } }: Chat): Partial<HeadingInfo> {
  return {
    title: user?.name,
    description: describePresence(user),
    personalInfo: personalInfo(userDetail),
    supportedCallTypes: [CONFERENCE_TYPES.REGULAR],
  };
}

function roomInfo(chat: Chat): Partial<HeadingInfo> {
  // A room that has not arrived gives an undefined title, a count of 0 and no link, instead of an
  // error.
  const { name, usersCount = 0, users, supportedCallTypes, link } = chat.get('room') ?? {};
  return {
    title: name,
    description: `${usersCount} ${localizationManager.getPluralisation('participant-plural', usersCount)}`,
    supportedCallTypes: supportedCallTypes ?? [],
    isOwner: isOwner(users, loginUserManager.getUserId() ?? ''),
    isWaitingRoomAvailable: chat.isWaitingRoomAvailable(),
    link: link && { ...link, validity: describeValidity(chat.getLinkEnd()), href: chat.getExternalLink() },
  };
}

/**
 * The kind's details must come after the defaults to replace them. A chat that is neither private
 * nor a room keeps the null title and description and the empty list of call types.
 */
export function headingInfo(chat: Chat): HeadingInfo {
  return {
    avatar: chat.getChatAvatar(),
    title: null,
    description: null,
    chatType: chat.get('chatType'),
    muted: Boolean(chat.get('isMuted')),
    isAdmin: chat.hasAdmin(),
    supportedCallTypes: [],
    CHAT_TYPES,
    CONFERENCE_TYPES,
    ...(chat.isPrivateChat() && privateInfo(chat)),
    ...(chat.isRoomOrChannel() && roomInfo(chat)),
  };
}
