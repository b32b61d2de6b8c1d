import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { decrypt, encrypt } from './record';

const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

/** The record as hexadecimal text. */
export function encipherText(password: string, text: string): string {
  return bytesToHex(encrypt(password, encoder.encode(text)));
}

/** Whatever is no record of ours comes back as it came: other senders and old messages write plain text. */
export function decipherText(password: string, text: string): string {
  try {
    return decoder.decode(decrypt(password, hexToBytes(text)));
  } catch {
    return text;
  }
}
