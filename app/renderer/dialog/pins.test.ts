/*
 * Checks that the pinned messages in the bar above the chat and in the drawer agree with the
 * server, whatever events come, get lost or overtake each other. Most tests set up pins, open the
 * chat and act as Ben while Anna watches. They read the result from the page and, where the exact
 * list matters, from the query cache. Answers that are held and events that are withheld produce
 * the races, so a hold must stand before the action that asks. Since updates arrive later, the
 * tests poll for them with until.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { queryClient } from '../connection/query';
import { APP_EVENTS, channel } from '../core/bus';
import { MessagePinModalStore } from '../message-actions';
import { ReactionsChangedGlobalHandlerStore } from '../reactions';
import { UpdateMessageErrorGlobalHandlerStore } from '../records/messages';
import { stageWithServerEachTest } from '../testing';
import { annaAtHerDesk, drawnRows, isInSight, nextFrame, part, rowOf, scrollTo, until } from './testing';

const stage = stageWithServerEachTest();

/**
 * These readers give undefined when there is no bar or drawer, which is how the tests see that it
 * has gone.
 */
const barTitle = () => part('.pinned-banner__title')?.textContent;
const barText = () => part('.pinned-banner__text')?.textContent;
const drawerText = () => part('.pinned-drawer')?.textContent;
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

/**
 * One press on the bar moves the walk one step, so the serial given must be that of the very next
 * stop.
 */
async function walkTo(serial: number): Promise<void> {
  part('.pinned-banner__jump').click();
  await until(barTitle).toBe(`Pinned message #${serial}`);
}

/**
 * The key picks the list: a room alone gives the drawer's pages joined into one, "short" and a
 * room the short list beside it. Undefined means that the cache holds no such list, which is not
 * the same as an empty one.
 */
function cachedIds(...key: string[]): string[] | undefined {
  const data = queryClient.getQueryData<{ pages: { list: { _id: string }[] }[] }>(['pinned-message-queries', ...key]);
  return data?.pages.flatMap(({ list }) => list.map(({ _id }) => _id));
}

/** "Note 1" is the oldest. */
async function openWithNotes(count: number, pinned: number[], version?: string) {
  const desk = await annaAtHerDesk(stage, version);
  const { knobs } = stage.server;
  const room = `3-${stage.server.roomId}`;
  // The empty first entry makes a note's number its index: id(1) is "Note 1".
  const ids = [''];
  for (let number = 1; number <= count; number++) ids.push(await desk.benWrites(room, `Note ${number}`));
  const id = (number: number) => ids[number] as string;
  const pin = (...numbers: number[]) => knobs.pin(desk.ben, numbers.map(id));
  const unpin = (number: number) => knobs.emitAs(desk.ben, 'unpinMessage', { messageId: id(number) });
  if (pinned.length > 0) await pin(...pinned);
  // With nothing unread the chat opens at its end and not at a divider, so the newest pin is the
  // one in the bar.
  await knobs.read(desk.anna, room);
  // The result of opening is laid over the desk, so a test can take all it needs from one object.
  return { ...desk, ...(await desk.open(room)), knobs, room, id, pin, unpin };
}

test('bar and drawer follow unpins, pins, edits, reactions and deletions, and go with the last pin', async () => {
  const { knobs, ben, id, pin, unpin, sent, room } = await openWithNotes(7, [1, 2, 3, 4, 5, 6]);
  await until(barTitle).toBe('Pinned message #6');
  // The full list is asked for only by the drawer; the bar has come without it.
  expect(await stage.server.requests(`/pinned/${room}`)).toEqual([]);
  await walkTo(5);
  await walkTo(4);
  await press('All pinned messages');
  await until(drawerText).toContain('6 pinned messages');

  // Note 4 is the one in the bar at this moment, so the bar has to move on to the next older pin,
  // Note 3.
  await unpin(4);
  await until(() => [barTitle(), barText()]).toEqual(['Pinned message #3', 'Note 3']);
  // Oldest first, and after Note 3 no Note 4 may follow anywhere.
  await until(drawerText).toMatch(/^5 pinned messages.*Note 3(?!.*Note 4).*Note 5/);
  await pin(7);
  // Notes 1, 2, 3, 5, 6 and 7 are pinned now: the serial counts pins, so Note 7 is #6.
  await until(() => [barTitle(), barText()]).toEqual(['Pinned message #6', 'Note 7']);
  expect(await stage.server.requests(`/message/${id(7)}`)).toHaveLength(1);
  await knobs.requestAs(ben, `POST /message/update/${id(7)}`, { message: '<b>Changed</b>' });
  await knobs.react(ben, id(7), '👍');
  // The tags show as plain characters, so the text of a message is not taken for markup.
  await until(barText).toBe('<b>Changed</b>');
  await until(drawerText).toMatch(/<b>Changed<\/b>.*👍1/);
  await knobs.emitAs(ben, 'deleteMessage', { messageID: [id(7), id(1)], delForAll: true });
  // Without Notes 7 and 1 there remain 2, 3, 5 and 6, which makes Note 6 the fourth.
  await until(() => [barTitle(), barText()]).toEqual(['Pinned message #4', 'Note 6']);

  await press('Unpin all messages');
  await press('Unpin');
  await until(() => [barTitle(), drawerText()]).toEqual([undefined, undefined]);
  // One wish for the whole chat instead of one for each pin, and the drawer's list has left the
  // cache.
  expect([await sent('unpinAllMessages'), cachedIds(room)]).toEqual([[{ chatId: room }], undefined]);
});

