import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { SubviewStore } from '../../components/islands';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { CHAT_TYPES } from '../../core/consts';
import type { LinkPreviewAnswer } from '../../core/helpers';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { injector } from '../../core/injector';
import { MESSAGE_DIRECTION, MESSAGE_TYPE } from '../../records/messages';
import {
  CARD,
  DOCUMENT,
  FORWARDED,
  messageAt,
  person,
  quoting,
  ROOM,
  saying,
  serviceAt,
  withFile,
} from '../../records/messages/messages.fixture';
import { hearDialogs, recordCalls, stageEachTest, visibleLines, watchListeners } from '../../testing';
import { repliedTextTemplate } from '..';
import { chatWith, OWN, Rows } from '../messages.fixture';

const stage = stageEachTest();
const PLACE = { type: MESSAGE_TYPE.LOCATION, location: { lat: 59.3, lng: 18.1 }, ...saying('The café') };
const CONTACT = { type: MESSAGE_TYPE.CONTACT, message: CARD };
const STICKER = { type: MESSAGE_TYPE.STICKER, message: '/sun.png' };
const TABLE = { type: MESSAGE_TYPE.NERLODOCUMENT, nerloDocument: DOCUMENT, message: '' };
const LIKE = { id: 'like', type: 'emoji', emoji: '👍', count: 2, myReaction: false };
const HOSTILE = '<img src=x onerror=alert(1)>';

let rows: Rows;
beforeEach(() => {
  runServerVersion('1.11.0');
  rows = new Rows(stage.page);
  stage.onClose(() => rows.clear());
});

const show = (fields: object = {}) => rows.show(messageAt(0, fields));
const textOf = (element: Element | null | undefined) => element?.textContent?.replace(/\s+/g, ' ').trim();

function provide(key: string, service: object): void {
  const { has, get } = injector;
  vi.spyOn(injector, 'has').mockImplementation((asked) => asked === key || has.call(injector, asked));
  vi.spyOn(injector, 'get').mockImplementation(
    (asked) => (asked === key ? service : get.call(injector, asked)) as never,
  );
  onTestFinished(() => void vi.restoreAllMocks());
}

test.each<[string, object, string, string]>([
  ['a text', saying('At ten'), 'message--text', 'At ten'],
  ['a file', withFile('application/pdf'), 'message--file-file', 'Plan.bin'],
  [
    'a picture with words',
    { ...withFile('image/png'), ...saying('Look') },
    'message--file-image message--text',
    'Look',
  ],
  ['a clip in reply', { ...withFile('audio/mpeg'), ...quoting(messageAt(-1)) }, 'message--replied-audio', 'Plan.bin'],
  ['a place', PLACE, 'message--location', 'The café'],
  ['a card', CONTACT, 'message--contact', 'Vera Lind +7 (916) 123-45-67'],
  ['a document', { ...TABLE, ...saying('Figures') }, 'message--nerlodocument', 'Budget Figures'],
  ['an unknown kind', { type: 99 }, 'message--not-supported', 'not supported in your version'],
  ['a record without its author', { user: undefined }, 'message--not-valid', 'Failed to load message'],
  ['entities that are none', { entities: [null] }, 'message--text', 'Hello'],
  ['entities outside the text', { entities: [{ type: 8, offset: 3, length: 900 }] }, 'message--text', 'Hello'],
])('shows %s', (_name, fields, classes, text) => {
  const { el } = show(fields);
  expect(el.querySelector('.message__babble')).toHaveClass(classes);
  expect(textOf(el.querySelector('.message-forward__item'))).toContain(text);
});

test('a long text is laid out in parts, which nobody sees: it is copied to the letter, and its links are whole', () => {
  const text = ['мир '.repeat(3000), `https://a.org/${'x'.repeat(1500)}`, '漢'.repeat(9000), 'The end'].join('\n');
  const words = show(saying(text)).el.querySelector('.message__message-text') as Element;
  getSelection()?.selectAllChildren(words);
  expect(String(getSelection())).toBe(text);
  expect([...words.querySelectorAll('a')].map(({ textContent }) => textContent?.length)).toEqual([1514]);
  expect(words.children.length).toBeGreaterThan(4);
});

test('of many line breaks in a row 20 are drawn, and a copy has them all', async () => {
  const text = `a${'\n'.repeat(19)} ${'\n \n'.repeat(5000)}b`;
  const { el, model } = show(saying(text));
  expect(el.querySelector('.message__message-text')?.textContent).toBe(`a${'\n'.repeat(19)} \n b`);
  expect(await model.getInfoForCopyMessage()).toContain(text);
});

