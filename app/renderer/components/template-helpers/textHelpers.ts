/*
 * Prepares raw text for templates: marked search hits, durations, shortened names and chat
 * messages with links. Where markup is built, the raw text is cut first and its pieces are escaped
 * afterwards, so that positions and addresses are matched against what was written.
 */
import { SafeMarkup } from '../../../ui/icon';
import { escapeHtml, escapeRegExp, formatUrl, safeHref, splitAtHit } from '../../core/helpers';

/** Marks the first hit. Without one, the text comes back as plain text. */
export function highlightSearch(text: string | null | undefined, query?: string | null) {
  const parts = splitAtHit(text ?? '', query ?? '');
  if (!parts) return text;
  const { before, hit, after } = parts;
  return new SafeMarkup(
    `${escapeHtml(before)}<span class="text--search">${escapeHtml(hit)}</span>${escapeHtml(after)}`,
  );
}

/** Minutes are never padded: 3725 seconds read 1:2:05. */
export function shortDuration(value: number | string): string {
  // Fractions are cut off, and a value that doesn't begin with a number counts as 0, shown as
  // 0:00.
  const total = Number.parseInt(String(value), 10) || 0;
  const hours = Math.floor(total / 3600);
  const minutes = Math.floor((total % 3600) / 60);
  return `${hours > 0 ? `${hours}:` : ''}${minutes}:${String(total % 60).padStart(2, '0')}`;
}

export function truncateMiddle(text: string | null | undefined, maxLength = 4): string {
  // Spreading splits by code point, so a surrogate pair is never cut in half.
  const characters = [...(text ?? '')];
  if (characters.length <= maxLength) return text ?? '';
  const head = characters.slice(0, Math.ceil((maxLength - 1) / 2));
  // Counted from the front, because `slice(-0)` would return the whole text when no tail is left,
  // as with a `maxLength` of 2.
  const tail = characters.slice(characters.length - Math.floor((maxLength - 1) / 2));
  return `${head.join('')}...${tail.join('')}`;
}

function plainTextToMarkup(text: string): string {
  // Escaping has to come first, or it would also escape the entities and tags added here.
  return escapeHtml(text).replace(/ {2}/g, '&nbsp;&nbsp;').replace(/\t/g, '&nbsp;'.repeat(4)).replace(/\r?\n/g, '<br>');
}

/** The raw text is cut at the addresses first, so that no replacement ever runs over finished markup. */
export function formatChatMessage(text: string | null | undefined, urls: unknown): string {
  if (!text) return '';
  const addresses = (Array.isArray(urls) ? urls : []).filter((url): url is string => safeHref(url) !== null);
  if (addresses.length === 0) return plainTextToMarkup(text);

  // A pattern takes the first alternative that matches, so longer addresses go before their own
  // prefixes. `filter` has made a new array, so the caller's keeps its order.
  const longestFirst = addresses.sort((one, other) => other.length - one.length).map(escapeRegExp);
  // The capturing group keeps the addresses in the result, at the odd indexes: "see X now" gives
  // "see ", X, " now".
  return text
    .split(new RegExp(`(${longestFirst.join('|')})`))
    .map((piece, index) => (index % 2 === 1 ? formatUrl(piece) : plainTextToMarkup(piece)))
    .join('');
}
