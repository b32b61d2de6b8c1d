/*
 * Tests the reactions in a browser against a test server. Most tests sign in, let accounts write
 * or react through the server's knobs, and then check what is drawn and which requests or socket
 * events the server has recorded. Since answers and events arrive late, the checks poll until the
 * expected state appears.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { keepKeyboard } from '../components/focus';
import { socketIOManager } from '../connection/socket';
import { APP_EVENTS, eventBus } from '../core/bus';
import { activeChatContext } from '../records/chats';
import { MessageModel } from '../records/messages';
import { stageWithServerEachTest } from '../testing';
import {
  MessageDetailsModal,
  MessageFooterReactions,
  MessageFragmentReactions,
  REACTIONS_SOCKET,
  ReactionsList,
  ReactionsSelect,
  updateReactionsInMessage,
} from '.';
import { counterText } from './chips/counterText';

const stage = stageWithServerEachTest();
/**
 * The accessible name has a space between emoji and count, as in `👍 1`, while the text read by
 * `chipTexts` has none.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const chipTexts = () => [...document.querySelectorAll('.message__reaction')].map((chip) => chip.textContent);
/**
 * Gives the query strings of the requests to a path, in the order in which the server lists them.
 */
const asked = async (path: string) => (await stage.server.requests(path)).map(({ search }) => search);
const emoji = (id: string, count: number) => ({ id, type: 'emoji', emoji: id, path: null, count, myReaction: false });

/**
 * Clicks go out as real socket events, so a chip changes only after the server has answered.
 */
const handlers = {
  onAddReaction: (reactionId: string, messageId: string) =>
    socketIOManager.emit(REACTIONS_SOCKET.ADD_REACTION, { reactionId, messageId }),
  onRemoveReaction: (reactionId: string, messageId: string) =>
    socketIOManager.emit(REACTIONS_SOCKET.DELETE_REACTION, { reactionId, messageId }),
};

/**
 * Signs in as the first account and has the second one write a message, so that reactions of two
 * people can meet on it.
 */
async function messageOfBen() {
  await stage.signIn();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  const { knobs, accounts, roomId } = stage.server;
  const benId = accounts[1].id;
  const record = await knobs.write(benId, `3-${roomId}`, 'Done');
  return { knobs, benId, record, messageId: record._id };
}

// The cases sit at the edges: 1099 would round to 1.1K but is cut to 1.0K, and anything from 20000
// up reads 20K.
test.each([
  [999, '999'],
  [1000, '1.0K'],
  [1099, '1.0K'],
  [9999, '9.9K'],
  [19_999, '19K'],
  [1_000_000, '20K'],
])('a count of %i reads %s', (count, text) => {
  expect(counterText(count)).toBe(text);
});

// The user is in both `add` and `del` and still ends up with the reaction, while the one with a
// count of zero is left out.
test('a cached list takes a first reaction, and keeps one that was taken back and given in one change', async () => {
  const me = (await stage.signIn()).user._id;
  const first = updateReactionsInMessage(undefined, [{ ...emoji('👍', 1), add: [me], del: [me] }, emoji('🔥', 0)]);
  expect(first).toEqual([{ ...emoji('👍', 1), myReaction: true }]);
});

test('chips follow the server, the most given first, and a click reaches no further than the chip', async () => {
  const { knobs, benId, record, messageId } = await messageOfBen();
  const model = new MessageModel(record as never);
  const bubble = stage.page.appendChild(document.createElement('div'));
  // Stands for a message view listening below the page's root, which a chip's click must not
  // reach.
  bubble.onclick = vi.fn();
  stage.render(<MessageFooterReactions model={model} {...handlers} />, bubble);
  await expect.poll(() => socketIOManager.ioNsp?.connected).toBe(true);
  for (const reaction of ['🔥', '👍']) await knobs.react(benId, messageId, reaction);

  // The second account has given both reactions once, 🔥 first. The user's click lifts 👍 to 2 and
  // to the front; the next one takes it back, and at 1 to 1 the older 🔥 leads again.
  await button('👍 1').click();
  await expect.poll(chipTexts).toEqual(['👍2', '🔥1']);
  await expect.element(button('👍 2')).toHaveAttribute('aria-pressed', 'true');
  await button('👍 2').click();
  await expect.poll(chipTexts).toEqual(['🔥1', '👍1']);
  expect(bubble.onclick).not.toHaveBeenCalled();
});

test('the picker offers five, then 42, and the rest when its end is reached', async () => {
  const { record } = await messageOfBen();
  const model = new MessageModel(record as never);
  const menu = { onClose: vi.fn(), onOpenFullList: vi.fn() };
  stage.onClose(keepKeyboard());
  stage.render(<ReactionsSelect model={model} {...handlers} {...menu} />);
  await button('All reactions').click();
  await expect.element(button('👍')).toHaveFocus();
  // Only the press has led there.
  await userEvent.keyboard('{Enter} ');
  expect(menu.onClose).not.toHaveBeenCalled();
  // The focus is on the first cell, and one row down is six cells further.
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(button('🙏')).toHaveFocus();
  // One request for the collapsed strip and one for the open grid; the next page waits until the
  // sentinel is in view.
  expect(await asked('/reactions')).toEqual(['?size=5&page=1', '?size=42&page=1']);

  document.querySelector('.reactions-select__sentinel')?.scrollIntoView();
  // This reaction comes with the second page, so finding it shows that scrolling has loaded more.
  await button('💔').click();
  await expect.poll(() => model.get('reactions')).toMatchObject([{ emoji: '💔', myReaction: true }]);
  expect([menu.onOpenFullList.mock.calls.length, menu.onClose.mock.calls.length]).toEqual([1, 1]);
  expect(await asked('/reactions')).toHaveLength(3);
});