test.each<[string, object, string]>([
  ['a text, deciphered', quoting(messageAt(-1, saying('At ten?'))), 'Name of ben At ten?'],
  ['a file', quoting(messageAt(-1, withFile('application/pdf'))), 'Name of ben Plan.bin'],
  ['a place', quoting(messageAt(-1, PLACE)), 'Name of ben Location'],
  ['a card', quoting(messageAt(-1, CONTACT)), 'Name of ben Vera Lind'],
  ['a sticker', quoting(messageAt(-1, STICKER)), 'Name of ben Sticker'],
  ['a document', quoting(messageAt(-1, TABLE)), 'Name of ben Budget'],
  ['an event', quoting(serviceAt(-1)), 'Name of ben left the group'],
  ['a deleted message', { senderType: 3, repliedMessageId: null }, 'Deleted message'],
  ['a broken record', quoting(messageAt(-1, { user: undefined })), 'Failed to load message'],
])('quotes %s', (_name, fields, text) => {
  const quote = show(fields).el.querySelector('.message-replied') as HTMLElement;
  expect(visibleLines(quote).join(' ')).toBe(text);
});

test.each<[string, object]>([
  ['text', saying(HOSTILE)],
  ['name', { user: { ...person('ben'), name: HOSTILE } }],
  ['first author', { ...FORWARDED, forwardFromUser: { name: HOSTILE } }],
  ['file name', withFile('application/pdf', {}, { originalName: HOSTILE })],
  ['mention', { entities: [{ type: 1, offset: 0, length: 5, userId: '">', userName: HOSTILE }] }],
  ['card', { ...CONTACT, message: `BEGIN:VCARD\nFN:${HOSTILE}\nEND:VCARD` }],
  ['document', { ...TABLE, nerloDocument: { name: HOSTILE }, ...saying(HOSTILE) }],
  ['quote', quoting(messageAt(-1, saying(HOSTILE)))],
])('markup in a %s shows as text', (_name, fields) => {
  const { el } = show(fields);
  expect(el.querySelector('img')).toBeNull();
  expect(el.textContent).toContain(HOSTILE);
});

test("the composer's plain quote is escaped, and no address leads to a script or off the server", () => {
  expect(repliedTextTemplate({ repliedMessage: HOSTILE })).not.toContain('<img');
  expect(show({ entities: [{ type: 12, offset: 0, length: 5, url: 'javascript:alert(1)' }] }).$('a')).toHaveLength(0);
  const picture = show({ ...STICKER, message: '@evil.example/x' }).el.querySelector('img');
  expect(new URL(picture?.src ?? '').hostname).toBe('127.0.0.1');
});

test('a sticker that cannot be loaded gives way to a picture that can', async () => {
  const picture = show(STICKER).el.querySelector('img');
  await expect.poll(() => picture?.naturalWidth).toBeGreaterThan(0);
});

test('long words wrap, right-to-left text runs so, and the time shares a short last line', () => {
  const bubble = (text: string) => show(saying(text)).el.querySelector('.message__babble') as HTMLElement;
  const long = bubble('w'.repeat(16_000));
  expect(long.scrollWidth).toBeLessThanOrEqual(Math.min(560, Math.ceil(stage.page.clientWidth * 0.7)));
  expect(getComputedStyle(bubble('1. שלום').querySelector('.message__text') as Element).direction).toBe('rtl');
  expect(bubble('Yes').querySelector('.message__text')?.clientHeight).toBe(20);
});

test.each<[string, object, string[]]>([
  ['another’s', { seenByCount: 1 }, []],
  ['a waiting', { ...OWN, isSending: true }, ['Sending']],
  ['an uploading', { ...OWN, ...withFile('text/plain'), isFileUploading: true }, ['Sending']],
  ['a failed', { ...OWN, isSending: true, isFailed: true }, ['Not sent. Send again']],
  ['a delivered', OWN, ['Sent']],
  ['a read and pinned', { ...OWN, seenByCount: 2, pinnedForSelf: 1 }, ['Pinned', 'Read']],
])('the marks of %s message', (_name, fields, marks) => {
  const icons = show(fields).el.querySelectorAll('.message__footer-status-icon');
  expect([...icons].map(({ ariaLabel }) => ariaLabel)).toEqual(marks);
});

