import { isField } from './fields';
import { mean, usersTurn } from './hands';
import { openTrap } from './trapFocus';

/**
 * The user has gone on, to another chat or by a click outside the page: the next keys are not for what has the keyboard.
 * An open dialog keeps it.
 */
export function leaveField(): void {
  if (!usersTurn()) mean(undefined);
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && isField(focused) && !openTrap()) focused.blur();
}
