import { cbc } from '@noble/ciphers/aes.js';
import { equalBytes } from '@noble/ciphers/utils.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, randomBytes } from '@noble/hashes/utils.js';
import { deriveKey } from './deriveKey';

// A record: version 3, options 1, two salts of 8 bytes, the vector of 16, the cipher text, an HMAC of all before it.
const HEADER = Uint8Array.of(3, 1);
const ENCRYPTION_SALT_AT = 2;
const HMAC_SALT_AT = 10;
const VECTOR_AT = 18;
const CIPHER_TEXT_AT = 34;
const BLOCK_BYTES = 16;
const HMAC_BYTES = 32;

interface EncryptOptions {
  encryptionSalt?: Uint8Array;
  hmacSalt?: Uint8Array;
  iv?: Uint8Array;
}

export function encrypt(password: string, bytes: Uint8Array, options: EncryptOptions = {}): Uint8Array {
  const { encryptionSalt = randomBytes(8), hmacSalt = randomBytes(8), iv = randomBytes(BLOCK_BYTES) } = options;
  const cipherText = cbc(deriveKey(password, encryptionSalt), iv).encrypt(bytes);
  const body = concatBytes(HEADER, encryptionSalt, hmacSalt, iv, cipherText);
  return concatBytes(body, hmac(sha256, deriveKey(password, hmacSalt), body));
}

export function decrypt(password: string, record: Uint8Array): Uint8Array {
  const body = record.slice(0, -HMAC_BYTES);
  const isAuthentic =
    body.length >= CIPHER_TEXT_AT + BLOCK_BYTES &&
    equalBytes(hmac(sha256, deriveKey(password, body.slice(HMAC_SALT_AT, VECTOR_AT)), body), record.slice(-HMAC_BYTES));
  if (!isAuthentic) throw new Error('HMAC mismatch or bad password.');

  const key = deriveKey(password, body.slice(ENCRYPTION_SALT_AT, HMAC_SALT_AT));
  return cbc(key, body.slice(VECTOR_AT, CIPHER_TEXT_AT)).decrypt(body.slice(CIPHER_TEXT_AT));
}