test('the drawer tells what became of the messages and people that its messages name', async () => {
  // Note 2 stays unpinned: the drawer shows it only as the quote in Ben's answer, and must still
  // follow what happens to it.
  const { knobs, ben, id, room } = await openWithNotes(2, [1]);
  const answer = await knobs.write(ben, room, 'I agree', { repliedMessageId: id(2) });
  await knobs.pin(ben, [answer._id]);
  await until(barTitle).toBe('Pinned message #2');
  await press('All pinned messages');
  await until(drawerText).toMatch(/Ben Okafor.*Note 1.*Ben Okafor.*Note 2.*I agree/);

  await knobs.requestAs(ben, `POST /message/update/${id(2)}`, { message: 'Changed' });
  await until(drawerText).toMatch(/Ben Okafor.*Changed.*I agree/);
  await knobs.updateUser(ben, { name: 'Benedict Okafor' });
  await until(drawerText).toMatch(/Benedict Okafor.*Note 1.*Benedict Okafor.*Changed.*I agree/);
  await knobs.emitAs(ben, 'deleteMessage', { messageID: [id(2)], delForAll: true });
  // The answer keeps its pin; only the quote in it changes.
  await until(drawerText).toMatch(/Note 1.*Deleted message.*I agree/);
});

test('the keyboard reaches nothing that the drawer covers, and goes back to the message when it closes', async () => {
  await openWithNotes(2, [1, 2]);
  await until(barTitle).toBe('Pinned message #2');
  part('.js-message-text').focus();
  // Two steps back from the end of the five letters leave the caret at 3, which the test finds
  // again after the drawer has closed.
  await userEvent.keyboard('Draft{ArrowLeft}{ArrowLeft}');
  // Tries to focus each place and returns those that accept it. An empty list means that the
  // keyboard reaches none of them.
  const covered = () => {
    const isReached = (selector: string) => {
      part(selector).focus();
      return part(selector).contains(document.activeElement);
    };
    return ['.dialog-chat', '.pinned-banner > :last-child', '.dialog-keyboard [contenteditable]'].filter(isReached);
  };
  await press('All pinned messages');
  await until(drawerText).toContain('2 pinned messages');
  await until(covered).toEqual([]);
  await userEvent.keyboard('{Escape}');
  await until(() => document.activeElement).toBe(part('.js-message-text'));
  // Checked before covered() is called again, because that moves the focus itself.
  expect(getSelection()?.anchorOffset).toBe(3);
  expect(covered()).toHaveLength(3);
});

test('behind the open drawer the history costs no drawing, and keeps its place while messages come', async () => {
  const { benWrites, room } = await openWithNotes(40, [1, 2]);
  // The message comes while the drawer hides the history. Its row must exist before Escape, so the
  // test sees how the view stands after a change made out of sight.
  const duringDrawer = async (text: string) => {
    await press('All pinned messages');
    await until(() => [part('.dialog-chat'), part('.pinned-banner__title')].map((el) => el.checkVisibility())).toEqual([
      false,
      false,
    ]);
    const id = await benWrites(room, text);
    await until(() => rowOf(id)).toBeTruthy();
    await userEvent.keyboard('{Escape}');
    await until(drawerText).toBe(undefined);
    return rowOf(id);
  };
  // The view stood at the end, so it must have followed the new message.
  expect(isInSight(await duringDrawer('At the end'))).toBe(true);

  await scrollTo(part('.dialog-chat').scrollTop - 200);
  const row = drawnRows().findLast(isInSight) as HTMLElement;
  const { top } = row.getBoundingClientRect();
  await duringDrawer('Below the view');
  // Scrolled up, the view must stay: with 0 digits toBeCloseTo allows less than half a pixel.
  expect(row.getBoundingClientRect().top).toBeCloseTo(top, 0);
});

