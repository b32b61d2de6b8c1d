/*
 * Sends values through `encode` and `decode` and expects strict equality, so types and `undefined`
 * members have to survive the journey as well.
 */
import { expect, test } from 'vitest';
import { createCodec } from './codec';

const { encode, decode } = createCodec();

// The 20,000 bytes take three pieces of at most 8192 in `packBytes`.
test.each<[string, unknown]>([
  ['nothing', undefined],
  ['gaps', [undefined, null, { a: undefined }]],
  ['odd numbers', [Number.NaN, Number.NEGATIVE_INFINITY, 2n ** 70n]],
  ['collections', new Map([[new Date(1), new Set([1, 'a'])]])],
  ['many bytes', Uint8Array.from({ length: 20_000 }, (_, index) => index)],
  ['an error', new Error('No camera')],
  ['a record that looks like a tag', { '\u0001': 'date', content: 5 }],
])('carries %s', (_, value) => {
  expect(decode(encode(value))).toStrictEqual(value);
});

test('a member named "__proto__" stays a member', () => {
  const record = decode('{"__proto__":{"isAdmin":true}}');
  expect(Object.getPrototypeOf(record)).toBe(Object.prototype);
});
