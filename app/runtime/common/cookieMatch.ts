/*
 * Picks cookies by name and by whether their domain, path and secure flag fit an address.
 */
import type { Cookie } from '../api';

/** A bare host name counts as its plain web address. */
export function cookieUrl(url: string): URL {
  return new URL(url.includes('://') ? url : `http://${url}`);
}

export function isSentTo({ domain = '', path = '/', secure }: Cookie, url: string): boolean {
  const { hostname, pathname, protocol } = cookieUrl(url);
  // The added dot lets ".a.test" match a.test and b.a.test, but not ba.test.
  const hostMatches = domain.startsWith('.') ? `.${hostname}`.endsWith(domain) : hostname === domain;
  // The closing slashes make "/docs" match /docs and /docs/x, but not /docsearch.
  const pathMatches = `${pathname}/`.startsWith(path.endsWith('/') ? path : `${path}/`);
  return hostMatches && pathMatches && (!secure || protocol === 'https:');
}

export function matching(cookies: Cookie[], { url, name }: { url?: string; name?: string } = {}): Cookie[] {
  return cookies.filter((cookie) => (!url || isSentTo(cookie, url)) && (!name || cookie.name === name));
}
