import { ENTITY_LIMIT } from '../../../shared/records';
import { applyFormatting, collectEntitiesFromHtml, isMention, parseMarkup, withoutRepeats } from '../../core/helpers';
import type { MessageEntity } from '../../records/messages';

/** A text as it is sent: trimmed, with entities that count from its first character. */
export interface WrittenText {
  message: string;
  entities: MessageEntity[];
}

const endOf = ({ offset, length }: MessageEntity) => offset + length;

/** One below the other. */
export function joinMarkup(...parts: (string | false | undefined)[]): string {
  return parts.filter(Boolean).join('\n');
}

/** Who comes back to a draft goes on behind its last blank. */
export function readMarkup(markup: string, roomID: string, { isDraft = false } = {}): WrittenText {
  const marked = withoutRepeats(collectEntitiesFromHtml(markup));
  // Whoever pastes a whole log still calls on the people whom they name.
  const sent = marked.length > ENTITY_LIMIT ? marked.filter(isMention).slice(0, ENTITY_LIMIT) : marked;
  const entities = sent.map((entity) => (isMention(entity) ? { ...entity, roomID } : entity));
  const text = parseMarkup(markup).textContent ?? '';
  return { message: isDraft ? text.trimStart() : text.trim(), entities };
}

/** Drafts come from other devices and from storage: an entity may be anything, and may reach beyond its text. */
function fitToText(text: string, entities: unknown): MessageEntity[] {
  return (Array.isArray(entities) ? entities : []).flatMap((entity: MessageEntity | null) => {
    if (!entity || !Number.isInteger(entity.offset) || !Number.isInteger(entity.length) || entity.offset < 0) return [];
    const covered = text.slice(entity.offset, endOf(entity));
    if (!covered) return [];
    return { ...entity, length: covered.length, ...(isMention(entity) && { userName: covered.replace(/^@/, '') }) };
  });
}

export function toMarkup(text: string, entities: unknown, { withoutAddresses = false } = {}): string {
  return applyFormatting(text, fitToText(text, entities), withoutAddresses, true);
}

/** What is left of an entity when the characters from `start` up to `end` no longer belong to it. */
export function cutOut(entity: MessageEntity, start: number, end: number): MessageEntity[] {
  const head = { ...entity, length: Math.min(endOf(entity), start) - entity.offset };
  const tailStart = Math.max(entity.offset, end);
  const tail = { ...entity, offset: tailStart, length: endOf(entity) - tailStart };
  return [head, tail].filter(({ length }) => length > 0);
}
