import { isFocusLost } from './isFocusLost';
import { mayTakeFocus } from './mayTakeFocus';
import { forgetHands } from './strayEnter';
import { openTrap } from './trapFocus';

export interface FocusWish extends FocusOptions {
  /** The part of the page where the user waits for what comes late. In a field there nobody waits. */
  from?: Element | null;
  /** For who follows the user closer: nothing has been pressed since the wish for what comes now. */
  isAwaited?: boolean;
}

const ACTS =
  /^(key(down|press|up)|(pointer|mouse)(down|up)|(aux|dbl)?click|contextmenu|(before)?input|change|submit|cut|paste|drop)$/;
const FIELD = 'input, textarea, select, iframe, [role="spinbutton"]';

/** The engine names the event that it is handing out, also to promises that go on within the same turn. */
export const isUsersTurn = () => ACTS.test(window.event?.type ?? '');

const isField = (element: Element | null) =>
  Boolean(element?.matches(FIELD) || (element instanceof HTMLElement && element.isContentEditable));

/**
 * The one way for code to move the keyboard. The element may be missing. Answers whether it has the focus: a selection
 * must not be placed otherwise, for the engine would move the focus along with it.
 */
export function takeFocus(target: HTMLElement | null | undefined, wish: FocusWish = {}): boolean {
  if (!target) return false;
  const { from, isAwaited = false, ...options } = wish;
  const focused = document.activeElement;
  const dialog = openTrap();
  const isFree = mayTakeFocus({
    isUsersTurn: isUsersTurn(),
    // A dialog has it itself for as long as nothing in there does.
    isLost: isFocusLost() || focused === dialog,
    isAwaited: isAwaited || Boolean(from?.contains(focused) && !isField(focused)),
    isBehindDialog: Boolean(dialog && !dialog.contains(target)),
  });
  if (isFree || focused === target) target.focus(options);
  return target === document.activeElement;
}

/** An open dialog keeps the keyboard. */
function leave(focused: Element | null): void {
  if (focused instanceof HTMLElement && !openTrap()) focused.blur();
}

/**
 * The user has gone on by a click outside the page, on a notice for instance: the next keys are not for the field that has
 * the keyboard.
 */
export function leaveField(): void {
  forgetHands();
  if (isField(document.activeElement)) leave(document.activeElement);
}

/**
 * The user waits for another chat: from a row or message of the open one, the next letter would go on to its text. Who is
 * writing in a field stays there.
 */
export function leaveRow(): void {
  if (!isField(document.activeElement)) leave(document.activeElement);
}
