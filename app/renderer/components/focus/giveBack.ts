import { giveKeyboard } from './giveKeyboard';
import { messageField } from './messageField';
import { whatIsLeftOf } from './surroundings';

/** To who had it before, or to what is left around them, or else to the message field. */
export function giveBack(opener: Element | null | undefined): void {
  const next = whatIsLeftOf(opener) ?? messageField();
  if (next) giveKeyboard(next);
}
