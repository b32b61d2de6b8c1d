/*
 * Checks how long messages are shortened around a hit and how a text is laid out and marked on two
 * lines.
 */
import { expect, test } from 'vitest';
import { getTextWidth } from '../../../core/helpers';
import { excerptOf, stripText } from './excerpt';

/**
 * With equally wide letters, a width can be given as a number of letters.
 */
const FONT = '10px monospace';
const around = (before: number, hit: string, after: number) => 'a'.repeat(before) + hit + 'b'.repeat(after);

// In the second case the hit starts at 200 and 77 letters are left for its surroundings: 39 before
// it, from index 161, and 38 after.
test.each([
  ['a hit within the first 80 keeps the text', around(77, 'hit', 200), 'hit', around(77, 'hit', 200)],
  ['a later one stands in the middle of 80', around(200, 'hit', 97), 'hit', `...${around(39, 'hit', 38)}`],
  ['one in another case keeps the text', around(200, 'HIT', 97), 'hit', around(200, 'HIT', 97)],
  ['a very long one stands alone', around(100, 'h'.repeat(90), 9), 'h'.repeat(90), `...${'h'.repeat(90)}`],
  ['no emoji is cut in half', `${'🙂'.repeat(50)}hit`, 'hit', `...${'🙂'.repeat(19)}hit`],
])('%s', (_name, text, searchStr, excerpt) => {
  expect(excerptOf(text, searchStr)).toBe(excerpt);
});

// Square brackets stand for the mark and a slash for the line break. In the last case the ellipsis
// takes three of 14 places, so "z" is cut off and only "xy" is marked.
test.each([
  ['İİ one\ntwo', 'E\nT', 'İİ on[e t]wo'],
  ['a <b> (*[', '(*[', 'a <b> [(*[]'],
  ['nothing here', 'else', 'nothing here'],
  ['first line second line', 'line sec', 'first [line]/[sec]ond line'],
  ['first line second line and the rest', 'rest', 'first line/second line...'],
  ['abcdefghijklmnopqrstuvwxyz0123456789', 'xyz', 'abcdefghijklmn/opqrstuvw[xy]...'],
])('on lines of 14 letters, %j searched for %j reads %j', (text, searchStr, expected) => {
  const area = document.createElement('p');
  area.innerHTML = stripText(text, searchStr, getTextWidth('x'.repeat(14), FONT) + 1, FONT);
  // Once the marks are plain text, any child elements left are the two lines; a single line has
  // none.
  for (const hit of area.querySelectorAll('.text--search')) hit.replaceWith(`[${hit.textContent}]`);
  const lines = area.children.length > 0 ? [...area.children] : [area];
  expect(lines.map(({ textContent }) => textContent).join('/')).toBe(expected);
});
