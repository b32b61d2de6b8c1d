import { decipherText, encipherText } from '../../app/shared/cipher';
import { localKeys } from '../../scripts/build/localKeys';

let knownPassword: string | undefined;

/** That of this checkout's builds. A real server never has it; this one writes samples and searches. */
function password(): string {
  knownPassword ??= localKeys().AESPassword;
  return knownPassword;
}

export function encipher(text: string): string {
  return encipherText(password(), text);
}

export function decipher(text: string): string {
  return decipherText(password(), text);
}
