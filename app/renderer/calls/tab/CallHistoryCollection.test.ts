import { expect, test } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import { stageWithServerEachTest } from '../../testing';
import { CallHistoryCollection } from './CallHistoryCollection';

const stage = stageWithServerEachTest();

test('a list without calls that an outage took is complete after the next login', async () => {
  await stage.signIn();
  const calls = new CallHistoryCollection();
  stage.onClose(() => calls.release());
  await stage.server.knobs.answerWith({ path: '/user/callHistory/1', status: 502 });
  await new Promise((resolve) => calls.fetch({ complete: resolve }));
  expect(calls.hasMissingPage).toBe(true);

  channel('socket-channel').trigger(APP_EVENTS.SOCKET_BEGINS_TO_HEAR);

  await expect.poll(() => [calls.hasMissingPage, calls.isFetching]).toEqual([false, false]);
});
