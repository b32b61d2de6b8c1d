import { describe, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { injector } from '../injector';
import {
  checkUrl,
  escapeHtml,
  formatUrl,
  getAllUrlsFromTextAndEntities,
  getHashTagsInText,
  getMetadataFromUrls,
  getUrlParameters,
  htmlStringToTextWithUrls,
  type LinkPreviewAnswer,
  linkify,
  normalizeHref,
  safeHref,
} from '.';
import { parseMarkup } from './escaping';

const DANGEROUS = [
  'javascript:alert(1)',
  ' \tJaVaScRiPt:alert(1)',
  'java\nscript:alert(1)',
  'javascript://example.com/%0aalert(1)',
  '\u0001javascript:alert(1)//https://example.com',
  'data:text/html,<script>alert(1)</script>',
  'file:///etc/passwd',
  'nerlo-cordo://redirect?access_token=x',
];

function anchorsIn(markup: string) {
  return [...parseMarkup(markup).querySelectorAll('a')].map((anchor) =>
    Object.fromEntries([...anchor.attributes].map(({ name, value }) => [name, value])),
  );
}

test.each(['https://example.com/A?b=c&d', 'HTTP://example.com', 'ftp://example.com/f', 'mailto:anna@example.com'])(
  '%s may be opened',
  (address) => {
    expect(safeHref(address)).toBe(address);
  },
);

test.each([
  ...[...DANGEROUS, '#chats', '//example.com', 'https://', '', null],
  // No network has them.
  ...[`https://${'a'.repeat(64)}.example`, `https://${'a.'.repeat(130)}example`, `ftp://${'я'.repeat(60)}.рф`],
  `https://example.com/${'a'.repeat(100_000)}`,
])('%j may not be opened', (address) => {
  expect(safeHref(address)).toBeNull();
});

test.each([
  ['https://example.com/\n ls\r\n', 'https://example.com/%20ls'],
  [`https://${'a'.repeat(63)}.example.`, `https://${'a'.repeat(63)}.example.`],
])('%j is opened as %j', (address, href) => {
  expect(safeHref(address)).toBe(href);
});

test.each(DANGEROUS)('%j stays plain text wherever an address becomes a link', (address) => {
  expect(parseMarkup(formatUrl(address)).children).toHaveLength(0);
  expect(anchorsIn(linkify(escapeHtml(address)))).toEqual([]);
  expect(getAllUrlsFromTextAndEntities('click', [{ type: 12, offset: 0, length: 5, url: address }])).toEqual([]);
});

test.each([
  ['Example.COM/Path?Q=A', 'http://example.com/Path?Q=A'],
  ['Example.com/@Anna', 'http://example.com/@Anna'],
  ['Anna@Example.com', 'mailto:Anna@example.com'],
  ['HTTPS://Example.com/A', 'HTTPS://Example.com/A'],
  ['MAILTO:anna@example.com', 'MAILTO:anna@example.com'],
  ['ftp://anna@example.com', 'ftp://anna@example.com'],
  ['', ''],
])('the typed address "%s" opens "%s"', (typed, href) => {
  expect(normalizeHref(typed)).toBe(href);
});

test.each([
  ['see example.com, then пример.рф.', ['example.com', 'пример.рф']],
  ['(https://example.com/a_(b)) 10.0.0.1:8080/x', ['https://example.com/a_(b)', '10.0.0.1:8080/x']],
  [
    'Ben <ben@example.com>, (help@example.com), mail:anna@example.com',
    ['ben@example.com', 'help@example.com', 'anna@example.com'],
  ],
  ["'ben@example.com', o'neil@example.com", ['ben@example.com', "o'neil@example.com"]],
  [
    '«https://example.com/a» (see https://example.com/b?c=(d).) https://a:b@example.com/!',
    ['https://example.com/a', 'https://example.com/b?c=(d)', 'https://a:b@example.com/'],
  ],
  ['(„https://example.com/a“, "https://example.com/b").', ['https://example.com/a', 'https://example.com/b']],
  [
    '(https://example.com/?mail=ben@example.com) «https://example.com/@anna.ru/a»',
    ['https://example.com/?mail=ben@example.com', 'https://example.com/@anna.ru/a'],
  ],
  ['{"a":"https://example.com/a","b":"ben@example.com"}', ['https://example.com/a', 'ben@example.com']],
  [
    '[https://example.com/{id}](https://example.com/?a=[1]), «https://example.com/«a»»-style',
    ['https://example.com/{id}', 'https://example.com/?a=[1]', 'https://example.com/«a»'],
  ],
  ['example.COM example.shop a.com.comment report.txt', []],
])('the links of "%s" are %j', (text, links) => {
  expect(getAllUrlsFromTextAndEntities(text)?.map((link) => link.text)).toEqual(links);
});

test('an address that another client has marked with the signs around it opens without them', () => {
  const marked = [
    { type: 3, offset: 1, length: 22 },
    { type: 3, offset: 28, length: 16 },
  ];
  const links = getAllUrlsFromTextAndEntities('(https://example.com/a) Ben <ben@example.com>', marked);
  expect(links?.map(({ href }) => href)).toEqual(['https://example.com/a', 'mailto:ben@example.com']);
});

test('hashtags begin after white space and are cut at 128 units', () => {
  const tags = getHashTagsInText(` #a #отчет_1#b x#c # #${'y'.repeat(200)}`);
  expect(tags.map(({ offset, length }) => [offset, length])).toEqual([
    [1, 2],
    [4, 8],
    [21, 128],
  ]);
});

test.each([
  ['https://example.com/?a=1&b=2', 'https://example.com/?a=1&b=2'],
  ['www.example.com', 'http://www.example.com'],
  ['//localhost:3000', 'http://localhost:3000'],
  ['anna@example.com', 'mailto:anna@example.com'],
  ['x"onmouseover="alert(1)"@example.com', 'mailto:x"onmouseover="alert(1)"@example.com'],
])('a line that is just %s becomes one link, escaped or not', (line, href) => {
  for (const markup of [line, escapeHtml(line)]) {
    const linked = linkify(`see example.com\n${markup}\nword`);
    expect(anchorsIn(linked)).toEqual([{ href, target: '_blank' }]);
    expect(parseMarkup(linked).textContent).toBe(`see example.com\n${line}\nword`);
  }
});

test('a long address is shown cut and opened whole', () => {
  const address = `https://example.com/"<${'a'.repeat(100)}`;
  expect(anchorsIn(formatUrl(address))).toEqual([{ href: address, target: '_blank' }]);
  expect(parseMarkup(formatUrl(address)).querySelector('.main-link')?.textContent).toBe(`${address.slice(0, 99)}...`);
});

test('copied text keeps the addresses of its links', () => {
  const link = (text: string) => `<a href="https://example.com">${text}</a>`;
  expect(htmlStringToTextWithUrls(`${link('read ')}<b>${link('this')}</b>${link(' now')}, ${link('here')}`)).toBe(
    'read this now ( https://example.com ), here ( https://example.com )',
  );
  expect(
    htmlStringToTextWithUrls('<b>a</b> &amp; <a href="https://example.com">b</a> <a class="js-hashtag">#c</a>'),
  ).toBe('a & b ( https://example.com ) #c');
});

test('the loose test knows schemes, "www." and mail addresses', () => {
  expect(['go ftp://a', 'www.a', 'a@b', 'example.com', 'to:b', 'a @ b'].map(checkUrl)).toEqual([
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
});

test.each([
  ['nerlo-cordo://redirect?a=b%2Bc==&error=x+y#join/1?a=later&c=d', { a: 'b+c==', error: 'x y', c: 'd' }],
  ['a=%E0%A4%A&b=100%', { a: '\ufffd%A', b: '100%' }],
  ['https://example.com/#chats', {}],
])('the parameters of %s', (source, parameters) => {
  expect(getUrlParameters(source)).toEqual(parameters);
});

describe('link previews', () => {
  stageEachTest();

  function preview(urls: string[], answers: Record<string, LinkPreviewAnswer>) {
    const asked: string[] = [];
    injector.set('link.preview.source', () => ({
      getData(encoded, callback) {
        asked.push(encoded);
        callback(answers[decodeURIComponent(encoded)]);
      },
    }));
    const onPreview = vi.fn();
    getMetadataFromUrls(urls, onPreview);
    return { asked, previews: onPreview.mock.calls.flat() };
  }

  test('the first address with a preview ends the search', () => {
    const urls = ['https://a.com', 'https://b.com', 'https://c.com'];
    const { asked, previews } = preview(urls, {
      'https://a.com': { success: false },
      'https://b.com': {
        success: true,
        twitterTitle: 'B',
        twitterCard: 'player',
        ogUrl: 'https://b.com',
        ogImage: [{ url: '/b.png' }],
      },
    });
    expect(asked).toEqual(['https%3A%2F%2Fa.com', 'https%3A%2F%2Fb.com']);
    expect(previews).toEqual([
      { title: 'B', previewUrl: urls[1], urls, type: 'video', image: 'https://b.com/b.png', hasMainData: true },
    ]);
  });

  test('a picture is its own preview', () => {
    const urls = ['javascript:alert(1)//.png', 'https://a.com', 'https://a.com/p.png?v=1'];
    expect(preview(urls, {}).previews).toEqual([{ previewUrl: urls[2], urls, type: 'photo', image: urls[2] }]);
  });

  test('a page cannot name a picture that may not be opened', () => {
    const answer = { success: true, ogTitle: 'A', ogImage: { url: 'file:///etc/passwd' } };
    expect(preview(['https://a.com'], { 'https://a.com': answer }).previews).toMatchObject([
      { image: null, type: 'other', hasMainData: false },
    ]);
  });
});
