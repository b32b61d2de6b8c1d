/*
 * Turns a service event into a `Sentence`: markup, at times with a plain name before it, and flags
 * for the view. `describeServiceMessage` is the way in. It settles join requests first, then
 * calls, limits, guests and pins, and hands what is left to `describeChatEvent`; a kind that this
 * does not know either becomes the "not supported" sentence. `listNames` and `describeLinkGuests`
 * return plain text, which must be escaped before it goes into markup.
 */
import { CASES, MIN_SERVER_VERSION } from '../../../core/consts';
import {
  beginningOf,
  compareAvailabilityFeatures,
  escapeHtml,
  getFormattedStrWithChatTypeCase,
  getPinServiceMessageLocalization,
} from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { decipher } from '../decipher';
import { SERVICE_MESSAGE_ACTION_TYPE as ACTION } from '../kinds';
import { required } from '../required';
import type { MessageUser, ServiceMessage } from '../wire/MessageRecord';
import { callTextToMarkup, describeDuration, getCallText } from './callTexts';

export interface Sentence {
  /** Plain text that stands before the sentence. */
  user?: string;
  /** Markup, always built here. Absent when the event has no words. */
  message?: string;
  /**
   * Set for call events alone.
   */
  missedCall?: boolean;
  /**
   * True only for a submitted or accepted join request that carries a `chatId`.
   */
  canGoToChat?: boolean;
  /**
   * Set for an unknown kind, and for a join request when the check of the server version fails.
   */
  isMessageNotSupported?: boolean;
}

/**
 * Guests beyond these are counted, not named.
 */
const NAMED_GUESTS = 3;
/** Characters: those of a hundred long names. */
const NAMES_LENGTH = 2500;
/**
 * Typed as `unknown[]` so that `includes` takes any value, also the undefined type of a record
 * without an event.
 */
const JOIN_REQUESTS: unknown[] = [
  ACTION.REQUEST_SUBMITTED,
  ACTION.REQUEST_CANCELLED,
  ACTION.REQUEST_ACCEPTED,
  ACTION.REQUEST_REJECTED,
];

export const isJoinRequest = (actionType: unknown) => JOIN_REQUESTS.includes(actionType);

const words = (key: string) => localizationManager.get(key);
const bold = (text: unknown) => `<b>${escapeHtml(text)}</b>`;
/**
 * Trims and joins but does not escape, so for markup each part must be escaped already.
 */
const join = (...markup: string[]) => markup.map((part) => part.trim()).join(' ');
/**
 * Demands the person, not the name: a `userFrom` without a name does not throw here.
 */
const actorOf = ({ userFrom }: ServiceMessage) => required(userFrom, 'acting user').name;

/** Plain text. Of thousands only the first are named. */
export function listNames(users: MessageUser[]): string {
  // Running total of the names' lengths, without the commas between them.
  let length = 0;
  // Finds the first person whose name takes the total over the limit. With names of 1000
  // characters the totals are 1000, 2000 and 3000, so index 2 is found and two people are named.
  // `String` keeps a missing name from throwing.
  const left = users.findIndex(({ name }) => {
    length += String(name).length;
    return length > NAMES_LENGTH;
  });
  // -1 means that all fit. A first name that is over the limit by itself gives 0, and then the
  // text holds only the count.
  const named = left < 0 ? users : users.slice(0, left);
  const others = users.length - named.length;
  const names = named.map(({ name }) => name).join(', ');
  return others > 0
    ? join(names, localizationManager.getPluralisationAndFormatting('n-users-more', others, others))
    : names;
}

/** Plain texts: who came in by the link, and the words that say so. */
export function describeLinkGuests(users: MessageUser[]): { names: string; action: string } {
  const key = 'system-message-model-user-connected-by-link';
  const named = listNames(users.slice(0, NAMED_GUESTS));
  // Five guests leave 2 to count. With three or fewer this is zero or negative, and the names
  // stand alone.
  const others = users.length - NAMED_GUESTS;
  return {
    names:
      others > 0
        ? join(named, localizationManager.getPluralisationAndFormatting(`${key}-plural-users`, others, others))
        : named,
    action: words(users.length === 1 ? key : `${key}-multiple`).trim(),
  };
}

/** Markup for what follows "Anna pinned". */
export function describePinnedItem(pinned: NonNullable<ServiceMessage['message']>): string {
  // Deciphered first and shortened second, so that the cut is made in the readable text.
  return getPinServiceMessageLocalization({ ...pinned, message: beginningOf(decipher(pinned.message)) });
}

