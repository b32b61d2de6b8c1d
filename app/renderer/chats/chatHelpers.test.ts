/*
 * Checks the shared chat actions against a test server: which failures raise an alert, where a
 * chat is taken from, and when a document's folder is opened. Alerts are collected by title in
 * `alerts`, which is emptied before each test.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { APP_EVENTS, channel } from '../core/bus';
import { ChatModel } from '../records/chats';
import { hearDialogs, stageWithServerEachTest } from '../testing';
import { chatHelpers } from '.';

const stage = stageWithServerEachTest();
let alerts: string[];

beforeEach(async () => {
  await stage.signIn();
  alerts = [];
  hearDialogs(({ title = '' }) => alerts.push(title));
});

test('a failure shows its own text or the general one, and a dead token shows nothing', () => {
  // Six codes go in and three alerts come out, in the order raised; the other three codes show
  // nothing.
  for (const code of [401, 4100053, 4100001, 4100039, 4999999, 500]) chatHelpers.handleAPIErrors(code);
  expect(alerts).toEqual(['The link has expired', 'Something went wrong', 'Something went wrong']);
});

test('a chat comes from the list when that holds it, else from the server', async () => {
  const listed = new ChatModel();
  const [success, error] = [vi.fn(), vi.fn()];
  // The reply is itself a function from a room id to a model or null, so a lookup takes two steps.
  channel('chats-channel').reply(
    APP_EVENTS.IS_CHAT_DOWNLOADED,
    () => (id: string) => (id === 'listed' ? listed : null),
  );
  onTestFinished(() => channel('chats-channel').stopReplying(APP_EVENTS.IS_CHAT_DOWNLOADED));
  await stage.server.knobs.answerWith({ path: '/chat/broken', status: 500 });

  // One id is in the list, one is known to the server and one is refused: two successes and one
  // error.
  for (const roomID of ['listed', `3-${stage.server.roomId}`, 'broken'])
    chatHelpers.getChatModelById({ roomID, success, error });

  await expect.poll(() => [success.mock.calls.length, error.mock.calls.length]).toEqual([2, 1]);
  const [fromList, [fetched, chat] = []] = success.mock.calls;
  // A chat from the list comes with null in the first place; a fetched one fills both places with
  // the same model.
  expect(fromList).toEqual([null, listed]);
  expect([fetched === chat, chat.get('chatType')]).toEqual([true, 3]);
});

// The second row shows that a good status is not enough: the address must also be one that may be
// opened.
test.each([
  [200, 'https://cloud.example/folder', ['https://cloud.example/folder'], []],
  [200, 'javascript:alert(1)', [], ['The document could not be opened']],
  [403, '', [], ['The document could not be opened']],
])("a document's folder answered with %i %s", async (status, url, opened, shown) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => open.mockRestore());
  await stage.server.knobs.answerWith({ path: '/view/location/url', status, body: { code: 1, data: { url } } });

  chatHelpers.openDocumentInOmbra('a&b');

  await expect.poll(() => [open.mock.calls.map(([address]) => address), alerts]).toEqual([opened, shown]);
  // The `&` has to arrive encoded, or it would end the `id` parameter after `a`.
  expect((await stage.server.requests('/view/location/url'))[0]?.search).toContain('id=a%26b');
});
