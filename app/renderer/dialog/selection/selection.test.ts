import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { IpcDownloadEvent } from '../../../shared/channels/names';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { USER_TYPES } from '../../core/consts';
import { formatFullDate } from '../../core/helpers';
import { ChatModel } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { MessageModel } from '../../records/messages';
import { DOCUMENT, FORWARDED, messageAt, timeAt, withFile } from '../../records/messages/messages.fixture';
import { stageWithServerEachTest, watchReload } from '../../testing';
import { annaAtHerDesk, type Desk, drawnRows, part, scrollTo, until } from '../testing';
import { MessageToolsView } from './MessageToolsView';
import { selectionText } from './selectionText';

const stage = stageWithServerEachTest();
let desk: Desk;
beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
});

const message = (minute: number, fields: object = {}) => new MessageModel(messageAt(minute, fields), { parse: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });

function showTools(messages: object[], chatFields = {}, room = {}) {
  const chat = new ChatModel(groupEntry('weekly', chatFields, room));
  desk.selection.reset(messages.map((fields, minute) => message(minute, fields)));
  const tools = new MessageToolsView({ collection: desk.selection, chat, isReadOnly: chat.isReadOnlyChat() });
  return stage.show(tools, desk.frame);
}

function hooks(tools: MessageToolsView, selector: string): string {
  const names = [...tools.el.querySelectorAll(selector)].map(({ className }) => /js-(\S+)/.exec(className)?.[1]);
  return names.filter((name) => name !== 'cancel' && name !== 'view').join(' ');
}

test('the bar and its menu offer what the selection, the chat and the user allow', () => {
  const own = { userID: desk.anna };
  const file = withFile('application/pdf');
  const cases: [string, Parameters<typeof showTools>, string, string?][] = [
    ['an own text', [[own]], 'pin-message personal-chat reply forward copy edit delete'],
    ['a pinned one', [[{ pinnedForSelf: 1 }]], 'unpin-message personal-chat reply forward copy delete'],
    ['in a channel', [[own], { isReadOnly: 1 }], 'personal-chat forward copy'],
    ['files in a safe chat', [[file, file], {}, { safeChat: 1 }], 'download delete', 'delete'],
    ['a sticker', [[{ ...own, type: 5, message: '/sun.png' }]], 'personal-chat reply forward copy delete'],
    ['an unknown kind', [[own, { type: 99 }]], 'delete'],
    ['an own document', [[{ ...own, type: 7, nerloDocument: DOCUMENT }]], 'pin-message reply copy edit delete'],
    [
      'a saved copy',
      [[{ ...own, ...FORWARDED, forwardRoomID: '3-other' }], { chatType: 4 }],
      'go-to-message pin-message reply forward copy delete',
    ],
  ];
  for (const [name, given, bar, menu = bar.replace(/(un)?pin-message /, '')] of cases) {
    const tools = showTools(...given);
    expect([hooks(tools, '.message-tools__button'), hooks(tools, '.drop-menu__item')], name).toEqual([bar, menu]);
    tools.remove();
  }
  vi.spyOn(loginUserManager, 'getUserType').mockReturnValue(USER_TYPES.EXTERNAL);
  expect(hooks(showTools([{}]), '.message-tools__button')).toBe('reply forward copy delete');
});

test('the bar follows its chat, when that turns safe', () => {
  const tools = showTools([{}]);
  tools.options.chat.handleModelChange({ roomID: String(tools.options.chat.roomID), safeChat: 1 });
  expect(hooks(tools, '.message-tools__button')).toBe('pin-message reply delete');
});

test('the menu of a narrow dialog opens for a pointer that moves, and not for one that rests', () => {
  const tools = showTools([{}]);
  const point = (type: string) => tools.$('.js-view')[0]?.dispatchEvent(new MouseEvent(type, { bubbles: true }));
  const isOpen = () => tools.$('.js-view').attr('aria-expanded');
  point('mouseover');
  expect(isOpen()).toBe('false');
  point('mousemove');
  expect(isOpen()).toBe('true');
});

test('the files go to the host in one request, each with an address under the server', async () => {
  showTools([1, 2, 3].map((size) => withFile('application/pdf', {}, { size, name: `webdav/files/${size}` })));
  await button('Download 3 files').click();
  const url = `${stage.server.address}/api/v2/file/webdav/files/1`;
  const files = [{ url, name: 'Plan.bin', size: 1 }, expect.anything(), expect.anything()];
  expect(stage.host.sentOn(IpcDownloadEvent.downloadMultiple)).toEqual([[{ files, size: 6 }]]);
  expect(desk.selection.length).toBe(0);
});

