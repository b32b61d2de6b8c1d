/**
 * Small, independent helpers that shorten, mask, measure or join plain text for display.
 */
export function truncMiddleWithEllipses(text: string, maxLength: number): string {
  if (text.length <= maxLength) return text;
  const kept = (maxLength - 1) / 2;
  return `${text.slice(0, Math.ceil(kept))}...${text.slice(text.length - Math.floor(kept))}`;
}

export function countStartSpaces(text: string | null | undefined): number {
  return text ? text.length - text.trimStart().length : 0;
}

export function isWhiteSpaceOnly(text: string | null | undefined): boolean {
  return !text?.trim();
}

/** Masks the local part of an e-mail address. */
export function getStripEmail(email: string): string {
  // Five characters or more keep three and shorter ones keep one: "alice" becomes "ali***" and
  // "ben" becomes "b***". A text without "@" and something after it stays as it is.
  return email.replace(/^[^@]+(?=@.)/, (local) => `${local.slice(0, local.length > 4 ? 3 : 1)}***`);
}

export function formatTypingUsers(names: readonly string[] | null | undefined): string {
  return Array.isArray(names) ? names.join(', ') : '';
}
