/*
 * Puts a service event into one line of markup. serviceMessageLine first turns away events without
 * an action and those too new for the server, then sends calls to describeCall and the rest to
 * describeChatEvent. The latter returns pieces in reading order, which are joined with single
 * spaces. Text from outside is escaped as its piece is made, so joining needs no further care.
 */
import { loginUserManager } from '../../../connection/session';
import {
  SERVICE_MESSAGE_ACTION_TYPE as ACTION,
  CALL_DIRECTIONS,
  CASES,
  conferenceStatus,
  MIN_SERVER_VERSION,
} from '../../../core/consts';
import { compareAvailabilityFeatures, escapeHtml, getFormattedStrWithChatTypeCase } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import {
  callTextToMarkup,
  describeLinkGuests,
  describePinnedItem,
  getCallText,
  isJoinRequest,
  listNames,
  type ServiceMessage,
} from '../../messages';

export interface ServiceMessageLine {
  /** Markup. Absent when the event has no words. */
  message?: string;
  missedCall: boolean;
}

const PART = 'message__message-descr';
const BOLD = `${PART} ${PART}--bold`;
const USER = 'message__message-user';

/**
 * Puts the markup in unchanged: text has to be escaped before it comes here, as plain and named
 * do.
 */
const span = (classes: string, markup: string) => `<span class="${classes}">${markup}</span>`;
const plain = (text: string) => span(PART, escapeHtml(text));
const named = (text: string | undefined) => span(`${BOLD} ${USER}`, escapeHtml(text));
/**
 * Trimmed because the pieces are joined with a space; a translation with its own would double it.
 */
const words = (key: string) => localizationManager.get(key).trim();

/**
 * Returns undefined for an action it has no words for, and the caller then says that the message
 * is not supported.
 */
function describeChatEvent(event: ServiceMessage, isChannel: boolean): string[] | undefined {
  const { actionType, userFrom, text = '' } = event;
  const users = event.users ?? [];
  const chatName = localizationManager.getFormatting('in-quotes', text);
  const actor = named(userFrom?.name);
  // Built for each event before the action is looked at, so a missing list of users must already
  // have become an empty one.
  const names = named(listNames(users));
  const accusative = (key: string) => getFormattedStrWithChatTypeCase(isChannel, key, CASES.ACCUSATIVE).trim();
  const genitive = (key: string) => getFormattedStrWithChatTypeCase(isChannel, key, CASES.GENITIVE).trim();
  // The name of the chat stands between two fixed phrases: "Your request to join the chat",
  // "Team", "has been rejected". No actor is named.
  const answer = (key: string) => [plain(words('system-message-request-to-join')), named(text), plain(words(key))];
  // The item is not escaped here; the callers pass a translated word or finished markup.
  const pinned = (itemMarkup: string) => [actor, plain(words('system-message-pinned-message')), span(BOLD, itemMarkup)];

  switch (actionType) {
    case ACTION.CREATE_GROUP:
      return [actor, plain(accusative('created-chat'))];
    case ACTION.LEAVE_GROUP:
      return [actor, plain(accusative('chat-model-left-the-chat'))];
    case ACTION.ADD_TO_GROUP:
      // When the reader is among those added, the line speaks to them alone: with Eve and "me" it
      // is "You have been added to the group", without the actor or the other names.
      return users.some(({ _id }) => _id === loginUserManager.getUserId())
        ? [span(`${PART} ${USER}`, accusative('chat-model-added-to-the-chat'))]
        : [actor, plain(words('chat-model-added')), names, plain(accusative('chat-model-to-the-chat'))];
    case ACTION.MAKE_ADMINISTRATOR:
      return [actor, plain(genitive('chat-model-appointed-as-admin'))];
    case ACTION.RENAME_GROUP:
      return [actor, plain(`${genitive('chat-model-changed-name')} ${chatName}`)];
    case ACTION.CHANGE_GROUP_AVATAR:
      return [actor, plain(genitive('chat-model-changed-avatar'))];
    case ACTION.REMOVE_FROM_GROUP:
      return [
        actor,
        plain(words('chat-model-deleted')),
        names,
        plain(`${genitive('chat-model-from-the-chat')} ${chatName}`),
      ];
    case ACTION.GROUP_USER_REVOKE_AS_ADMIN:
      return [actor, plain(genitive('chat-model-revoke-admin'))];
    case ACTION.EXT_USER_CONNECTED_BY_LINK: {
      const guests = describeLinkGuests(users);
      return [named(guests.names), plain(guests.action)];
    }
    case ACTION.REQUEST_SUBMITTED:
      return [actor, plain(accusative('system-message-request-submitted')), named(text)];
    case ACTION.REQUEST_CANCELLED:
      return [actor, plain(accusative('system-message-request-cancelled')), named(text)];
    case ACTION.REQUEST_ACCEPTED:
      return answer('system-message-request-accepted');
    case ACTION.REQUEST_REJECTED:
      return answer('system-message-request-rejected');
    case ACTION.PINNED_MESSAGES:
      // Only the first of the messages decides whether the line speaks of a deleted one.
      return pinned(words(event.messages?.[0]?.deleted ? 'message-deleted' : 'message').toLowerCase());
    case ACTION.PINNED_MESSAGE:
      return pinned(describePinnedItem(event.message ?? {}));
    default:
      return undefined;
  }
}

