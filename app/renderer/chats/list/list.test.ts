import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import { ChatModel } from '../../records/chats';
import { answerOf, groupEntry, incoming, onBus, onSocket, ownId } from '../../records/chats/chats.fixture';
import { setSearchDialogMessageInitialized } from '../../records/messages';
import { ChatContentView } from '..';
import { chatsStageEachTest, names, nextFrame, row, rowElement, rows } from '../testing/chatsStage';
import { manyEntries } from '../testing/sampleRows';
import { showList } from '../testing/showList';

const stage = chatsStageEachTest();
const chats = channel('chats-channel');
const topOf = (name: string) => rowElement(name).getBoundingClientRect().top;

function show(entries = manyEntries(300)) {
  const list = showList(stage.page, entries);
  stage.onClose(list.remove);
  return list;
}

async function scrollTo(scroller: HTMLElement, top: number): Promise<void> {
  scroller.scrollTop = top;
  await nextFrame();
}

test('only rows near the view exist, and what a user has scrolled to stays where it is', async () => {
  const { scroller } = show();
  await scrollTo(scroller, 68 * 100 + 10);
  expect(rows().length).toBeLessThan(25);
  const top = topOf('102');
  expect(top - scroller.getBoundingClientRect().top).toBe(2 * 68 - 10);

  const changes = [
    () => onBus('NEW_MESSAGE', incoming('1-me-250', 1001)),
    () => onBus('NEW_MESSAGE', incoming('1-me-100', 1002)),
    () => onBus('CHAT_PIN_TOGGLED', { chatId: 'entry-299', state: 1, pinned: 5 }),
    () => onBus('DELETE_ROOM', { roomID: '3-3' }),
  ];
  for (const change of changes) {
    change();
    await nextFrame();
    expect(topOf('102')).toBe(top);
  }

  await scrollTo(scroller, 0);
  expect(names().slice(0, 4)).toEqual(['299', '100', '250', '0']);
  expect(rowElement('250').textContent).toContain('Text 1001');
  onBus('NEW_MESSAGE', incoming('1-me-200', 1003));
  expect([names()[1], scroller.scrollTop]).toEqual(['200', 0]);
});

/** Tells whose row would feel a press or a file there. */
function feltAt(name: string): () => string | null | undefined {
  const { x, y } = rowElement(name).getBoundingClientRect();
  return () =>
    document
      .elementFromPoint(x + 30, y + 30)
      ?.closest('li')
      ?.querySelector('.js-chat-name')?.textContent;
}

async function aimAt(name: string): Promise<() => string | null | undefined> {
  await userEvent.hover(rowElement(name));
  return feltAt(name);
}

test.each<[string, string, string[], string]>([
  ['another row slides there', '5', ['250'], '4'],
  ['several do, one after the other', '5', ['250', '251', '252'], '2'],
  ['it jumps up, and again behind another', '5', ['5', '250', '5'], '3'],
  ['it jumps out of a list that has been scrolled', '102', ['102'], '103'],
])('a press is for the row that it was aimed at until one can have seen that %s', async (...given) => {
  const [, aimed, writers, next] = given;
  const { scroller } = show();
  await scrollTo(scroller, aimed === '102' ? 68 * 100 : 0);
  const pressed = await aimAt(aimed);

  for (const [index, writer] of writers.entries()) {
    onBus('NEW_MESSAGE', incoming(`1-me-${writer}`, 1001 + index));
    expect(pressed()).toBe(aimed);
  }
  await expect.poll(pressed).toBe(next);
});

test('a row that slides is also felt in its place by a mouse that comes only now, and by a file that is held there', async () => {
  show();
  const [third, fourth] = [feltAt('3'), feltAt('4')];
  onBus('NEW_MESSAGE', incoming('1-me-250', 1001));
  expect([third(), fourth()]).toEqual(['3', '4']);
  await expect.poll(fourth).toBe('3');
  // Who has followed the third row finds it here, wherever it slides now.
  onBus('NEW_MESSAGE', incoming('1-me-251', 1002));
  expect(fourth()).toBe('3');
});

test('a row that rests below a busy talk feels a press, though the one that was there before slides on', async () => {
  show();
  const pressed = await aimAt('5');
  let second = 1001;
  const talkOn = () => onBus('NEW_MESSAGE', incoming(`1-me-${second % 2 ? 5 : 0}`, ++second));
  await expect
    .poll(() => {
      talkOn();
      return pressed();
    })
    .toBe('4');
});

test('a press where a chat has just gone is not for the next one, until one can have seen that', async () => {
  show();
  const pressed = feltAt('3');
  onBus('DELETE_ROOM', { roomID: '3-3' });
  expect(pressed()).toBeUndefined();
  await expect.poll(pressed).toBe('4');
});

test('a press is for the row that a scroll has brought, also when another has just slid there', async () => {
  const { scroller } = show();
  const pressed = await aimAt('5');
  onBus('NEW_MESSAGE', incoming('1-me-250', 1001));
  scroller.scrollTop = 68 * 2;
  scroller.dispatchEvent(new Event('scroll'));
  expect(pressed()).toBe('6');
});

test.each([
  ['another chat', '250'],
  ['it', '5'],
])('a long press opens the row on which it has begun, though %s jumps up meanwhile', async (_name, writer) => {
  show();
  const opened = vi.fn();
  chats.on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat) => opened(chat.roomID));
  const aimed = rowElement('5');
  aimed.addEventListener('mousedown', () => onBus('NEW_MESSAGE', incoming(`1-me-${writer}`, 1001)));
  await userEvent.click(aimed, { delay: 700 });
  expect(opened.mock.calls).toEqual([['1-me-5']]);
});