test('a read mark, a pin and a reaction redraw only the footer; an edit redraws the text', async () => {
  const { el, model } = show(OWN);
  const text = el.querySelector('.message__message-text');
  const onPinned = vi.fn();
  const readsAll = vi.spyOn(model, 'toJSON');
  eventBus.on(APP_EVENTS.MESSAGE_PIN_OBSERVE, onPinned);
  const tell = (event: string, fields: object) =>
    raise(channel('socket-channel'), event, { roomId: ROOM, chatId: ROOM, messageId: model.id, ...fields });

  eventBus.trigger(APP_EVENTS.READ_MESSAGES, { roomID: ROOM, maxMessageId: model.id });
  tell(APP_EVENTS.MESSAGES_PINNED, { pinnedForAll: 1 });
  tell(APP_EVENTS.REACTIONS_CHANGED, { reactions: [LIKE] });
  await expect.poll(() => textOf(el.querySelector('.message__footer .message__reaction'))).toBe('👍2');
  expect(el.querySelector('.svg-icon__read-msg')).not.toBeNull();
  expect([el.dataset.pinned, onPinned.mock.calls]).toEqual(['true', [[model.id]]]);
  expect([text?.isConnected, readsAll.mock.calls]).toEqual([true, []]);

  el.classList.add('message-highlight');
  eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, { _id: model.id, ...saying('Goodbye'), lastUpdated: 1 });
  await expect.poll(() => textOf(el.querySelector('.message__text'))).toMatch(/^Goodbye👍2changed/);
  expect(el).toHaveClass('message-highlight');
});

test('what somebody has marked stays marked, whatever else in the bubble changes', () => {
  const previews: ((answer: LinkPreviewAnswer) => void)[] = [];
  provide('link.preview.source', { getData: (_address: string, answer: never) => previews.push(answer) });
  const quoted = messageAt(-1, { userID: 'vera', user: person('vera') });
  const { el, model } = show({ ...saying('See example.com at ten'), ...quoting(quoted) });
  const words = el.querySelector('.message__message-text')?.lastChild as Text;
  const rename = (_id: string, name: string) =>
    raise(channel('socket-channel'), APP_EVENTS.USER_DATA_CHANGE, { _id, user: { name, color: '123456' } });

  getSelection()?.setBaseAndExtent(words, 4, words, 7);
  for (const [change, sight] of [
    [() => rename('ben', 'Benjamin'), 'Benjamin'],
    [() => rename('vera', 'Vera N.'), 'Vera N.'],
    [() => previews[0]?.({ success: true, ogTitle: 'An example' }), 'An example'],
    [() => eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, { _id: quoted._id, ...saying('Where?') }), 'Where?'],
    [() => eventBus.trigger(APP_EVENTS.UPDATE_MESSAGE, { _id: model.id, repliedMessageId: null }), 'Deleted message'],
    [() => model.set({ direction: MESSAGE_DIRECTION.OUTGOING, isFailed: true, lastUpdated: 1 }), 'changed'],
  ] as const) {
    expect(el.textContent).not.toContain(sight);
    change();
    expect([el.textContent, String(getSelection())]).toEqual([expect.stringContaining(sight), 'ten']);
  }
});

test('a picture that is on its way is not asked for again, and a file that has come shows no progress', () => {
  const { el, model } = show({ ...OWN, ...withFile('image/png'), ...saying('Look') });
  const picture = el.querySelector('.media-photos__img');
  model.set({ seenByCount: 1 });
  model.set({ ...saying('Look at this'), user: { ...person('anna'), name: 'Anne' } });
  expect(el.querySelector('.media-photos__img')).toBe(picture);
  expect(textOf(el.querySelector('.message__message-text'))).toBe('Look at this');

  const isCancelShown = () => el.querySelector('.js-upload-cancel:not([hidden])') !== null;
  model.set({ isFileUploading: true });
  expect(isCancelShown()).toBe(true);
  model.set({ isFileUploading: false });
  expect(isCancelShown()).toBe(false);
});

test('a map with words stays inside its bubble in a narrow chat', () => {
  const { el } = show(PLACE);
  el.style.width = '400px';
  const edges = (selector: string) => el.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect();
  const [map, bubble] = [edges('.message-location'), edges('.message__babble')];
  expect(map.width).toBeGreaterThan(200);
  expect([map.left - bubble.left, bubble.right - map.right]).toEqual([4, 4]);
});

const TALL_WITH_WORDS = {
  ...withFile('image/png', { thumb: { name: 'a', frame: { width: 400, height: 3000 } } }),
  ...saying('Here is what I see when I open the settings'),
};

test('words beside a tall picture have room', () => {
  const { el } = show(TALL_WITH_WORDS);
  expect(el.querySelector('.message__babble')?.clientWidth).toBeGreaterThanOrEqual(240);
});

test.each([
  ['Is it paid?', 'left'],
  ['האם זה שולם?', 'right'],
] as const)("words cut nothing off from the picture of a phone's screen, where they begin: %s", (words, side) => {
  const picture = withFile('image/png', { thumb: { name: 'a', frame: { width: 130, height: 256 } } });
  const { el } = show({ ...picture, ...saying(words) });
  const edges = (selector: string) => el.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect();
  const [frame, bubble] = [edges('.media-frame'), edges('.message__babble')];
  expect(frame.height / frame.width).toBeCloseTo(256 / 130, 1);
  expect(Math.abs(frame[side] - bubble[side])).toBe(4);
});