// The two versions lie on either side of the point where the strip becomes available.
test.each([
  ['1.10.2', []],
  ['1.10.3', ['add_reaction']],
])('with server %s the strip of a component menu sends %j', async (version, sent) => {
  await stage.server.knobs.setVersion(version);
  eventBus.trigger(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED);
  const { messageId } = await messageOfBen();
  stage.render(<ReactionsList messageId={messageId} myReactionsIds={[]} />);
  await expect.poll(() => socketIOManager.ioNsp?.connected).toBe(true);
  if (sent.length > 0) await button('🎉').click();
  const names = async () =>
    (await stage.server.record()).events.map(({ name }) => name).filter((name) => /_reaction$/.test(name));
  await expect.poll(names).toEqual(sent);
  // Without the feature not even the catalogue is requested; with it, the collapsed strip asks
  // once.
  expect(await asked('/reactions')).toHaveLength(sent.length);
});

test('an open strip follows what the user does on another device', async () => {
  const { knobs, messageId } = await messageOfBen();
  stage.render(<ReactionsList messageId={messageId} myReactionsIds={[]} />);
  await expect.element(button('🎉')).toBeVisible();
  // A reaction made before the socket has logged in could be missed, and the strip has no other
  // source for later changes.
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  for (const isGiven of [true, false]) {
    // The first account is the signed-in user, so this acts as the same person on another device.
    await knobs.react(stage.server.accounts[0].id, messageId, '🎉', isGiven);
    await expect.element(button('🎉')).toHaveAttribute('aria-pressed', String(isGiven));
  }
});

// `hologram` has no chip and vanishes, and the custom reaction has no path, so it shows the
// sticker icon with a bare 4. With `allowReactions` at 0 the room's chips are disabled.
test('component chips pass over an unknown kind, fall back without a picture, and obey the room', async () => {
  const reactions = [emoji('👍', 2), { ...emoji('x', 3), type: 'hologram' }, { ...emoji('y', 4), type: 'custom' }];
  stage.render(
    <activeChatContext.Provider
      value={{ chat: { chatId: '1', roomID: '3-1', chatType: 3, room: { allowReactions: 0 } } }}
    >
      <MessageFragmentReactions messageId="1" reactions={reactions} />
    </activeChatContext.Provider>,
  );
  await expect.poll(chipTexts).toEqual(['👍2', '4']);
  await expect.element(button('4')).toBeDisabled();
  expect(button('4').element().querySelector('svg')).not.toBeNull();
});

test('the details page through 120 readers, label their tabs, and are read afresh at the next opening', async () => {
  await stage.signIn();
  // Uses `avatar` from further down, which works because the first call comes after that
  // declaration.
  const reader = (number: number) => ({
    _id: `${number}`,
    name: `Reader ${number}`,
    avatar,
    created: 1,
    messageReadAt: 1,
  });
  const picture = { nameOnServer: 'none', originalName: 'none', mimeType: 'image/png', size: 1 };
  const avatar = { picture, thumbnail: picture };
  // The first three answers are the pages of 120 readers; the last, with a single reader, is for
  // the second opening.
  for (const [first, count] of [
    [0, 50],
    [50, 50],
    [100, 20],
    [0, 1],
  ] as const) {
    const list = Array.from({ length: count }, (_, index) => reader(first + index + 1));
    await stage.server.knobs.answerWith({
      path: '/seenby',
      body: { code: 1, time: 1, data: { list, messageId: 'm', totalCount: 120 } },
    });
  }
  const details = (
    <MessageDetailsModal
      {...{ isOpen: true, onClose() {}, messageId: 'm', seenByCount: 120, isSeenByAvailable: true }}
      {...{ isReactionsAvailable: true, reactions: [emoji('👍', 2), emoji('🔥', 3)] }}
    />
  );
  const shown = stage.render(details);
  // Each round waits for the last reader of a page, checks the number of requests so far (1, 2,
  // then 3 for 120 / 50 rounded up) and scrolls to the end to bring the next.
  for (const last of [50, 100, 120]) {
    const row = page.getByText(`Reader ${last}`, { exact: true });
    await expect.element(row).toBeInTheDocument();
    expect(await asked('/seenby')).toHaveLength(Math.ceil(last / 50));
    document.querySelector('.message-details__list')?.scrollTo(0, 99_999);
  }
  // The tabs are readers, all reactions as 2 + 3, and then one for each reaction.
  expect(
    page
      .getByRole('tab')
      .elements()
      .map((tab) => tab.textContent),
  ).toEqual(['120', '5', '👍2', '🔥3']);

  // The old modal has to be gone first, or its rows would be counted with the new ones. A single
  // row then proves that the readers were fetched again and not taken from the cache.
  shown.unmount();
  await expect.poll(() => document.querySelector('.message-details-modal')).toBeNull();
  stage.render(details);
  await expect.poll(() => page.getByRole('listitem').elements().length).toBe(1);
});
