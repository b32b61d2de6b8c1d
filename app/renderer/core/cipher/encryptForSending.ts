import { handleAPIErrors } from '../alerts';
import { encryptText } from './messageText';

/**
 * The `message` field for a text, or null when it could not be enciphered. The user has then been told:
 * send nothing and leave the text in the input.
 */
export function encryptForSending(text: string): string | null {
  const record = encryptText(text);
  if (record || !text) return record;
  handleAPIErrors();
  return null;
}
