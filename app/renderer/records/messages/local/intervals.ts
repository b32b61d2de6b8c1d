import {
  cutIntoRuns,
  entitiesToDraw,
  getAllUrlsFromTextAndEntities,
  normalizeHref,
  safeHref,
  type TextEntity,
  type TextRun,
} from '../../../core/helpers';
import { ENTITY_TYPE } from '../kinds';

export interface IntervalEntity extends TextEntity {
  /** Where a typed address leads; empty for other kinds, and for one that may not be opened. */
  href: string;
  tag: string;
}

export type TextInterval = TextRun<IntervalEntity>;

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
  const drawn = entitiesToDraw(text, entities, withoutAddresses).map((entity) => resolveEntity(text, entity));
  return cutIntoRuns(text, drawn, true);
}

/** The addresses whose previews a message shows. */
export function getFlatMetadataUrls(text: string | null | undefined, entities: TextEntity[] = []): string[] {
  return getAllUrlsFromTextAndEntities(text, entities)?.map(({ href }) => href) ?? [];
}
