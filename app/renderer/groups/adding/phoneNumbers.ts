import { formatPhoneNumber } from '../../core/helpers';

export interface TypedPhone {
  number: string;
  name: string;
}

export const dialledPart = (text: string) => text.replace(/[^\d+*#]/g, '');

export function normalizeNumber(number: string): string {
  return (number.startsWith('+') ? '+' : '') + number.replace(/\D/g, '');
}

/** What the dialer field shows after an input, with the caret behind the same digit as before. */
export function retype(text: string, caret: number, hasShrunk: boolean, numberBefore: string) {
  const number = dialledPart(text);
  // Putting back a bracket that was just deleted would trap the caret behind it.
  if (hasShrunk && number === numberBefore && /^[\d+*#()\s-]*$/.test(text)) return { text, caret };

  const shown = formatPhoneNumber(number) ?? '';
  // Counted from the end, because the format may put a plus in front.
  let behind = dialledPart(text.slice(caret)).length;
  let place = shown.length;
  while (place > 0 && (behind > 0 || !dialledPart(shown.charAt(place - 1)))) {
    if (dialledPart(shown.charAt(--place))) behind--;
  }
  return { text: shown, caret: place };
}
