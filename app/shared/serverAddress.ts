/**
 * A server's address in the one form in which it is stored, compared and joined to a path, however it was written. It has
 * no query, fragment or credentials, which would break every request. Nothing for what is no web address.
 */
export function parseServerAddress(text: string): string | undefined {
  const url = URL.parse(text);
  return url && /^https?:$/.test(url.protocol) ? url.origin + url.pathname.replace(/\/+$/, '') : undefined;
}
