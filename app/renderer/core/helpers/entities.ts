import { MESSAGE_ENTITY_TYPE, SIMPLE_TEXT_FORMATTING_TYPES_MAP, URL_REGEXP } from '../consts';
import { isTLDSValid, normalizeHref } from './addresses';
import { safeHref } from './safeHref';

/** One marked stretch of a message's plain text, counted in UTF-16 units. */
export interface TextEntity {
  type?: number;
  offset: number;
  length: number;
  userId?: string | null;
  userName?: string | null;
  url?: string | null;
}

/** Each is looked for in all that may be its path: of 17,000 in one word that took 120 ms. */
const MOST_WITHIN_WORDS = 500;
const LINK_PATTERN = new RegExp(URL_REGEXP, 'gi');
const HASH_TAG_PATTERN = /(?<=^|\s)#[\p{L}\p{N}_]+/gu;
const MAX_HASH_TAG_LENGTH = 128;
const KINDS = new Set<unknown>(Object.values(MESSAGE_ENTITY_TYPE));

const endOf = ({ offset, length }: TextEntity) => offset + length;

export function isLink(entity: TextEntity): boolean {
  return entity?.type === MESSAGE_ENTITY_TYPE.URL || entity?.type === MESSAGE_ENTITY_TYPE.TEXT_URL;
}

const isCount = (value: unknown) => Number.isInteger(value) && Number(value) >= 0;

function isSound(entity: TextEntity): boolean {
  return KINDS.has(entity?.type) && isCount(entity.offset) && isCount(entity.length);
}

/**
 * In the order of the text, and never two of a kind in one place: a format within one of its own kind adds nothing, and
 * whoever sends thousands inside one another must not make thousands to draw.
 */
export function withoutRepeats<Entity extends TextEntity>(entities: readonly Entity[]): Entity[] {
  const inOrder = entities
    .filter((entity) => isSound(entity) && entity.length > 0)
    .sort((one, other) => one.offset - other.offset || other.length - one.length);
  const kept: Entity[] = [];
  const latest = new Map<unknown, number>();
  for (const entity of inOrder) {
    const place = latest.get(entity.type) ?? -1;
    const before = kept[place];
    if (!before || endOf(before) <= entity.offset) latest.set(entity.type, kept.push(entity) - 1);
    // A format goes on. What is left of a link or a mention would mean something else.
    else if (endOf(before) < endOf(entity) && SIMPLE_TEXT_FORMATTING_TYPES_MAP[Number(entity.type)])
      kept[place] = { ...before, length: endOf(entity) - before.offset };
  }
  return kept;
}

export function isUrlsInEntities(entities: readonly TextEntity[] | null | undefined): boolean {
  return entities?.some(isLink) ?? false;
}

/**
 * In "Ben <ben@example.com>" or "mail:ben@example.com", where an apostrophe may stand within the name; and in
 * "(https://example.com/?mail=ben@example.com)", which the pattern takes for a mail address, too.
 */
