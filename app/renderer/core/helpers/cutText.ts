/** Never through the middle of an emoji. */
export function cutText(text: string, maxLength: number): string {
  return text.slice(0, maxLength).replace(/\p{Surrogate}$/u, '');
}

/** More than any line holds that shows a message in short: the rest of a very long one would only be measured in vain. */
const SHORT_TEXT_LENGTH = 1000;

export function beginningOf(text: unknown): string {
  const whole = String(text ?? '');
  return whole.length > SHORT_TEXT_LENGTH ? `${cutText(whole, SHORT_TEXT_LENGTH)}...` : whole;
}
