import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { afterEach, beforeEach, expect, type Mock, vi } from 'vitest';
import { leaveField } from '../../components/focus';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { decryptText } from '../../core/cipher';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { ChatModel } from '../../records/chats';
import { MessageModel, type MessageRecord } from '../../records/messages';
import { type ServerStage, stageWithServerEachTest, visibleLines } from '../../testing';
import { DialogKeyboardView, roomDrafts } from '..';
import { rangeOf, select } from '../editor/caret';

export const chats = channel('chats-channel');
export const field = () => document.getElementById('message-box') as HTMLElement;
export const strip = () => visibleLines(document.querySelector('.js-mode-strip') as HTMLElement).join(' ');
export const canSend = () => document.querySelector('.svg-icon__send--active') !== null;
export const keys = (text: string) => userEvent.keyboard(text);
export const button = (name: string) => page.getByRole('button', { name, exact: true });
export const menuItem = (name: string) => page.getByRole('menuitem', { name, exact: true });
export const reply = (message: MessageModel) => eventBus.trigger(APP_EVENTS.REPLY_MESSAGE, message);
export const edit = (message: MessageModel) => eventBus.trigger(APP_EVENTS.EDIT_MESSAGE, message);

export function selectText(start: number, end: number): void {
  select(rangeOf(field(), { start, end }));
}

export function pasteText(text: string, markup = ''): void {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/html', markup);
  clipboardData.setData('text/plain', text);
  field().dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
}

export function startForward(...messages: MessageModel[]): string | undefined {
  const text = chats.request(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT);
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, new Backbone.Collection(messages));
  return text;
}

export function heard(source: object, name: string): Mock {
  const listener = vi.fn();
  (source as Backbone.Events).on(name, listener);
  return listener;
}

/** Whatever comes meanwhile has stood there for so long afterwards, however slow the machine is. */
export async function comesAgo(ms: number, come: () => unknown): Promise<void> {
  const now = performance.now.bind(performance);
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now() - ms);
  await come();
  clock.mockRestore();
}

export interface ComposerStage extends ServerStage {
  composer: DialogKeyboardView;
  /** Anna's chats: the group of twelve, in which the composer opens, and the one with Ben. */
  group: ChatModel;
  direct: ChatModel;
  saveMessages: Mock;
  /** Leaves the chat that is open, and opens this one. */
  open(chat?: ChatModel): void;
  /** A message in the group, Ben's unless said otherwise. */
  said(text: string, more?: object, author?: 'anna' | 'ben'): Promise<MessageModel>;
  /** What the page has given to the socket under this name. */
  // biome-ignore lint/suspicious/noExplicitAny: each test knows the payload of the event that it names
  emitted(name: string): any[];
  /** The same for messages, with their texts deciphered. */
  sent(): MessageRecord[];
  /** Until the server has answered all of that, and the page has heard it. */
  settle(): Promise<void>;
  passSeconds(seconds: number): void;
}

/** Anna's composer on a real line to a local server, which must not refuse anything that it is sent. */
export function composerEachTest(): ComposerStage {
  const stage = stageWithServerEachTest() as ComposerStage;
  let emit: Mock;
  let isOpen = false;

  async function fetchChat(roomID: string): Promise<ChatModel> {
    const chat = new ChatModel({ roomID });
    await chat.fetch();
    return chat;
  }

  stage.open = (chat = stage.group) => {
    // By the user's hand: after a composer that goes by itself, the next Enter counts as meant for that one.
    stage.page.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, composed: true }));
    if (isOpen) stage.composer.remove();
    isOpen = true;
    eventBus.trigger(APP_EVENTS.APP_CURRENT_CHAT, chat);
    // As a click on a chat does: the next keys are meant for it.
    leaveField();
    stage.composer = new DialogKeyboardView({ chat, sendMessageForPersonalChat: stage.saveMessages });
    Object.assign(stage.composer.el.style, { position: 'fixed', inset: 'auto 0 0' });
    stage.page.append(stage.composer.render().el);
    field().focus();
    getSelection()?.collapse(field(), field().childNodes.length);
  };
  stage.said = async (text, more = {}, author = 'ben') => {
    const { id } = stage.server.accounts[author === 'anna' ? 0 : 1];
    const record = await stage.server.knobs.write(id, stage.group.roomID ?? '', text, more);
    await stage.settle();
    return new MessageModel(record as MessageRecord);
  };
  stage.emitted = (name) => emit.mock.calls.filter(([event]) => event === name).map(([, payload]) => payload);
  stage.sent = () => stage.emitted('sendMessage').map((sent) => ({ ...sent, message: decryptText(sent.message) }));
  stage.settle = async () => {
    const arrived = async () => (await stage.server.record()).events.filter(({ from }) => from === 'client').length;
    await expect.poll(arrived).toBeGreaterThan(emit.mock.calls.length);
    const isHeard = new Promise((resolve) => channel('socket-channel').once(APP_EVENTS.IN_CALL_STATUS, resolve));
    await stage.server.knobs.emitTo(stage.server.accounts[0].id, 'incallstatus', { userId: 'nobody' });
    await isHeard;
  };
  stage.passSeconds = (seconds) => void vi.advanceTimersByTime(seconds * 1000);

  beforeEach(async () => {
    const [anna, ben] = stage.server.accounts;
    const { roomID } = await stage.server.knobs.write(ben.id, anna.id, 'Hello');
    await stage.signIn();
    runServerVersion('1.11.0');
    emit = vi.spyOn(socketIOManager, 'emit') as Mock;
    socketIOManager.connect();
    [stage.group, stage.direct] = await Promise.all([fetchChat(`3-${stage.server.roomId}`), fetchChat(roomID)]);
    await expect.poll(() => socketIOManager.isLoginned).toBe(true);
    stage.saveMessages = vi.fn();
    stage.onClose(roomDrafts.start());
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    // Short waits pass by themselves; the long ones only by `passSeconds`, however slow the machine is.
    const fake = window.setTimeout;
    vi.spyOn(window, 'setTimeout').mockImplementation(((run: () => void, delayMs = 0) => {
      if (delayMs === 0) requestAnimationFrame(() => vi.isFakeTimers() && vi.advanceTimersByTime(0));
      return fake(run, delayMs);
    }) as typeof fake);
    stage.open();
  });

  afterEach(async () => {
    stage.composer.remove();
    isOpen = false;
    vi.restoreAllMocks();
    vi.useRealTimers();
    expect((await stage.server.record()).events.filter(({ name }) => name === 'socketerror')).toEqual([]);
  });
  return stage;
}
