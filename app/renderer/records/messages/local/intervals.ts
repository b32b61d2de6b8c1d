import {
  getAllUrlsFromTextAndEntities,
  getLinkEntitiesFromText,
  normalizeHref,
  safeHref,
  type TextEntity,
} from '../../../core/helpers';
import { ENTITY_TYPE } from '../kinds';

export interface IntervalEntity extends TextEntity {
  /** Where a typed address leads; empty for other kinds, and for one that may not be opened. */
  href: string;
  tag: string;
}

/** A stretch of text that the same entities cover from end to end, the innermost first. */
export interface TextInterval {
  start: number;
  end: number;
  substring: string;
  entities: IntervalEntity[];
}

const toHref = (address: string | null | undefined) => safeHref(normalizeHref(address ?? ''));

function resolveEntity(text: string, { url, ...entity }: TextEntity): IntervalEntity {
  const ownText = text.substring(entity.offset, entity.offset + entity.length);
  const hiddenAddress = toHref(url);
  return {
    ...entity,
    ...(hiddenAddress && { url: hiddenAddress }),
    href: (entity.type === ENTITY_TYPE.URL && toHref(ownText)) || '',
    tag: entity.type === ENTITY_TYPE.HASH_TAG ? ownText : '',
  };
}

/**
 * A text cut at every edge of its entities, for components; the helper of this name makes markup for templates.
 * Addresses found in the text are added to the caller's list, unless `withoutAddresses` keeps them plain.
 */
export function applyFormatting(text: string, entities: TextEntity[] = [], withoutAddresses = false): TextInterval[] {
  const applied = withoutAddresses
    ? entities.filter(({ type }) => type !== ENTITY_TYPE.URL)
    : getLinkEntitiesFromText(text, entities);
  const innermostFirst = applied
    .map((entity) => resolveEntity(text, entity))
    .sort((one, other) => (other.type ?? 0) - (one.type ?? 0));
  const bounds = new Set([0, text.length, ...applied.flatMap(({ offset, length }) => [offset, offset + length])]);
  const [first = 0, ...ends] = [...bounds].filter(Number.isFinite).sort((one, other) => one - other);

  return ends.map((end, index) => {
    const start = ends[index - 1] ?? first;
    const covering = innermostFirst.filter(({ offset, length }) => offset <= start && offset + length >= end);
    return { start, end, substring: text.substring(start, end), entities: covering };
  });
}

/** The addresses whose previews a message shows. */
export function getFlatMetadataUrls(text: string | null | undefined, entities: TextEntity[] = []): string[] {
  return getAllUrlsFromTextAndEntities(text, entities)?.map(({ href }) => href) ?? [];
}
