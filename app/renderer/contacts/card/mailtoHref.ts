/** A card comes from somebody else: its address must add no receiver, subject or body to the mail. */
export function mailtoHref(email: string): string {
  return `mailto:${encodeURIComponent(email.trim().replace(/\p{Cs}/gu, '')).replace('%40', '@')}`;
}
