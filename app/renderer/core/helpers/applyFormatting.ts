import { MESSAGE_ENTITY_TYPE, MIN_SERVER_VERSION, SIMPLE_TEXT_FORMATTING_TYPES_MAP } from '../consts';
import { localizationManager } from '../i18n';
import { wrapInAnchor } from './anchors';
import { compareAvailabilityFeatures } from './compareAvailabilityFeatures';
import { getEntityHref, getLinkEntitiesFromText, type TextEntity } from './entities';
import { escapeHtml } from './escaping';

interface Segment {
  /** The message's whole text. */
  text: string;
  start: number;
}

function renderMention(markup: string, { userId, userName, offset }: TextEntity, { start }: Segment): string {
  const name = userId ? userName : localizationManager.get('all-entities');
  const isBeginning = start === offset;
  // Another entity may cut a mention into several segments; the name still stands only once.
  if (name && !isBeginning) return '';
  const user = userId ? ` data-userid="${escapeHtml(userId)}"` : '';
  const shown = `${isBeginning ? '@' : ''}${name ? escapeHtml(name) : markup}`;
  return `<span class="text--highlight" contenteditable="false"${user}>${shown}</span>`;
}

function wrap(markup: string, entity: TextEntity, segment: Segment): string {
  switch (entity.type) {
    case MESSAGE_ENTITY_TYPE.MENTION:
      return renderMention(markup, entity, segment);
    case MESSAGE_ENTITY_TYPE.HASH_TAG:
      return `<a class="js-hashtag">${markup}</a>`;
    case MESSAGE_ENTITY_TYPE.URL:
      return wrapInAnchor(markup, getEntityHref(segment.text, entity));
    case MESSAGE_ENTITY_TYPE.TEXT_URL:
      return compareAvailabilityFeatures(MIN_SERVER_VERSION.SMART_LINK)
        ? wrapInAnchor(markup, entity.url, { isAtomic: true })
        : markup;
    default: {
      const tag = SIMPLE_TEXT_FORMATTING_TYPES_MAP[Number(entity.type)];
      return tag ? `<${tag}>${markup}</${tag}>` : markup;
    }
  }
}

/**
 * A message's text as markup. Addresses found in the text are added to the caller's list of entities, unless
 * `withoutAddresses` is set: then typed addresses stay plain text.
 */
export function applyFormatting(text: string, entities?: TextEntity[] | null, withoutAddresses = false): string {
  const applied = withoutAddresses
    ? (entities ?? []).filter(({ type }) => type !== MESSAGE_ENTITY_TYPE.URL)
    : getLinkEntitiesFromText(text, entities ?? []);
  const innermostFirst = applied.toSorted((one, other) => (other.type ?? 0) - (one.type ?? 0));
  const edges = applied.flatMap(({ offset, length }) => [offset, offset + length]).filter(Number.isInteger);
  const cuts = [...new Set([0, text.length, ...edges])].sort((one, other) => one - other);

  return cuts
    .slice(1)
    .map((end, index) => {
      const start = cuts[index] ?? 0;
      return innermostFirst
        .filter(({ offset, length }) => offset <= start && offset + length >= end)
        .reduce((markup, entity) => wrap(markup, entity, { text, start }), escapeHtml(text.substring(start, end)));
    })
    .join('');
}
