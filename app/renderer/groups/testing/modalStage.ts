/*
 * Prepares tests of the group settings modal in a browser page with a test server behind it. The
 * small helpers find and press controls by their accessible names. `modalStageEachTest` registers
 * its own `beforeEach`, so it has to be called while tests are being collected, not inside one.
 * Its `edit` reads the room from the server, wraps it in a chat and opens the modal on that; what
 * is opened or replaced here is undone through `stage.onClose`.
 */
import { page } from '@vitest/browser/context';
import { beforeEach, expect, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { router } from '../../core/navigation';
import { ChatModel } from '../../records/chats';
import type { RoomRecord } from '../../records/rooms';
import { stageWithServerEachTest } from '../../testing';
import { GroupSettingsModalView } from '../modal/GroupSettingsModalView';
import { editableRoomOf, type GroupModalOptions } from '../modal/modalOptions';

export const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
export const field = (name: string) => page.getByRole('textbox', { name, exact: true });
export const toggle = (name: string) => page.getByRole('switch', { name, exact: true });
/**
 * Retries until the text is visible, so the result must be awaited.
 */
export const sees = (text: string | RegExp) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
export const isClosed = () => expect.poll(() => document.querySelector('.group-modal')).toBeNull();

export async function press(...names: (string | RegExp)[]): Promise<void> {
  // One click at a time, as a button may appear only after the one before it was pressed.
  for (const name of names) await button(name).click();
}

/** Anna is signed in on a server with telephony, and administers "Weekly sync". */
export function modalStageEachTest() {
  const stage = stageWithServerEachTest();
  // Sends a request as the first account, past the page's own client. The cast is a promise to the
  // compiler only; nothing checks the answer's shape.
  const asAnna = (address: string, body?: object) =>
    stage.server.knobs.requestAs(stage.server.accounts[0].id, address, body) as Promise<{ room: RoomRecord }>;

  beforeEach(async () => {
    await page.viewport(800, 650);
    // Telephony is set on the server before sign-in, and in the app's own state after it.
    await stage.server.knobs.setFeature('telephony', true);
    await stage.signIn();
    runServerVersion('1.11.0');
    appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
    vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage: 'chats' });
    stage.onClose(() => vi.restoreAllMocks());
    // Takes an invitation along.
    stage.onClose(() => loginUserManager.clear());
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    // Holds the test back until the server knows the user of the latest connection.
    await expect.poll(async () => (await stage.server.record()).connections.at(-1)?.userId).toBeDefined();
  });

  function open(options: GroupModalOptions): GroupSettingsModalView {
    const modal = new GroupSettingsModalView(options).open();
    // Removes the modal even when the test ends with it open.
    stage.onClose(() => modal.remove());
    return modal;
  }

  // Asks the server afresh each time, so a test can see what was really saved.
  const readRoom = async (id = stage.server.roomId) => (await asAnna(`GET /room/${id}`)).room;

  async function loadChat(): Promise<ChatModel> {
    const chatId = stage.server.roomId;
    const chat = new ChatModel({ chatType: 3, chatId, roomID: `3-${chatId}`, room: { ...(await readRoom()) } });
    stage.onClose(() => chat.release());
    return chat;
  }

  return {
    stage,
    asAnna,
    open,
    readRoom,
    loadChat,
    async edit(options: Partial<GroupModalOptions> = {}) {
      // The passed options are spread last and so can replace any of the defaults, the model
      // included.
      const model = editableRoomOf(await loadChat());
      return open({ isCreate: false, model, excludeRoomIds: [String(model.roomID)], ...options });
    },
    /** What the page has asked the server to change about rooms. */
    async writes() {
      // Keeps POST and PUT requests with "/room" in their path, in recorded order, so the reads
      // made by `readRoom` don't show up. A PUT to a path ending in "/avatar" is listed as "PUT
      // avatar".
      const { requests } = await stage.server.record();
      return requests
        .filter(({ method, path }) => ['POST', 'PUT'].includes(method) && path.includes('/room'))
        .map(({ method, path, body }) => [method + (path.endsWith('/avatar') ? ' avatar' : ''), body]);
    },
  };
}
