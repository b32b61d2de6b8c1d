/*
 * Runs the sidebar and its search against a test server and simulated socket events. The tests set
 * up the server's answers first, then scroll, search or let the connection come back, and read the
 * visible rows. They cover paging with a failure, catching up after an outage, and answers and
 * events that overtake each other.
 */
import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { beforeEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import { dayjs } from '../../core/formats';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { ContactsCollection } from '../../records/chats';
import { onSocket } from '../../records/chats/chats.fixture';
import { setSearchDialogMessageInitialized } from '../../records/messages';
import { stageWithServerEachTest, visibleLines } from '../../testing';
import { ContactsSidebarView } from './ContactsSidebarView';
import { manyPeople, showContacts } from './contacts.fixture';

const stage = stageWithServerEachTest();
/**
 * `js-contacts` comes from the sidebar's listClass; the search results have a list class of their
 * own.
 */
const rows = (list = 'js-contacts') => [...document.querySelectorAll<HTMLElement>(`.${list} > li`)];
const hits = () => rows('js-search-result-users');
/**
 * Runs of spaces are made one, since the line for today leaves a gap where a date would stand.
 */
const linesOf = (row?: HTMLElement) => visibleLines(row as HTMLElement).map((line) => line.replace(/\s+/g, ' '));
const answer = (path: string, data: object) => stage.server.knobs.answerWith({ path, body: { code: 1, data } });
/**
 * Takes the page number out of each request path: 'user/list/2' gives '2', and other paths add
 * nothing.
 */
const askedPages = async () =>
  (await stage.server.record()).requests.flatMap(({ path }) => path.match(/(?<=user\/list\/)\d+/) ?? []);

function show(people?: object[]) {
  const list = showContacts(stage.page, people);
  stage.onClose(list.remove);
  return list;
}

beforeEach(async () => {
  await stage.signIn();
  runServerVersion('1.11.0');
});

test('pages to the end with few rows, and asks for a failed page again', async () => {
  await answer('/user/list/1', { list: manyPeople(50) });
  await stage.server.knobs.answerWith({ path: '/user/list/2', status: 500 });
  // Answers for one path are used in the order given, so page 2 fails once and then succeeds. It
  // starts at user49, who also ended page 1: 50 + 50 - 1 makes the 99 contacts expected below.
  await answer('/user/list/2', { list: manyPeople(50, 49) });
  await answer('/user/list/3', { list: [] });
  const { collection, scroller } = show();
  // The event is also sent by hand, because setting scrollTop reports nothing when the list is
  // already at its end, and otherwise reports it later.
  const scrollToEnd = () => {
    scroller.scrollTop = scroller.scrollHeight;
    scroller.dispatchEvent(new Event('scroll'));
  };
  await collection.fetch();
  // Fifty contacts are loaded, but just a part of their rows is in the document.
  expect(rows().length).toBeLessThan(25);

  scroller.scrollTop = scroller.scrollHeight;
  await expect.element(page.getByText('The contacts could not be loaded')).toBeVisible();
  expect(document.querySelector('#preloader-contact')).toBeNull();
  document.querySelector<HTMLElement>('.js-retry')?.click();
  await expect.poll(() => collection.length).toBe(99);

  scrollToEnd();
  await expect.poll(() => [collection.page, collection.isFetching]).toEqual([3, false]);
  scrollToEnd();
  // Page 3 was empty, so this last scroll must start no request. The flag is read at once, before
  // a short request could come and go unseen.
  expect([collection.isFetching, linesOf(rows().at(-1))[0]]).toEqual([false, 'Person 98']);
  expect(await askedPages()).toEqual(['1', '2', '2', '3']);
});

test.each(['SOCKET_RECONNECT', 'SOCKET_BEGINS_TO_HEAR'] as const)(
  'the page that an outage took comes by itself with the next login (%s)',
  async (login) => {
    const collection = new ContactsCollection();
    // Never drawn: rows that are being measured ask for pages, too.
    const view = new ContactsSidebarView({ collection, state: new Backbone.Model() });
    stage.onClose(() => view.remove());
    await stage.server.knobs.answerWith({ path: '/user/list/1', status: 502 });
    // `complete` runs after a failure too, so the wait ends with the 502.
    await new Promise((resolve) => collection.fetch({ complete: resolve }));
    expect([collection.length, collection.hasMissingPage]).toEqual([0, true]);

    channel('socket-channel').trigger(APP_EVENTS[login]);

    await expect.poll(() => collection.length).toBeGreaterThan(0);
  },
);

test('a row says where its person is, follows them, and opens their chat', async () => {
  const daysAgo = (days: number) => dayjs().subtract(days, 'day').hour(9).minute(5);
  const time = daysAgo(0).format('LT');
  // Each case holds the user's fields, then the lines expected under the name. With showCallStatus
  // 0, a person in a call reads as plainly online.
  const cases: [object, ...string[]][] = [
    [{}, 'never been seen'],
    [{ onlineStatus: 1, inCall: 1, showCallStatus: 1 }, 'In call'],
    [{ onlineStatus: 1, inCall: 1, showCallStatus: 0 }, 'online'],
    [{ lastSeen: +daysAgo(0), doNotDisturb: true }, `last seen at ${time}`, 'Do not disturb'],
    [{ lastSeen: +daysAgo(1), mood: { type: 1, text: '<i>out</i>' } }, `last seen yesterday at ${time}`, '<i>out</i>'],
    [{ lastSeen: +daysAgo(2) }, `last seen ${daysAgo(2).format('LL')} at ${time}`],
  ];
  const { collection } = show(cases.map(([fields], index) => ({ _id: `user${index}`, name: '<b>Lee', ...fields })));
  expect(rows().map(linesOf)).toEqual(cases.map(([, ...lines]) => ['<b>Lee', ...lines]));

  // user0 is the first case, the one who had never been seen.
  onSocket('ONLINE_STATUS', { userId: 'user0', status: 1 });
  onSocket('USER_DATA_CHANGE', { _id: 'user0', user: { name: 'Kim', mood: { type: 2 } } });
  expect(linesOf(rows()[0])).toEqual(['Kim', 'online', 'On vacation']);

  const opened = vi.fn();
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, opened);
  await page.getByText('Kim').click();
  // The list's own record is passed on, not a copy.
  expect(opened.mock.calls[0]?.[0]).toBe(collection.at(0));
});

