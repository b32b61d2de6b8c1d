import { escapeRegExp } from './escaping';

/** How many letters a list's line holds at its narrowest. */
export const SHORT_LINE = 24;
/** More than any place shows behind a hit. */
const REST_LENGTH = 400;
/** Families of emoji included. */
const MAX_UNITS_PER_LETTER = 20;
const ELLIPSIS = '...';

const onOneLine = (text: string) => text.replace(/\r\n|[\r\n]/g, ' ');

/** Words stand apart by any white space: who searches does not know where the author began a new line. */
function patternOf(searchStr: string): RegExp | undefined {
  const words = searchStr.trim().split(/\s+/).map(escapeRegExp);
  return words[0] ? new RegExp(words.join('\\s+'), 'iu') : undefined;
}

/** Searched in the text itself: lower-casing changes the length of some letters, and with it every position. */
export function splitAtHit(
  text: string,
  searchStr: string,
): { before: string; hit: string; after: string } | undefined {
  const found = patternOf(searchStr)?.exec(text);
  if (!found) return undefined;
  const [hit] = found;
  const [before, after] = [text.slice(0, found.index), text.slice(found.index + hit.length)];
  return { before: onOneLine(before), hit: onOneLine(hit), after: onOneLine(after) };
}

/** The part of a text that shows why it was found, where only `room` letters are sure to be seen. */
export function stripText(text: string, searchStr: string, room = SHORT_LINE): string {
  const parts = splitAtHit(text, searchStr);
  if (!parts) return onOneLine(text.slice(0, REST_LENGTH)).trim();
  const before = parts.before.trimStart();
  const rest = parts.hit + parts.after.slice(0, REST_LENGTH);
  if (before.length + parts.hit.length <= room) return before + rest;

  const leadLength = Math.max(0, Math.min(room / 2, room - parts.hit.length - ELLIPSIS.length));
  // Made only here: the first one of a page loads tables for 10 ms, which no start may wait for.
  const letters = new Intl.Segmenter().segment(before.slice(-room * MAX_UNITS_PER_LETTER));
  const nearest = Array.from(letters, ({ segment }) => segment);
  const lead = nearest.slice(nearest.length - Math.floor(leadLength));
  // The letter before the lead tells whether a word begins with it. No word is cut, but for one that reaches to the hit.
  const [, wholeWords] = /^\S*\s+(.*)$/u.exec(nearest[nearest.length - lead.length - 1] + lead.join('')) ?? [];
  return ELLIPSIS + (wholeWords ?? lead.join('')) + rest;
}

/** Of the texts by which a record may have been found, the one that says it. */
export function textWithHit(texts: unknown[], searchStr: string): string {
  const said = texts.filter((text): text is string => typeof text === 'string' && text !== '');
  return said.find((text) => splitAtHit(text, searchStr)) ?? said[0] ?? '';
}
