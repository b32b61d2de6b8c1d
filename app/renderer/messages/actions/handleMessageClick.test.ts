import { userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { MESSAGE_TYPE, MessageModel, MessageSearchStore } from '../../records/messages';
import { CARD, FORWARDED, idAt, messageAt, quoting, saying } from '../../records/messages/messages.fixture';
import { stageEachTest } from '../../testing';
import type { MessageView } from '..';
import { OWN, Rows } from '../messages.fixture';

const stage = stageEachTest();
const CONTACT = { type: MESSAGE_TYPE.CONTACT, message: CARD };
const PROFILE = APP_EVENTS.APP_USER_PROFILE_MODAL;

let rows: Rows;
beforeEach(() => {
  getSelection()?.removeAllRanges();
  rows = new Rows(stage.page);
  stage.onClose(() => rows.clear());
});

const show = (fields: object = {}, minute = 0) => rows.show(messageAt(minute, fields));
const click = ({ el }: MessageView, selector: string) => (el.querySelector(selector) as HTMLElement).click();
const mention = (user: object) => ({ entities: [{ type: 1, offset: 0, length: 5, ...user }] });

test.each<[string, object, unknown[][]]>([
  ['.js-message-sender', {}, [[PROFILE, 'ben']]],
  ['.js-message-sender', { user: { _id: 'ben', name: 'Gone', isDeleted: 1 } }, []],
  ['.js-forwarded-user', FORWARDED, [[PROFILE, 'vera']]],
  ['.text--highlight', mention({ userId: 'vera' }), [[PROFILE, 'vera']]],
  ['.text--highlight', mention({}), []],
  [
    '.message-replied-right__title',
    quoting(messageAt(-1)),
    [[MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId: idAt(-1), needToHighlight: true }]],
  ],
  ['.message__message-text', {}, []],
  ['.message-vcrad__name', CONTACT, []],
  ['.message__babble', { ...OWN, isFailed: true }, []],
  ['.message__babble', { ...OWN, _id: '_ 0', isSending: true }, []],
])('a click on %s of %j does its own thing and selects nothing', (selector, fields, events) => {
  const heard = vi.fn();
  eventBus.on('all', heard);
  click(show(fields), selector);
  expect([heard.mock.calls, rows.selection.length]).toEqual([events, 0]);
});

test('a hashtag opens the search in this chat if the server has one, and a card its details', async () => {
  const message = show({ ...saying('#plan'), entities: [{ type: 2, offset: 0, length: 5 }] });
  runServerVersion('1.10.3');
  click(message, '.js-hashtag');
  expect(MessageSearchStore.getState().isInitialized).toBe(false);

  runServerVersion('1.10.4');
  click(message, '.js-hashtag');
  expect(MessageSearchStore.getState()).toMatchObject({
    isInitialized: true,
    keyword: '#plan',
    searchData: { chatType: 3, roomId: '3-weekly', _id: 'weekly' },
  });

  click(show(CONTACT), '.js-show-contact-details');
  await expect.poll(() => document.querySelector('.popup--contact')?.textContent).toContain('Vera Lind');
});

test('once one is selected any click toggles, nothing moves, and the end of the selection clears every row', () => {
  const [text, card, reply] = [show(), show(CONTACT, 1), show(quoting(messageAt(-1)), 2)];
  const places = () => [...stage.page.querySelectorAll('.message__text')].map((each) => each.getBoundingClientRect());
  const before = places();
  const onJump = vi.fn();
  eventBus.on(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, onJump);

  text.el.click();
  click(card, '.js-show-contact-details');
  click(reply, '.js-message-replied');
  click(text, '.message__message-text');
  expect(rows.selection.models).toEqual([card.model, reply.model]);
  expect([...stage.page.querySelectorAll('.message--active')]).toEqual([card.el, reply.el]);
  expect([JSON.stringify(places()), onJump.mock.calls]).toEqual([JSON.stringify(before), []]);

  rows.selection.reset();
  expect(stage.page.querySelector('.message--active, .message__width-full')).toBeNull();
});

test('the 101st is refused, and a row built later knows that its copy is selected', () => {
  const copies = Array.from({ length: 100 }, (_, minute) => new MessageModel(messageAt(minute)));
  rows.selection.add(copies);
  const [selected, other] = [show(), show({}, 500)];
  expect(selected.el).toHaveClass('message--active');

  other.el.click();
  expect(other.el).not.toHaveClass('message--active');
  selected.el.click();
  expect(rows.selection.length).toBe(99);
});

test('marking text selects no message; the space bar on a bubble does', async () => {
  const { el } = show();
  getSelection()?.selectAllChildren(el);
  el.click();
  expect(rows.selection.length).toBe(0);

  getSelection()?.removeAllRanges();
  el.querySelector<HTMLElement>('.message__babble')?.focus();
  await userEvent.keyboard(' ');
  expect(rows.selection.length).toBe(1);
});
