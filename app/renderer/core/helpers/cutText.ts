import { cutText } from '../../../shared/harmlessText';

export { cutText };

/** More than any line holds that shows a message in short: the rest of a very long one would only be measured in vain. */
const SHORT_TEXT_LENGTH = 1000;

export function beginningOf(text: unknown): string {
  const whole = String(text ?? '');
  return whole.length > SHORT_TEXT_LENGTH ? `${cutText(whole, SHORT_TEXT_LENGTH)}...` : whole;
}
