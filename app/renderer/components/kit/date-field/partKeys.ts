export interface PartRange {
  min: number;
  max: number;
  /** Digits of a complete number. */
  length: number;
  /** What the first arrow press gives an empty part; by default the end that the arrow comes from. */
  initialValue?: number;
}

export const clamp = (lowest: number, value: number, highest: number) => Math.max(lowest, Math.min(value, highest));

const YEAR_DIGITS = 4;

/**
 * A day or a month is complete when it has all its digits, or when one more could only pass the highest value. A year needs
 * all four, and stays as it was typed: cut to the limits, it would name another day than the one that was meant.
 */
export function typeDigit(typed: number | null, digit: string, { min, max, length }: PartRange) {
  const text = `${typed ?? ''}${digit}`;
  const number = Number(text);
  const isWhole = text !== '00' && text.length === length;
  if (length === YEAR_DIGITS) return { value: number, isComplete: isWhole };
  const isComplete = isWhole || number * 10 > max;
  return { value: isComplete ? clamp(min, number, max) : number, isComplete };
}

export function stepPart(value: number | null, step: -1 | 1, { min, max, initialValue }: PartRange): number {
  if (value === null) return initialValue ?? (step > 0 ? min : max);
  if (step > 0) return value >= max ? min : value + 1;
  return value <= min ? max : value - 1;
}
