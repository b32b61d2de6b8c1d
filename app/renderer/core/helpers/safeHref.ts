const ALLOWED_SCHEME = /^(?:(?:https?|ftp):\/\/|mailto:)/i;

/**
 * The one gate for addresses that come from a message, a server or a preview: this page holds the host bridge, so a
 * "javascript:" or "file:" link must never reach an anchor. Null means "show it as plain text". The result is an
 * address, not markup: it still needs escaping.
 */
export function safeHref(address: unknown): string | null {
  if (typeof address !== 'string') return null;
  const trimmed = address.trim();
  return ALLOWED_SCHEME.test(trimmed) && URL.canParse(trimmed) ? trimmed : null;
}
