/*
 * Checks, with a credential store in memory, that text can be opened by a later instance over the
 * same store, that altered, shortened or foreign bytes are rejected, and that a refusing store
 * leaves encryption unavailable.
 */
import { expect, test } from 'vitest';
import { MemorySecrets } from '../testing/secretStores';
import { KeyedEncryption } from './KeyedEncryption';

async function prepared(secrets: MemorySecrets): Promise<KeyedEncryption> {
  const encryption = new KeyedEncryption(secrets, () => 'trial');
  // The two calls overlap on purpose: with a fetch each, both could find the store empty and write
  // different keys.
  expect(await Promise.all([encryption.prepare(), encryption.prepare()])).toEqual([true, true]);
  return encryption;
}

test('opens after a restart what it enciphered, and nothing that was changed or is foreign', async () => {
  const secrets = new MemorySecrets();
  const bytes = (await prepared(secrets)).encrypt('Привет');
  const [later, foreign] = [await prepared(secrets), await prepared(new MemorySecrets())];

  expect(later.decrypt(bytes)).toBe('Привет');
  // Flips the lowest bit of the last byte, which belongs to the enciphered text, so the tag no
  // longer fits.
  expect(() => later.decrypt(bytes.with(-1, Number(bytes.at(-1)) ^ 1))).toThrow();
  // Twenty bytes end inside the tag.
  expect(() => later.decrypt(bytes.subarray(0, 20))).toThrow();
  expect(() => foreign.decrypt(bytes)).toThrow();
});

test('a store that refuses means no encryption, and keeps its key', async () => {
  const secrets = new MemorySecrets();
  await prepared(secrets);
  const before = [...secrets.entries];
  secrets.condition = 'locked';
  const encryption = new KeyedEncryption(secrets, () => 'trial');

  const preparing = encryption.prepare();
  secrets.answerPrompt('broken');

  expect(await preparing).toBe(false);
  expect(() => encryption.encrypt('text')).toThrow('not available');
  expect([...secrets.entries]).toEqual(before);
});
