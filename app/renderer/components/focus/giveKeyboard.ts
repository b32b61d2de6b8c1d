/** An editable text forgets its caret with the focus: the engine would put it before the first letter. */
const carets = new WeakMap<Element, Range>();

export function noteCaret(field: Element | null): void {
  const selection = getSelection();
  if (!(field instanceof HTMLElement && field.isContentEditable && selection?.rangeCount)) return;
  const range = selection.getRangeAt(0);
  if (field.contains(range.commonAncestorContainer)) carets.set(field, range.cloneRange());
}

function caretIn(field: HTMLElement): Range {
  const caret = carets.get(field);
  if (caret && field.contains(caret.commonAncestorContainer)) return caret;
  const end = new Range();
  end.selectNodeContents(field);
  end.collapse(false);
  return end;
}

/** As if typed there, without the keyboard. */
export function writeAtCaret(field: HTMLElement, text: string): void {
  const caret = caretIn(field);
  caret.insertNode(new Text(text));
  caret.collapse(false);
  carets.set(field, caret);
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText', data: text }));
}

/** To the caret that the user has left there, or else behind the text. */
export function giveKeyboard(element: HTMLElement): void {
  if (element === document.activeElement) return;
  element.focus({ preventScroll: true });
  if (!element.isContentEditable || document.activeElement !== element) return;
  const selection = getSelection();
  selection?.removeAllRanges();
  selection?.addRange(caretIn(element));
}
