const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Letters and digits only, so that it can stand in an element id or an address. */
export function getRandomString(length = 32): string {
  const numbers = crypto.getRandomValues(new Uint32Array(length));
  return Array.from(numbers, (number) => ALPHABET[number % ALPHABET.length]).join('');
}

export function getNewGUIDString(): string {
  return crypto.randomUUID();
}
