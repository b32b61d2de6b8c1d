/*
 * Checks retype by a table in which a bar marks the caret, both in the typed text and in the
 * expected one.
 */
import { expect, test } from 'vitest';
import { retype } from './phoneNumbers';

test.each([
  ['a letter vanishes and the caret stays', '+7 (91x|2) 345-67-89', false, '+79123456789', '+7 (91|2) 345-67-89'],
  ['the last digit brings the format', '+79123456789|', false, '+7912345678', '+7 (912) 345-67-89|'],
  ['a deleted dash stays away', '+7 (912) 345|67-89', true, '+79123456789', '+7 (912) 345|67-89'],
  ['star and hash are dialled', '*10 #|', false, '*10', '*10#|'],
])('%s', (_title, typed, hasShrunk, before, expected) => {
  // The bar's index is the caret itself: in the first row it stands at 7, behind the "x".
  const { text, caret } = retype(typed.replace('|', ''), typed.indexOf('|'), hasShrunk, before);
  expect(`${text.slice(0, caret)}|${text.slice(caret)}`).toBe(expected);
});