test('the list agrees with the server after repeated, racing and lost events', async () => {
  const { knobs, anna, id, pin, unpin, room } = await openWithNotes(5, [2]);
  // The expected numbers go from the newest message to the oldest, whatever the order of pinning.
  const listed = (...numbers: number[]) => until(() => cachedIds('short', room)).toEqual(numbers.map(id));
  await until(barTitle).toBe('Pinned message');

  // An unpin of Note 5, which is not pinned, and then Note 4 pinned by both Anna and Ben: the
  // first must do nothing, the second must leave one entry.
  await knobs.emitTo(anna, 'messagesUnpinned', { chatId: room, ids: [id(5)] });
  await knobs.pin(anna, [id(4)], false);
  await pin(4);
  await listed(4, 2);
  await until(barTitle).toBe('Pinned message #2');

  // Note 3 cannot be fetched yet while later events go by. It must still take its place between 4
  // and 2, and Note 5, pinned and unpinned meanwhile, must not come back.
  await knobs.hold(`/message/${id(3)}`);
  await pin(3);
  await pin(1);
  await pin(5);
  await unpin(5);
  await knobs.release();
  await listed(4, 3, 2, 1);
  await until(barTitle).toBe('Pinned message #4');

  await knobs.withholdNext('messagesUnpinned');
  await unpin(1);
  // The unpin was never announced, so only a new look at the server after the reconnect can tell
  // that Note 1 has gone.
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await until(() => [barTitle(), barText()]).toEqual(['Pinned message #3', 'Note 4']);
});

test('a pin whose event was lost is there when the drawer opens again, and in the bar', async () => {
  const { knobs, id, pin, unpin, room } = await openWithNotes(3, [1, 2]);
  await until(barTitle).toBe('Pinned message #2');
  await press('All pinned messages');
  await until(drawerText).toContain('2 pinned messages');
  await userEvent.keyboard('{Escape}');
  // From here on the client knows nothing of Note 3 until it asks again.
  await knobs.withholdNext('messagesPinned');
  await pin(3);

  await press('All pinned messages');
  await until(drawerText).toMatch(/^3 pinned messages.*Note 3/);
  // What the drawer learns must reach the short list too, or the bar would go on without the third
  // pin.
  await until(() => cachedIds('short', room)).toEqual([3, 2, 1].map(id));

  await userEvent.keyboard('{Escape}');
  const countReads = async () => (await stage.server.requests(`/pinned/${room}`)).length;
  const readsBefore = await countReads();
  await press('All pinned messages');
  // Each opening costs one read, even when the list is already in the cache.
  await expect.poll(countReads).toBe(readsBefore + 1);

  await userEvent.keyboard('{Escape}');
  await knobs.hold(`/pinned/${room}`);
  await press('All pinned messages');
  await expect.poll(countReads).toBe(readsBefore + 2);
  // The answer is still held, so the count can fall to 2 only through the unpin event.
  await unpin(2);
  await until(drawerText).toMatch(/^2 pinned messages/);
  await knobs.release();
});

test('the walk starts over although a broken entry keeps the list from getting full', async () => {
  const { knobs, anna, room } = await openWithNotes(3, [1, 2, 3]);
  await until(barTitle).toBe('Pinned message #3');
  const path = `/message/list/pinned/${room}/short`;
  const whole = (await knobs.requestAs(anna, `GET ${path}`)) as { list: unknown[] };
  // A copy of the real answer with its middle entry made null: of three pins two can be listed,
  // and the walk must not wait for a third.
  const data = { ...whole, list: whole.list.with(1, null) };
  await knobs.answerWith({ path, method: 'GET', body: { code: 1, data, time: 1 }, times: 9 });
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_RECONNECT);
  await until(() => cachedIds('short', room)).toHaveLength(2);
  // The broken entry is passed over, so the walk goes from #3 straight to #1, and the next press
  // starts again at the newest.
  await walkTo(1);
  await walkTo(3);
});

