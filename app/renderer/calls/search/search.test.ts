/*
 * Exercises the view of searched calls in a browser against a staged server. The search helper
 * signs in, queues an answer and shows the view, which asks at once; the tests then change the
 * state, press buttons or send events and read the visible lines. An answer has to be queued
 * before the step that asks for it, and results that come over the network are polled for.
 */
import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import type { AnyChat } from '../../records/chats';
import { onBus } from '../../records/chats/chats.fixture';
import { recordCalls, stageWithServerEachTest, visibleLines } from '../../testing';
import { SearchedCallsView } from './SearchedCallsView';

const stage = stageWithServerEachTest();
const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click();
/**
 * The first visible line is left out of the comparisons.
 */
const lines = () => visibleLines(stage.page).slice(1);

const person = (_id: string, name: string, more?: object) => ({ _id, name, created: 1, ...more });
/**
 * This _id is the history's own, the one that a notice of deletion names; the hit has another.
 */
const lastCall = (_id: string, lastConference: object) => ({ callhistory_docs: { _id, lastConference } });
const answer = (contacts: object[], groups: object[] = [], phones: object[] = []) => ({
  path: '/search/callhistory',
  body: { code: 1, data: { contacts: { list: contacts }, groups: { list: groups }, phones: { list: phones } } },
});

async function search(text: string, ...hits: Parameters<typeof answer>) {
  const calls = recordCalls(stage);
  await stage.signIn();
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
  // Queued before the view is shown, since rendering already sends the search for the state's
  // text.
  await stage.server.knobs.answerWith(answer(...hits));
  const state = new Backbone.Model({ isSearching: true, searchString: text });
  stage.show(new SearchedCallsView({ state }));
  return { calls, state };
}

test('tells why each hit was found and how its last call went, and shows names as text', async () => {
  const missed = { status: 4, typeDirection: 1, ended: 5 };
  // The text holds characters special to regular expressions and differs in case from some of the
  // values, so the phone and the member are given as reasons only if it is matched literally and
  // without regard to case.
  await search(
    'a+b (',
    [
      person('1', '<i>A+B (</i>', lastCall('one', missed)),
      person('2', 'Ben', { sip: [{ shortPhone: 'a+b (7' }], ...lastCall('two', missed) }),
      person('3', 'A+b (c', lastCall('three', { status: 5, started: 1000, ended: 3_724_000 })),
    ],
    [person('g', 'Team', { roomID: '3-g', users: ['Vera', 'A+B (d'] })],
  );
  // Three contacts bring the "All" button, a single group does not. From 1000 to 3_724_000 are
  // 3723 seconds, hence 01:02:03. The member that matches is put before Vera.
  await expect
    .poll(lines)
    .toEqual([
      ...['Contacts', 'All', '<i>A+B (</i>', 'Missed call', 'Ben', 'Phone number: a+b (7', 'Missed call'],
      ...['A+b (c', 'Call ended –', '01:02:03', 'Groups', 'Team', 'A+B (d, Vera'],
    ]);
});

test('a call that has ended meanwhile is the last one of its hit, and goes with its history', async () => {
  await search(
    'Team',
    [],
    [{ ...person('g', 'Team', lastCall('calls', { status: 4, typeDirection: 1 })), roomID: '3-g' }],
  );
  await expect.poll(lines).toContain('Missed call');
  const entry = { _id: 'calls', ...{ roomID: '3-g', chatType: 3, chatId: 'g' } };
  const lastConference = { status: 5, typeDirection: 2, started: 1000, ended: 43_000 };
  const body = { code: 1, data: { list: [{ ...entry, lastConference }] } };
  // The event below carries just the room, so the new last call has to be read from this path.
  await stage.server.knobs.answerWith({ path: '/user/callHistory/chat/3-g', body });
  channel('socket-channel').trigger(APP_EVENTS.CALL_HISTORY_UPDATED, { roomId: '3-g' });
  // From 1000 to 43_000 are 42 seconds.
  await expect.poll(lines).toEqual(['Groups', 'Team', 'Call ended –', '00:42']);
  onBus('CALLHISTORY_DELETE', { ids: ['calls'] });
  // Checked without polling: the row goes in the same turn as the event.
  expect(lines()).not.toContain('Team');
});

