/*
 * These browser tests open a chat against a staged server and check what a reader sees while
 * history loads, rows change and messages are deleted. A typical test builds a room through the
 * server's knobs, opens it at the desk, scrolls, notes where a row's edge lies, causes a change
 * and measures the same edge again. Holding a page request before scrolling and releasing it after
 * measuring makes the moment of arrival predictable. Keyboard, focus, selection and reopening are
 * checked through the same drawn rows. Measurements usually wait for a condition or a frame first,
 * because a change is not laid out at the moment it is made.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { APP_TYPE } from '../../core/consts';
import { stageWithServerEachTest, watchReload } from '../../testing';
import {
  allDrawn,
  annaAtHerDesk,
  type Desk,
  distanceToBottom,
  drawnRows,
  edgesOf,
  isInSight,
  nextFrame,
  part,
  rowOf,
  scrollTo,
  until,
} from '../testing';

const stage = stageWithServerEachTest();
/**
 * Assigned anew before each test, so nothing kept on one desk can be relied on in the next test.
 */
let desk: Desk;
beforeEach(async () => {
  desk = await annaAtHerDesk(stage);
});

/**
 * The topmost drawn row that is in the view. The cast hides the case of no such row, where reading
 * a property of the result throws.
 */
const firstInSight = () => drawnRows().find(isInSight) as HTMLElement;

test('ten delayed pages and three live messages move her row by a pixel at most, and all history can be reached', async () => {
  const { knobs } = stage.server;
  const roomID = await knobs.addLongChat(520);
  const ids = await desk.idsOf(roomID);
  await desk.open(roomID);
  expect(distanceToBottom()).toBeLessThanOrEqual(1);

  for (let page = 0; page < 10; page++) {
    // The answer is held before the scroll that asks for it. The row can then be measured with the
    // request still pending, and release() decides when the older rows come in.
    await knobs.hold('/old');
    await scrollTo(0);
    await until(() => part('#preloader-contact').hidden).toBe(false);
    const row = firstInSight();
    // Its name may go to an older message of the same run: the text is what must stay.
    const { bottom } = edgesOf(row);
    // Pages 0, 4 and 8 pass this check, so three messages arrive while an older page is on its
    // way, and the counter below the loop has to read 3. Their ids go to the end of the expected
    // list, since they are the newest.
    if (page % 4 === 0) ids.push(await desk.benWrites(roomID, `Meanwhile ${page}`));
    await knobs.release();
    await until(() => part('#preloader-contact').hidden).toBe(true);
    // The loader may hide before the new rows have settled, so the row is measured a frame later.
    await nextFrame();
    expect(Math.abs(edgesOf(row).bottom - bottom)).toBeLessThanOrEqual(1);
  }
  await until(() => part('.js-scroll-down-unread-notification').textContent).toBe('3');

  // Taken before the walk down, to prove afterwards that the walk asked the server for nothing.
  const asked = await desk.pagesAsked();
  const met = new Set<string>();
  // Walks down one view height at a time, so no stretch is stepped over. The end is noted inside
  // the body and tested before the next round, so the rows at the last position are still
  // collected.
  for (let isAtEnd = false, next = 0; !isAtEnd; next += part('.dialog-chat').clientHeight) {
    await scrollTo(next);
    isAtEnd = distanceToBottom() <= 1;
    const drawn = drawnRows().map(({ id }) => id);
    // The chat started with 520 messages, so fewer than half of them may be in the document at
    // once, even though all are loaded by now.
    expect(drawn.length).toBeLessThan(260);
    // The drawn rows must be one unbroken run of the history. With c, d and e drawn out of a to f,
    // the list is cut from c on and then to three ids. A first id that is not in the list gives
    // index -1, which leaves just the last id, and the comparison fails.
    expect(drawn).toEqual(ids.slice(ids.indexOf(drawn[0] ?? '')).slice(0, drawn.length));
    for (const id of drawn) met.add(id);
  }
  // A Set keeps the order of first insertion and drops repeats from overlapping views, so this
  // proves both that no message was missed and that they were met in order.
  expect([...met]).toEqual(ids);
  expect(await desk.pagesAsked()).toEqual(asked);
});

