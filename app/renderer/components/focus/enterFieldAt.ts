import { leaveAtom } from './leaveAtom';

type Field = HTMLElement & Partial<Pick<HTMLInputElement, 'selectionEnd' | 'setSelectionRange'>>;

/** What a press does that nothing covers: a field at this point gets the caret, between the letters that were meant. */
export function enterFieldAt(x: number, y: number): void {
  const field = document.elementFromPoint(x, y)?.closest<Field>('input, textarea, [contenteditable="true"]');
  const place = document.caretPositionFromPoint(x, y);
  field?.focus();
  if (!place || !field?.contains(place.offsetNode)) return;
  if (field.isContentEditable) {
    getSelection()?.collapse(place.offsetNode, place.offset);
    leaveAtom(field);
  }
  // A tick box has no caret.
  else if (field.selectionEnd != null) field.setSelectionRange?.(place.offset, place.offset);
}
