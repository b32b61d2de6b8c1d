import { MESSAGE_ENTITY_TYPE, URL_REGEXP } from '../consts';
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

const LINK_PATTERN = new RegExp(URL_REGEXP, 'gi');
const HASH_TAG_PATTERN = /(?<=^|\s)#[\p{L}\p{N}_]+/gu;
const MAX_HASH_TAG_LENGTH = 128;

function isLink({ type }: TextEntity): boolean {
  return type === MESSAGE_ENTITY_TYPE.URL || type === MESSAGE_ENTITY_TYPE.TEXT_URL;
}

export function isUrlsInEntities(entities: readonly TextEntity[] | null | undefined): boolean {
  return entities?.some(isLink) ?? false;
}

/** Appends the addresses that the list does not mark yet to that same list, and returns it. */
export function getLinkEntitiesFromText(text: string, entities: TextEntity[] = []): TextEntity[] {
  // Every address holds a dot, and the pattern is too slow to try on each message for nothing.
  if (!text.includes('.')) return entities;
  for (const { 0: address, 2: topLevelDomain, index: offset } of text.matchAll(LINK_PATTERN)) {
    if (topLevelDomain && !isTLDSValid(topLevelDomain)) continue;
    const isMarked = entities.some(
      (known) => isLink(known) && known.offset === offset && known.length === address.length,
    );
    if (!isMarked) entities.push({ type: MESSAGE_ENTITY_TYPE.URL, offset, length: address.length });
  }
  return entities;
}

export function getHashTagsInText(text: string): TextEntity[] {
  return Array.from(text.matchAll(HASH_TAG_PATTERN), ({ 0: tag, index: offset }) => {
    const url = tag.slice(0, MAX_HASH_TAG_LENGTH);
    return { type: MESSAGE_ENTITY_TYPE.HASH_TAG, offset, length: url.length, url };
  });
}

function getStretch(text: string, { offset, length }: TextEntity): string {
  return text.substring(offset, offset + length);
}

/** Where a link entity leads; null when that is no address that may be opened. */
export function getEntityHref(text: string, entity: TextEntity): string | null {
  return safeHref(entity.type === MESSAGE_ENTITY_TYPE.URL ? normalizeHref(getStretch(text, entity)) : entity.url);
}

export function getAllUrlsFromTextAndEntities(
  text: string | null | undefined,
  entities: TextEntity[] = [],
): { text: string; href: string }[] | null {
  if (!text) return null;
  return getLinkEntitiesFromText(text, entities)
    .filter(isLink)
    .flatMap((entity) => {
      const href = getEntityHref(text, entity);
      return href ? { text: getStretch(text, entity), href } : [];
    });
}
