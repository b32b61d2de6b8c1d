import { decryptText } from '../../core/cipher';

/** The readable text of a `message` field; empty when the field holds none. */
export function decipher(field: unknown): string {
  return typeof field === 'string' && field ? decryptText(field) : '';
}
