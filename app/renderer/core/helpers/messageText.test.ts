import { describe, expect, test } from 'vitest';
import { stageEachTest } from '../../testing';
import { MESSAGE_ENTITY_TYPE, MESSAGE_TYPE } from '../consts';
import {
  applyFormatting,
  checkValidObjectData,
  collectEntitiesFromHtml,
  escapeHtml,
  escapeRegExp,
  getPinServiceMessageLocalization,
  getStripEmail,
  getTextWidth,
  strip,
  type TextEntity,
  truncMiddleWithEllipses,
} from '.';
import { parseMarkup } from './escaping';
import { runServerVersion } from './serverVersion.fixture';

const { MENTION, HASH_TAG, URL, BOLD, ITALIC, TEXT_URL } = MESSAGE_ENTITY_TYPE;
const entity = (type: number, offset: number, length: number, more?: Partial<TextEntity>): TextEntity => ({
  type,
  offset,
  length,
  ...more,
});

stageEachTest({ language: 'en' });

test('all eleven characters are escaped, and each reads back as itself', () => {
  const characters = '&<>"\'`=/$}{';
  expect(escapeHtml(characters)).toBe('&amp;&lt;&gt;&quot;&#x27;&#x60;&#x3D;&#x2F;&#36;&#125;&#123;');
  expect(parseMarkup(escapeHtml(characters)).textContent).toBe(characters);
});

test('an escaped text matches itself and nothing else', () => {
  const text = 'a.b*c+(d)[e-f]{1}|^$?\\/';
  const pattern = new RegExp(`^${escapeRegExp(text)}$`, 'u');
  expect([pattern.test(text), pattern.test(text.replace('.', 'x'))]).toEqual([true, false]);
});

describe('text to markup', () => {
  const highlight = '<span class="text--highlight" contenteditable="false"';

  test.each<[string, string, TextEntity[], string]>([
    ['overlapping styles', 'word', [entity(ITALIC, 2, 2), entity(BOLD, 0, 4)], '<b>wo</b><b><em>rd</em></b>'],
    ['cuts beyond the tenth character', 'a<cdefghijkl\n', [entity(BOLD, 2, 9)], 'a&lt;<b>cdefghijk</b>l\n'],
    ['a hashtag', '#a b', [entity(HASH_TAG, 0, 2)], '<a class="js-hashtag">#a</a> b'],
    ['a mention of all', '@all', [entity(MENTION, 0, 4)], `${highlight}>@All participants in the conversation</span>`],
    [
      'a hostile mention',
      '@a',
      [entity(MENTION, 0, 2, { userId: '"x', userName: '<i>' })],
      `${highlight} data-userid="&quot;x">@&lt;i&gt;</span>`,
    ],
    [
      'a mention cut in two',
      '@Anna',
      [entity(MENTION, 0, 5, { userId: '1', userName: 'Anna' }), entity(BOLD, 3, 2)],
      `${highlight} data-userid="1">@Anna</span>`,
    ],
    ['entities outside the text', 'ab', [entity(99, -1, 2), entity(BOLD, 1, 5)], 'a<b>b</b><b></b>'],
  ])('%s', (_, text, entities, markup) => {
    expect(applyFormatting(text, entities)).toBe(markup);
  });

  test("a found address becomes a link and joins the caller's entities once", () => {
    const entities: TextEntity[] = [];
    applyFormatting('at Example.com', entities);
    expect(applyFormatting('at Example.com', entities)).toBe(
      'at <a href="http:&#x2F;&#x2F;example.com" target="_blank">Example.com</a>',
    );
    expect(entities).toEqual([entity(URL, 3, 11)]);
    expect(applyFormatting('at Example.com', entities, true)).toBe('at Example.com');
  });

  test.each([
    ['1.10.3', 'https://example.com/"x', true],
    ['1.10.2', 'https://example.com/', false],
    ['1.10.3', 'javascript:alert(1)', false],
  ])('on server %s a text link to %s is a link: %s', (version, url, isLink) => {
    runServerVersion(version);
    const anchor = parseMarkup(applyFormatting('here', [entity(TEXT_URL, 0, 4, { url })], true)).querySelector('a');
    expect(anchor?.getAttribute('href')).toBe(isLink ? url : undefined);
  });

  test('a sender cannot make a script a link by marking it as an address', () => {
    expect(applyFormatting('javascript://%0aalert(1)', [entity(URL, 0, 24)])).not.toContain('<a');
  });
});

