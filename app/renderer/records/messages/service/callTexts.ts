/*
 * Words a call event as plain text parts with a flag for a missed call. `getCallText` picks a
 * describer by action type; the describer weighs status, direction and number of participants and
 * builds its result with `said` or `missed`. Private and group calls are read from the side in
 * `userFrom`, ended calls from the one in `userFor`. `callTextToMarkup` then makes HTML of the
 * parts.
 */
import { CHAT_TYPES, conferenceStatus } from '../../../core/consts';
import { escapeHtml, formatDuration } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { CALL_DIRECTIONS, SERVICE_MESSAGE_ACTION_TYPE } from '../kinds';
import { required } from '../required';
import type { ServiceMessage } from '../wire/MessageRecord';

/** Plain text, in parts that single blanks separate. The dialog and the chat list each dress it in their own way. */
interface CallText {
  parts: { text: string; isBold?: boolean }[];
  missedCall: boolean;
}

type Part = CallText['parts'][number];

/**
 * Trimmed because the parts are later joined by one blank, which a blank in the localized text
 * would double.
 */
const words = (key: string): Part => ({ text: localizationManager.get(key).trim() });
const said = (...parts: Part[]): CallText => ({ parts, missedCall: false });
const missed = (...parts: Part[]): CallText => ({ parts, missedCall: true });
/**
 * A missing status is neither of the two, so a private call without one gets the plain incoming or
 * outgoing words.
 */
const wasNotTaken = (status?: number) => status === conferenceStatus.missed || status === conferenceStatus.rejected;

/**
 * Takes milliseconds. `\s` also matches line breaks and non-breaking spaces, so each run of them
 * becomes one ordinary blank.
 */
export function describeDuration(durationMs: number): string {
  return formatDuration(durationMs).replace(/\s+/g, ' ');
}

/**
 * From 1000 to 61000 is a duration of 60000 ms. When the formatted duration is empty, the dash
 * goes too.
 */
function withDuration(key: string, { beginTime, endTime }: ServiceMessage): Part {
  const duration = describeDuration(Number(endTime) - Number(beginTime));
  return { text: duration ? `${words(key).text} – ${duration}` : words(key).text };
}

function people(count: number, pluralKey: string): Part {
  return { text: `${count} ${localizationManager.getPluralisation(pluralKey, count).trim()}`, isBold: true };
}

function describeHeldMeeting(call: ServiceMessage): CallText {
  // The count includes the reader, who is already the "you" of the sentence: 5 leaves 4 others,
  // and 0 or no count gives 0, not -1.
  const others = Math.max(0, (call.userCount ?? 0) - 1);
  return said(
    words('you-and'),
    people(others, 'system-message-were-at-the-meeting-user-plural'),
    withDuration('system-message-model-were-at-the-meeting', call),
  );
}

/**
 * A call that was not taken is flagged as missed only when it came in; an outgoing one gets the
 * busy words without the flag. Only a finished call shows its duration.
 */
function describePrivateCall(call: ServiceMessage): CallText {
  const { status, typeDirection } = required(call.userFrom, 'caller');
  const isOutgoing = typeDirection === CALL_DIRECTIONS.OUTGOING;
  if (wasNotTaken(status)) return isOutgoing ? said(words('outgoing-call-busy')) : missed(words('missed-call'));
  const key = isOutgoing ? 'outgoing-call' : 'incoming-call';
  return said(status === conferenceStatus.finished ? withDuration(key, call) : words(key));
}

function describeGroupCall(call: ServiceMessage): CallText | null {
  const { status } = required(call.userFrom, 'caller');
  if (status === conferenceStatus.finished) return describeHeldMeeting(call);
  if (!wasNotTaken(status)) return null;
  // Here the count is shown whole, without taking one off as for a held meeting. Zero or no count
  // has words of its own.
  return call.userCount
    ? missed(words('missed-meeting'), people(call.userCount, 'system-message-missed-meeting-user-plural'))
    : missed(words('missed-meeting-with-0-participants'));
}

function describeEndedCall(call: ServiceMessage): CallText {
  const { status, typeDirection } = required(call.userFor, 'side of the reader');
  const isPrivate = call.unionType === CHAT_TYPES.PRIVATE;
  const isIncoming = typeDirection === CALL_DIRECTIONS.INCOMING;
  // An incoming call was taken only if it finished and has participants: finished with a count of
  // 0 is still missed.
  if (isIncoming && !(call.userCount && status === conferenceStatus.finished)) {
    return missed(words(isPrivate ? 'missed-call' : 'missed-meeting-with-0-participants'));
  }
  // Incoming calls without participants have returned above, so this is the reader's own call that
  // nobody joined. It is flagged as missed, unlike the busy call of `describePrivateCall`.
  if (!call.userCount) return missed(words(isPrivate ? 'reject-call' : 'reject-conference'));
  if (!isPrivate) return describeHeldMeeting(call);
  return said(withDuration(isIncoming ? 'incoming-call' : 'outgoing-call', call));
}

/** Null for what is no call, and for a call in a state without words. Throws when the record names no side. */
export function getCallText(call: ServiceMessage): CallText | null {
  switch (call.actionType) {
    case SERVICE_MESSAGE_ACTION_TYPE.PRIVATE_CALLS:
      return describePrivateCall(call);
    case SERVICE_MESSAGE_ACTION_TYPE.GROUP_CALLS:
      return describeGroupCall(call);
    case SERVICE_MESSAGE_ACTION_TYPE.CAll_START:
      return said(words(call.unionType === CHAT_TYPES.PRIVATE ? 'call-start' : 'meeting-start'));
    case SERVICE_MESSAGE_ACTION_TYPE.CAll_END:
      return describeEndedCall(call);
    case SERVICE_MESSAGE_ACTION_TYPE.VESKO_LIMIT_PARTICIPANT:
      return said(words('system-message-model-call-limit'));
    default:
      return null;
  }
}

/**
 * Each part is escaped before its tags are added; escaping the joined string would turn the tags
 * into visible text.
 */
export function callTextToMarkup({ parts }: CallText): string {
  return parts.map(({ text, isBold }) => (isBold ? `<b>${escapeHtml(text)}</b>` : escapeHtml(text))).join(' ');
}
