import { addScheme } from './addresses';
import { escapeHtml, parseMarkup, unescapeHtml } from './escaping';
import { safeHref } from './safeHref';

const MAX_SHOWN_ADDRESS_LENGTH = 100;

const LETTER = 'a-z\\u00a1-\\uffff';
const OCTET = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
const label = (inside: string) => `[${LETTER}\\d](?:[${LETTER}\\d${inside}]*[${LETTER}\\d])?`;
const DOMAIN = `${label('_-')}(?:\\.${label('-')})*\\.[${LETTER}]{2,}`;
const WHOLE_ADDRESS = new RegExp(
  `^(?:(?:[a-z]+:)?//|www.)?(?:[^\\s/?#]+@)?(?:localhost|${OCTET}(?:\\.${OCTET}){3}|${DOMAIN})(?::\\d{2,5})?(?:[/?#][^\\s"]*)?$`,
  'i',
);

/** Puts markup into a link that opens outside the page. With an address that may not be opened it stays as it is. */
export function wrapInAnchor(markup: string, address: unknown, { isAtomic = false } = {}): string {
  const href = safeHref(address);
  if (!href) return markup;
  return `<a href="${escapeHtml(href)}" target="_blank"${isAtomic ? ' contenteditable="false"' : ''}>${markup}</a>`;
}

/** Makes a link of every line of escaped text that is one address and nothing else. */
export function linkify(markup: string): string {
  return markup.replace(/^\S+$/gm, (line) => {
    const text = unescapeHtml(line);
    return WHOLE_ADDRESS.test(text) ? wrapInAnchor(line, addScheme(text)) : line;
  });
}

export function formatUrl(address: string): string {
  const isLong = address.length > MAX_SHOWN_ADDRESS_LENGTH;
  const shown = escapeHtml(isLong ? `${address.slice(0, MAX_SHOWN_ADDRESS_LENGTH - 1)}...` : address);
  return safeHref(address) ? wrapInAnchor(`<span class="main-link">${shown}</span>`, address) : shown;
}

/** A format inside a link cuts it into several anchors. */
function goesOnIn(next: Element | undefined, anchor: Element): boolean {
  if (next?.getAttribute('href') !== anchor.getAttribute('href')) return false;
  const between = document.createRange();
  between.setStartAfter(anchor);
  between.setEndBefore(next as Element);
  return String(between) === '';
}

/** The text of some markup, with the address of each link in brackets behind it. */
export function htmlStringToTextWithUrls(markup: string): string {
  const fragment = parseMarkup(markup);
  const anchors = [...fragment.querySelectorAll('a[href]')];
  for (const [index, anchor] of anchors.entries()) {
    if (!goesOnIn(anchors[index + 1], anchor)) anchor.append(` ( ${anchor.getAttribute('href')} )`);
  }
  return fragment.textContent ?? '';
}
