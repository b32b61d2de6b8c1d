import { rangeOf, select, selectionIn, stretchOf } from './caret';

const FOREIGN = ':not(b, em, u, s, a, span.text--highlight)';
const OUR_TAGS: Record<string, string | undefined> = { i: 'em', strike: 's', strong: 'b' };

function translate(element: Element): void {
  const tag = OUR_TAGS[element.localName];
  if (!tag) {
    element.replaceWith(...element.childNodes);
    return;
  }
  const ours = document.createElement(tag);
  ours.append(...element.childNodes);
  element.replaceWith(ours);
}

/** The engine holds an emptied line open with a `<br>`. A line break does the same, and belongs to the text. */
function replaceBreak(field: HTMLElement, element: Element): void {
  const before = new Range();
  before.setStart(field, 0);
  before.setEndBefore(element);
  const text = before.toString();
  const isNeedless = text.length === field.textContent?.length && !text.endsWith('\n');
  element.replaceWith(isNeedless ? '' : '\n');
}

/**
 * Takes out what the engine leaves behind its own edits: the filler of an emptied field, and the elements by which it
 * carries a deleted text's look over to the next letters. Mostly there is nothing to do.
 */
export function tidyField(field: HTMLElement): void {
  if (field.firstChild && ['', '\n'].includes(field.textContent ?? '')) field.replaceChildren();
  const foreign = field.querySelectorAll(`${FOREIGN}, [style]`);
  if (foreign.length === 0) return;

  const selection = selectionIn(field);
  const stretch = selection && stretchOf(field, selection);
  for (const element of foreign) {
    if (element.localName === 'br') replaceBreak(field, element);
    else if (element.matches(FOREIGN)) translate(element);
    else element.removeAttribute('style');
  }
  field.normalize();
  if (stretch) select(rangeOf(field, stretch));
}
