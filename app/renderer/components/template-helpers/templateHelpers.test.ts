/*
 * Checks the helpers as templates meet them: looked up by name in the Handlebars registry and
 * called with a trailing options object, so they have to be registered before a test runs. Block
 * forms go through one sample template instead. Chat messages are parsed into an element, so that
 * links and visible text can be compared separately.
 */
import Handlebars from 'handlebars/runtime';
import { expect, test } from 'vitest';
import { ENDPOINT_CONFIG, setServerAddress } from '../../core/config';
import { stageEachTest } from '../../testing';
import logicSample from './logicSample.test.hbs';

stageEachTest();

/** Calls a helper as a template does, with the engine's options after the arguments. */
function call(name: string, args: unknown[], hash = {}, context = {}) {
  // The context becomes `this`. With neither `fn` nor `inverse` in the options, helpers treat the
  // call as inline.
  return Reflect.apply(Handlebars.helpers[name] as () => unknown, context, [...args, { hash }]);
}

function renderMessage(text: string, urls: string[] = []): HTMLElement {
  const message = document.createElement('p');
  // The addresses go in through the context's metadata, because the helper reads them from there
  // and not from an argument.
  message.innerHTML = call('formatChatMessage', [text], {}, { metadata: { urls } });
  return message;
}

/**
 * `getAttribute` gives the address as written, while the `href` property would give the browser's
 * normalised form.
 */
const linksOf = (message: Element) => [...message.querySelectorAll('a')].map((link) => link.getAttribute('href'));

test('blocks choose their branches', () => {
  const context = { one: 1, list: [1, 2] };
  // Whoever draws it with other helpers leaves it as it was.
  expect(Reflect.apply(logicSample, undefined, [context, { helpers: { view: () => 'other' } }])).toContain('other');
  expect(logicSample(context).trim().split('\n')).toEqual([
    'inner number',
    'loose strict',
    'unknown-operator either',
    'at-least true false',
    'included no-list',
    'not-both',
    '<option value="0">a</option><option value="1" selected="selected">b</option>',
    '<div data-view="x"></div>',
  ]);
  // The switch has taken its temporary key off again, so the context equals what it was before
  // both renders.
  expect(context).toEqual({ one: 1, list: [1, 2] });
});

// Each row holds the name, arguments, hash and result. 3725.9 is cut to 3725, which is 1 hour, 2
// minutes and 5 seconds. A `maxLength` of 7 keeps three characters on either side, and 2 keeps one
// in front and none behind.
test.each([
  ['durationHelper', [59], {}, '0:59'],
  ['durationHelper', ['3725.9'], {}, '1:2:05'],
  ['durationHelper', [3600], {}, '1:0:00'],
  ['truncMiddleWithEllipses', ['abcdef'], {}, 'ab...f'],
  ['truncMiddleWithEllipses', ['abcdefghij'], { maxLength: 7 }, 'abc...hij'],
  ['truncMiddleWithEllipses', ['abcdef'], { maxLength: 2 }, 'a...'],
  ['truncMiddleWithEllipses', ['abcd'], {}, 'abcd'],
  ['highlightSearch', ['one\ntwo', 'three'], {}, 'one\ntwo'],
  ['highlightSearch', ['one'], {}, 'one'],
  ['formatChatMessage', ['a  b\t<i>\r\nc'], {}, 'a&nbsp;&nbsp;b&nbsp;&nbsp;&nbsp;&nbsp;&lt;i&gt;<br>c'],
  ['formatChatMessage', [undefined], {}, ''],
  ['l10n', ['cancel'], {}, 'Cancel'],
  ['l10nPluralAndFormatting', [2, 'n-users-more', 2], {}, 'and 2 more users'],
  ['plural', [22], { one: 'chat', few: 'chats', many: 'chats' }, 'chats'],
  ['dateFormat', [new Date(2024, 2, 15)], {}, expect.stringMatching(/^Mar\.? 15th, 2024$/)],
  ['formatFullDate', [new Date(2024, 2, 15)], {}, expect.stringContaining('2024')],
  ['svg', ['no-such-icon'], { namespace: 'actions' }, null],
])('%s of %j %j', (name, args, hash, expected) => {
  expect(call(name, args, hash)).toEqual(expected);
});

// The first query differs from the text in case and has spaces around it. In the second row, "İ"
// grows when lower-cased, so a position found in a lower-cased copy would miss the hit in the
// original.
test.each([
  ['x<Ab>\nx', ' ab ', 'x&lt;<span class="text--search">Ab</span>&gt; x'],
  ['İİ a.c abc', 'A.C', 'İİ <span class="text--search">a.c</span> abc'],
])('a search hit in %j is marked, and the rest escaped', (text, query, markup) => {
  // `escapeExpression` would escape a plain string, so the span survives only because the helper
  // returns a markup object.
  expect(Handlebars.escapeExpression(call('highlightSearch', [text, query]))).toBe(markup);
});

test('addresses become links, also with "&" and when one lies inside another', () => {
  // The short address is a prefix of the long one and comes first in the list. Tried in that
  // order, it would link just the beginning of the long one.
  const [short, long] = ['https://a.example', 'https://a.example/?q=1&r="2"'];
  const text = `${long} or ${short}`;
  const message = renderMessage(text, [short, long]);
  expect([linksOf(message), message.textContent]).toEqual([[long, short], text]);
});

test('an address that would run code stays text', () => {
  const message = renderMessage('see javascript:alert(1)', ['javascript:alert(1)', '']);
  expect([linksOf(message), message.textContent]).toEqual([[], 'see javascript:alert(1)']);
});

test('server addresses follow a change of the server', () => {
  setServerAddress('https://next.example');
  // The kind `other` doesn't show up in its result, since a kind that isn't an avatar path is
  // replaced by a slash.
  expect([
    call('endpoint', [ENDPOINT_CONFIG.ROOM_AVATAR, 'a.png']),
    call('endpoint', ['other', 'a.png']),
    call('HostAPIHost', []),
    call('DesktopAPIHost', []),
  ]).toEqual([
    `https://next.example/api/v2${ENDPOINT_CONFIG.ROOM_AVATAR}a.png`,
    'https://next.example/api/v2/a.png',
    'https://next.example',
    'https://next.example',
  ]);
});

test('an icon of an unknown namespace fails the render', () => {
  // Unlike an unknown icon in a known namespace, which gives null in the table above.
  expect(() => call('svg', ['any'], { namespace: 'xyz' })).toThrow('Couldnt find icon namespace:xyz');
});
