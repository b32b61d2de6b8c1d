/** What is longer before the first slash than any host, name and password is not worth parsing. */
const ALLOWED_SCHEME = /^(?:(?:https?|ftp):\/\/(?![^/?#]{2000})|mailto:)/i;
/** Characters. No server reads such an address, and each use of it takes it apart anew. */
const MOST_CHARACTERS = 100_000;
const LINE_BREAKS_AND_TABS = /[\t\n\r]+/g;
/** No network knows a longer name. */
const POSSIBLE_HOST = /^(?=.{0,254}$)[^.]{0,63}(?:\.[^.]{0,63})*$/;

/**
 * The one gate for addresses that come from a message, a server or a preview: this page holds the host bridge, so a
 * "javascript:" or "file:" link must never reach an anchor. Null means "show it as plain text". The result is an
 * address, not markup: it still needs escaping.
 */
export function safeHref(address: unknown): string | null {
  if (typeof address !== 'string' || address.length > MOST_CHARACTERS) return null;
  // As the engine reads it. A copy would else hold words that nobody sees.
  const word = address.trim().replace(LINE_BREAKS_AND_TABS, '').replace(/\s/g, encodeURIComponent);
  const host = ALLOWED_SCHEME.test(word) && URL.parse(word)?.hostname;
  return typeof host === 'string' && POSSIBLE_HOST.test(host) ? word : null;
}
