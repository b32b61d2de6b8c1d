import Backbone from 'backbone';
import { expect, vi } from 'vitest';
import { leaveField } from '../../components/focus';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { ChatModel } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import type { ServerStage } from '../../testing';
import { DialogView } from '../DialogView';

export const until = <Value>(look: () => Value) => expect.poll(look, { interval: 20 });
export const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

export const part = (selector: string) => document.querySelector(`.dialog ${selector}`) as HTMLElement;
export const rowOf = (id: string) => document.getElementById(id) as HTMLElement;
export const drawnRows = () => [...document.querySelectorAll<HTMLElement>('.dialog-chat .message[id]')];
export const rowsSaying = (text: string) => drawnRows().filter((row) => row.textContent?.includes(text));

/** The rows beyond the view come in idle moments. */
export async function allDrawn(): Promise<void> {
  for (let count = -1; count !== drawnRows().length; ) {
    count = drawnRows().length;
    await nextFrame();
    await new Promise((resolve) => requestIdleCallback(resolve));
    await nextFrame();
  }
}

/** The row's edges, counted from the top of the view. */
export function edgesOf(row: Element) {
  const [box, view] = [row.getBoundingClientRect(), part('.dialog-chat').getBoundingClientRect()];
  return {
    top: box.top - view.top,
    bottom: box.bottom - view.top,
    offCentre: box.y + box.height / 2 - view.y - view.height / 2,
  };
}

export function isInSight(row: Element | null | undefined): boolean {
  return Boolean(row && edgesOf(row).bottom > 0 && edgesOf(row).top < part('.dialog-chat').clientHeight);
}

export function distanceToBottom(): number {
  const { scrollHeight, scrollTop, clientHeight } = part('.dialog-chat');
  return scrollHeight - clientHeight - scrollTop;
}

export async function scrollTo(top: number): Promise<void> {
  part('.dialog-chat').scrollTop = top;
  await nextFrame();
}

/** Anna, signed in and on the line, and what the tests do with her dialogs. */
export async function annaAtHerDesk(stage: ServerStage, version = '1.11.0') {
  const { server } = stage;
  const [{ id: anna }, { id: ben }] = server.accounts;
  await stage.signIn();
  runServerVersion(version);
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await until(() => socketIOManager.isLoginned).toBe(true);
  const frame = stage.page.appendChild(document.createElement('div'));
  frame.style.cssText = 'position: fixed; top: 0; left: 0; width: 700px; height: 560px';
  const selection = new Backbone.Collection<MessageModel>([], { comparator: 'created' });
  stage.onClose(() => vi.restoreAllMocks());

  async function fetchChat(roomID: string): Promise<ChatModel> {
    const chat = new ChatModel({ roomID });
    await chat.fetch();
    return chat.set({ isActive: true });
  }

  const show = (model: ChatModel) =>
    stage.show(new DialogView({ model, selectedMessagesCollection: selection }), frame);

  return {
    anna,
    ben,
    frame,
    selection,
    fetchChat,
    show,
    async open(roomID: string) {
      const chat = await fetchChat(roomID);
      // As a click on a chat does: the next keys are meant for it.
      leaveField();
      const dialog = show(chat);
      await until(() => drawnRows().length).toBeGreaterThan(0);
      await allDrawn();
      return { chat, dialog };
    },
    /** Each in a second of its own, since ids of one second are not newer than each other. */
    async benWrites(roomID: string, text: string, more?: object): Promise<string> {
      await server.knobs.advanceClock(1100);
      return (await server.knobs.write(ben, roomID, text, more))._id;
    },
    /** The ids of a whole chat, oldest first. */
    async idsOf(roomID: string): Promise<string[]> {
      const ids: string[] = [];
      for (let anchor = '0', isMore = true; isMore; anchor = ids[0] ?? '') {
        const page = await server.knobs.requestAs(anna, `GET /message/list/${roomID}/${anchor}/old`);
        const { messages } = page as { messages: { _id: string }[] };
        ids.unshift(...messages.map(({ _id }) => _id).reverse());
        isMore = messages.length > 0;
      }
      return ids;
    },
    /** The directions of the pages asked for so far. */
    async pagesAsked(): Promise<string[]> {
      const { requests } = await server.record();
      const pages = requests.filter(
        ({ path, method }) => method === 'GET' && /\/message\/list\/.*\/(old|new|around)$/.test(path),
      );
      return pages.map(({ path }) => path.split('/').at(-1) ?? '');
    },
    async sent(name: string): Promise<Record<string, unknown>[]> {
      const { events } = await server.record();
      const own = events.filter((event) => event.from === 'client' && event.name === name);
      return own.map(({ payload }) => payload as Record<string, unknown>);
    },
  };
}

export type Desk = Awaited<ReturnType<typeof annaAtHerDesk>>;
