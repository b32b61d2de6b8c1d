type TextField = HTMLInputElement | HTMLTextAreaElement;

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

export const isTextField = (element: Element): element is TextField =>
  (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) && element.selectionStart !== null;

function showCaret(field: HTMLElement): void {
  const selection = getSelection();
  selection?.removeAllRanges();
  selection?.addRange(caretIn(field));
}

/** As if typed there, also without the keyboard: in place of what is selected, and heard by whoever listens. */
export function writeAtCaret(field: HTMLElement, text: string): void {
  if (isTextField(field)) {
    field.setRangeText(text, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end');
  } else {
    const hasKeyboard = field === document.activeElement;
    if (hasKeyboard) noteCaret(field);
    const caret = caretIn(field);
    caret.insertNode(new Text(text));
    caret.collapse(false);
    carets.set(field, caret);
    if (hasKeyboard) showCaret(field);
  }
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText', data: text }));
}

/** To the caret that the user has left there, or else behind the text. */
export function giveKeyboard(element: HTMLElement): void {
  if (element === document.activeElement) return;
  element.focus({ preventScroll: true });
  if (element.isContentEditable && document.activeElement === element) showCaret(element);
}