test('paging on after an unpin shows no pin twice and skips none', async () => {
  const desk = await annaAtHerDesk(stage);
  const room = await stage.server.knobs.addPinnedChat(45);
  // In this chat each fourth message is pinned, starting with the first; reversed, the list runs
  // from the newest, as the cache does.
  const pinned = (await desk.idsOf(room)).filter((_, index) => index % 4 === 0).reverse();
  await desk.open(room);
  await until(barTitle).toBe('Pinned message #45');
  await press('All pinned messages');
  await until(drawerText).toContain('45 pinned messages');

  // splice takes the third newest out of the expected list and hands over its id in one step. Of
  // the first 20 pins 19 remain, so a next page counted from 20 would skip one.
  await stage.server.knobs.emitAs(desk.ben, 'unpinMessage', { messageId: pinned.splice(2, 1)[0] });
  await until(drawerText).toContain('44 pinned messages');
  await until(() => {
    // Each poll scrolls to the top again, which asks for the next older page until all 44 are
    // there.
    part('#message-list').scrollTop = 0;
    return cachedIds(room);
  }).toEqual(pinned);

  await until(async () => {
    await scrollTo(0);
    // False as long as the oldest pin is out of sight, so the poll goes on. Several of the oldest
    // pins may be in view together, hence #1 to #4; the end mark keeps #41 out.
    return isInSight(rowOf(pinned.at(-1) ?? '')) && barTitle();
  }).toMatch(/#[1-4]$/);
  expect(cachedIds('short', room)).toEqual(pinned);
});

test('a pin that comes while an older page is on its way takes no other from the drawer', async () => {
  const { knobs } = stage.server;
  const desk = await annaAtHerDesk(stage);
  const room = await knobs.addPinnedChat(45);
  const pinned = (await desk.idsOf(room)).filter((_, index) => index % 4 === 0).reverse();
  await desk.open(room);
  await press('All pinned messages');
  await until(() => cachedIds(room)).toHaveLength(20);

  // Held before the scrolling, so that the second page is still on its way when the new pin comes.
  await knobs.hold(`/pinned/${room}`);
  await until(async () => {
    part('#message-list').scrollTop = 0;
    return (await stage.server.record()).requests.filter(({ path }) => path.endsWith(`/pinned/${room}`)).length;
  }).toBe(2);
  const isOldestListed: unknown[] = [];
  // Runs at every change of the cache and not only at the end, since a pin that is lost and comes
  // back would otherwise go unnoticed. pinned[19] is the oldest of the first 20, the one a new pin
  // would push out.
  const look = () => isOldestListed.push(cachedIds(room)?.includes(pinned[19] ?? ''));
  stage.onClose(queryClient.getQueryCache().subscribe(look));
  const newest = await desk.benWrites(room, 'The plan');
  await knobs.pin(desk.ben, [newest]);
  await knobs.release();
  // Two pages of 20 and the new pin make 41; of these the first 40 are compared: the new one and
  // 39 old ones.
  await until(() => cachedIds(room)?.slice(0, 40)).toEqual([newest, ...pinned.slice(0, 39)]);
  expect(isOldestListed).not.toContain(false);
  await until(drawerText).toContain('46 pinned messages');
});

test('a drawer that opens again pages on while it still compares itself with the server', async () => {
  const { knobs } = stage.server;
  const desk = await annaAtHerDesk(stage);
  const room = await knobs.addPinnedChat(45);
  const countReads = async () => (await stage.server.requests(`/pinned/${room}`)).length;
  await desk.open(room);
  await press('All pinned messages');
  await until(() => cachedIds(room)).toHaveLength(20);
  await userEvent.keyboard('{Escape}');
  await until(drawerText).toBe(undefined);

  await knobs.hold(`/pinned/${room}`);
  await press('All pinned messages');
  // The second read is the drawer comparing itself with the server, and it stays unanswered.
  await until(countReads).toBe(2);
  await until(() => {
    part('#message-list').scrollTop = 0;
    return countReads();
  }).toBe(3);
  // The third read, for the older page, was asked for while the second was pending. Both now get
  // their answers, and 20 + 20 pins must be there without a fourth read.
  await knobs.release();
  await until(() => cachedIds(room)).toHaveLength(40);
  expect(await countReads()).toBe(3);
});

test('the bar moves no message by coming or going, and follows the scrolling', async () => {
  const { id, pin, unpin } = await openWithNotes(40, []);
  await scrollTo(part('.dialog-chat').scrollTop - 200);
  const row = drawnRows().findLast(isInSight) as HTMLElement;
  const { top } = row.getBoundingClientRect();
  // Pinning brings the bar and unpinning takes it away; the same row is measured after each.
  for (const [change, title] of [
    [pin, 'Pinned message'],
    [unpin, undefined],
  ] as const) {
    await change(5);
    await until(barTitle).toBe(title);
    // Waits one more frame, so that a shift that comes only with the drawing is seen as well.
    await nextFrame();
    expect(row.getBoundingClientRect().top).toBeCloseTo(top, 0);
  }

  await pin(5, 30);
  await until(barText).toBe('Note 30');
  await scrollTo(0);
  await until(barText).toBe('Note 5');
  // Far beyond the end; the browser stops at the last possible position.
  await scrollTo(1e6);
  await until(() => [barText(), isInSight(rowOf(id(40)))]).toEqual(['Note 30', true]);
});

test('each kind of chat asks its own questions and sends its own wishes', async () => {
  const { anna, ben, open, sent } = await annaAtHerDesk(stage);
  const { knobs, roomId } = stage.server;
  const created = await knobs.requestAs(anna, 'POST /room/', { name: 'News', users: ben, readOnly: 1 });
  const channelId = (created as { room: { _id: string } }).room._id;
  // Each row holds the partner or room, the question, the label of the checkbox or null, the two
  // flags the server must receive, and the ending of the question about unpinning. pinForAll also
  // decides whether the box is clicked.
  const cases = [
    [ben, 'Pin this message in the chat?', 'Also pin for Ben Okafor', true, true, ' for yourself and for Ben Okafor'],
    [ben, 'Pin this message in the chat?', 'Also pin for Ben Okafor', false, false, ' for yourself'],
    [anna, 'Pin this message?', null, false, false, ''],
    [
      `3-${roomId}`,
      'Pin this message for everyone in the group?',
      'Notify all participants',
      true,
      false,
      ' for everyone in the group',
    ],
    [`3-${channelId}`, 'Pin this message in the channel?', null, true, true, ' for everyone in the channel'],
  ] as const;

  for (const [to, question, checkbox, pinForAll, notifyOthers, forWhom] of cases) {
    const message = await knobs.write(anna, to, 'Keep this');
    const { dialog } = await open(message.roomID);
    MessagePinModalStore.getState().open({ id: message._id, created: message.created });
    // The text of the question includes the label of its checkbox, so the two are compared joined
    // together.
    await until(() => document.querySelector('.pin-question')?.textContent).toBe(question + (checkbox ?? ''));
    // For Ben the click turns both flags on; in the group it leaves notifyOthers false. The
    // channel has no box to click.
    if (checkbox && pinForAll) await page.getByText(checkbox).click();
    await press('Pin');
    await until(barText).toBe('Keep this');
    expect((await sent('pinMessages')).at(-1)).toEqual({ ids: [message._id], pinForAll, notifyOthers });

    await press('Unpin the message');
    await until(() => document.querySelector('.pin-question')?.textContent).toBe(`Unpin this message${forWhom}?`);
    await press('Unpin');
    await until(barText).toBeUndefined();
    expect((await sent('unpinMessage')).at(-1)).toEqual({ messageId: message._id });
    // Each chat's dialog goes before the next one opens, so that the look at what is left behind
    // covers all five.
    dialog.remove();
  }
  // The lists may leave the cache a little later, hence the poll. A handler still registered would
  // mean that a closed dialog goes on listening.
  await until(() => queryClient.getQueryCache().findAll({ queryKey: ['pinned-message-queries'] })).toEqual([]);
  const stores = [ReactionsChangedGlobalHandlerStore, UpdateMessageErrorGlobalHandlerStore];
  expect(stores.map((store) => store.getState().handlers.size)).toEqual([0, 0]);
});

test("a channel's reader can look at its pins, and is offered to unpin none", async () => {
  const { anna, ben, open } = await annaAtHerDesk(stage);
  const { knobs } = stage.server;
  const created = await knobs.requestAs(ben, 'POST /room/', { name: 'News', users: anna, readOnly: 1 });
  const channel = `3-${(created as { room: { _id: string } }).room._id}`;
  const ids = [await knobs.write(ben, channel, 'First'), await knobs.write(ben, channel, 'Second')].map(
    ({ _id }) => _id,
  );
  await knobs.pin(ben, ids.slice(0, 1));
  await open(channel);
  // Waits for the bar first, for without it there would be no buttons and the count of 0 would
  // prove nothing.
  await until(barText).toBe('First');
  // Matches any button with "unpin" in its name, so it covers the one for a single message and the
  // one for all.
  const offers = () => page.getByRole('button', { name: /unpin/i }).elements().length;
  expect(offers()).toBe(0);
  await knobs.pin(ben, ids);
  await page.getByRole('button', { name: 'All pinned messages' }).click();
  await until(drawerText).toMatch(/First.*Second/);
  expect(offers()).toBe(0);
});

test('an older server is not asked for pins', async () => {
  // One message is pinned, so the missing bar is due to the server's version and not to an empty
  // list.
  const { room } = await openWithNotes(1, [1], '1.10.3');
  expect([barTitle(), await stage.server.requests(`/${room}/short`)]).toEqual([undefined, []]);
});
