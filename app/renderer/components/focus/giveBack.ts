import { canTakeKeys } from './fields';
import { giveKeyboard } from './giveKeyboard';
import { messageField } from './messageField';

/** To who had it before, or else to the message field. */
export function giveBack(opener: Element | null | undefined): void {
  const next = opener instanceof HTMLElement && canTakeKeys(opener) ? opener : messageField();
  if (next) giveKeyboard(next);
}