/** A call that was held and names no direction reads as an incoming one here. */
function sideOfReader({ userFor, userCount }: ServiceMessage): ServiceMessage['userFor'] {
  // With a userCount of 3 and no direction the call becomes an incoming, finished one. A direction
  // that is given, such as outgoing, is kept, and so is the whole of userFor when the count is 0
  // or missing.
  const isHeldWithoutDirection = userCount && !userFor?.typeDirection;
  return isHeldWithoutDirection
    ? { typeDirection: CALL_DIRECTIONS.INCOMING, status: conferenceStatus.finished }
    : (userFor ?? {});
}

function describeCall(event: ServiceMessage): ServiceMessageLine {
  // getCallText gets a copy with both sides filled in, so the event itself stays as it was.
  const call = getCallText({ ...event, userFrom: event.userFrom ?? {}, userFor: sideOfReader(event) });
  // Without a message the preview marks the row as not valid, as for a call that is still running.
  if (!call) return { missedCall: false };
  const spans = call.parts.map(({ text, isBold }) =>
    isBold ? span(`${BOLD} message__message-participants`, escapeHtml(text)) : plain(text),
  );
  // A group call keeps its parts apart, so that the number of participants can be bold. Other
  // calls use the markup shared with the messages.
  const message = event.actionType === ACTION.GROUP_CALLS ? spans.join(' ') : callTextToMarkup(call);
  return { message, missedCall: call.missedCall };
}

/** The one line that a chat's row shows of a service message: shorter than the dialog's sentence. */
export function serviceMessageLine(event: ServiceMessage, isChannel: boolean): ServiceMessageLine {
  // For lines that are not about a call, which can't be missed.
  const line = (message: string) => ({ message, missedCall: false });
  if (!event.actionType) return line(plain(words('message-not-valid')));
  // Has to come before the switch: describeChatEvent knows these actions and would word them
  // whatever the server's version.
  if (isJoinRequest(event.actionType) && !compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST)) {
    return line(plain(words('message-not-supported')));
  }
  switch (event.actionType) {
    case ACTION.GROUP_CALLS:
    case ACTION.PRIVATE_CALLS:
    case ACTION.VESKO_LIMIT_PARTICIPANT:
    case ACTION.CAll_START:
    case ACTION.CAll_END:
      return describeCall(event);
    case ACTION.LIMIT_ON_DURATION_CALL:
      return line(words('system-message-model-organization-has-limit'));
    default:
      // Action 16 ends here: it gets no pieces, so the line says that this version of the app does
      // not support the message.
      return line(describeChatEvent(event, isChannel)?.join(' ') ?? words('message-not-supported'));
  }
}
