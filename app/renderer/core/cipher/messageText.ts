import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { config } from '../config';
import { log } from '../logging';
import { decrypt, encrypt } from './record';

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

/** The record as hexadecimal text; the empty text for an empty text, and when enciphering fails. */
export function encryptText(text: string | null | undefined): string {
  if (!text) return '';
  try {
    return bytesToHex(encrypt(config.AESPassword, encoder.encode(text)));
  } catch (error) {
    log.error('A message text could not be enciphered', error);
    return '';
  }
}

/** Whatever is no record of ours comes back as it came: other senders and old messages write plain text. */
export function decryptText(text: string): string {
  try {
    return decoder.decode(decrypt(config.AESPassword, hexToBytes(text)));
  } catch {
    return text;
  }
}

export const encryptionManager = { encryptText, decryptText };
