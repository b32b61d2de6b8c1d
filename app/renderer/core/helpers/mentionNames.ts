import { MESSAGE_ENTITY_TYPE } from '../consts';
import { localizationManager } from '../i18n';
import { type TextEntity, withoutRepeats } from './entities';
import { putInPlace } from './putInPlace';

export const isMention = (entity: TextEntity) => entity.type === MESSAGE_ENTITY_TYPE.MENTION;

/** What a mention reads, whatever its sender has written in its place. */
export function mentionName(entity: TextEntity): string | undefined {
  if (!isMention(entity)) return undefined;
  const name = entity.userId ? entity.userName : localizationManager.get('all-entities');
  return name ? `@${name}` : undefined;
}

/** A message's text with the names that its mentions show: nothing else is read, copied or quoted of them. */
export function withMentionNames(text: string, entities: readonly TextEntity[]) {
  const drawn = new Set(withoutRepeats(entities.filter((entity) => isMention(entity) && entity.offset < text.length)));
  const named = entities.map((entity) =>
    isMention(entity) && !drawn.has(entity) ? { ...entity, length: 0 } : { ...entity, shown: mentionName(entity) },
  );
  return putInPlace(text, named);
}
