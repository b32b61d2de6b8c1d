/*
 * Turns a figure into a line of JSON, and a list of them into a closing verdict. Printed ratios
 * are rounded to four significant digits; the limit is tested on the unrounded numbers.
 */
import type { Figure } from '../app/shared/Figure';

const rounded = (value: number) => Number(value.toPrecision(4));
const ratioOf = ({ value, against }: Figure) => (against === 0 ? null : rounded(value / against));

export function figureLine(figure: Figure): string {
  const { name, value, unit, against, limit } = figure;
  return JSON.stringify({
    name,
    value: rounded(value),
    unit,
    against: rounded(against),
    ratio: ratioOf(figure),
    limit,
  });
}

/** A figure that could not be measured is not within its limit. */
function isBeyondLimit({ value, against, limit }: Figure): boolean {
  // Comparisons with NaN are false, so the negation reports it; `value > limit * against` would
  // let it pass.
  return limit !== undefined && !(value <= limit * against);
}

export function verdictOn(figures: Figure[]): string {
  const beyond = figures.filter(isBeyondLimit);
  if (beyond.length === 0) return 'No figure is beyond its limit.';
  const lines = beyond.map((figure) => `  ${figure.name}: ratio ${ratioOf(figure)}, limit ${figure.limit}`);
  return ['Beyond their limits:', ...lines].join('\n');
}