test('her row stays while rows above grow or go, and the next one stands in when it goes itself', async () => {
  const { knobs } = stage.server;
  const roomID = `3-${stage.server.roomId}`;
  const ids: string[] = [];
  for (let line = 0; line < 45; line++) ids.push(await desk.benWrites(roomID, `Line ${line}`));
  await knobs.read(desk.anna, roomID);
  await desk.open(roomID);
  // Away from the bottom on purpose: there the bottom edge is what holds, and this test is about a
  // row that holds.
  await scrollTo(part('.dialog-chat').scrollTop - 300);
  const at = ids.indexOf(firstInSight().id);
  // The row below the first one in sight is measured, because the first one is itself deleted in
  // the third change.
  const next = rowOf(ids[at + 1] ?? '');
  const { top } = edgesOf(next);
  // Waits until the row has left the document, as the deletion comes back through the server.
  const remove = async (id = '') => {
    await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [id], delForAll: true });
    await until(() => rowOf(id)).toBeNull();
  };

  // The changes add up on one desk and are compared with the same starting edge, so a small drift
  // in each would show in the end. The first two touch rows above the view, the third removes the
  // top row in sight, and the last shrinks the window.
  for (const change of [
    () => rowOf(ids[at - 3] ?? '').style.setProperty('min-height', '333.3px'),
    () => remove(ids[at - 2]),
    () => remove(ids[at]),
    () => desk.frame.style.setProperty('height', '420px'),
  ]) {
    // Two of the changes return a promise and two return nothing; await takes both.
    await change();
    await nextFrame();
    expect(Math.abs(edgesOf(next).top - top)).toBeLessThanOrEqual(1);
  }
});

test('a row that an older page puts at the top of the view may grow, and moves nothing', async () => {
  await desk.open(await stage.server.knobs.addLongChat(120));
  await stage.server.knobs.hold('/old');
  await scrollTo(0);
  const rows = drawnRows();
  const read = rows[4] as HTMLElement;
  const { top } = edgesOf(read);
  await stage.server.knobs.release();
  // Compared by element and not by id, so this passes once another row stands first in the
  // document.
  await until(() => drawnRows()[0]).not.toBe(rows[0]);
  await nextFrame();
  const above = drawnRows()[drawnRows().indexOf(rows[0] as HTMLElement) - 1];
  // A precondition for the rest: the row that came with the older page has to be partly in the
  // view, directly above the former first row. Growing a row wholly out of sight would prove less.
  expect(isInSight(above)).toBe(true);
  above?.style.setProperty('min-height', '400px');
  await nextFrame();
  expect(Math.abs(edgesOf(read).top - top)).toBeLessThanOrEqual(1);
});

test('whoever opens a chat costs one page; scrolling asks for the next ones two screens ahead, and shows no loader', async () => {
  const { knobs } = stage.server;
  const roomID = await knobs.addLongChat(300);
  const ids = await desk.idsOf(roomID);
  // A target in the middle of 300 messages leaves history on both sides, so one 'around' page
  // cannot reach either end, and the later 'old' and 'new' requests are both possible.
  appStateManager.setMessageToGo({ _id: ids[150] ?? '' });
  await desk.open(roomID);
  expect(await desk.pagesAsked()).toEqual(['around']);

  const list = part('.dialog-chat');
  await knobs.hold('/old');
  // One and a half views from the top is inside the two-screen margin, so the request goes out,
  // yet no empty place is in sight and the loader stays hidden. It shows when she reaches the very
  // top with the answer still held.
  await scrollTo(list.clientHeight * 1.5);
  await until(desk.pagesAsked).toEqual(['around', 'old']);
  expect(part('#preloader-contact').hidden).toBe(true);
  await scrollTo(0);
  expect(part('#preloader-contact').hidden).toBe(false);
  await knobs.release();
  await until(() => part('#preloader-contact').hidden).toBe(true);

  // The view itself takes one of the 2.5 heights, so 1.5 heights are left below it, the same
  // distance as at the top before.
  await scrollTo(list.scrollHeight - list.clientHeight * 2.5);
  await until(desk.pagesAsked).toEqual(['around', 'old', 'new']);
});