describe('markup to entities', () => {
  test('what was rendered reads back as the same entities', () => {
    runServerVersion('1.11.0');
    const entities = [
      entity(MENTION, 0, 5, { userId: '7', userName: 'Anna' }),
      entity(BOLD, 6, 3),
      entity(TEXT_URL, 10, 4, { url: 'https://example.com/' }),
      entity(URL, 15, 5),
      entity(HASH_TAG, 21, 2, { url: '#x' }),
    ];
    const markup = applyFormatting('@Anna a&b\nhere a.com #x', entities);
    expect(collectEntitiesFromHtml(markup).filter(({ type }) => type)).toEqual(entities);
  });

  test('offsets count from the trimmed text unless the edges are to stay', () => {
    const markup = '<em> </em>\n<b>a<em>b </em></b><em> </em>';
    expect(collectEntitiesFromHtml(markup)).toEqual([entity(ITALIC, 1, 1), entity(BOLD, 0, 2)]);
    expect(collectEntitiesFromHtml('  <b>a</b>', false)).toEqual([entity(BOLD, 2, 1)]);
  });
});

describe('shortening to a width', () => {
  const font = '10px monospace';
  const widthOf = (characters: number) => getTextWidth('x'.repeat(characters), font) + 0.5;

  test.each([
    ['one\r\ntwo', 'one two'],
    ['one two three', '<span>one two</span><span class="last-line">three</span>'],
    ['one two three four five', '<span>one two</span><span class="last-line">three f...</span>'],
    ['&amp;'.repeat(10), '&amp;'.repeat(10)],
    ['&amp;'.repeat(30), `<span>${'&amp;'.repeat(10)}</span><span class="last-line">${'&amp;'.repeat(7)}...</span>`],
  ])('%j on two lines of ten characters', (markup, expected) => {
    expect(strip(markup, widthOf(10), 2, font)).toBe(expected);
  });

  test('escaped tags stay text, and no emoji is cut in half', () => {
    const lines = parseMarkup(strip(escapeHtml(`<img src=x>${'😀'.repeat(40)}`), widthOf(15), 2, font));
    expect(lines.querySelector('img')).toBeNull();
    for (const line of lines.children) expect(line.textContent).not.toMatch(/\p{Surrogate}/u);
  });
});

test.each([
  [{ type: MESSAGE_TYPE.TEXT, message: 'Hi <Ben>' }, 'message Hi &lt;Ben&gt;'],
  [{ type: MESSAGE_TYPE.TEXT, isDeleted: true }, 'Deleted message'],
  [{ type: MESSAGE_TYPE.FILE, file: { file: { mimeType: 'video/mp4' } } }, 'video file'],
  [{ type: MESSAGE_TYPE.FILE }, 'file'],
  [{ type: MESSAGE_TYPE.NERLODOCUMENT }, 'document'],
  [{ type: MESSAGE_TYPE.STICKER }, 'message'],
])('the pinned message %j reads "%s"', (message, description) => {
  expect(getPinServiceMessageLocalization(message)).toBe(description);
});

test('a service message without a text is not shown', () => {
  expect([{ message: 'left' }, { message: '' }, { message: undefined }, {}, null].map(checkValidObjectData)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ]);
});

test('texts are cut in the middle and mail addresses masked', () => {
  expect([8, 6, 1].map((length) => truncMiddleWithEllipses('abcdefgh', length))).toEqual([
    'abcdefgh',
    'abc...gh',
    '...',
  ]);
  expect(['anna@a.ru', 'annie@a.ru', 'anna', '@a.ru'].map(getStripEmail)).toEqual([
    'a***@a.ru',
    'ann***@a.ru',
    'anna',
    '@a.ru',
  ]);
});
