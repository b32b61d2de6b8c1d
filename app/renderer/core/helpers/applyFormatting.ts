import { MESSAGE_ENTITY_TYPE, MIN_SERVER_VERSION, SIMPLE_TEXT_FORMATTING_TYPES_MAP } from '../consts';
import { wrapInAnchor } from './anchors';
import { compareAvailabilityFeatures } from './compareAvailabilityFeatures';
import { getEntityHref, isLink, type TextEntity } from './entities';
import { escapeHtml } from './escaping';
import type { DrawnEntity } from './putInPlace';
import { cutIntoRuns, entitiesToDraw, inBlocks, type TextRun, toTextNodes } from './textRuns';

interface LinkedEntity extends DrawnEntity {
  /** Of a link. Worked out once, however many pieces other entities cut it into. */
  href?: string | null;
}

function wrapInMention(markup: string, { userId }: TextEntity): string {
  const user = userId ? ` data-userid="${escapeHtml(userId)}"` : '';
  return `<span class="text--highlight" contenteditable="false"${user}>${markup}</span>`;
}

function wrap(markup: string, entity: LinkedEntity): string {
  switch (entity.type) {
    case MESSAGE_ENTITY_TYPE.MENTION:
      return wrapInMention(markup, entity);
    case MESSAGE_ENTITY_TYPE.HASH_TAG:
      return `<a class="js-hashtag">${markup}</a>`;
    case MESSAGE_ENTITY_TYPE.URL:
      return wrapInAnchor(markup, entity.href);
    case MESSAGE_ENTITY_TYPE.TEXT_URL:
      return compareAvailabilityFeatures(MIN_SERVER_VERSION.SMART_LINK)
        ? wrapInAnchor(markup, entity.href, { isAtomic: true })
        : markup;
    default: {
      const tag = SIMPLE_TEXT_FORMATTING_TYPES_MAP[Number(entity.type)];
      return tag ? `<${tag}>${markup}</${tag}>` : markup;
    }
  }
}

const withAddress = (text: string, entity: DrawnEntity): LinkedEntity =>
  isLink(entity) ? { ...entity, url: undefined, href: getEntityHref(text, entity) } : entity;

const wrapAll = (markup: string, { entities }: TextRun<LinkedEntity>) => entities.reduce(wrap, markup);

/**
 * A message's text as markup. Addresses found in the text are added to the caller's list of entities, unless
 * `withoutAddresses` is set: then typed addresses stay plain text. A text that is being written (`isWritten`) stays as
 * it is; else no link reads like another site's address.
 */
export function applyFormatting(
  text: string,
  entities?: TextEntity[] | null,
  withoutAddresses = false,
  isWritten = false,
): string {
  const drawn = entitiesToDraw(text, entities ?? [], withoutAddresses, isWritten);
  return cutIntoRuns(
    text,
    drawn.map((entity) => withAddress(text, entity)),
  )
    .map((run) => wrapAll(escapeHtml(run.substring), run))
    .join('');
}

/** The same for a text that is only read. The comments keep its text nodes apart. */
export function formatForReading(text: string, entities: TextEntity[]): string {
  const drawn = entitiesToDraw(text, entities, false).map((entity) => withAddress(text, entity));
  const blocks = inBlocks(cutIntoRuns(text, drawn, true)).map((runs) =>
    runs.map((run) => wrapAll(toTextNodes(run).map(escapeHtml).join('<!---->'), run)).join(''),
  );
  const last = blocks.pop() ?? '';
  return blocks.map((block) => `<span class="text-block">${block}</span>`).join('') + last;
}