test('when the message that she was led to is deleted, the next one stands in, however long the day is', async () => {
  const { knobs } = stage.server;
  const roomID = `3-${stage.server.roomId}`;
  const ids: string[] = [];
  // Each message has 25 lines of its own, which makes the day far taller than the view.
  for (let line = 0; line < 25; line++) ids.push(await desk.benWrites(roomID, 'One of many lines\n'.repeat(25)));
  await knobs.read(desk.anna, roomID);
  await desk.open(roomID);
  // Of 25 ids, slice(20) starts at the 21st, so led is ids[20] and next is the message right after
  // it.
  const [led = '', next = ''] = ids.slice(20);
  // Resolves with whatever the journey reports to onEnd, so the checks below run after the
  // scrolling has finished and also learn whether it arrived.
  const hasArrived = await new Promise((onEnd) =>
    eventBus.trigger(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId: led, onEnd }),
  );
  expect([hasArrived, isInSight(rowOf(led))]).toEqual([true, true]);
  await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [led], delForAll: true });
  await until(() => rowOf(led)).toBeNull();
  await nextFrame();
  await nextFrame();
  expect(isInSight(rowOf(next))).toBe(true);
});

// The changes run in turn on one open chat, so each starts from the sizes the previous one left
// behind. The cases cover rows that grow, a window that shrinks and grows, and a width that wraps
// the texts anew.
test('at the newest message the bottom holds while rows and the window change their size', async () => {
  await desk.open(await stage.server.knobs.addLongChat(60));
  for (const change of [
    () => drawnRows().at(-1)?.style.setProperty('min-height', '250px'),
    () => desk.frame.style.setProperty('height', '400px'),
    () => desk.frame.style.setProperty('width', '380px'),
    () => desk.frame.style.setProperty('height', '560px'),
    () => drawnRows().at(-2)?.style.setProperty('min-height', '180px'),
    // An edit ends: its bar goes, and the message takes one more line.
    () => {
      desk.frame.style.setProperty('height', '600px');
      // Called for its side effect: reading the geometry makes the browser lay out the page
      // between the two changes, so the taller frame takes effect before the row grows.
      distanceToBottom();
      drawnRows().at(-1)?.style.setProperty('min-height', '270px');
    },
  ]) {
    change();
    await nextFrame();
    expect(distanceToBottom()).toBeLessThanOrEqual(1);
  }
  expect(part('.js-scroll-down-btn').hidden).toBe(true);
});

test('previews that come late push the first message she has missed no further than to the top of the view', async () => {
  const { knobs } = stage.server;
  // As on a scaled display.
  desk.frame.style.height = '560.4px';
  const roomID = await knobs.addLongChat(30);
  const ids = [];
  // These are not marked as read, so 'First' is the first message she has missed when the chat
  // opens.
  for (const text of ['First', 'Second', 'Third']) ids.push(await desk.benWrites(roomID, text));
  await desk.open(roomID);
  const grow = async (id = '', height = '') => {
    rowOf(id).style.minHeight = height;
    await nextFrame();
    await nextFrame();
  };
  // First, Second at 150px and Third still fit in the view together, so the bottom can hold.
  await grow(ids[1], '150px');
  expect(distanceToBottom()).toBeLessThanOrEqual(1);
  // Second and Third alone now take 750px in a frame of 560.4px. Holding the bottom would push
  // First out of sight, so the view stops with First at its top, and at least 189px stay below,
  // well over the 100 checked here.
  await grow(ids[2], '600px');
  // One pixel of tolerance, as the fractional frame height can leave an edge slightly above zero.
  expect(edgesOf(rowOf(ids[0] ?? '')).top).toBeGreaterThanOrEqual(-1);
  expect(distanceToBottom()).toBeGreaterThan(100);
  // With Third low again everything fits, and the bottom is held once more.
  await grow(ids[2], '60px');
  expect(distanceToBottom()).toBeLessThanOrEqual(1);
});

