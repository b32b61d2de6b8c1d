/*
 * Runs the chats page against a test server and checks the search results as a person reads them.
 * A test announces its text on the search channel, polls until the rows have come, and compares
 * the visible text. The requests are read back from the server to show what was asked for. Knobs
 * that hold, drop or replace answers are set before the search or scroll they are meant for, as a
 * request already answered would miss them.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { encryptText } from '../../core/cipher';
import { type ChatModel, findListedChat } from '../../records/chats';
import { onBus, onSocket } from '../../records/chats/chats.fixture';
import { setSearchDialogMessageInitialized } from '../../records/messages';
import { stageWithServerEachTest } from '../../testing';
import { ChatContentView } from '..';

const MARKUP = '<img src=x onerror=alert(1)>';
const stage = stageWithServerEachTest();
let chatsPage: ChatContentView;

const panel = () => document.getElementById('searched-contacts') as HTMLElement;
const search = (text: string) => channel('search-channel').trigger(APP_EVENTS.HEADER_SEARCH_ALL, text);
/**
 * An element inside a hidden parent does not count either, so a section that is only hidden reads
 * as empty.
 */
const shown = (selector: string) =>
  [...panel().querySelectorAll<HTMLElement>(selector)].filter((element) => element.checkVisibility());
const rows = (category: string) => shown(`.js-${category}-list .contacts-list__item`);
/**
 * Line breaks become bars: a name above a position reads as 'Ben Okafor | Software engineer'.
 */
const textsOf = (elements: HTMLElement[]) =>
  // biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts, line by line
  elements.map(({ innerText }) => innerText.trim().replace(/\s*\n\s*/g, ' | '));
const isLoading = () => shown('.show-status--load').length > 0;
/**
 * Several sections may have a link of the same name. The last one is taken, which for All belongs
 * to the messages below the users.
 */
const clickLink = (name: string) => page.elementLocator(panel()).getByRole('button', { name }).last().click();
/**
 * The browser cuts a position beyond the end, so 1e6 means the bottom.
 */
const scrollTo = (top: number) => panel().querySelector('.js-search-scroll')?.scrollTo({ top });

/**
 * Each request becomes type, size and page: '3 50 2' asks for the second page of 50 of type 3.
 */
async function asked(): Promise<string[]> {
  const queries = (await stage.server.requests('/search')).map(({ search }) => new URLSearchParams(search));
  return queries.map((query) => ['type', 'size', 'page'].map((name) => query.get(name)).join(' '));
}

/**
 * Each message is awaited before the next, so a higher number is a newer message.
 */
async function benWrites(count: number): Promise<void> {
  const [anna, ben] = stage.server.accounts;
  for (let number = 1; number <= count; number++) await stage.server.knobs.write(ben.id, anna.id, `benj ${number}`);
}

beforeEach(async () => {
  await stage.signIn();
  // The height is fixed before the page is shown, because paging depends on how much of a list is
  // in sight.
  stage.page.style.height = '600px';
  chatsPage = stage.show(new ChatContentView());
});

test('a text asks for three of each kind; a hit says why, and follows its person', async () => {
  await benWrites(4);
  search('benj');
  // Checked without polling: the loading sign has to stand as soon as the search is announced.
  expect(isLoading()).toBe(true);
  await expect
    .poll(() => textsOf(rows('users')))
    .toEqual(['Ben Okafor | Software engineer, Development | Login: benjamin']);
  await expect.poll(() => rows('messages').length).toBe(3);
  // Four kinds, each with three hits of page 1. They are sorted because the order of arrival is
  // not fixed.
  expect((await asked()).sort()).toEqual(['1 3 1', '2 3 1', '3 3 1', '6 3 1']);
  // Each kind has an answer of its own.
  await expect.poll(isLoading).toBe(false);
  expect(textsOf(shown('.search-result__title'))).toEqual(['Users', 'Messages']);

  search('okafor');
  await expect.poll(() => textsOf(rows('groups'))[0]).toMatch(/ \| .*Ben Okafor/);
  await expect.poll(() => rows('users').length).toBe(1);
  onSocket('ONLINE_STATUS', { userId: stage.server.accounts[1].id, status: 1 });
  // The status has to show at once, in the row that already stands.
  expect(textsOf(rows('users'))).toEqual(['Ben Okafor | Software engineer, Development | online']);

  // This flag hides the panel and brings it back, while the cancel below also empties it.
  setSearchDialogMessageInitialized(true);
  expect(panel().checkVisibility()).toBe(false);
  setSearchDialogMessageInitialized(false);
  expect(panel().checkVisibility()).toBe(true);
  channel('search-channel').trigger(APP_EVENTS.HEADER_SEARCH_CANCEL);
  expect([panel().checkVisibility(), panel().querySelector('li')]).toEqual([false, null]);
});