test('"All" shows all of one kind, "Hide" brings the others back, and a deleted history takes its hit along', async () => {
  const people = [1, 2, 3, 4, 5].map((id) => person(`${id}`, `Ann ${id}`, lastCall(`call${id}`, { status: 6 })));
  // The first answer holds three people and a phone, the second five people, so "Ann 5" can come
  // only from the request that "All" sends.
  await search('Ann', people.slice(0, 3), [], [person('p', 'Ann 0')]);
  await expect.element(page.getByText('Phones')).toBeVisible();
  await stage.server.knobs.answerWith(answer(people));
  await press('All');
  await expect.element(page.getByText('Ann 5')).toBeVisible();
  await expect.element(page.getByText('Phones')).not.toBeVisible();
  await press('Hide');
  const names = () => lines().filter((line) => line.startsWith('Ann'));
  // The three people and the phone of the first answer are back, although five people had been
  // loaded.
  expect(names()).toEqual(['Ann 1', 'Ann 2', 'Ann 3', 'Ann 0']);
  onBus('CALLHISTORY_DELETE', { ids: ['call2'] });
  expect(names()).toEqual(['Ann 1', 'Ann 3', 'Ann 0']);
  onBus('CALLHISTORY_DELETE');
  // "Ann 0" has no callhistory_docs, so even a notice without ids leaves it in place.
  expect(names()).toEqual(['Ann 0']);
});

test("starts the chat's own kind of call, which only an administrator may start when it is moderated", async () => {
  // Both rooms share these settings; besides name and id they differ in userStatus alone.
  const moderated = { supportedCallTypes: ['conference'], usersCount: 5 };
  const { calls } = await search(
    't',
    [],
    [
      person('own', 'Town hall', { ...moderated, roomID: '3-own', userStatus: 2 }),
      person('other', 'Talks', { ...moderated, roomID: '3-other', userStatus: 0 }),
    ],
  );
  const opened = vi.fn();
  // Registered before the press, so that the request to select the chat is not missed.
  channel('calls-channel').on(APP_EVENTS.CALL_SELECT_REQUEST, (chat: AnyChat) => opened(chat.roomID));
  await press('Video call');
  // One button for two rows: "Talks" gets none.
  expect(page.getByRole('button', { name: 'Video call' }).elements()).toHaveLength(1);
  expect(calls.asked).toMatchObject([{ callType: 'conference', typeMedia: 2, targetID: 'own' }]);
  expect(opened).toHaveBeenCalledWith('3-own');
});

test('a phone can be called only where telephony is both enabled and available', async () => {
  const hits = answer([], [], [person('r', 'Reception', { type: 2, sip: [{ shortPhone: '100' }] })]);
  const { state } = await search('Rec', [], [], hits.body.data.phones.list);
  const callButton = page.getByRole('button', { name: 'Start a call' });
  await expect.element(callButton).toBeVisible();
  appStateManager.setTelephony({ name: 'telephony', available: 0, enabled: 1 });
  // The same hit answers a second text, so that its row is drawn afresh under the changed
  // telephony setting.
  await stage.server.knobs.answerWith(hits);
  state.set({ searchString: 'Rece' });
  // Both are polled together, because a missing button proves nothing while the row itself is
  // gone.
  await expect.poll(() => [lines().includes('Reception'), callButton.query()]).toEqual([true, null]);
});

test('a failed search says so, and the next one works', async () => {
  const { state } = await search('Ann', []);
  await expect.element(page.getByText('Nothing found')).toBeVisible();
  await stage.server.knobs.answerWith({ path: '/search/callhistory', status: 500 });
  state.set({ searchString: 'Anna' });
  await expect.poll(lines).toEqual([expect.stringMatching(/wrong/), 'Try again']);
  await stage.server.knobs.answerWith(answer([person('1', 'Annabel')]));
  state.set({ searchString: 'Annab' });
  // Without a last call the row tells about the person's presence instead.
  await expect.poll(lines).toEqual(['Contacts', 'Annabel', 'never been seen']);
});
