/*
 * Runs the shared patterns for links, images, tables and e-mail addresses against texts that
 * should and should not match. The link pattern is compiled anew for each text, and its match
 * array is compared whole: link, scheme, top-level domain. The other patterns are used as exported
 * and have to pick exactly the matching texts out of a mixed list.
 */
import { expect, test } from 'vitest';
import { EMAIL_REGEX, IMAGE_FILTER, TABLE_MIME_TYPES, URL_IMAGE_EXTENSION_FILTER, URL_REGEXP } from '.';

test.each([
  ['See https://im.example/a/b?c=1.', 'https://im.example/a/b?c=1', 'https://', 'example'],
  ['[im.example/a], then', 'im.example/a', undefined, 'example'],
  ['write to anna@im.example', 'anna@im.example', undefined, 'example'],
  ['at 10.0.255.199:8080/x', '10.0.255.199:8080/x', undefined, undefined],
  ['смотриhttps://im.example', 'https://im.example', 'https://', 'example'],
  ['на Пример.рф сегодня', 'Пример.рф', undefined, 'рф'],
  ['FTP://xn--e1afmkfd.xn--p1ai/', 'FTP://xn--e1afmkfd.xn--p1ai/', 'FTP://', 'xn--p1ai'],
])('finds the address, its scheme and its top-level domain in "%s"', (text, ...expected) => {
  expect([...(new RegExp(URL_REGEXP, 'gi').exec(text) ?? [])]).toEqual(expected);
});

test('a word that no host can begin with holds no address', () => {
  // The search is not anchored, so null also proves that no shorter tail of the word is taken for
  // a host.
  expect(new RegExp(URL_REGEXP, 'gi').exec(`${'a'.repeat(66)}.example`)).toBeNull();
});

test('a link ends after 2001 characters of path', () => {
  // Of the 3000 letters 999 stay outside: 11 characters of host and slash plus 2001 give a link of
  // 2012.
  const [link] = new RegExp(URL_REGEXP, 'gi').exec(`im.example/${'a'.repeat(3000)}`) ?? [];
  expect(link).toHaveLength('im.example/'.length + 2001);
});

test.each([
  [IMAGE_FILTER, ['IMAGE/PNG', 'image/svg+xml'], ['image/webp', 'image/png2', 'image/svggxml']],
  [URL_IMAGE_EXTENSION_FILTER, ['/a.png', '/a.jpeg?size=2'], ['/a.PNG', '/a.png/b']],
  [TABLE_MIME_TYPES, ['text/csv', 'application/vnd.ms-excel.sheet.macroEnabled.12'], ['text/plain']],
  [EMAIL_REGEX, ['a.b+c@im.example', 'анна@пример.рф'], ['anna@im', 'a b@im.example', 'a@b@im.example']],
])('pattern %# tells what belongs to it from what does not', (pattern, matching, others) => {
  expect([...matching, ...others].filter((text) => pattern.test(text))).toEqual(matching);
});
