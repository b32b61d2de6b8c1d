import { harmlessText } from '../../shared/harmlessText';
import { plainName } from '../../shared/plainName';
import { serverTime } from '../core/app-state';
import { decryptText } from '../core/cipher';
import { isMention, type TextEntity, withMentionNames } from '../core/helpers';
import { localizationManager } from '../core/i18n';
import { log } from '../core/logging';

type Kind = 'id' | 'ids' | 'list' | 'name' | 'description' | 'method';

const fieldsOf = (kind: Kind, ...fields: string[]) => fields.map((field) => [field, kind] as const);

const KINDS: ReadonlyMap<string, Kind> = new Map([
  // Such a field would stand in for the method, and every text made of the record would throw.
  ...fieldsOf('method', ...Object.getOwnPropertyNames(Object.prototype)),

  // What tells one record from another, also of stored pictures. Servers send texts and numbers, and null for none.
  ...fieldsOf('id', '_id', 'id', 'localID', 'nameOnServer', 'linkId', 'organizationId', 'joinRequestId', 'reactionId'),
  ...fieldsOf('id', 'roomID', 'roomId', 'chatId', 'chatID', 'pinChatId', 'targetId', 'forwardRoomID'),
  ...fieldsOf('id', 'userId', 'userID', 'userInitiate', 'mentionedUserId', 'forwardFromUserId'),
  ...fieldsOf('id', 'messageId', 'messageID', 'lastMessageId', 'lastReadMessageId', 'maxMessageId', 'repliedMessageId'),
  ...fieldsOf('id', 'confId', 'conferenceId', 'callId', 'veskoConfId', 'veskoUserId', 'docSharingId'),
  // A list of them, or one alone.
  ...fieldsOf('ids', 'ids', 'joinRequestIds', 'deletedUserIds', 'deletedUsers'),

  // Only what everybody reads as a list. What has several forms is for the schemas of its readers.
  ...fieldsOf('list', 'list', 'users', 'sip'),
  ...fieldsOf('list', 'messageList', 'entities', 'reactions', 'links'),

  ...fieldsOf('name', 'name', 'originalName', 'userName', 'companyName', 'position'),
  ...fieldsOf('name', 'userid', 'login', 'shortPhone', 'extensionNumber', 'emoji'),
  ...fieldsOf('name', 'Name', 'Title', 'ogTitle', 'ogSiteName', 'twitterTitle', 'twitterSite'),

  // `text` is a status, `value` a line of a person's details.
  ...fieldsOf('description', 'description', 'text', 'value', 'ogDescription', 'twitterDescription'),
]);

const MAX_DESCRIPTION_LENGTH = 5000;

/** The name of a stored file is its address, and that must stay as it is. */
const STORED_FILES = new Set(['file', 'thumb']);

/** Words that nobody seems to have written would pass for those of whoever wrote before. */
const PEOPLE = new Set(['user', 'userFrom', 'users', 'forwardFromUser']);

/** No record of the server comes near it, and whoever walks through a record is safe from the stack's end. */
const DEEPEST = 50;

type Fields = Record<string, unknown>;

/** Or a page of one, as a search gives it. */
const isList = (value: unknown) => Array.isArray(value) || Array.isArray((value as Fields | null)?.list);

function isInPlace(value: unknown, kind: Kind | undefined): boolean {
  if (kind === 'list') return value === null || isList(value);
  return kind !== 'ids' || isList(value) || isId(value);
}

function asRead(text: string, field: string, holder: string): string {
  const kind = KINDS.get(field);
  if (field === 'name' && STORED_FILES.has(holder)) return text;
  // The name that a group was given.
  if (kind === 'name' || (field === 'text' && holder === 'serviceMessage')) return plainName(text);
  return kind === 'description' ? harmlessText(text, MAX_DESCRIPTION_LENGTH) : harmlessText(text);
}

function nameInstead({ userid, login }: Fields, holder: string): string {
  const known = [userid, login].find((name): name is string => typeof name === 'string' && name !== '');
  return known ?? (PEOPLE.has(holder) ? localizationManager.get('unknown-user') : '');
}

/**
 * Whoever reads a message's text reads the names that its mentions show, and never what may be hidden under them. A text
 * that had to change stays deciphered.
 */
function showMentions(record: Fields, message: string, entities: TextEntity[]): void {
  if (!entities.some(isMention)) return;
  const written = decryptText(message);
  const read = withMentionNames(written, entities);
  record.entities = read.entities;
  if (read.text !== written) record.message = read.text;
}

/** Some answers give the one record that was asked for in the place of their list. */
const isOneRecord = (value: unknown) => typeof value === 'object' && value !== null && '_id' in value;

/** Half a character cannot stand in an address, and an index by id would find a method for its name. */
const isId = (value: unknown) =>
  typeof value === 'string'
    ? KINDS.get(value) !== 'method' && !/\p{Cs}/u.test(value)
    : value === null || typeof value === 'number';

/**
 * The door for all that the messaging server says, in an answer or an event: whoever stands behind it can rely on ids,
 * reads names as they look, can draw every text, and can turn every value into a text or a number. It changes what was
 * parsed in place.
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
  if (hadData) serverTime.note((body as Fields).time);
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
  const kind = KINDS.get(field);
  let kept = 0;
  for (const entry of list) {
    if (entry === null) continue;
    if (kind === 'ids' && !isId(entry)) wrongFields.add(field);
    // A found group lists its members by name.
    else if (typeof entry === 'string') list[kept++] = field === 'users' ? plainName(entry) : harmlessText(entry);
    else if (isSound(entry, field, wrongFields, depth + 1)) list[kept++] = entry;
  }
  list.length = kept;
}

function isSoundRecord(record: Fields, holder: string, wrongFields: Set<string>, depth: number): boolean {
  for (const field of Object.keys(record)) {
    if (field === 'list' && isOneRecord(record.list)) record.list = [record.list];
    const value = record[field];
    const kind = KINDS.get(field);
    if (kind === 'id' && !isId(value)) {
      wrongFields.add(field);
      return false;
    }
    if (kind === 'method') delete record[field];
    else if (!isInPlace(value, kind)) {
      wrongFields.add(field);
      delete record[field];
    } else if (typeof value === 'object' && value !== null) {
      if (!isSound(value, field, wrongFields, depth + 1)) delete record[field];
    } else if (typeof value === 'string') record[field] = asRead(value, field, holder);
  }
  if (typeof record.message === 'string' && Array.isArray(record.entities)) {
    showMentions(record, record.message, record.entities);
  }
  if (record.name === '') record.name = nameInstead(record, holder);
  // Elsewhere `message` may be a record.
  if (holder === 'draftMessage' && typeof record.message !== 'string') delete record.message;
  return true;
}