test('in a narrow chat, the way back to the source of a tall picture with words stays within the row', () => {
  rows = new Rows(stage.page, chatWith({ chatType: CHAT_TYPES.PERSONAL }));
  const { el } = show({ ...OWN, ...FORWARDED, ...TALL_WITH_WORDS, forwardRoomID: '3-other' });
  el.style.width = '260px';
  const [row, button] = [el, el.querySelector('.js-go-to-chat')].map((each) => each?.getBoundingClientRect().right);
  expect(button).toBe(row);
});

test("the corners follow the height; on the author's side only where a run begins", async () => {
  const run = rows.show(messageAt(0), messageAt(1)).el.parentElement as HTMLElement;
  const [bubble, next] = run.querySelectorAll<HTMLElement>('.message__babble') as unknown as [HTMLElement, HTMLElement];
  for (const [height, radius] of Object.entries({ 40: 18, 41: 24, 52: 22, 51: 24, 69: 22, 70: 24 })) {
    for (const { style } of [bubble, next]) style.height = `${height}px`;
    await expect.poll(() => getComputedStyle(bubble).borderRadius).toBe(`${radius}px ${radius}px ${radius}px 4px`);
    expect(getComputedStyle(next).borderRadius).toBe(`4px ${radius}px ${radius}px 4px`);
  }
});

test('a saved copy stands on the incoming side, with the way back to its source', () => {
  rows = new Rows(stage.page, chatWith({ chatType: CHAT_TYPES.PERSONAL }));
  const { el } = show({ ...OWN, ...FORWARDED, forwardRoomID: '3-other' });
  expect(el).toHaveClass('message--incoming message--forward-from-chat');
  expect(el.querySelector('.js-go-to-chat')).toBeVisible();
});

test('a preview is looked up once for a set of links, and a late one for links that are gone is dropped', () => {
  const asked: ((answer: LinkPreviewAnswer) => void)[] = [];
  provide('link.preview.source', { getData: (_address: string, answer: never) => asked.push(answer) });
  const { el, model } = show(saying('See example.com'));
  const title = () => textOf(el.querySelector('.message-link-preview'));

  asked[0]?.({ success: true, ogTitle: HOSTILE });
  model.set(saying('Do see example.com'));
  expect([asked.length, title()]).toEqual([1, HOSTILE]);

  model.set(saying('See example.org'));
  model.set(saying('Never mind'));
  asked[1]?.({ success: true, ogTitle: 'Too late' });
  expect([asked.length, title()]).toEqual([2, undefined]);
});

test("a card's call button follows the calls and the telephony", () => {
  const calls = recordCalls(stage);
  const { el } = show(CONTACT);
  el.querySelector<HTMLElement>('.js-phone-call')?.click();
  expect(calls.asked).toMatchObject([{ targetID: '79161234567', isExternal: true }]);
  expect(show({ ...CONTACT, message: CARD.replace('7916', '916') }).$('.js-phone-call')).toHaveLength(0);

  calls.end();
  appStateManager.setTelephony({ name: 'telephony', enabled: 0 });
  const { $el } = show(CONTACT);
  expect([$el.find('.js-phone-call').length, $el.find('.message-vcrad__item--person').length]).toEqual([0, 1]);
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });

  calls.ring('3-team');
  expect(el.querySelector('.js-phone-call')).toBeNull();
  expect(el.querySelector('.audio-call-button--disabled')).not.toBeNull();
});

test('a row starts no timer and no subscription on the bus, and a deletion takes it away whole without asking', () => {
  // The first attachment makes the subscriptions that all of them share.
  rows.show(messageAt(2, withFile('image/png'))).$el.detach();
  const leftListeners = watchListeners();
  const starts = [vi.spyOn(window, 'setInterval'), vi.spyOn(window, 'setTimeout'), vi.spyOn(eventBus, 'on')];
  onTestFinished(() => void vi.restoreAllMocks());
  const onQuestion = vi.fn();
  hearDialogs(onQuestion);
  const islands = () => SubviewStore.getState().subviews.size;

  const plain = show(quoting(messageAt(-1)));
  expect(islands()).toBe(0);
  const liked = rows.show(messageAt(1, { ...withFile('image/png'), reactions: [LIKE] }));
  expect([islands(), starts.flatMap((spy): unknown[] => spy.mock.calls)]).toEqual([1, []]);

  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { _id: plain.model.id });
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: liked.model.id });
  expect([stage.page.querySelector('.message'), islands(), leftListeners()]).toEqual([null, 0, []]);
  expect(onQuestion).not.toHaveBeenCalled();
  rows.clear();
  expect(Reflect.get(rows.selection, '_events')).toEqual({});
});
