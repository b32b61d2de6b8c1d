/*
 * Puts the page into a group room on a local server, on top of `stageWithServerEachTest`. Before
 * each test the session is filled, the login event is raised, the socket is waited for and the
 * room's record is fetched, in this order. The returned object stays the same while its fields are
 * replaced, so read them inside a test.
 */
import { page } from '@vitest/browser/context';
import { afterEach, beforeEach, expect, vi } from 'vitest';
import { socketIOManager } from '../connection/socket';
import { APP_EVENTS, eventBus } from '../core/bus';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { ChatModel } from '../records/chats';
import { type ServerStage, stageWithServerEachTest } from './stageWithServerEachTest';

interface RoomStage extends ServerStage {
  /** "Weekly sync": Anna, its only admin, and the next eleven accounts. */
  chat: ChatModel;
  idOf(login: string): string;
  /** As Anna, from another device. */
  changeRoom(method: 'POST' | 'PUT', body: object): Promise<unknown>;
  /**
   * Oldest request data is not parsed here: each entry is the `body` that the server noted for
   * that path.
   */
  bodiesSentTo(path: string): Promise<unknown[]>;
}

export const button = (name: string) => page.getByRole('button', { name, exact: true });
export const menuItem = (name: string) => page.getByRole('menuitem', { name, exact: true });
/**
 * Tries again until the text is visible, so the result has to be awaited.
 */
export const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

/** Anna, signed in and connected, with a room's record that follows the server. */
export function roomStageEachTest(): RoomStage {
  const stage = stageWithServerEachTest() as RoomStage;
  // Looks at `stage.server` when called, as each test has another server. An unknown login gives
  // an empty string.
  stage.idOf = (login) => stage.server.accounts.find((account) => account.login === login)?.id ?? '';
  stage.changeRoom = (method, body) =>
    stage.server.knobs.requestAs(stage.idOf('anna'), `${method} /room/${stage.server.roomId}`, body);
  stage.bodiesSentTo = async (path) => (await stage.server.requests(path)).map(({ body }) => body);

  beforeEach(async () => {
    await page.viewport(1000, 700);
    // Needs the server that the hook of `stageWithServerEachTest` has put on the stage. Signing in
    // raises no `USER_LOGIN`, which is why it is triggered below.
    await stage.signIn();
    runServerVersion('1.11.0');
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    await expect.poll(() => socketIOManager.isLoginned).toBe(true);
    stage.chat = new ChatModel({ roomID: `3-${stage.server.roomId}` });
    await stage.chat.fetch();
  });
  afterEach(() => void vi.restoreAllMocks());
  return stage;
}
