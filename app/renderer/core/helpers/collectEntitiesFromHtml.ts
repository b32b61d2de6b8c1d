import { MESSAGE_ENTITY_TYPE, TAG_TO_TYPE } from '../consts';
import { getHashTagsInText, getLinkEntitiesFromText, type TextEntity } from './entities';
import { parseMarkup } from './escaping';
import { countStartSpaces } from './plainText';

function readMeaning(element: Element): Omit<TextEntity, 'offset' | 'length'> {
  if (element.matches('span.text--highlight')) {
    return {
      type: MESSAGE_ENTITY_TYPE.MENTION,
      userId: element.getAttribute('data-userid') ?? undefined,
      userName: element.textContent?.slice(1),
    };
  }
  if (element instanceof HTMLAnchorElement && element.href) {
    const isTextLink = Boolean(element.getAttribute('contenteditable'));
    return isTextLink ? { type: MESSAGE_ENTITY_TYPE.TEXT_URL, url: element.href } : { type: MESSAGE_ENTITY_TYPE.URL };
  }
  return Object.hasOwn(TAG_TO_TYPE, element.localName) ? { type: TAG_TO_TYPE[element.localName] } : {};
}

/** Inner elements come before the ones around them. Returns the offset behind the parent's last character. */
function collect(parent: Node, start: number, entities: TextEntity[]): number {
  let position = start;
  for (const node of parent.childNodes) {
    if (node instanceof Text) position += node.length;
    if (!(node instanceof Element)) continue;
    const offset = position;
    position = collect(node, offset, entities);
    entities.push({ ...readMeaning(node), offset, length: position - offset });
  }
  return position;
}

function fitToTrimmedText(entities: TextEntity[], text: string): TextEntity[] {
  const leading = countStartSpaces(text);
  const trimmedLength = text.trim().length;
  return entities.flatMap((entity) => {
    const start = entity.offset - leading;
    const end = start + entity.length;
    if (end <= 0 || start >= trimmedLength) return [];
    const offset = Math.max(0, start);
    return { ...entity, offset, length: Math.min(trimmedLength, end) - offset };
  });
}

/**
 * The entities of the composer's markup, in which a line break is a character of the text. With `trimsEdges` they
 * count from the trimmed text, which is what gets sent. Elements without a meaning give entities without a type.
 */
export function collectEntitiesFromHtml(markup: string, trimsEdges = true): TextEntity[] {
  const fragment = parseMarkup(markup);
  const text = fragment.textContent ?? '';
  const marked: TextEntity[] = [];
  collect(fragment, 0, marked);
  const entities = [...getLinkEntitiesFromText(text, marked), ...getHashTagsInText(text)];
  return trimsEdges ? fitToTrimmedText(entities, text) : entities;
}