test('arrows, End, Enter and the menu key work on rows, also on one that has just moved', async () => {
  show();
  const opened = vi.fn();
  chats.on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat) => opened(chat.roomID));

  await userEvent.keyboard('{Tab}{ArrowDown}{ArrowDown}');
  onBus('NEW_MESSAGE', incoming('1-me-2', 1001));
  await userEvent.keyboard('{Enter}{ArrowDown}{Enter}{End}{ArrowUp}{Enter}');
  expect(opened.mock.calls.flat()).toEqual(['1-me-2', '1-me-0', '3-298']);

  await userEvent.keyboard('{ContextMenu}');
  await expect.element(page.getByRole('menuitem', { name: 'Pin' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(rowElement('298'));
});

test('either search hides the list, which comes back as it was', async () => {
  const { state, scroller } = show();
  await scrollTo(scroller, 680);
  const isShown = () => rowElement('12').checkVisibility({ visibilityProperty: true });

  state.set({ isSearching: true });
  const seen = [isShown()];
  setSearchDialogMessageInitialized(true);
  state.set({ isSearching: false });
  seen.push(isShown());
  setSearchDialogMessageInitialized(false);

  expect([...seen, isShown(), scroller.scrollTop]).toEqual([false, false, true, 680]);
});

test.each([
  ['listed', 'MESSAGE_FORWARD_CANCEL', ['pin', 'new', 'Saved Messages']],
  ['listed', 'MESSAGE_FORWARD_FINISH', ['pin', 'new', 'Saved Messages']],
  ['unlisted', 'MESSAGE_FORWARD_CANCEL', ['pin', 'new']],
  ['unlisted', 'MESSAGE_FORWARD_FINISH', ['pin', 'new']],
] as const)('a forward offers the %s saved messages first, until %s', (kind, end, expected) => {
  const saved = { _id: 'saved', roomID: `4-${ownId()}`, chatType: 4, lastUpdate: 1 };
  show([groupEntry('pin', { pinned: 1 }), groupEntry('new', { lastUpdate: 9 }), ...(kind === 'listed' ? [saved] : [])]);

  // The second start is "Change receiver".
  for (const _start of [1, 2]) chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, []);
  expect(names()).toEqual(['pin', 'Saved Messages', 'new']);
  chats.trigger(APP_EVENTS[end]);
  expect(names()).toEqual(expected);
});

test('several chats are ticked for a share, also out of sight, and none that cannot be written into', async () => {
  const { scroller } = show([groupEntry('news', { isReadOnly: 1, pinned: 1 }), ...manyEntries(100)]);
  const told: unknown[] = [];
  chats.on(APP_EVENTS.CONTACT_SHARE_MULTIPLE_CHOICE, ({ selectedChatsCollection, hasPanelSelected }) =>
    told.push([hasPanelSelected, ...selectedChatsCollection.pluck('chatId')].join()),
  );
  const ticked = () => rows().filter((each) => each.querySelector(':checked'));
  const chooseAFew = page.getByRole('switch', { name: 'Select multiple' });

  chats.trigger(APP_EVENTS.CONTACT_SHARE_START, new ChatModel());
  await chooseAFew.click();
  await (await row('0')).getByRole('checkbox').click();
  await scrollTo(scroller, 68 * 60);
  rowElement('60').focus();
  await userEvent.keyboard(' ');
  await scrollTo(scroller, 0);
  expect([ticked(), rowElement('news').querySelector('input')]).toEqual([[rowElement('0')], null]);

  await chooseAFew.click();
  await chooseAFew.click();
  expect(ticked()).toEqual([]);
  chats.trigger(APP_EVENTS.CONTACT_SHARE_CANCEL);
  expect(told).toEqual(['true', 'true,0', 'true,0,60', 'false', 'true', 'false']);
  expect([chooseAFew.query(), rowElement('0').querySelector('input')]).toEqual([null, null]);
});

test.each([
  ['fails', { status: 500 }],
  ['is answered with HTML', { body: '<html>Bad gateway</html>', contentType: 'text/html' }],
])('a tall window pages without a scroll, and a page that %s is asked for again', async (_name, mishap) => {
  const { knobs } = stage.server;
  await knobs.answerWith({ path: '/history/2', ...mishap });
  for (const [index, entries] of [[groupEntry('first')], [groupEntry('second')], []].entries())
    await knobs.answerWith({ path: `/history/${index + 1}`, body: answerOf(entries) });
  await knobs.hold('/history/2');
  stage.show(new ChatContentView()).$el.css('height', 650);
  await expect.poll(async () => (await stage.server.requests('/history/2')).length).toBe(1);
  // A list that learns its size after the failure asks again by itself.
  await nextFrame();
  await knobs.release();

  await page.getByRole('button', { name: 'Try again' }).click();

  await expect.poll(names).toEqual(['first', 'second']);
  await expect.poll(async () => (await stage.server.requests('/history/3')).length).toBe(1);
  await expect.poll(() => document.querySelector('#preloader-contact')).toBeNull();
  expect(page.getByRole('button', { name: 'Try again' }).query()).toBeNull();
});

test('a list at its end repeats a failed catch-up by itself', async () => {
  const { knobs } = stage.server;
  show([groupEntry('old')]);
  await nextFrame();
  await knobs.answerWith({ path: '/history/1', status: 502 });
  await knobs.answerWith({
    path: '/history/1',
    body: answerOf([groupEntry('new', { lastUpdate: 9 }), groupEntry('old')]),
  });
  await knobs.answerWith({ path: '/history/2', body: answerOf([]) });
  onSocket('SOCKET_RECONNECT');

  await expect.poll(names).toEqual(['new', 'old']);
  expect(page.getByRole('button', { name: 'Try again' }).query()).toBeNull();
});
