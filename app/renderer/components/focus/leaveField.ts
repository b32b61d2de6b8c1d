import { isField } from './fields';
import { stopWriting } from './hands';
import { openTrap } from './trapFocus';

/**
 * The user has gone on, to another chat or by a click outside the page: the next keys are not for what has the keyboard.
 * An open dialog keeps it.
 */
export function leaveField(): void {
  stopWriting();
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && isField(focused) && !openTrap()) focused.blur();
}
