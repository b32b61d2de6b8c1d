/** An editable text forgets its caret with the focus: the engine would put it before the first letter. */
const carets = new WeakMap<Element, Range>();

export function noteCaret(field: Element | null): void {
  const selection = getSelection();
  if (!(field instanceof HTMLElement && field.isContentEditable && selection?.rangeCount)) return;
  const range = selection.getRangeAt(0);
  if (field.contains(range.commonAncestorContainer)) carets.set(field, range.cloneRange());
}

/** To the caret that the user has left there, or else behind the text. */
export function giveKeyboard(element: HTMLElement): void {
  if (element === document.activeElement) return;
  element.focus({ preventScroll: true });
  if (!element.isContentEditable || document.activeElement !== element) return;
  const selection = getSelection();
  const caret = carets.get(element);
  if (caret && element.contains(caret.commonAncestorContainer)) {
    selection?.removeAllRanges();
    selection?.addRange(caret);
  } else selection?.collapse(element, element.childNodes.length);
}
