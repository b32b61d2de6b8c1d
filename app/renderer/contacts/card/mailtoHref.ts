/** A card comes from somebody else: its address must add no copy, subject or body to the mail. */
export function mailtoHref(email: string): string {
  return `mailto:${email.trim().replace(/[?&=#%\s]/g, encodeURIComponent)}`;
}
