import { canTakeKeys } from './isFocusLost';
import { noteHeir } from './noteHeir';

/** Notes the caret, too: in an editable text the engine would put it before the first letter. */
export function noteWayBack(opener: Element | null): () => void {
  const selection = getSelection();
  const caret = selection?.rangeCount ? selection.getRangeAt(0).cloneRange() : undefined;
  const heir = noteHeir(opener);
  return () => {
    if (!(opener instanceof HTMLElement)) return;
    (canTakeKeys(opener) ? opener : heir())?.focus({ preventScroll: true });
    if (!caret || !opener.isContentEditable || document.activeElement !== opener) return;
    if (opener.contains(caret.commonAncestorContainer)) {
      selection?.removeAllRanges();
      selection?.addRange(caret);
    }
  };
}