/** What somebody did to the group or channel, without their name. */
function describeChatEvent({ actionType, text, users }: ServiceMessage, isChannel: boolean): string[] | undefined {
  const kind = isChannel ? 'channel' : 'group';
  // The keys are put together from pieces: leaving a channel uses
  // `system-message-model-leave-the-channel`. Searching for a whole key will not find its use
  // here.
  const phrase = (ending: string) => words(`system-message-model-${ending}`);
  // Only the name is escaped; the quotes around it come from the localized text.
  const chatName = localizationManager.getFormatting('in-quotes', escapeHtml(text));
  switch (actionType) {
    case ACTION.CREATE_GROUP:
      return [getFormattedStrWithChatTypeCase(isChannel, 'created-chat', CASES.ACCUSATIVE), chatName];
    case ACTION.LEAVE_GROUP:
      return [phrase(`leave-the-${kind}`)];
    case ACTION.ADD_TO_GROUP:
      // The list is escaped as a whole by `bold`, since `listNames` returns plain text.
      return [phrase('added'), bold(listNames(required(users, 'users'))), phrase(`to-the-${kind}`), chatName];
    case ACTION.MAKE_ADMINISTRATOR:
      return [phrase(`appointed-as-${kind}-admin`)];
    case ACTION.RENAME_GROUP:
      return [phrase(`changed-${kind}-name`), chatName];
    case ACTION.CHANGE_GROUP_AVATAR:
      return [phrase(`changed-${kind}-avatar`)];
    case ACTION.REMOVE_FROM_GROUP:
      return [phrase('deleted'), bold(listNames(required(users, 'users'))), phrase(`from-the-${kind}`), chatName];
    case ACTION.GROUP_USER_REVOKE_AS_ADMIN:
      return [getFormattedStrWithChatTypeCase(isChannel, 'chat-model-revoke-admin', CASES.GENITIVE)];
    // Tells the caller that the kind is unknown; it then shows the "not supported" sentence.
    default:
      return undefined;
  }
}

/**
 * A request that was sent or withdrawn opens with the person's name, so it throws without
 * `userFrom`. An answered one names only the chat and needs no person.
 */
function describeJoinRequest(event: ServiceMessage): Sentence {
  const { actionType, text, chatId } = event;
  const asked = (key: string) => join(bold(actorOf(event)), localizationManager.getFormatting(key, escapeHtml(text)));
  const answered = (key: string) => join(words('system-message-request-to-join'), bold(text), words(key));
  switch (actionType) {
    case ACTION.REQUEST_SUBMITTED:
      return { message: asked('system-message-request-submitted'), canGoToChat: Boolean(chatId) };
    case ACTION.REQUEST_CANCELLED:
      return { message: asked('system-message-request-cancelled') };
    case ACTION.REQUEST_ACCEPTED:
      return { message: answered('system-message-request-accepted'), canGoToChat: Boolean(chatId) };
    // Stands for the rejected request, because the caller lets in only the kinds of
    // `JOIN_REQUESTS`. A kind added to that list would get these words until it has a case of its
    // own.
    default:
      return { message: answered('system-message-request-rejected') };
  }
}

/**
 * `itemMarkup` goes in as it is; escaping it is up to the caller.
 */
function describePin(event: ServiceMessage, itemMarkup: string): Sentence {
  return { message: join(bold(actorOf(event)), words('system-message-pinned-message'), `<b>${itemMarkup}</b>`) };
}

const notSupported = (): Sentence => ({ message: words('message-not-supported'), isMessageNotSupported: true });

/** Throws when the record lacks what its sentence needs. */
export function describeServiceMessage(event: ServiceMessage, isChannel: boolean): Sentence {
  // An event without a type gives an empty sentence, not the "not supported" one.
  if (event.actionType === undefined || event.actionType === null) return {};
  if (isJoinRequest(event.actionType)) {
    return compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST)
      ? describeJoinRequest(event)
      : notSupported();
  }

  switch (event.actionType) {
    case ACTION.GROUP_CALLS:
    case ACTION.PRIVATE_CALLS:
    case ACTION.VESKO_LIMIT_PARTICIPANT:
    case ACTION.CAll_START:
    case ACTION.CAll_END: {
      const callText = getCallText(event);
      // A call state without words also gives an empty sentence.
      return callText ? { message: callTextToMarkup(callText), missedCall: callText.missedCall } : {};
    }
    case ACTION.LIMIT_ON_DURATION_CALL: {
      // The limit comes in seconds and the formatter is given milliseconds: 3600 becomes 3600000.
      const limit = describeDuration(Number(event.maxConferenceDuration) * 1000);
      return { message: join(words('system-message-model-organization-has-limit'), limit) };
    }
    case ACTION.EXT_USER_CONNECTED_BY_LINK: {
      // The names go into `user`, which is plain text, so they are not escaped here.
      const { names, action } = describeLinkGuests(required(event.users, 'users'));
      return { user: names, message: action };
    }
    case ACTION.PINNED_MESSAGES:
      // Only the first listed message decides between the two wordings; a missing or empty list
      // reads as not deleted.
      return describePin(event, words(event.messages?.[0]?.deleted ? 'message-deleted' : 'message').toLowerCase());
    case ACTION.PINNED_MESSAGE:
      return describePin(event, describePinnedItem(required(event.message, 'pinned message')));
    default: {
      const deed = describeChatEvent(event, isChannel);
      // The actor is asked for only once the deed is known, so an unknown kind without `userFrom`
      // is "not supported" and does not throw.
      return deed ? { user: actorOf(event), message: join(...deed) } : notSupported();
    }
  }
}