describe('copying', () => {
  const header = (name: string, minute: number) => `Name of ${name}, [${formatFullDate(timeAt(minute), 'LLL')}]`;
  const line = '\nHello\n\n';

  test('names the sender and the time where they change', async () => {
    expect(await selectionText([message(0)])).toBe('\nHello');
    expect(await selectionText([0, 15, 31].map((minute) => message(minute)))).toBe(
      header('ben', 0) + line + line + header('ben', 31) + line,
    );
    expect(await selectionText([message(0), message(1, { userID: 'vera' })])).toBe(
      header('ben', 0) + line + header('vera', 1) + line,
    );
  });

  test.each([
    ['Copied', 1],
    ['Not copied', 0],
  ])('says "%s" for a moment, and then ends the selection', async (outcome, writes) => {
    showTools([{}]);
    const copy = vi.spyOn(document, 'execCommand');
    if (!writes) vi.spyOn(desk.selection.first(), 'getInfoForCopyMessage').mockRejectedValue(new Error('No text'));
    const shown: unknown[] = [];
    const note = () => shown.push(desk.frame.querySelector('[role="status"]')?.textContent, desk.selection.length);
    new MutationObserver(note).observe(desk.frame, { childList: true, subtree: true });
    window.focus();
    await button('Copy').click();
    await until(() => shown).toEqual([outcome, 1, undefined, 0]);
    expect(copy).toHaveBeenCalledTimes(writes);
  });
});

test('the toolbar takes the place of the composer, and Escape ends the selection before it closes the chat', async () => {
  await desk.open(await stage.server.knobs.addLongChat(5));
  const closeChat = vi.fn();
  appStateManager.addEscapedEvent('roomLayout');
  channel('app-channel').on('escape.roomLayout', closeChat);
  for (const row of drawnRows().slice(-3)) row.click();
  await expect.element(page.getByText('Selected 3 messages')).toBeVisible();
  expect(part('.dialog-keyboard').hidden).toBe(true);
  const reload = watchReload();
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();

  await userEvent.keyboard('{Escape}');
  await expect.poll(() => reload.mock.calls).toHaveLength(1);
  expect(part('.message--active')).toBeNull();
  expect(part('.message-tools-wrapper').hidden).toBe(true);
  expect(document.activeElement).toBe(part('.js-message-text'));
  expect(closeChat).not.toHaveBeenCalled();
});

test('the 101st message is refused, also in a row that is drawn later', async () => {
  await desk.open(await stage.server.knobs.addLongChat(200));
  desk.selection.add(Array.from({ length: 99 }, (_, minute) => message(minute)));
  const last = drawnRows().at(-1);
  last?.click();
  const [top] = drawnRows();
  await scrollTo(0);
  await until(() => drawnRows()[0]).not.toBe(top);
  drawnRows()[0]?.click();
  expect(desk.selection.length).toBe(100);
  expect(drawnRows().filter((row) => !row.matches('.message__blocked, .message--active'))).toEqual([]);

  desk.selection.shift();
  expect(part('.message__blocked')).toBeNull();
});

test('a forward out of a channel shows the hidden composer and the hint until it is cancelled', async () => {
  const roomID = `3-${stage.server.roomId}`;
  await desk.benWrites(roomID, 'News');
  const chat = await desk.fetchChat(roomID);
  const dialog = desk.show(chat.set({ isReadOnly: 1, room: { ...chat.get('room'), userStatus: 0 } }));
  const shown = () =>
    ['.dialog-keyboard', '.message-tools', '#forward-popup'].filter((name) => part(name).checkVisibility());
  await until(drawnRows).toHaveLength(1);
  await until(shown).toEqual([]);
  drawnRows()[0]?.click();
  expect(shown()).toEqual(['.message-tools']);

  channel('chats-channel').trigger(APP_EVENTS.MESSAGE_FORWARD_START, desk.selection.models);
  dialog.startForwardContent(false);
  expect(shown()).toEqual(['.dialog-keyboard', '#forward-popup']);
  expect(part('#forward-popup .popup__title').textContent).toBe('Forwarding');
  // Drawn again for other rights, the toolbar must not take the key from the forward.
  eventBus.trigger(APP_EVENTS.UPDATE_CHAT_VIEW, chat);
  await userEvent.keyboard('{Escape}');
  expect([shown(), desk.selection.length]).toEqual([[], 0]);
});