test("a new text drops the old one's requests; no hit and a broken answer are told, once all four have come", async () => {
  // With the answers held, the first four requests are still open when the next text comes.
  await stage.server.knobs.hold('/search');
  search('okafor');
  await expect.poll(async () => (await asked()).length).toBe(4);
  search('(*[');
  const wasBlank = vi.fn();
  // Watches for a moment with the title alone, neither loading nor telling a result, which polling
  // could miss.
  const blankness = new MutationObserver(() => {
    if (!isLoading() && textsOf([panel()])[0] === 'Search results') wasBlank();
  });
  blankness.observe(panel(), { attributes: true, subtree: true });
  expect(isLoading()).toBe(true);
  await stage.server.knobs.release();
  await expect.poll(isLoading).toBe(false);
  blankness.disconnect();
  expect(wasBlank).not.toHaveBeenCalled();
  expect(textsOf([panel()])).toEqual(['Search results | Nothing found']);

  // Four requests for each of the two texts. All eight must have arrived before the broken answers
  // are set, or a late one would use up one of those four.
  await expect.poll(async () => (await asked()).length).toBe(8);
  await stage.server.knobs.answerWith({ path: '/search', times: 4, body: '<html>', contentType: 'text/html' });
  search('okafor');
  await expect.poll(isLoading).toBe(false);
  expect(textsOf([panel()])).toEqual(['Search results | Something went wrong | Try again']);

  // The four broken answers are spent by now, so the second try gets real ones.
  await clickLink('Try again');
  await expect.poll(() => rows('users').length).toBe(1);
  expect(textsOf([panel()])[0]).not.toMatch(/Something|Nothing/);
});

test('made without a line, a search says so, and finds by itself when that is back', async () => {
  // One more than the four kinds, so that a later request is lost as well and the search has to
  // try more than once.
  await stage.server.knobs.dropRequest({ path: '/search', times: 5 });
  search('okafor');
  // A Set keeps the order of insertion, so its first entry is the first thing told after loading.
  const said = new Set<string>();
  const look = () => {
    if (!isLoading()) said.add(textsOf([panel()])[0] ?? '');
    return rows('users').length;
  };
  // Polled every 10 ms, since each look also records the text and a short state could slip through
  // a longer pause.
  await expect.poll(look, { interval: 10 }).toBe(1);
  expect([...said].slice(0, 1)).toEqual(['Search results | No connection']);
  expect([...said].join()).not.toContain('Nothing found');
  await expect.poll(() => textsOf([panel()])[0]).not.toContain('no connection');
});

test('a found message shows the words, who wrote them and when; it goes when it is deleted', async () => {
  const { knobs, accounts, roomId } = stage.server;
  const [anna, ben] = accounts;
  // Twenty times 18 characters put 360 before the word, so the preview has to start near the hit,
  // behind three dots, to show it.
  const far = 'Much comes first. '.repeat(20);
  await knobs.write(ben.id, anna.id, `${far}Here is the Needle.`);
  await knobs.write(anna.id, ben.id, 'Needle? Thanks');
  const { _id } = await knobs.write(ben.id, `3-${roomId}`, `${far}A needle for all.`);
  search('needle');
  // The newest comes first: the message to the group, then Anna's answer, then Ben's first.
  await expect
    .poll(() => textsOf(rows('messages')))
    .toEqual([
      expect.stringMatching(/ \| \d+:\d+ \| Ben Okafor \| \.\.\..*A needle for all\.$/),
      expect.stringMatching(/^Ben Okafor \| \d+:\d+ \| Me \| Needle\? Thanks$/),
      expect.stringMatching(/^Ben Okafor \| \d+:\d+ \| \.\.\..*Here is the Needle\.$/),
    ]);
  const area = panel().getBoundingClientRect();
  for (const mark of shown('.js-messages-list .text--search')) {
    expect(mark.getBoundingClientRect().right).toBeLessThan(area.right);
    // The box of the text has to reach more than 8 px below the top of the mark; a mark on a line
    // that is cut off would fail.
    expect(mark.closest('.message-preview__text')?.getBoundingClientRect().bottom).toBeGreaterThan(
      mark.getBoundingClientRect().top + 8,
    );
  }

  onBus('DELETE_MESSAGE', { messageID: _id });
  expect(rows('messages').length).toBe(2);
});

