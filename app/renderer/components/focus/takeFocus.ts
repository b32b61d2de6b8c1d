import { isField, isFocusLost } from './fields';
import { awaitedTurn, isCutShort, isMessageLost, offer, usersTurn, type Wish } from './hands';
import { messageField } from './messageField';
import { openTrap } from './trapFocus';

export interface FocusWish extends FocusOptions {
  /** The part of the page where the user waits for what comes late. In a field there nobody waits. */
  from?: Element | null;
  /** The press or key that has asked for what comes only now. */
  wish?: Wish;
}

/**
 * The one way for code to move the keyboard. It answers a key, a press that leads into a field or a dialog, or a wish that
 * is still awaited; or it finds a keyboard that nobody has. The element may be missing. Answers whether it has the focus:
 * a selection must not be placed otherwise, for the engine would move the focus along with it.
 */
export function takeFocus(target: HTMLElement | null | undefined, options: FocusWish = {}): boolean {
  if (!target) return false;
  const { from, wish, ...look } = options;
  if (target !== document.activeElement && mayTakeFocus(target, from, wish)) {
    offer(target, usersTurn() ?? awaitedTurn(wish));
    target.focus(look);
  }
  return target === document.activeElement;
}

function mayTakeFocus(target: HTMLElement, from?: Element | null, wish?: Wish): boolean {
  const focused = document.activeElement;
  const dialog = openTrap();
  const turn = usersTurn() ?? awaitedTurn(wish);
  if (turn === 'key' || (turn && (isField(target) || dialog?.contains(target)))) return true;
  if (dialog && !dialog.contains(target)) return false;
  // The rest of a text is not for what comes in the place of its field.
  if (isCutShort() || isMessageLost()) return target === messageField();
  // A dialog has the keyboard itself for as long as nothing in there does.
  const isLost = isFocusLost() || focused === dialog;
  return isLost || Boolean(from?.contains(focused) && !isField(focused));
}
