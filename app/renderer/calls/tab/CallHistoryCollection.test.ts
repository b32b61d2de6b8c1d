/*
 * Checks how the list of calls recovers from lost answers, a pause and a call that ends
 * unannounced. Each test builds its own collection on a staged server, has it released when the
 * stage closes, and queues the answers before the step that reads them. Polling waits for requests
 * that the collection sends by itself.
 */
import { expect, test } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import { answerOf } from '../../records/chats/chats.fixture';
import { recordCalls, stageWithServerEachTest } from '../../testing';
import { callIn, manyCalls } from '../testing/sampleCalls';
import { CallHistoryCollection } from './CallHistoryCollection';

const stage = stageWithServerEachTest();

test('a list without calls that an outage took is complete after the next login', async () => {
  await stage.signIn();
  const calls = new CallHistoryCollection();
  stage.onClose(() => calls.release());
  await stage.server.knobs.answerWith({ path: '/user/callHistory/1', status: 502 });
  await new Promise((resolve) => calls.fetch({ complete: resolve }));
  expect(calls.hasMissingPage).toBe(true);

  // No fetch is called from here on: the event alone has to make the list read its missing page.
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_BEGINS_TO_HEAR);

  await expect.poll(() => [calls.hasMissingPage, calls.isFetching]).toEqual([false, false]);
});

test.each([
  ['', 5],
  [', also when a page was on its way', 4],
])('a paused list keeps the first of its chats, and pages on without a gap%s', async (_case, pagesRead) => {
  // 90 calls in pages of 20 make four full pages and one of 10; the sixth is empty.
  const [count, pageLength] = [90, 20];
  await stage.signIn();
  for (let page = 1; page <= 6; page++) {
    const entries = manyCalls(count).slice((page - 1) * pageLength, page * pageLength);
    // Answered repeatedly, since pages dropped by the pause are read again.
    await stage.server.knobs.answerWith({ path: `/user/callHistory/${page}`, body: answerOf(entries), times: 9 });
  }
  const calls = new CallHistoryCollection();
  stage.onClose(() => calls.release());
  await calls.fetch();
  async function readPages(most = Number.POSITIVE_INFINITY): Promise<void> {
    for (let page = calls.page; page < most && !calls.isReachedToEnd; page++) {
      calls.fetchNextPageCalls();
      await expect.poll(() => calls.isFetching).toBe(false);
    }
  }
  await readPages(pagesRead);
  const shown = calls.order.slice(0, count);
  // With pagesRead 4, 80 chats are loaded and the fifth page is on its way when the pause comes;
  // with 5 the list is already complete.
  calls.fetchNextPageCalls();
  calls.pause();
  // Of the chats shown, the first 60 stay, in their order.
  expect(calls.order.slice(0, count)).toEqual(shown.slice(0, 60));

  calls.resume();
  await readPages();
  // Both lengths at 90 show that no chat is missing or doubled after the pages were read again.
  expect([calls.length, calls.order.length]).toEqual([count, count]);
});

test('a call whose history nobody announces leaves its row to the last one, though the first answer is lost', async () => {
  await stage.signIn();
  const running = recordCalls(stage);
  const calls = new CallHistoryCollection();
  stage.onClose(() => calls.release());
  calls.set(answerOf([callIn('team')]) as never, { parse: true });
  const [chat] = calls.models;
  const roomID = String(chat?.roomID);
  const call = running.add(roomID);
  expect(calls.callOf(chat as never)).toBe(call);

  const path = `/user/callHistory/chat/${roomID}`;
  // The failure is queued ahead of the good answer, so the history arrives only if it is asked for
  // a second time.
  await stage.server.knobs.answerWith({ path, status: 502 });
  await stage.server.knobs.answerWith({ path, body: answerOf([callIn('team')]) });
  call.destroy();
  // Right after its end the call still holds the row; it gives way once the history has been read.
  expect(calls.callOf(chat as never)).toBe(call);
  await expect.poll(() => calls.callOf(chat as never)).toBeUndefined();
});
