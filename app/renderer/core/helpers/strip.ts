/*
 * Measures text on a canvas and breaks it into a limited number of lines, each in its own span.
 * The markup is unescaped first, cut as plain text and escaped again piece by piece. Each line is
 * taken from the front of what the previous one left over.
 */
import { escapeHtml, unescapeHtml } from './escaping';

const ELLIPSIS = '...';

let measuringContext: CanvasRenderingContext2D | null | undefined;

export function getTextWidth(text: string, font: string): number {
  measuringContext ??= document.createElement('canvas').getContext('2d');
  // Without a context the width counts as 0, so `strip` takes the text as fitting and returns it
  // uncut.
  if (!measuringContext) return 0;
  measuringContext.font = font;
  return measuringContext.measureText(text).width;
}

/** The beginning of the text that goes on one line. */
function takeLine(text: string, width: number, font: string, isLast: boolean): string {
  // Spreading splits by code point, so a surrogate pair stays whole.
  const characters = [...text];
  const ending = isLast ? ELLIPSIS : '';
  // An average width gives the upper bound of the search: 100 characters of 600px in a width of
  // 120px give 20, or 18 on the last line, which leaves room for the dots.
  const estimate = Math.ceil((characters.length * width) / getTextWidth(text, font)) - (isLast ? 2 : 0);
  const begin = (length: number) => characters.slice(0, length).join('');
  let [fitting, tooLong] = [0, Math.min(characters.length, Math.max(0, estimate)) + 1];
  // Halves the range until the two bounds are neighbours; `fitting` is the longest beginning known
  // to fit, starting from the empty one.
  while (tooLong - fitting > 1) {
    const middle = Math.floor((fitting + tooLong) / 2);
    if (getTextWidth(begin(middle) + ending, font) > width) tooLong = middle;
    else fitting = middle;
  }
  const taken = begin(fitting);
  // A line that is followed by another gives up its last piece of a word: "Hello wor" becomes
  // "Hello". A single long word has no space to break at and stays cut.
  return isLast || taken === text ? taken : taken.replace(/\s+\S*$/, '');
}

/** Shortens escaped text to lines of a width. It is cut as text, so no cut falls inside "&amp;" or an emoji. */
export function strip(
  markup: string | null | undefined,
  width?: number,
  lines = 2,
  font = 'normal 12px sans-serif',
): string {
  let rest = unescapeHtml(markup ?? '')
    .replace(/\r\n|[\r\n]/g, ' ')
    .trim();
  if (!width || getTextWidth(rest, font) <= width) return escapeHtml(rest);

  let result = '';
  for (let number = 1; number <= lines && rest; number++) {
    const isLast = number === lines;
    const line = takeLine(rest, width, font, isLast);
    // The line is an unchanged beginning of the rest, so its length tells where to go on. It must
    // not be trimmed or escaped before this step.
    rest = rest.slice(line.length).trim();
    result += isLast
      ? `<span class="last-line">${escapeHtml(line.trim())}${rest ? ELLIPSIS : ''}</span>`
      : `<span>${escapeHtml(line)}</span>`;
  }
  return result;
}
