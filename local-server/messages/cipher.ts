import { decipherText, encipherText } from '../../app/shared/cipher';
import { keysFor } from '../../scripts/build/keys';

let knownPassword: string | undefined;

/** That of the builds that are made in the same environment. A real server never has it; this one writes samples and searches. */
function password(): string {
  knownPassword ??= keysFor(process.env).AESPassword;
  return knownPassword;
}

export function encipher(text: string): string {
  return encipherText(password(), text);
}

export function decipher(text: string): string {
  return decipherText(password(), text);
}