const BEFORE_USER = /^(?:[^/@]*[<>()[\]{}"«„“:;,…—])?['‘`]*(?=[^/@]*@)|^[^/]*?(?=\w+:\/\/)|^[^\p{L}\p{N}]+/u;
const BEFORE_PATH = /^(?:\w+:\/\/)?[^/]*/;
const BRACKETS = new Map(Object.entries({ '(': ')', '[': ']', '{': '}', '«': '»' }));
/** A bracket that the path has not opened, or what a browser escapes in each address that it copies. */
const ENDS_ADDRESS = /[)\]}»<>"„“”]/;
const BEHIND_ADDRESS = /[.,:;!?‘’…'`]/;

/** Without the signs of the sentence around it. A bracket that the address has opened belongs to it. */
function withoutPunctuation({ 0: found, 1: scheme, index, input }: RegExpExecArray) {
  const before = scheme ? 0 : (BEFORE_USER.exec(found)?.[0].length ?? 0);
  const offset = index + before;
  const awaited: string[] = [];
  let end = offset + (BEFORE_PATH.exec(found.slice(before))?.[0].length ?? 0);
  // The pattern leaves out some brackets at the end of a path.
  for (let place = end; place < index + found.length || input.charAt(place) === awaited.at(-1); place++) {
    const letter = input.charAt(place);
    const closing = BRACKETS.get(letter);
    if (closing) awaited.push(closing);
    else if (letter === awaited.at(-1)) {
      awaited.pop();
      end = place + 1;
    } else if (ENDS_ADDRESS.test(letter)) break;
    else if (!BEHIND_ADDRESS.test(letter)) end = place + 1;
  }
  return { type: MESSAGE_ENTITY_TYPE.URL, offset, length: end - offset };
}

const placeOf = ({ offset, length }: Pick<TextEntity, 'offset' | 'length'>) => `${offset} ${length}`;

/** Of the latest text: whoever draws one asks for its addresses several times. */
let latest: { text: string; addresses: Map<string, TextEntity> } = { text: '', addresses: new Map() };

/** By the place that other clients mark: an address and the signs of the sentence around it. */
function findAddresses(text: string): Map<string, TextEntity> {
  if (latest.text === text) return latest.addresses;
  const addresses = new Map<string, TextEntity>();
  LINK_PATTERN.lastIndex = 0;
  for (let match = LINK_PATTERN.exec(text); match; match = LINK_PATTERN.exec(text)) {
    const { 0: found, 2: domain, index } = match;
    if (domain && !isTLDSValid(domain)) continue;
    const address = withoutPunctuation(match);
    addresses.set(placeOf({ offset: index, length: found.length }), address);
    // As in '"https://example.com/a","https://example.com/b"', which is one word.
    if (addresses.size < MOST_WITHIN_WORDS) LINK_PATTERN.lastIndex = endOf(address);
  }
  latest = { text, addresses };
  return addresses;
}

/**
 * Appends the addresses that the list does not mark yet to that same list, and returns it. Those that it marks together
 * with the signs around them lose these.
 */
export function getLinkEntitiesFromText(text: string, entities: TextEntity[] = []): TextEntity[] {
  // Every address holds a dot, and the pattern is too slow to try on each message for nothing.
  if (!text.includes('.')) return entities;
  const addresses = findAddresses(text);
  const marked = new Set(entities.filter(isLink).map(placeOf));
  for (const [index, entity] of entities.entries()) {
    const address = entity?.type === MESSAGE_ENTITY_TYPE.URL && addresses.get(placeOf(entity));
    if (address) entities[index] = { ...entity, ...address };
  }
  for (const [place, address] of addresses)
    if (!marked.has(place) && !marked.has(placeOf(address))) entities.push({ ...address });
  return entities;
}

export function getHashTagsInText(text: string): TextEntity[] {
  return Array.from(text.matchAll(HASH_TAG_PATTERN), ({ 0: tag, index: offset }) => {
    const url = tag.slice(0, MAX_HASH_TAG_LENGTH);
    return { type: MESSAGE_ENTITY_TYPE.HASH_TAG, offset, length: url.length, url };
  });
}

export function getStretch(text: string, { offset, length }: TextEntity): string {
  return text.substring(offset, offset + length);
}

/** Where a link entity leads; null when that is no address that may be opened. */
export function getEntityHref(text: string, entity: TextEntity): string | null {
  const address = entity.type === MESSAGE_ENTITY_TYPE.URL ? getStretch(text, entity) : entity.url;
  return safeHref(normalizeHref(address ?? ''));
}

export function getAllUrlsFromTextAndEntities(
  text: string | null | undefined,
  entities: TextEntity[] = [],
): { text: string; href: string }[] | null {
  if (!text) return null;
  const links = getLinkEntitiesFromText(text, entities).filter(isLink);
  const shown = new Set(withoutRepeats(links));
  return links
    .filter((entity) => shown.has(entity))
    .flatMap((entity) => {
      const href = getEntityHref(text, entity);
      return href ? { text: getStretch(text, entity), href } : [];
    });
}