test('the bottom also holds when a message with the focus and two lines of reactions is edited', async () => {
  const { knobs } = stage.server;
  const roomID = await knobs.addLongChat(60);
  const id = await desk.benWrites(roomID, 'See you at ten');
  const reactions = ['👍', '👎', '🔥', '🎉', '👏', '🤔'];
  for (const reaction of reactions) await knobs.react(desk.anna, id, reaction);
  // Narrow enough for six reactions to wrap. The check of the height further down makes sure that
  // they really take more than one line.
  desk.frame.style.width = '320px';
  await desk.open(roomID);
  await until(() => rowOf(id).querySelectorAll('.message__reaction').length).toBe(reactions.length);
  expect(rowOf(id).querySelector('.message__reactions')?.clientHeight).toBeGreaterThan(50);
  // The focus is set before the edit, because redrawing a row that holds the focus is the case
  // under test.
  rowOf(id).querySelector<HTMLElement>('.message__babble')?.focus();
  // In a real window the engine itself lays out the page when the focus goes.
  part('.dialog-chat').addEventListener('focusout', distanceToBottom);

  await knobs.requestAs(desk.ben, `POST /message/update/${id}`, { message: 'See you at noon' });
  await until(() => rowOf(id).textContent).toContain('See you at noon');
  await nextFrame();
  expect(distanceToBottom()).toBeLessThanOrEqual(1);
  // The focus must be within the same message after the edit, not dropped to the body.
  expect(document.activeElement?.closest('.message')?.id).toBe(id);
});

test('Tab reaches one message of a long history, and arrows walk on to older ones', async () => {
  await desk.open(await stage.server.knobs.addLongChat(200));
  const focusedRow = () => document.activeElement?.closest('.message')?.id;
  // Noted before any key is pressed: walking up can bring in older rows, and positions counted
  // from the end of a later list might differ.
  const ids = drawnRows().map(({ id }) => id);
  part('.dialog-chat').focus();
  await userEvent.tab();
  expect(focusedRow()).toBe(ids.at(-1));
  for (let step = 0; step < 12; step++) await userEvent.keyboard('{ArrowUp}');
  // Tab stops at the newest row, at(-1), and twelve steps up lead from there to at(-13).
  expect(focusedRow()).toBe(ids.at(-13));
  expect(isInSight(rowOf(ids.at(-13) ?? ''))).toBe(true);

  // One Tab leaves the messages altogether: the handler moves the focus to the list's bottom
  // anchor and lets the browser go on from there to the button.
  await userEvent.tab();
  expect(document.activeElement).toBe(part('.js-scroll-down-btn'));
  await userEvent.tab({ shift: true });
  expect(isInSight(document.activeElement)).toBe(true);
  for (let step = 0; step < 2; step++) await userEvent.tab({ shift: true });
  expect(document.activeElement).toBe(part('.dialog-chat'));
});

test('a message that is deleted leaves the focus to the one below it, and the last one to the one above', async () => {
  const { knobs } = stage.server;
  await desk.open(await knobs.addLongChat(20));
  const ids = drawnRows().map(({ id }) => id);
  const focusedRow = () => document.activeElement?.closest('.message')?.id;
  rowOf(ids.at(-2) ?? '')
    .querySelector<HTMLElement>('.message__babble')
    ?.focus();
  // The ids were read before any deletion, so the positions keep their meaning. The last but one
  // goes first and its lower neighbour takes the focus. Then that one goes with nothing below it,
  // and the heir is at(-3), since at(-2) no longer exists.
  for (const [gone, heir] of [
    [ids.at(-2), ids.at(-1)],
    [ids.at(-1), ids.at(-3)],
  ]) {
    await knobs.emitAs(desk.anna, 'deleteMessage', { messageID: [gone], delForAll: false });
    await until(() => drawnRows().some(({ id }) => id === gone)).toBe(false);
    // Checked without waiting: the focus has to be with the heir as soon as the row is gone.
    expect(focusedRow()).toBe(heir);
  }
});

