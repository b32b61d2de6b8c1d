import { sha1 } from '@noble/hashes/legacy.js';
import { pbkdf2 } from '@noble/hashes/pbkdf2.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { deriveKey } from './deriveKey';

test('derives the keys that every other client derives, whatever the password', () => {
  for (const password of ['', 'one', 'Пароль', 'exactly a block '.repeat(4), 'more than a block '.repeat(4), 'one']) {
    for (let round = 0; round < 20; round++) {
      const salt = randomBytes(8);
      expect(deriveKey(password, salt)).toEqual(pbkdf2(sha1, password, salt, { c: 3, dkLen: 32 }));
    }
  }
});
