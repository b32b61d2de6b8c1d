import { expect, test } from 'vitest';
import { cutText, harmlessText } from './harmlessText';

test.each([
  ['marks', '\u0301'],
  ['marks of a joined script', '\u064b'],
  ['marks around letters', '\u20dd'],
  ['skin tones', '\u{1f3fb}'],
  ['joiners', '\u200d'],
  ['selectors', '\ufe0f'],
  ['letters that show nothing', '\u3164'],
])('of a thousand %s in a row eight are left, and nothing moves', (_name, mark) => {
  expect(harmlessText(`Hi${mark.repeat(1000)}, a.org`)).toBe(
    `Hi${mark.repeat(8)}${' '.repeat(992 * mark.length)}, a.org`,
  );
});

test('a blank that nobody sees begins no new row', () => {
  const eight = '\u0301'.repeat(8);
  expect(harmlessText(`a${`${eight}\u200b`.repeat(3)}b`)).toBe(`a${eight}${' '.repeat(19)}b`);
});

test.each([
  'ที่นี่มีน้ำดื่มและปู่ย่าอยู่ด้วยกันทั้งหมด',
  'हिन्दी में र्त्स्न्य और क्ष्म्य',
  'Tiếng Việt'.normalize('NFD'),
  'بِسْمِ ٱللَّٰهِ ٱلرَّحْمَٰنِ ٱلرَّحِيمِ',
  'בְּרֵאשִׁ֖ית בָּרָ֣א אֱלֹהִ֑ים',
  'ཧྐྵྨླྺྼྻྂ',
  'می‌خواهم',
  '👩🏽‍❤️‍💋‍👨🏿 👨‍👩‍👧‍👦 🇩🇪🇷🇺 🏴󠁧󠁢󠁳󠁣󠁴󠁿 1️⃣ 🏻🏼🏽🏾🏿',
  'क'.repeat(20_000),
])('%.60s stays as it is', (text) => {
  expect(harmlessText(text)).toBe(text);
});

test.each([
  ['Müller', 10, 'Müller'],
  ['abc', 2, 'ab'],
  ['ab😀', 3, 'ab'],
  ['ab👨‍👩‍👧‍👦', 8, 'ab'],
  ['zoe\u0308', 3, 'zo'],
  ['a\r\nb', 2, 'a'],
])('%j cut at %i is %j', (text, length, cut) => {
  expect(cutText(text, length)).toBe(cut);
});
