import { URL_IMAGE_EXTENSION_FILTER } from '../consts';
import { VALID_TLDS } from './topLevelDomains';

const TOP_LEVEL_DOMAINS = new Set(VALID_TLDS);
const SCHEME = /^(?:[a-z][a-z\d+.-]*:\/\/|mailto:)/i;
// An "@" behind the first slash belongs to a path, as in "example.com/@anna".
const MAIL_USER = /^[^/]*@/;

export function isTLDSValid(label: string): boolean {
  return TOP_LEVEL_DOMAINS.has(label);
}

/** Completes an address as people type it: with "mailto:" or "http://", unless it has a scheme. */
export function addScheme(address: string): string {
  if (SCHEME.test(address)) return address;
  if (address.startsWith('//')) return `http:${address}`;
  return `${MAIL_USER.test(address) ? 'mailto:' : 'http://'}${address}`;
}

/** The address to open for a typed one. Only the host is lowered: paths and queries are case-sensitive. */
export function normalizeHref(address: string): string {
  if (!address || SCHEME.test(address)) return address;
  const user = MAIL_USER.exec(address)?.[0] ?? '';
  return addScheme(user + address.slice(user.length).replace(/^\/*[^/?#]*/, (host) => host.toLowerCase()));
}

/** A loose test: something in the text is shaped like an address. */
export function checkUrl(text: string): boolean {
  return /(?:[A-Za-z]{3}:(?:\/\/)?|www\.|[\w;:&=+$,-]@)[A-Za-z\d.-]/.test(text);
}

export function isUriContainsPhoto(address: string): boolean {
  return URL_IMAGE_EXTENSION_FILTER.test(address);
}

/** Every query parameter of an address or a query text, those behind a route in its fragment included. */
export function getUrlParameters(source: string): Record<string, string> {
  const queries = source.split('#').map((part) => part.slice(part.indexOf('?') + 1));
  const pairs = queries.flatMap((query) => query.split('&')).filter((pair) => pair.includes('='));
  // Unlike `decodeURIComponent`, this reader leaves a broken percent escape as it is instead of throwing.
  const parameters = [...new URLSearchParams(pairs.join('&'))];
  // Of two parameters with one name the first counts.
  return Object.fromEntries(parameters.reverse());
}

/** A parameter of the page's own address; the empty text when there is none. */
export function getUrlParameter(name: string): string {
  const parameters = getUrlParameters(location.search + location.hash);
  return Object.hasOwn(parameters, name) ? (parameters[name] ?? '') : '';
}
