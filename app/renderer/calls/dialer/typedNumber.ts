import { formatPhoneNumber } from '../../core/helpers';

export const MAX_NUMBER_LENGTH = 25;

/** What "+7 (###) ###-##-##" leaves when one character is deleted from it: its plus belonged to the mask. */
const BROKEN_MASK_LENGTH = 17;

export function shownNumber(number: string): string {
  return formatPhoneNumber(number, MAX_NUMBER_LENGTH) ?? '';
}

/** The number that a text in the field stands for. */
export function readNumber(text: string): string {
  const strayCharacters = text.length === BROKEN_MASK_LENGTH ? /[^\d*#]/g : /[^\d*#+]/g;
  return text.replace(strayCharacters, '').slice(0, MAX_NUMBER_LENGTH);
}

/** Where the caret stands once `text` is shown as `shown`: after the same digit. */
export function movedCaret(text: string, caret: number, shown: string): number {
  if (caret === text.length) return shown.length;
  const isDigit = (character: string | undefined) => /[\d*#]/.test(character ?? '');
  let digitsBefore = [...text.slice(0, caret)].filter(isDigit).length;
  let position = 0;
  while (digitsBefore > 0 && position < shown.length) if (isDigit(shown[position++])) digitsBefore--;
  return position;
}
