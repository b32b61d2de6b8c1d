import { expect, test } from 'vitest';
import { plainName } from './plainName';

test.each([
  ['invoice\u202egnp.exe', 'invoicegnp.exe'],
  ['B\u202ene', 'Bne'],
  ['\u2066\u2067a\u2068b\u2069\u200e\u200f\u061c\u202a\u202b\u202c\u202d', 'ab'],
  ['Q1\nplan\r\n\t2027\u2028.pdf', 'Q1 plan 2027 .pdf'],
  ['\ufeffa\0b\x1b[2J\x9bc\u200b', 'ab[2Jc'],
  [' \u202e\n ', ''],
  ['\u3164\u2800 \u034f\u200d\u115f\uffa0\u{e0001}', ''],
  [`a${'\u0301'.repeat(50)}`, `a${'\u0301'.repeat(8)}${' '.repeat(42)}`],
  [`${'a'.repeat(499)}😀.pdf`, 'a'.repeat(499)],
])('%.80j reads %.80j', (given, read) => {
  expect(plainName(given)).toBe(read);
});

test.each(['تقرير مالي.pdf', 'שלום עולם (2).docx', 'می‌خواهم', '👩‍👩‍👧 🏴󠁧󠁢󠁥󠁮󠁧󠁿 ❤️', 'Zoë  O’Neill ', ''])(
  '%s stays as it is',
  (name) => {
    expect(plainName(name)).toBe(name);
  },
);
