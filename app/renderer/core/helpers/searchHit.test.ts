/*
 * Checks how a found text is cut so that the hit stays visible in a short line. Most cases rely on
 * the default room of 24 letters and compare the whole result, with its leading dots.
 */
import { expect, test } from 'vitest';
import { splitAtHit, stripText, textWithHit } from '.';

/**
 * Two hundred characters, so that a hit behind them never fits into the line uncut.
 */
const far = 'word '.repeat(40);

// The lead before a hit has at most 12 letters, half the room, and less when hit and dots need
// more: 16 letters of hit leave 24 - 16 - 3 = 5, and 40 leave none.
test.each([
  ['a hit near the beginning keeps it', 'Find the needle in the hay', 'needle', 'Find the needle in the hay'],
  ['a later one has a word or two before it', `${far}the needle is here`, 'NEEDLE', '...word the needle is here'],
  ['Cyrillic is found in any case', `${far}где моя Иголка, Анна?`, 'ИГОЛКА', '...где моя Иголка, Анна?'],
  ['a new line parts words as a blank does', `${far}one\ntwo three`, 'one two', '...word word one two three'],
  ['a long word is cut before its hit', `${'x'.repeat(99)}needle`, 'needle', `...${'x'.repeat(12)}needle`],
  [
    'no word is cut that stands apart from the hit',
    `${far}software ${'h'.repeat(16)}`,
    'h'.repeat(16),
    `...${'h'.repeat(16)}`,
  ],
  ['no emoji is cut in half', `${'👩‍👩‍👧'.repeat(50)}hit`, 'hit', `...${'👩‍👩‍👧'.repeat(12)}hit`],
  ['a hit that fills the line stands alone', `${far}${'h'.repeat(40)} end`, 'h'.repeat(40), `...${'h'.repeat(40)} end`],
  ['without a hit, the beginning shows', 'nothing here', 'else', 'nothing here'],
  ['signs are no pattern', `${far}a (*[ b`, '(*[', '...word word a (*[ b'],
])('%s', (_name, text, searchStr, expected) => {
  expect(stripText(text, searchStr)).toBe(expected);
});

// "İ" becomes two units in lower case, so positions found in a lowered copy would be off by two
// here.
test('a letter that grows when it is written small moves no hit', () => {
  expect(splitAtHit('İİ one\ntwo', 'E\nT')).toEqual({ before: 'İİ on', hit: 'e t', after: 'wo' });
});

test('of a caption and a file name, the one that was searched for shows', () => {
  const texts = [undefined, 'Our figures', 'Budget.xlsx'];
  expect(['budget', 'FIGURES', 'nowhere'].map((searchStr) => textWithHit(texts, searchStr))).toEqual([
    'Budget.xlsx',
    'Our figures',
    'Our figures',
  ]);
});
