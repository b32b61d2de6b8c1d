/*
 * Checks the sidebar's two dots against server counts, socket updates and call events. Each test
 * shows the view on a signed-in stage, fires events on the buses and reads the marks back from the
 * class names.
 */
import { beforeEach, expect, test } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { stageWithServerEachTest } from '../../testing';
import { SidebarMenuView } from '.';

const stage = stageWithServerEachTest();

/**
 * Gives the endings of the notification classes: `sidebar-menu__item--notification__missed` yields
 * `missed`. A missing element yields an empty list, just like an unmarked one.
 */
const marksOf = (id: string) =>
  [...(document.getElementById(id)?.className.matchAll(/notification__(\S+)/g) ?? [])].map(([, mark]) => mark);
const serverCounts = (data: object) => stage.server.knobs.answerWith({ path: '/user/missed', body: { code: 1, data } });

beforeEach(async () => {
  await stage.signIn();
});

test('the chats dot follows the counts of the server and every new message', async () => {
  await serverCounts({ messageCount: 2, conferenceCount: 0 });
  stage.show(new SidebarMenuView({ activeTab: 'chats' }));
  await expect.poll(() => marksOf('message-notification')).toEqual(['missed']);

  channel('socket-channel').trigger(APP_EVENTS.APP_UPDATE_MISSED_COUNTERS, {
    historyUnreadCount: 0,
    messageUnreadCount: 0,
  });
  expect(marksOf('message-notification')).toEqual([]);

  eventBus.trigger(APP_EVENTS.NEW_MISSED_MESSAGE);
  expect([marksOf('message-notification'), marksOf('call-notification')]).toEqual([['missed'], []]);
});

test.each([
  'SIDEBAR_CALL_NOTIFICATION_HIDE',
  'CONFERENCE_ANSWER_MINE_ANOTHER',
  'CONFERENCE_REJECT_MINE_ANOTHER',
] as const)('a call that rings is not missed yet; after %s the counts decide', async (end) => {
  await serverCounts({ conferenceCount: 1 });
  const sidebar = stage.show(new SidebarMenuView());
  eventBus.trigger(APP_EVENTS.INCOMING_CALL);
  eventBus.trigger(APP_EVENTS.MISSED_CALL, true);
  // Waiting for the count to arrive makes the next check meaningful: the dot is absent because the
  // view holds it back, not because the answer is still on its way.
  await expect.poll(() => sidebar.missedModel.get('conferenceCount')).toBe(1);
  expect(marksOf('call-notification')).toEqual([]);

  // The count stays 1, so the model has no "change" to report and the dot depends on "sync".
  await serverCounts({ conferenceCount: 1 });
  eventBus.trigger(APP_EVENTS[end]);

  await expect.poll(() => marksOf('call-notification')).toEqual(['missed']);
});

test('a declined conference shows until it ends, also when another device takes or refuses the next call', () => {
  stage.show(new SidebarMenuView());
  eventBus.trigger(APP_EVENTS.CONFERENCE_REJECT_MINE, {});
  // These two end the ringing but leave the conference mark alone; the hide event below clears it.
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER, {});
  eventBus.trigger(APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER, {});
  expect(marksOf('call-notification')).toEqual(['conference-call']);

  eventBus.trigger(APP_EVENTS.SIDEBAR_CALL_NOTIFICATION_HIDE);
  expect(marksOf('call-notification')).toEqual([]);
});