test('who has come and gone while the line was down shows once it is back, on every page so far', async () => {
  const people = manyPeople(60).map((person) => ({ ...person, onlineStatus: 1 }));
  const { collection } = show(people);
  // The people were put in without requests, so the page is set by hand to make the refresh cover
  // both pages.
  collection.page = 2;
  const gone = people.map((person) => ({ ...person, onlineStatus: 0, lastSeen: Date.now() }));
  // Page 1 leaves out user0 and brings somebody new. user0 is therefore the single one still
  // online, and the length of 60 shows that the refresh adds nobody.
  await answer('/user/list/1', { list: [...gone.slice(1, 50), { _id: 'new', name: 'A new person' }] });
  await answer('/user/list/2', { list: gone.slice(50) });

  onSocket('SOCKET_RECONNECT');
  await expect.poll(() => collection.filter((contact) => contact.get('user')?.onlineStatus === 1).length).toBe(1);
  expect([collection.length, linesOf(rows()[1])[1]]).toEqual([60, expect.stringMatching(/^last seen/)]);
});

test('a new name shows after an outage, though the first answer is lost', async () => {
  show([{ _id: 'lee', name: 'Lee' }]);
  // The first reading fails, and one reconnect must still lead to a second reading.
  await stage.server.knobs.answerWith({ path: '/user/list/1', status: 502 });
  await answer('/user/list/1', { list: [{ _id: 'lee', name: 'Kim' }] });
  onSocket('SOCKET_RECONNECT');
  await expect.poll(() => linesOf(rows()[0])[0]).toBe('Kim');
});

test('who comes online while the list is on its way is online in it', async () => {
  const collection = new ContactsCollection();
  stage.onClose(() => collection.release());
  await answer('/user/list/1', { list: [{ _id: 'lee', name: 'Lee', onlineStatus: 0 }] });
  // Not awaited yet, so the socket event comes before the answer, which still says offline; the
  // event has to win.
  const coming = collection.fetch();
  onSocket('ONLINE_STATUS', { userId: 'lee', status: 1, lastSeen: Date.now() });
  await coming;
  await expect.poll(() => collection.at(0)?.get('user')?.onlineStatus).toBe(1);
});

test('of two readings that overlap on a flapping line, the later one stands', async () => {
  const { collection } = show([{ _id: 'lee', name: 'Lee', onlineStatus: 0 }]);
  const answers: ((onlineStatus: number) => void)[] = [];
  // Each request waits in `answers` until the test lets it go, which puts the order of the answers
  // in the test's hands.
  vi.spyOn(collection, 'sync').mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((onlineStatus) => resolve({ data: { list: [{ _id: 'lee', name: 'Lee', onlineStatus }] } })),
      ) as never,
  );
  const readings = [collection.catchUp(), collection.catchUp()];
  // The later reading is answered first, with 1; the 0 of the earlier one then arrives late and
  // must be dropped.
  answers[1]?.(1);
  await readings[1];
  answers[0]?.(0);
  await readings[0];
  expect(collection.at(0).get('user')?.onlineStatus).toBe(1);
});

test('the search shows the newest text only, pages on, and gives way to the search in a chat', async () => {
  const { search } = show(manyPeople(1));
  // Headings are found by role, which leaves out hidden ones, so the titles tell which list is
  // showing.
  const titles = () =>
    page
      .getByRole('heading')
      .elements()
      .map((title) => title.textContent);
  // Two texts in a row: hits for the first must not be left standing.
  search('vera');
  search('benj');
  await expect
    .poll(() => hits().map((hit) => linesOf(hit).join(' ')))
    .toEqual([expect.stringMatching(/^Ben Okafor Software engineer, Development Login: ?benj/)]);
  expect(titles()).toEqual(['Search results']);

  search('no such person');
  await expect.element(page.getByRole('status')).toHaveTextContent(/nothing/i);

  await answer('/search', { users: { list: manyPeople(50) } });
  // user49 is on both pages, so 50 + 3 - 1 gives 52 hits.
  await answer('/search', { users: { list: manyPeople(3, 49) } });
  search('person');
  await expect.poll(() => hits().length).toBe(50);
  document.querySelector('.js-observer-anchor')?.scrollIntoView();
  await expect.poll(() => hits().length).toBe(52);
  onSocket('ONLINE_STATUS', { userId: 'user0', status: 1 });
  expect(linesOf(hits()[0]).at(-1)).toBe('online');

  // The search in a chat takes over, so neither heading is left.
  setSearchDialogMessageInitialized(true);
  expect(titles()).toEqual([]);
  setSearchDialogMessageInitialized(false);
  search('');
  expect(titles()).toEqual(['Contacts']);
});
