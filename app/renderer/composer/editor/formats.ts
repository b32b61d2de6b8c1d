/*
 * Finds the formats of a range, wraps it in a new one or takes formats out of it. Finding and
 * removing count in characters, so the selection can be restored after the markup is rewritten.
 */
import { SIMPLE_TEXT_FORMATTING_TYPES_MAP, TAG_TO_TYPE } from '../../core/consts';
import { collectEntitiesFromHtml } from '../../core/helpers';
import { rangeOf, select, stretchOf, textNodesOf } from './caret';
import { cutOut, toMarkup } from './WrittenText';

export interface SelectedFormats {
  /** The entity types that all of the selected text has. */
  common: number[];
  /**
   * True even if only a part of the text has a format.
   */
  hasAny: boolean;
}

export function formatsOf(field: HTMLElement, range: Range): SelectedFormats {
  const { start, end } = stretchOf(field, range);
  let position = 0;
  const parents = textNodesOf(field).flatMap((node) => {
    const nodeStart = position;
    position += node.length;
    // A node that merely touches the range does not count, and a collapsed range finds no formats.
    return Math.max(start, nodeStart) < Math.min(end, position) ? [node.parentElement] : [];
  });
  const isInside = (tag: string) => (parent: Element | null) => field.contains(parent?.closest(tag) ?? null);
  const present = Object.entries(TAG_TO_TYPE).filter(([tag]) => parents.some(isInside(tag)));
  return {
    common: present.filter(([tag]) => parents.every(isInside(tag))).map(([, type]) => type),
    hasAny: present.length > 0,
  };
}

export function addFormat(range: Range, type: number): void {
  const element = document.createElement(SIMPLE_TEXT_FORMATTING_TYPES_MAP[type] ?? '');
  element.append(range.extractContents());
  range.insertNode(element);
  select(range);
}

/** Without a type, mentions and links in the range become plain text too. */
export function removeFormat(field: HTMLElement, range: Range, type?: number): void {
  const text = field.textContent ?? '';
  const stretch = stretchOf(field, range);
  if (!type && range.toString() === text) {
    field.textContent = text;
  } else {
    // Taking 3 to 5 out of an entity from 0 to 7 leaves 0 to 3 and 5 to 7.
    const entities = collectEntitiesFromHtml(field.innerHTML, false).flatMap((entity) =>
      !type || entity.type === type ? cutOut(entity, stretch.start, stretch.end) : entity,
    );
    field.innerHTML = toMarkup(text, entities);
  }
  // The old range lost its nodes above, so the stretch measured beforehand is looked up anew.
  select(rangeOf(field, stretch));
}
