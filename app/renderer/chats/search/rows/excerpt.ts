import { cutText, escapeHtml, escapeRegExp, getTextWidth, takeLine } from '../../../core/helpers';

const EXCERPT_LENGTH = 80;
/** More than two lines hold. */
const MAX_LENGTH = 400;
const ELLIPSIS = '...';

const onOneLine = (text: string) => text.replace(/\r\n|[\r\n]/g, ' ').trim();

/** The part of a message around a hit that lies too far back to be seen. */
export function excerptOf(text: string, searchStr: string): string {
  const start = text.indexOf(searchStr);
  if (start < 0 || start + searchStr.length <= EXCERPT_LENGTH) return cutText(text, MAX_LENGTH);
  if (searchStr.length >= EXCERPT_LENGTH) return ELLIPSIS + searchStr;
  const from = start - Math.ceil((EXCERPT_LENGTH - searchStr.length) / 2);
  // Either cut may fall into an emoji.
  return ELLIPSIS + text.slice(from, from + EXCERPT_LENGTH).replace(/\p{Cs}/gu, '');
}

/** The markup of a plain text on at most two lines of a width, with the first hit marked on either. */
export function stripText(message: string, searchStr: string, width: number, font: string): string {
  const text = onOneLine(message);
  const hit = new RegExp(escapeRegExp(onOneLine(searchStr)), 'iu').exec(text);
  const [hitStart, hitEnd] = hit ? [hit.index, hit.index + hit[0].length] : [0, 0];

  function highlight(from: number, to: number): string {
    const [start, end] = [Math.max(from, hitStart), Math.min(to, hitEnd)];
    if (start >= end) return escapeHtml(text.slice(from, to));
    const [before, marked, after] = [text.slice(from, start), text.slice(start, end), text.slice(end, to)];
    return `${escapeHtml(before)}<span class="text--search">${escapeHtml(marked)}</span>${escapeHtml(after)}`;
  }

  if (!width || getTextWidth(text, font) <= width) return highlight(0, text.length);
  const firstEnd = takeLine(text, width, font, false).length;
  const rest = text.slice(firstEnd).trimStart();
  const secondStart = text.length - rest.length;
  const isWhole = getTextWidth(rest, font) <= width;
  const secondEnd = isWhole ? text.length : secondStart + takeLine(rest, width, font, true).length;
  const lastLine = highlight(secondStart, secondEnd) + (isWhole ? '' : ELLIPSIS);
  return `<span>${highlight(0, firstEnd)}</span> <span class="last-line">${lastLine}</span>`;
}
