import { plainName } from '../../shared/plainName';
import { log } from '../core/logging';

/** What tells one record from another, also of stored pictures. Servers send texts and numbers, and null for none. */
const IDS = new Set([
  ...['_id', 'id', 'localID', 'nameOnServer', 'linkId', 'organizationId', 'joinRequestId', 'reactionId'],
  ...['roomID', 'roomId', 'chatId', 'chatID', 'pinChatId', 'targetId', 'forwardRoomID'],
  ...['userId', 'userID', 'userInitiate', 'mentionedUserId', 'forwardFromUserId'],
  ...['messageId', 'messageID', 'lastMessageId', 'lastReadMessageId', 'maxMessageId', 'repliedMessageId'],
  ...['confId', 'conferenceId', 'callId', 'veskoConfId', 'veskoUserId', 'docSharingId'],
]);
const LISTS_OF_IDS = new Set(['ids', 'joinRequestIds', 'deletedUserIds']);

/** A found group lists its members by name. */
const NAMES = new Set([
  ...['name', 'originalName', 'userName', 'users', 'companyName', 'position'],
  ...['Name', 'Title', 'ogTitle', 'ogSiteName', 'twitterTitle', 'twitterSite'],
]);
/** The name of a stored file is its address, and that must stay as it is. */
const STORED_FILES = new Set(['file', 'thumb']);
/** Its text is the name that a group was given. */
const SERVICE_MESSAGE = 'serviceMessage';

/** No record of the server comes near it, and whoever walks through a record is safe from the stack's end. */
const DEEPEST = 50;

type Fields = Record<string, unknown>;

/** Half a character cannot stand in an address. */
const isId = (value: unknown) =>
  value === null || typeof value === 'number' || (typeof value === 'string' && !/\p{Cs}/u.test(value));
const isName = (field: string, holder: string) =>
  holder === SERVICE_MESSAGE ? field === 'text' : NAMES.has(field) && !(field === 'name' && STORED_FILES.has(holder));

/**
 * The door for all that the messaging server says, in an answer or an event: whoever stands behind it can rely on ids,
 * reads names as they look, and can turn every value into a text or a number. It changes what was parsed in place.
 *
 * A record with a wrong id is left out: a list loses that one entry, a record its field. False when that leaves nothing.
 * A list's empty places go, too.
 */
export function takeIn(received: unknown, source: string): boolean {
  const wrongFields = new Set<string>();
  const isTaken = isSound(received, '', wrongFields, 0);
  if (wrongFields.size > 0) log.error(`Left out what ${source} gave with a wrong ${[...wrongFields].join(', ')}`);
  return isTaken;
}

/** The same for the body of an answer. It is worth nothing without the record that was asked for. */
export function takeInAnswer(body: unknown, address = ''): boolean {
  const hasData = () => typeof body === 'object' && body !== null && 'data' in body;
  const hadData = hasData();
  return takeIn(body, address.replace(/\?.*/s, '')) && hasData() === hadData;
}

function isSound(value: unknown, field: string, wrongFields: Set<string>, depth: number): boolean {
  if (typeof value !== 'object' || value === null) return true;
  if (depth > DEEPEST) {
    wrongFields.add('depth');
    return false;
  }
  if (Array.isArray(value)) tidyList(value, field, wrongFields, depth);
  else return isSoundRecord(value as Fields, field, wrongFields, depth);
  return true;
}

function tidyList(list: unknown[], field: string, wrongFields: Set<string>, depth: number): void {
  let kept = 0;
  for (const entry of list) {
    if (entry === null) continue;
    if (LISTS_OF_IDS.has(field) && !isId(entry)) wrongFields.add(field);
    else if (isSound(entry, field, wrongFields, depth + 1))
      list[kept++] = typeof entry === 'string' && NAMES.has(field) ? plainName(entry) : entry;
  }
  list.length = kept;
}

function isSoundRecord(record: Fields, holder: string, wrongFields: Set<string>, depth: number): boolean {
  for (const field of Object.keys(record)) {
    const value = record[field];
    if (IDS.has(field) && !isId(value)) {
      wrongFields.add(field);
      return false;
    }
    // A field such as "toString" would stand in for the method, and every text made of the record would throw.
    if (field in Object.prototype || !isSound(value, field, wrongFields, depth + 1)) delete record[field];
    else if (typeof value === 'string' && isName(field, holder)) record[field] = plainName(value);
  }
  return true;
}
