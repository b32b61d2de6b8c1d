import { expect, test } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import type { CallHistoryChatModel } from '../../records/calls';
import { stageWithServerEachTest } from '../../testing';
import { CallHistoryService, idQuery } from '../deleting/callHistoryService';
import { CallHistoryView } from '../history/CallHistoryView';
import { showCalls } from '../testing/sampleCalls';
import type { CallHistoryCollection } from './CallHistoryCollection';

const stage = stageWithServerEachTest();

const askAsAnna = async <Data>(path: string) =>
  (await stage.server.knobs.requestAs(stage.server.accounts[0].id, `GET ${path}`)) as Data;

async function listedOnServer(): Promise<string[]> {
  const pages = [1, 2].map((page) => askAsAnna<{ list: { _id: string }[] }>(`/user/callHistory/${page}`));
  return (await Promise.all(pages)).flatMap(({ list }) => list.map(({ _id }) => _id));
}

/** Anna's calls with 25 chats, which are two pages. */
async function showList(count = 25) {
  await stage.server.knobs.addSamples();
  await stage.signIn();
  runServerVersion('1.11.0');
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  const list = showCalls(stage.page, []);
  stage.onClose(list.remove);
  list.collection.isReachedToEnd = false;
  await list.collection.fetch();
  if (count > 20) list.collection.fetchNextPageCalls();
  await expect.poll(() => list.collection.length).toBe(count);
  return list;
}

/** Of a chat with more than one page of them. */
async function showCallsOf(chats: CallHistoryCollection): Promise<CallHistoryView> {
  const counts = chats.map(async ({ roomID }) => {
    const page = await askAsAnna<{ conferences: object[] }>(`/user/conference/list/${roomID}/0/new`);
    return page.conferences.length;
  });
  const view = stage.show(new CallHistoryView({ model: chats.at((await Promise.all(counts)).indexOf(30)) }));
  await expect.poll(() => view.collection.length).toBe(30);
  return view;
}

/** Another device deletes calls while this one cannot hear of it, and Ben calls in vain. */
async function loseInOutage(what: 'callHistory' | 'conference', ids: unknown[] = []): Promise<void> {
  const { knobs, accounts } = stage.server;
  const query = idQuery(ids.map(String));
  await knobs.withholdNext(`${what}_deleted`, accounts[0].id);
  await new Promise((done, fail) => {
    if (what === 'conference') CallHistoryService.deleteConference(query, done, fail);
    else if (query) CallHistoryService.deleteCallHistory(query, done, fail);
    else CallHistoryService.deleteAllCallHistory(undefined, done, fail);
  });
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned).toBe(false);
  await knobs.endCall((await knobs.ringAs(accounts[1].id, accounts[0].id)).confId);
  await knobs.answerWith({ path: '/user/callHistory/1', method: 'GET', status: 503 });
  await knobs.restoreLine();
}

test('after an outage the list is as the server has it; the view, the open chat and the selection stay', async () => {
  const { collection, view, scroller } = await showList();
  const shown = () => collection.order.slice().map((chat) => chat.get('_id'));
  const others = collection.order.slice().filter((chat) => chat.toJSON().title !== 'Ben Okafor');
  const [open, inSight] = [others[1], others[13]] as [CallHistoryChatModel, CallHistoryChatModel];
  const gone = [0, 20, 23].map((index) => others[index]?.get('_id'));
  channel('calls-channel').trigger(APP_EVENTS.CALL_SELECT_REQUEST, open);
  const allCalls = () => view.$('.js-select-all [type="checkbox"]');
  allCalls().trigger('click');
  scroller.scrollTop = 68 * 12;
  const top = () =>
    [...scroller.querySelectorAll('.js-calls-recent > li')]
      .find((row) => row.textContent?.includes(inSight.toJSON().title ?? '-'))
      ?.getBoundingClientRect().top;
  await expect.poll(top).toBeDefined();
  const before = top();

  await loseInOutage('callHistory', gone);
  await expect.poll(shown).toHaveLength(22);
  expect(shown()).toEqual(await listedOnServer());
  expect(top()).toBe(before);
  expect([open.get('isActive'), allCalls().prop('checked')]).toEqual([true, true]);
});

test('a list that was cleared in an outage holds only the call since, and closes the open history', async () => {
  const { collection } = await showList();
  channel('calls-channel').trigger(APP_EVENTS.CALL_SELECT_REQUEST, collection.order.slice()[3] as CallHistoryChatModel);
  const closed = new Promise((resolve) => eventBus.once(APP_EVENTS.CALL_CONTACT_SELECTED, resolve));
  await loseInOutage('callHistory');
  await expect.poll(() => collection.map((chat) => chat.toJSON().title)).toEqual(['Ben Okafor']);
  expect(await closed).toBeUndefined();
});

test("a chat's own list loses what was deleted in an outage, and no older call comes on top instead", async () => {
  const { el, collection } = await showCallsOf((await showList()).collection);
  collection.fetchNextPage();
  await expect.poll(() => collection.length).toBe(60);
  const shown = () => [...el.querySelectorAll('.calls-history-list__item')].map((row) => row.textContent);
  const before = shown();
  const newestFirst = collection.sortBy('created').reverse();

  const gone = [0, 40, 59];
  await loseInOutage(
    'conference',
    gone.map((index) => newestFirst[index]?.id),
  );
  await expect.poll(shown).toEqual(before.filter((_text, index) => !gone.includes(index)));
});

test('whoever deletes all that is shown gets the older calls, in the list and in a chat', async () => {
  const { collection } = await showList(20);
  const calls = (await showCallsOf(collection)).collection;
  const deleted = [...calls.models];
  CallHistoryService.deleteConference(idQuery(deleted.map(({ id }) => String(id))));
  await expect.poll(() => calls.difference(deleted).length).toBe(30);
  CallHistoryService.deleteCallHistory(idQuery(collection.map((chat) => String(chat.get('_id')))));
  await expect.poll(() => collection.length).toBe(5);
});
