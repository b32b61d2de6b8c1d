import { expect, test } from 'vitest';
import { stageEachTest } from '../../testing';
import { MESSAGE_ENTITY_TYPE } from '../consts';
import {
  applyFormatting,
  collectEntitiesFromHtml,
  escapeHtml,
  formatForReading,
  getAllUrlsFromTextAndEntities,
  linkify,
  parseVcard,
  type TextEntity,
} from '.';
import { parseMarkup } from './escaping';

const { MENTION, BOLD, ITALIC, URL, TEXT_URL } = MESSAGE_ENTITY_TYPE;
const COUNT = 10_000;
const nested = (type: number, more?: Partial<TextEntity>) =>
  Array.from({ length: COUNT }, (_, index) => ({ type, offset: index, length: 3 * COUNT - 2 * index, ...more }));

stageEachTest({ language: 'en' });

// Whatever takes longer than the text and the formats themselves would keep these waiting for hours, not milliseconds.
test.each<[string, string, TextEntity[]]>([
  ['formats inside one another', 'x'.repeat(3 * COUNT), [...nested(BOLD), ...nested(ITALIC)]],
  ['marked addresses inside one another', `http://a.ru/${'x'.repeat(3 * COUNT)}`, nested(URL)],
  [
    'a link with a long address, cut in pieces',
    'x'.repeat(3 * COUNT),
    [
      { type: TEXT_URL, offset: 0, length: 3 * COUNT, url: `http://a.ru/${'y'.repeat(1_000_000)}` },
      ...Array.from({ length: 1999 }, (_, index) => ({ type: BOLD, offset: 3 * index, length: 1 })),
    ],
  ],
  [
    'names',
    'x'.repeat(2000),
    Array.from({ length: 2000 }, (_, offset) => ({
      ...{ type: MENTION, offset, length: 1, userId: 'a', userName: 'x'.repeat(500) },
    })),
  ],
  [
    'addresses that read like others',
    'a.ru '.repeat(2000),
    Array.from({ length: 2000 }, (_, index) => ({
      ...{ type: TEXT_URL, offset: 5 * index, length: 4, url: `https://${'b.'.repeat(110)}ru/${'x'.repeat(200)}` },
    })),
  ],
  ['addresses', 'a.ru '.repeat(5 * COUNT), []],
  ['one long word', `${'a'.repeat(20 * COUNT)}.`, []],
  ['labels', '1.'.repeat(10 * COUNT), []],
  ['names and passwords', `${`${':'.repeat(127)}@`.repeat(COUNT / 10)}a.ru`, []],
  ['users', `${'a@'.repeat(10 * COUNT)}!`, []],
  ['addresses in addresses', `${'a@b.ru/'.repeat(3 * COUNT)}"`, []],
  ['line breaks', `${`${'\n '.repeat(19)}x`.repeat(COUNT)}${'\n '.repeat(10 * COUNT)}`, []],
  ['endings that end no address', `a.ru/${'.'.repeat(20 * COUNT)}`, []],
])('a message of many %s costs no more than it holds', (_name, text, entities) => {
  formatForReading(text, [...entities]);
  const markup = applyFormatting(text, [...entities]);
  getAllUrlsFromTextAndEntities(text, [...entities]);
  linkify(escapeHtml(text));
  collectEntitiesFromHtml(markup);
  // Each entity opens at most one element in each piece that another cuts it into.
  expect(markup.length).toBeLessThan(100 * (text.length + entities.length));
});

test('blocks are cut from what is read', () => {
  const mentions = Array.from({ length: 100 }, (_, offset) => ({
    ...{ type: MENTION, offset, length: 1, userId: 'a', userName: 'x'.repeat(500) },
  }));
  const { children } = parseMarkup(formatForReading('x'.repeat(100), mentions));
  expect(Math.max(...[...children].map(({ textContent }) => textContent?.length ?? 0))).toBe(4000);
});

test.each(['FN:a', 'FN;ENCODING=QUOTED-PRINTABLE:a='])(
  'a card of nothing but folds after "%s" is read at once',
  (start) => {
    const { fullName, phones } = parseVcard(
      `VERSION:3.0\n${start}${'\n ='.repeat(20 * COUNT)}\n \nTEL:1${'\nTEL:2'.repeat(COUNT)}`,
    );
    expect([fullName.startsWith('a'), phones[0]?.number, phones.length]).toEqual([true, '1', 100]);
  },
);