test('the Enter for a question that has just closed with its message sends no draft', async () => {
  const { knobs } = stage.server;
  await desk.open(await knobs.addLongChat(3));
  await userEvent.type(part('.js-message-text'), 'Half a dra');
  const [row] = drawnRows().slice(-1);
  await userEvent.click(row?.querySelector('.message__text') as Element, { button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await expect.element(page.getByRole('dialog')).toBeVisible();

  // The message is deleted from the other side while the question about it is open, so the
  // question closes without an answer from her.
  await knobs.emitAs(desk.ben, 'deleteMessage', { messageID: [row?.id], delForAll: true });
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // With the question gone, this key would land in the composer that holds the draft. An unchanged
  // text below shows that nothing was sent.
  await userEvent.keyboard('{Enter}');
  expect(part('.js-message-text').textContent).toBe('Half a dra');
  // The next test's chat has the same id.
  await userEvent.clear(part('.js-message-text'));
});

test('what she types on a message is written in the composer, and other keys keep their meaning', async () => {
  await desk.open(await stage.server.knobs.addLongChat(3));
  const bubble = drawnRows().at(-1)?.querySelector('.message__babble') as HTMLElement;
  bubble.focus();
  // A key with Control is no typing, and one step up followed by one step down comes back to the
  // same bubble.
  await userEvent.keyboard('{Control>}a{/Control}{ArrowUp}{ArrowDown}');
  expect(document.activeElement).toBe(bubble);
  await userEvent.keyboard('See you');
  expect(part('.js-message-text').textContent).toBe('See you');

  bubble.focus();
  // The space selects the message, and the tools then stand in for the composer, so the x is
  // written nowhere.
  await userEvent.keyboard(' x');
  expect([desk.selection.length, part('.js-message-text').textContent]).toEqual([1, 'See you']);
});

test('a chat opens again where she left it, and at its end when she left it there', async () => {
  const roomID = await stage.server.knobs.addLongChat(200);
  const first = await desk.open(roomID);
  const newestId = drawnRows().at(-1)?.id ?? '';
  await scrollTo(0);
  // An older page added above pushes the scroll position up from zero, which tells that it has
  // arrived. The 900 pixels back from there lead in among the older rows.
  await until(() => part('.dialog-chat').scrollTop).toBeGreaterThan(1000);
  await scrollTo(part('.dialog-chat').scrollTop - 900);
  const { id } = firstInSight();
  // Puts the row's top 25 pixels above the edge of the view. A row cut in this way shows whether
  // its offset is remembered, and not just which row it was.
  await scrollTo(part('.dialog-chat').scrollTop + edgesOf(rowOf(id)).top + 25);
  expect(part('.chat-block__day--pin').textContent).toBe(
    rowOf(id).closest('.chat-block')?.querySelector('h3')?.textContent,
  );
  const { top } = edgesOf(rowOf(id));
  first.dialog.remove();

  const second = await desk.open(roomID);
  expect(Math.abs(edgesOf(rowOf(id)).top - top)).toBeLessThanOrEqual(1);
  part('.js-scroll-down-btn').click();
  // Both conditions are needed: after reopening in the middle, the bottom of what is loaded need
  // not be the newest message.
  await until(() => isInSight(rowOf(newestId)) && distanceToBottom() <= 1).toBe(true);
  await nextFrame();
  second.dialog.remove();

  await desk.open(roomID);
  expect(isInSight(rowOf(newestId))).toBe(true);
});

test('she reads on at the same place after a reload of the page by itself', async () => {
  const { chat, dialog } = await desk.open(await stage.server.knobs.addLongChat(200));
  // The app state has to know the current chat, as the id is read back from there after the
  // restore.
  appStateManager.updateCurrentChat(chat);
  await scrollTo(0);
  await until(() => part('.dialog-chat').scrollTop).toBeGreaterThan(1000);
  await scrollTo(part('.dialog-chat').scrollTop + 25);
  const { id } = firstInSight();
  const { top } = edgesOf(rowOf(id));
  // Set up ahead of the request, so that the reload is watched from the start.
  watchReload();
  pageReload.request();
  dialog.remove();

  // Plays the start of a new page: the state is set up and restored from what was saved, and the
  // chat is opened by the id found in it.
  appStateManager.init(APP_TYPE.DEFAULT);
  appStateManager.restoreAppState();
  await desk.open(appStateManager.getCurrentChatID() ?? '');
  expect(Math.abs(edgesOf(rowOf(id)).top - top)).toBeLessThanOrEqual(1);
});

/** As it is painted, before any idle moment. */
const emptyStretch = () =>
  new Promise<number>((resolve) =>
    requestAnimationFrame(() => {
      // Takes the larger of two gaps: above the first row in sight and below the last. In a view
      // 500 high with rows from 12 to 440 that is max(12, 60) = 60. With no row in sight the top
      // counts as infinite, so an empty view fails whatever limit is set.
      const edges = drawnRows().filter(isInSight).map(edgesOf);
      const [top, bottom] = [edges[0]?.top ?? Number.POSITIVE_INFINITY, edges.at(-1)?.bottom ?? 0];
      resolve(Math.max(top, part('.dialog-chat').clientHeight - bottom));
    }),
  );

test('rows that are lower than they were taken for, or have become so, leave no part of the view empty', async () => {
  const roomID = `3-${stage.server.roomId}`;
  // These letters take more room in the record than on the screen.
  for (let line = 0; line < 45; line++) await desk.benWrites(roomID, `${line} ${'ไม่มีปัญหา '.repeat(60)}`);
  await stage.server.knobs.read(desk.anna, roomID);
  desk.frame.style.width = '1000px';
  await desk.open(roomID);
  const list = part('.dialog-chat');
  const gaps: number[] = [];
  // Far jumps to and fro, so that the view lands among rows not drawn just before.
  for (const place of [0.4, 0.7, 0.2]) {
    // Set directly, with no waiting helper, so the gap is measured in the very next frame.
    list.scrollTop = list.scrollHeight * place;
    gaps.push(await emptyStretch());
  }
  // The narrow width makes the rows much higher and the wide one low again, so heights known from
  // the narrow layout are too large for the scroll that follows.
  for (const width of ['340px', '1000px']) {
    desk.frame.style.width = width;
    await nextFrame();
    await allDrawn();
  }
  list.scrollTop += list.clientHeight * 1.5;
  gaps.push(await emptyStretch());
  // No more than a sender's name or a day's title.
  expect(Math.max(...gaps)).toBeLessThan(90);
});

test('Home and End lead to the very ends of what is loaded, and never over an empty view', async () => {
  await desk.open(await stage.server.knobs.addLivelyChat(400));
  const list = part('.dialog-chat');
  // The opening counts as the first page, so the four rounds bring the total to at least 2, 3, 4
  // and 5. A position above zero then shows that the older rows have been put in.
  for (const pages of [2, 3, 4, 5]) {
    await scrollTo(0);
    await until(async () => (await desk.pagesAsked()).length).toBeGreaterThanOrEqual(pages);
    await until(() => list.scrollTop).toBeGreaterThan(0);
  }
  // With further pages held back, the top of what is loaded stays the top, and Home can be checked
  // against a position of exactly zero.
  await stage.server.knobs.hold('/old');
  // Home and End work from a message's bubble or from the list itself. After the first key the
  // focus is on the list, so the next keys need no new focus.
  drawnRows().find(isInSight)?.querySelector<HTMLElement>('.message__babble')?.focus();
  for (const [key, isThere] of [
    ['{End}', () => distanceToBottom() <= 1],
    ['{Home}', () => list.scrollTop === 0],
    ['{End}', () => distanceToBottom() <= 1],
  ] as const) {
    const gaps: number[] = [];
    let isPressed = false;
    // Not awaited, so the frames are measured while the key is still at work. The count goes down
    // by Number(isPressed), which is 0 until the key has been handled, so sixty more frames follow
    // after that.
    void userEvent.keyboard(key).then(() => (isPressed = true));
    // A busy machine may need more than these for the key alone.
    for (let framesLeft = 60; framesLeft > 0; framesLeft -= Number(isPressed)) gaps.push(await emptyStretch());
    expect(isThere()).toBe(true);
    expect(Math.max(...gaps)).toBeLessThan(90);
  }
});

test('the last step of a scroll counts, though the engine tells of it after the end', async () => {
  await desk.open(await stage.server.knobs.addLongChat(120));
  const list = part('.dialog-chat');
  // Moves the list and sends the event in the same breath, so the handlers run before the browser
  // has sent its own event for that step.
  const scrollBy = (distance: number, event: string) => {
    list.scrollTop += distance;
    list.dispatchEvent(new Event(event));
  };
  scrollBy(-300, 'scroll');
  const row = firstInSight();
  const { bottom } = edgesOf(row);
  // A row two places above the first one in sight; it grows by 90 pixels while the scroll is still
  // going on.
  const above = drawnRows()[drawnRows().indexOf(row) - 2] as HTMLElement;
  above.style.minHeight = `${above.offsetHeight + 90}px`;
  scrollBy(-10, 'scroll');
  scrollBy(-20, 'scrollend');
  // The steps of 10 and 20 move the row down by 30 in all. A lost last step would give 10, and
  // growth above that was not made up for would add 90. Zero digits allow less than half a pixel
  // of difference.
  expect(edgesOf(row).bottom - bottom).toBeCloseTo(30, 0);
});

test('text that is selected over several rows stays selected however far she scrolls, and holds no row later', async () => {
  await desk.open(await stage.server.knobs.addLongChat(200));
  const [first, last] = drawnRows().slice(-2);
  const selection = getSelection() as Selection;
  // Starts in the text of the last row but one and ends inside the last row, so both elements must
  // stay in the document for the selection to keep its text.
  selection.setBaseAndExtent(first?.querySelector('.message__text') as Node, 0, last as Node, 1);
  const text = String(selection);
  expect(text.length).toBeGreaterThan(10);
  // Older pages come at their own pace: at the top of what is loaded, a step leads nowhere.
  const scrollAway = async (distance: number) => {
    while (distanceToBottom() < distance) await scrollTo(part('.dialog-chat').scrollTop - 400);
  };
  await scrollAway(4800);
  expect(String(selection)).toBe(text);
  // With the selection gone nothing holds the two rows any longer, and scrolling on should let
  // them leave the document.
  selection.removeAllRanges();
  await scrollAway(5200);
  // In an idle moment.
  await until(() => last?.isConnected).toBe(false);
});

test("a sender's avatar stays in sight until the first of the messages has gone", async () => {
  const ids: string[] = [];
  // Forty lines in a row from one sender share one picture, and their run is taller than the view.
  for (let line = 0; line < 40; line++) ids.push(await desk.benWrites(`3-${stage.server.roomId}`, `Line ${line}`));
  await stage.server.knobs.read(desk.anna, `3-${stage.server.roomId}`);
  await desk.open(`3-${stage.server.roomId}`);
  const avatar = rowOf(ids.at(-1) ?? '')
    .closest('.dialog-message')
    ?.querySelector('.dialog-message__avatar');
  for (const up of [0, 100, 400, 900]) {
    // The largest possible scroll position less `up`, so the view ends 0, 100, 400 and 900 pixels
    // above the end of the list.
    await scrollTo(part('.dialog-chat').scrollHeight - part('.dialog-chat').clientHeight - up);
    await nextFrame();
    const { bottom } = edgesOf(avatar as Element);
    // The picture has to follow the lower edge of the view: not below it, and less than 40 pixels
    // above it.
    expect(part('.dialog-chat').clientHeight - bottom).toBeGreaterThanOrEqual(0);
    expect(part('.dialog-chat').clientHeight - bottom).toBeLessThan(40);
  }
});
