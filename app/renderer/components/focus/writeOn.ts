import { writeAtCaret } from './giveKeyboard';
import { messageField } from './messageField';
import { openTrap } from './trapFocus';

/** In the message, as if typed now: the user has gone on to write before it was there. False when there is none. */
export function writeOn(text: string): boolean {
  const field = openTrap() ? undefined : messageField();
  if (field) writeAtCaret(field, text);
  return field !== undefined;
}
