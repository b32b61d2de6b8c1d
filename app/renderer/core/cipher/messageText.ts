import { decipherText, encipherText } from '../../../shared/cipher';
import { harmlessText } from '../../../shared/harmlessText';
import { config } from '../config';
import { log } from '../logging';

/** The record as hexadecimal text; the empty text for an empty text, and when enciphering fails. */
export function encryptText(text: string | null | undefined): string {
  if (!text) return '';
  try {
    return encipherText(config.AESPassword, text);
  } catch (error) {
    log.error('A message text could not be enciphered', error);
    return '';
  }
}

/** The one way to the text of a message, whoever has written it. */
export function decryptText(text: string): string {
  return harmlessText(decipherText(config.AESPassword, text));
}

export const encryptionManager = { encryptText, decryptText };
