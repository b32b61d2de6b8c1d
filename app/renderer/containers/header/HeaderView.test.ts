/*
 * Checks that the header's reading of the user's own record neither undoes a newer change nor
 * misses one made during an outage. Both tests steer the answers to `/user/detail` on the test
 * server.
 */
import { expect, test } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { stageWithServerEachTest } from '../../testing';
import { HeaderView } from '.';

const stage = stageWithServerEachTest();

test("a chat that is muted while the user's own record is on its way stays muted", async () => {
  const { knobs, accounts } = stage.server;
  const [anna, ben] = accounts;
  const path = `/user/detail/${anna.id}`;
  const { roomID } = await knobs.write(ben.id, anna.id, 'Hello');
  await stage.signIn();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  // The body is read now, before the mute, so the header's question will be answered with a record
  // that knows nothing of it.
  await knobs.answerWith({ path, body: { code: 1, data: await knobs.requestAs(anna.id, `GET ${path}`) } });
  // Held back, the outdated answer stays on its way while the chat is muted.
  await knobs.hold(path);
  stage.show(new HeaderView());
  await expect.poll(() => stage.server.requests(path)).toHaveLength(1);

  await knobs.requestAs(anna.id, `POST /history/${roomID}/notification`, { action: 'mute' });
  await expect.poll(() => loginUserManager.isChatMuted(ben.id)).toBe(true);
  // Silently: what an event tells meanwhile would stay.
  loginUserManager.getUser().set({ position: 'Not read yet' }, { silent: true });
  await knobs.release();
  // The placeholder position disappears once a server record has been applied. Without this wait
  // the last check could pass before the answer had a chance to do harm.
  await expect.poll(() => loginUserManager.getUserJSON().position).not.toBe('Not read yet');
  expect(loginUserManager.isChatMuted(ben.id)).toBe(true);
});

test('"do not disturb" that was set elsewhere in an outage shows after it, though the first answer is lost', async () => {
  const { knobs, accounts } = stage.server;
  const [anna] = accounts;
  const path = `/user/detail/${anna.id}`;
  await stage.signIn();
  stage.show(new HeaderView());
  await expect.poll(() => stage.server.requests(path)).toHaveLength(1);
  await knobs.requestAs(anna.id, 'POST /user/dnd', { state: 1 });
  // The question asked after the reconnection meets this 502, so the new state can arrive only if
  // the header's request is repeated.
  await knobs.answerWith({ path, status: 502 });
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await expect.poll(() => loginUserManager.getUserJSON().doNotDisturb).toBe(true);
});
