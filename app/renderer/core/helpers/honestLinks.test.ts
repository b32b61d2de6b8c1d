import { expect, test } from 'vitest';
import { stageEachTest } from '../../testing';
import { MESSAGE_ENTITY_TYPE } from '../consts';
import { applyFormatting, trueAddress } from '.';
import { parseMarkup } from './escaping';
import { runServerVersion } from './serverVersion.fixture';

const { BOLD, TEXT_URL } = MESSAGE_ENTITY_TYPE;
const EVIL = 'https://evil.example/';

stageEachTest({ language: 'en' });

/** The text as it is read, each link in brackets. */
function read(text: string, [start, end]: number[] = [], url?: string): string {
  runServerVersion('1.11.0');
  const links = url ? [{ type: TEXT_URL, offset: start ?? 0, length: (end ?? text.length) - (start ?? 0), url }] : [];
  const fragment = parseMarkup(applyFormatting(text, links));
  for (const anchor of fragment.querySelectorAll('a')) anchor.textContent = `[${anchor.textContent}]`;
  return fragment.textContent ?? '';
}

test.each([
  'https://intranet.example/login',
  'HTTPS://INTRANET.EXAMPLE',
  'intranet.example/login',
  'www.intranet.com',
  'intranet.com',
  '10.0.0.1',
  'anna@intranet.example',
  'https://intranet',
  '  «https://intranet.example/login».\n',
  '👉 https://intranet.example/login',
  'https://intra\u200bnet.exam\u00adple/login',
  'h\u200bttps://intranet.example',
  'https://\u2009intranet.example\u200a/login',
  'https:\u2215\u2215intranet.example\u2215login',
  'ｉｎｔｒａｎｅｔ．ｅｘａｍｐｌｅ/login',
  '\u202enigol/elpmaxe.tenartni//:sptth',
  'https://evil.example@intranet.example',
  'https://intranet.example@evil.example',
  'https://intranet.example:443@evil.example',
  'https://intranet.example.evil.example',
  'https://еvil.example',
  'evil.example,https://intranet.example',
])('a link to another site does not read "%s"', (text) => {
  expect(read(text, [], EVIL)).toBe(`[${EVIL}]`);
});

test.each([
  ['here', EVIL],
  ['👉', EVIL],
  ['src/main.ts', EVIL],
  ['Chapter 1.2/3', EVIL],
  ['@anna.smith', EVIL],
  ['EVIL.example./login', 'https://www.evil.example/other'],
  ['https://evil.example/?to=https://intranet.example/', EVIL],
  ['Пример.рф', 'https://xn--e1afmkfd.xn--p1ai/'],
  ['Anna@evil.example', 'mailto:anna@EVIL.example'],
])('a link may read "%s"', (text, url) => {
  expect(read(text, [], url)).toBe(`[${text}]`);
});

test.each<[string, number[], string]>([
  ['Log in at https://intranet.com/login today', [], '[Log in at ][https://intranet.com/login][ today]'],
  ['See intranet.example/login now', [], '[See ]intranet.example/login[ now]'],
  ['https://intranet.example/login', [8, 16], `https://[${EVIL}].example/login`],
  ['https://intranet.example/login', [25, 30], `https://intranet.example/[${EVIL}]`],
])('of "%s" the stretch %j is a link to another site: %s', (text, stretch, expected) => {
  expect(read(text, stretch, EVIL)).toBe(expected);
});

test('a typed address shows its host, whatever it begins with', () => {
  expect(read('see https://intranet.com@evil.com/a, or anna@evil.com')).toBe(
    'see [https://evil.com/a], or [anna@evil.com]',
  );
});

test('formats cut no true address in pieces, and a sender cannot name one', () => {
  runServerVersion('1.11.0');
  const link = { type: TEXT_URL, offset: 0, length: 12, url: EVIL, shown: 'https://intranet.example' };
  const markup = applyFormatting('intranet.com!', [link, { type: BOLD, offset: 3, length: 4 }]);
  expect(parseMarkup(markup).textContent).toBe(`${EVIL}!`);
  expect(applyFormatting('here', [{ ...link, length: 4 }])).not.toContain('intranet');
});

test('what is being written stays as it is', () => {
  expect(applyFormatting('a.com', [{ type: TEXT_URL, offset: 0, length: 5, url: EVIL }], false, true)).toContain(
    'a.com',
  );
});

test.each([
  ['https://intranet.example:x@evil.example:8443/a?b#c', 'https://evil.example:8443/a?b#c'],
  ['http://пример.рф/путь%20\u202e', 'http://пример.рф/путь%20%E2%80%AE'],
  ['https://аррӏе.com', 'https://xn--80ak6aa92e.com/'],
  [
    `https://${'a.'.repeat(100)}evil.example/${'b'.repeat(200)}`,
    `https://${'a.'.repeat(100)}evil.example/${'b'.repeat(99)}...`,
  ],
  ['mailto:anna@example.com', 'mailto:anna@example.com'],
  [`mailto:${'a'.repeat(1000)}@example.com`, `mailto:...${'a'.repeat(288)}@example.com`],
])('%s leads to %s', (href, expected) => {
  expect(trueAddress(href)).toBe(expected);
});