test('an expanded section pages to its end, asks again for a failed page, and folds back', async () => {
  await benWrites(100);
  search('benj');
  await expect.poll(() => [rows('users').length, rows('messages').length]).toEqual([1, 3]);
  await clickLink('All');
  await expect.poll(() => [rows('users').length, rows('messages').length]).toEqual([0, 50]);

  // This failure is meant for page 2, which the scroll to the bottom asks for.
  await stage.server.knobs.answerWith({ path: '/search', status: 500 });
  scrollTo(1e6);
  await expect.poll(async () => [(await asked()).at(-1), isLoading()]).toEqual(['3 50 2', false]);
  // It shifts every page by one.
  await benWrites(1);
  scrollTo(0);
  // Scroll events come with a frame. Without this wait, the way up and the way down could merge
  // into one scroll that changes nothing.
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  scrollTo(1e6);
  // With the new message on top, page 2 begins with the last one already shown. That one is not
  // repeated: 50 + 49 = 99.
  await expect.poll(() => rows('messages').length).toBe(99);
  scrollTo(1e6);
  await expect.poll(() => textsOf(rows('messages')).at(-1)).toMatch(/^Ben Okafor.* benj 1$/);
  // Page 3 brings the one that was left. The message written in between is not among the rows, or
  // there would be 101.
  expect(rows('messages').length).toBe(100);

  await clickLink('Hide');
  await expect.poll(() => [rows('users').length, rows('messages').length]).toEqual([1, 3]);
  expect(textsOf(shown('.js-search-all'))).toEqual(['All']);
  // The first four belong to the search itself. Page 2 stands twice because of the failure, and
  // folding back asks for three hits anew.
  expect((await asked()).slice(4)).toEqual(['3 50 1', '3 50 2', '3 50 2', '3 50 3', '3 3 1']);
});

test('in a window taller than a page, paging goes on without a scroll', async () => {
  // One more than a page of 50, so a second page is needed.
  await benWrites(51);
  search('benj');
  await expect.poll(() => rows('messages').length).toBe(3);
  // At 2 px a row, a full page takes about 100 px of the 600, so there is nothing to scroll and no
  // scroll event can ask for more.
  panel().insertAdjacentHTML('beforeend', '<style>.search-result li { height: 2px; overflow: hidden }</style>');
  await clickLink('All');
  await expect.poll(() => rows('messages').length).toBe(51);
});

test('a hit opens the listed chat by click or keys, and only the open one is marked', async () => {
  await benWrites(2);
  // This stage has no socket: only a new list knows of the chat.
  chatsPage.render();
  const [selected, wentTo] = [vi.fn(), vi.fn()];
  eventBus.on(APP_EVENTS.CHAT_SELECTED, selected).on(APP_EVENTS.GO_TO_MESSAGE, wentTo);
  const active = () => textsOf(shown('.contacts-list__item--active'));
  await expect.poll(() => findListedChat(`3-${stage.server.roomId}`)).toBeTruthy();
  search('benj');
  await expect.poll(() => [rows('users').length, rows('messages').length > 1]).toEqual([1, true]);

  await userEvent.click(rows('users')[0] as HTMLElement);
  const [chat] = selected.mock.calls[0] ?? [];
  // The very model of the list is opened, not a copy of it.
  expect(chat).toBe(findListedChat(chat.roomID));
  expect(active()).toEqual(['Ben Okafor | Software engineer, Development | Login: benjamin']);

  // The new dialog's composer takes the focus once.
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  rows('users')[0]?.focus();
  // From the user, the first arrow leads to 'benj 2' and the second to 'benj 1', where Enter is
  // pressed twice.
  await userEvent.keyboard('{ArrowDown}{Enter}{ArrowDown}{Enter}{Enter}');
  // Whoever has scrolled away gets back there by the same hit.
  expect(wentTo.mock.calls.map(([{ message }]) => message)).toEqual(['benj 2', 'benj 1', 'benj 1']);
  // Still one selection: the messages belong to the chat that the first click opened, so they only
  // move within it.
  expect([active(), selected.mock.calls.length]).toEqual([[expect.stringMatching(/benj 1$/)], 1]);
});

test('a muted chat beyond the loaded pages opens as muted from a found message', async () => {
  const { knobs, accounts } = stage.server;
  // The list has to be loaded before the next message is written, or the new chat would come with
  // it.
  await expect.poll(() => findListedChat(`3-${stage.server.roomId}`)).toBeTruthy();
  const { roomID } = await knobs.write(accounts[1].id, accounts[0].id, 'quarterly');
  await knobs.requestAs(accounts[0].id, `POST /history/${roomID}/notification`, { action: 'mute' });
  search('quarterly');
  await expect.poll(() => rows('messages').length).toBe(1);

  rows('messages')[0]?.click();

  const opened = channel('chats-channel').request(APP_EVENTS.CHAT_MODEL) as ChatModel;
  // The null shows that the list does not know the chat, so its muted state cannot have come from
  // there.
  expect([findListedChat(roomID ?? ''), opened?.getChatInfo().muted]).toEqual([null, true]);
});

test('rows of earlier searches follow nothing any more', async () => {
  await benWrites(1);
  search('benj');
  await expect.poll(() => [rows('users').length, rows('messages').length]).toEqual([1, 1]);
  const chats: ChatModel[] = [];
  // Without its handlers the channel opens nothing; the clicks below only hand over the models
  // behind the rows.
  channel('chats-channel').off();
  channel('chats-channel').on('all', (_request, chat) => chats.push(chat as ChatModel));
  for (const row of shown('li')) row.click();
  // Counts the handlers of all events on the bus, so one that a removed row leaves behind would
  // show.
  const handlers = () => Object.values(Reflect.get(eventBus, '_events')).flat().length;
  const before = handlers();

  // Every second text ends in a blank, so each differs from the one before. Nothing is awaited in
  // between, so no answer can add new rows before the count.
  for (let round = 0; round < 50; round++) search(`okafor${' '.repeat(round % 2)}`);
  expect([chats.map(({ hasEnded }) => hasEnded), handlers()]).toEqual([[true, true], before]);
});

test('a deleted group leaves the results, and its section with it', async () => {
  const { roomId } = stage.server;
  search('weekly sync');
  await expect.poll(() => rows('groups').length).toBe(1);
  onBus('DELETE_ROOM', { _id: roomId, roomID: `3-${roomId}` });
  // The section goes with the event itself; the text that nothing is found may take a moment.
  expect(shown('.js-groups-list')).toEqual([]);
  await expect.poll(() => textsOf([panel()])).toEqual(['Search results | Nothing found']);
});

test('markup in a name, a reason, a message and the search text shows as text', async () => {
  const user = { _id: 'eve', name: MARKUP };
  // Max is found by an attribute whose name and value are both markup. The last message has
  // nothing but an _id, and the other rows must still show.
  const data = {
    users: { list: [user, { _id: 'max', name: 'Max', attributes: [{ name: MARKUP, value: MARKUP }] }] },
    messages: { list: [{ _id: 'm', roomID: '1-a-eve', user, message: encryptText(MARKUP) }, { _id: 'bare' }] },
  };
  await stage.server.knobs.answerWith({ path: '/search', times: 4, body: { code: 1, data } });
  search(MARKUP);
  // The marked pieces are joined and stripped of blanks, so it does not matter where the marking
  // splits the text.
  await expect
    .poll(() => textsOf(shown('.text--search')).join('').replaceAll(' ', ''))
    .toBe(MARKUP.replaceAll(' ', '').repeat(3));
  expect(panel().querySelector('img')).toBeNull();
});
