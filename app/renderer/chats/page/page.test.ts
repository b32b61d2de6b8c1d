/*
 * Drives the chats page in a browser against a test server and checks what the user would see.
 * Before a test starts, a message from the second account gives the signed-in user a direct chat,
 * the page is shown and the row of that chat is awaited. Chats are then opened by clicks on rows
 * or by events on the chats channel, and the outcome is read from the document, from the channel's
 * replies and from the shared app state. Many tests hold or fail a server answer to fix the order
 * in which things happen.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { claimKey } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { injector } from '../../core/injector';
import { goToSourceMessage } from '../../message-actions';
import {
  ChatModel,
  FoundMessageChatModel,
  findListedChat,
  targetChoice,
  toggleChatInfoPanel,
} from '../../records/chats';
import { onBus, ownId } from '../../records/chats/chats.fixture';
import {
  getSearchDialogMessageInitialized,
  MessageModel,
  setSearchDialogMessageInitialized,
} from '../../records/messages';
import { loginByLinkState } from '../../records/rooms';
import { BackgroundCoverType } from '../../records/settings';
import { watchListeners } from '../../testing';
import { ChatContentView } from '..';
import { activeNames, chatsStageEachTest, choose, names, row, rowElement } from '../testing/chatsStage';

const stage = chatsStageEachTest({ hasSamples: true });
const chats = channel('chats-channel');
/**
 * Asks the page itself over the channel. The answer is undefined while no chat is shown, and the
 * tests rely on that to tell a closed chat.
 */
const shownChat = () => chats.request(APP_EVENTS.CHAT_MODEL) as ChatModel | undefined;
const shownName = () => shownChat()?.getChatInfo().title;
const isBlurred = () => document.querySelector('.handle-blur--active') !== null;
const startView = page.getByText('Select a chat to start messaging');
const open = async (name: string) => (await row(name)).click();
/**
 * Knows two chats: the group takes the prefix 3- before the server's room id, and any other name
 * means the direct chat from the second account.
 */
const listed = (name: string) => {
  const roomID = name === 'Weekly sync' ? `3-${stage.server.roomId}` : fromBen.roomID;
  return findListedChat(roomID ?? '') as ChatModel;
};

let view: ChatContentView;
let fromBen: { roomID?: string; _id?: string };

/**
 * The mock counts from the moment of this call, so it has to be set up before the step whose
 * events are to be counted.
 */
function hear(name: keyof typeof APP_EVENTS, source: { on(name: string, handler: () => void): unknown } = chats) {
  const heard = vi.fn();
  source.on(APP_EVENTS[name], heard);
  return heard;
}

/** From outside the composer, which takes the key itself. */
async function pressEscape(): Promise<void> {
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Escape}');
}

beforeEach(async () => {
  const [anna, ben] = stage.server.accounts;
  fromBen = await stage.server.knobs.write(ben.id, anna.id, 'Hi');
  // coverFrame toggles the active class on elements with this one, so this gives isBlurred an
  // element to find.
  stage.page.insertAdjacentHTML('beforeend', '<div class="handle-blur"></div>');
  view = stage.show(new ChatContentView());
  view.$el.css('height', 650);
  await row('Ben Okafor');
});

test('one chat is open at a time, and after Escape it counts and opens again', async () => {
  const ready = hear('CHATS_READY');
  await open('Weekly sync');
  await open('Ben Okafor');
  expect([activeNames(), shownName(), startView.query()]).toEqual([['Ben Okafor'], 'Ben Okafor', null]);
  // Two chats were opened, so two ready events are due. They are polled for because they may come
  // after the clicks have returned.
  await expect.poll(() => ready.mock.calls.length).toBe(2);

  await pressEscape();
  await expect.element(startView).toBeVisible();
  expect([activeNames(), attention.isOpen(fromBen.roomID), appStateManager.isCurrentChat()]).toEqual([
    [],
    false,
    false,
  ]);

  // Fetching the record while its chat is closed must not keep the same row from opening it again.
  await listed('Ben Okafor').fetch();
  await open('Ben Okafor');
  expect(shownName()).toBe('Ben Okafor');
});

test.each([
  ['Leave group', 'You are the only administrator in the group Weekly sync'],
  ['Delete', 'Are you sure you want to delete the group? Weekly sync'],
])('a late question about one group takes no place of that which "%s" has asked about another', async (item, name) => {
  const [anna, ben, vera] = stage.server.accounts;
  const { knobs } = stage.server;
  const club = { name: 'Book club', users: `${anna.id},${ben.id}` };
  const { room } = (await knobs.requestAs(vera.id, 'POST /room', club)) as { room: { _id: string } };
  await row('Book club');
  // Holds the server's answer about the second group, so that its leave dialog is still undecided
  // when the menu of the first group asks its own question.
  await knobs.hold(`/room/${room._id}/user/${anna.id}`);
  const late = view.renderRoomLeaveModal(findListedChat(`3-${room._id}`) as ChatModel);
  await choose('Weekly sync', item);
  // Reads the labels of all dialogs in the document, so a late one would show up whether it
  // replaced the first or stood beside it.
  const questions = () =>
    page
      .getByRole('dialog')
      .elements()
      .map(({ ariaLabel }) => ariaLabel);
  await expect.poll(questions).toEqual([name]);
  await knobs.release();
  // The late call has to run to its end before the second look, or the list would be unchanged
  // merely because the answer had not been handled yet.
  await late;
  expect(questions()).toEqual([name]);
});

test('what is typed on the row of the open chat is written there, and on another row nowhere', async () => {
  await open('Ben Okafor');
  const field = () => document.querySelector('#chat-dialog .js-message-text') as HTMLElement;
  await expect.poll(() => document.activeElement).toBe(field());
  // The row of the closed chat comes first. Had its letters been kept anywhere in the field, the
  // text at the end would read "GoodSee you" instead of "See you".
  for (const [name, keys] of [
    ['Weekly sync', 'Good'],
    ['Ben Okafor', 'See you'],
  ] as const) {
    rowElement(name).focus();
    await userEvent.keyboard(keys);
  }
  expect(field().textContent).toBe('See you');
});

test('Escape ends a dialog before the chat that has opened under it, and then leaves the keys to the list', async () => {
  const closeDialog = vi.fn();
  // The key is claimed before the chat opens, so the dialog is the older holder and must still
  // come first. It releases its claim on the first Escape, which lets the second one reach the
  // chat.
  const dialog = claimKey('escape', 'invitation', () => {
    closeDialog();
    dialog.release();
  });
  await open('Ben Okafor');
  await pressEscape();
  expect([closeDialog.mock.calls.length, shownName()]).toEqual([1, 'Ben Okafor']);

  await pressEscape();
  await expect.element(startView).toBeVisible();
  // None of its rows: the next letters would go to somebody else.
  expect(document.activeElement?.matches('#chat-contacts .js-scroll')).toBe(true);
  // With the focus on the scroll area, none of these keys may open a chat. The arrow key below
  // then moves the focus onto a row.
  await userEvent.keyboard(' {Shift}{Enter}');
  await expect.element(startView).toBeVisible();
  await userEvent.keyboard('{ArrowDown}');
  expect(document.activeElement?.matches('#chat-contacts li')).toBe(true);
});

test('Escape in a call leaves its chat open: beside it the key leads back to the text, over the page nowhere', async () => {
  await open('Ben Okafor');
  stage.page.insertAdjacentHTML('beforeend', '<div class="conference"><button>Mute</button></div>');
  stage.page.querySelector<HTMLElement>('.conference > button')?.focus();
  await userEvent.keyboard('{Escape}');
  // The key was pressed on a button inside the call, so it moves the focus to the composer and
  // leaves the chat as it is.
  expect([shownName(), document.activeElement?.matches('.js-message-text')]).toEqual(['Ben Okafor', true]);

  // An inert view is how the page looks while the call covers it. Escape then closes nothing, and
  // works again once the view is no longer inert.
  view.el.inert = true;
  await pressEscape();
  expect(shownName()).toBe('Ben Okafor');
  view.el.inert = false;
  await pressEscape();
  await expect.element(startView).toBeVisible();
});

test('in a narrow window Escape makes a docked call small before it closes the chat, also from the text', async () => {
  const panel = () => appStateManager.state.get('infoPanel')?.get('closed');
  // The two passes take different ways to the same result: in the first the composer has the focus
  // and gets the key, in the second pressEscape has taken the focus away before.
  for (const isWriting of [true, false]) {
    await open('Ben Okafor');
    // The argument says whether the panel is closed, so false opens it. The first Escape must turn
    // that into true while the chat stays open, and the second one, with the call gone, closes the
    // chat.
    toggleChatInfoPanel(false);
    const call = Object.assign(document.createElement('div'), { className: 'conference-modal' });
    document.querySelector('#conference-modal-mode')?.append(call);
    const press = async () => {
      if (isWriting) view.$('#chat-dialog .js-message-text').trigger('focus');
      await (isWriting ? userEvent.keyboard('{Escape}') : pressEscape());
    };
    await press();
    expect([shownName(), panel()]).toEqual(['Ben Okafor', true]);
    call.remove();
    await press();
    await expect.element(startView).toBeVisible();
  }
});

test('the open chat comes back in the contacts and in the chats, and goes at its deletion with its search', async () => {
  await open('Weekly sync');
  const record = shownChat();
  for (const activeTab of ['contacts', 'calls', 'chats']) {
    view.render({ activeTab });
    // The comparison is by identity: after the calls, where no chat is shown, the very same record
    // has to come back and not a new one for the same room.
    await expect.poll(shownChat).toBe(activeTab === 'calls' ? undefined : record);
  }
  expect(activeNames()).toEqual(['Weekly sync']);

  const roomId = record?.roomID ?? '';
  // The room id carries the prefix 3-, and the slice takes it off to get the bare id of the room.
  setSearchDialogMessageInitialized(true, 'plan', { chatType: 3, roomId, _id: roomId.slice(2) });
  // Puts the focus into the part of the page that the deletion takes away. The arrow key at the
  // end shows that the keyboard has gone over to the list and is not lost.
  view.$('#chat-dialog .js-message-text').trigger('focus');
  // The deletion of another room comes first, to show that the search in the open chat ends only
  // with its own room.
  onBus('DELETE_ROOM', { roomID: fromBen.roomID });
  expect(getSearchDialogMessageInitialized()).toBe(true);
  onBus('DELETE_ROOM', { roomID: roomId });
  await expect.element(startView).toBeVisible();
  expect([appStateManager.isCurrentChat(), record?.hasEnded]).toEqual([false, true]);
  expect(getSearchDialogMessageInitialized()).toBe(false);
  await userEvent.keyboard('{ArrowDown}');
  expect(document.activeElement?.matches('#chat-contacts li')).toBe(true);
});

test('changes of section leave no handler behind, and neither does the page', async () => {
  const sources = [eventBus, chats, channel('app-channel'), channel('search-channel'), channel('socket-channel')];
  // Backbone keeps handlers by event name in `_events`, which does not exist before the first
  // subscription, hence the empty fallback. The result is one total for each source.
  const handlers = () => sources.map((source) => Object.values(Reflect.get(source, '_events') ?? {}).flat().length);
  // The page that the setup has shown goes first, so that the counts taken next are those without
  // a page.
  view.remove();
  const [before, listeners] = [handlers(), watchListeners()];

  view = stage.show(new ChatContentView());
  const withPage = handlers();
  // The round enters the chats twice, so a handler that was added on entering and not taken off on
  // leaving would raise a count.
  for (const activeTab of ['contacts', 'chats', 'calls', 'chats']) view.render({ activeTab });
  expect(handlers()).toEqual(withPage);

  view.remove();
  // With the page gone nobody answers the state request any more, so it must give undefined, and
  // the counts must be back at those from before.
  expect([handlers(), listeners(), chats.request(APP_EVENTS.CHATS_STATE_REQUEST)]).toEqual([before, [], undefined]);
});

test('a copy opens the listed record, and is active no longer than that', async () => {
  const copy = new ChatModel({ roomID: fromBen.roomID });
  chats.trigger(APP_EVENTS.CHAT_SELECT_REQUEST, copy);
  // The copy has nothing but the room id. The page looks up the listed record by it and shows that
  // one, yet marks the copy as active too, until another chat opens.
  expect([shownChat() === listed('Ben Okafor'), copy.get('isActive')]).toEqual([true, true]);

  await open('Weekly sync');
  expect([activeNames(), copy.get('isActive')]).toEqual([['Weekly sync'], false]);
});

test('a chat with oneself opens as the saved messages', () => {
  // The user's own id stands on both sides of the room id, and that is what makes this direct chat
  // the saved messages.
  const own = new ChatModel({ roomID: `1-${ownId()}-${ownId()}`, chatId: ownId(), chatType: 1 });
  chats.trigger(APP_EVENTS.CHAT_SELECT_REQUEST, own);
  expect(shownName()).toBe('Saved Messages');
});

test('a found message opens its listed chat, reads nothing by that, and another one only scrolls there', () => {
  const toGo = vi.spyOn(appStateManager, 'setMessageToGo');
  onTestFinished(() => toGo.mockRestore());
  const [selected, goneTo] = [hear('CHAT_SELECTED', eventBus), hear('GO_TO_MESSAGE', eventBus)];
  // Two separate models point to the same message. The first has to open the chat and the second
  // finds it open, so the page selects a chat once, sets a message to go to once and asks for one
  // scroll.
  const hits = [1, 2].map(() => new FoundMessageChatModel({ roomID: fromBen.roomID, message: { _id: fromBen._id } }));
  const unreadCount = listed('Ben Okafor').get('unreadCount');

  for (const hit of hits) chats.trigger(APP_EVENTS.CHAT_MESSAGE_SELECT_REQUEST, hit);

  expect([shownChat() === listed('Ben Okafor'), listed('Ben Okafor').get('unreadCount')]).toEqual([true, unreadCount]);
  expect([toGo, selected, goneTo].map((call) => call.mock.calls.length)).toEqual([1, 1, 1]);
  // The active mark moves on to the hit chosen last, although both belong to the same chat.
  expect(hits.map((hit) => hit.get('isActive'))).toEqual([false, true]);
});

test('a room that is not listed opens when it has come, unless the user has opened another chat meanwhile', async () => {
  const { knobs } = stage.server;
  const roomID = String(fromBen.roomID);
  // Takes the room off the list while the server still has it, so navigating there means fetching
  // it first.
  onBus('DELETE_ROOM', { roomID });
  await knobs.hold(`/chat/${roomID}`);
  chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
  await open('Weekly sync');
  await knobs.release();
  // This fetch asks for the same room after the release, which gives the page's held request time
  // to be answered. Without it the name could be checked before the late answer had a chance to
  // replace the open chat.
  await new ChatModel({ roomID }).fetch();
  expect(shownName()).toBe('Weekly sync');

  chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
  await expect.poll(shownName).toBe('Ben Okafor');
  // The room is open without a row in the list, so no row is active. Its earlier deletion must not
  // leave the newly fetched record marked as ended.
  expect([activeNames(), shownChat()?.hasEnded]).toEqual([[], false]);
});

test('a room that is slow in coming or refused says so, until it opens or the user goes on', async () => {
  const { knobs } = stage.server;
  const roomID = String(fromBen.roomID);
  onBus('DELETE_ROOM', { roomID });
  const loader = () => document.querySelector('.awaited-chat [aria-busy]');
  const retry = page.getByRole('button', { name: 'Try again' });
  await open('Weekly sync');
  await knobs.hold(`/chat/${roomID}`);
  chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
  expect([loader()?.checkVisibility(), shownName()]).toEqual([true, 'Weekly sync']);
  // Set while the request is still held, so that the release lets it fail.
  await knobs.answerWith({ path: `/chat/${roomID}`, status: 500 });
  await knobs.release();
  await expect.element(page.getByText('The chat could not be opened')).toBeVisible();
  await open('Weekly sync');
  expect([retry.query(), loader()]).toEqual([null, null]);

  await knobs.hold(`/chat/${roomID}`);
  chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
  // Writing on in the open chat counts as going on, just as opening another chat does: the loader
  // disappears although the request is still held.
  await page.getByRole('textbox').fill('I write on');
  expect(loader()).toBeNull();
  await knobs.release();

  await knobs.answerWith({ path: `/chat/${roomID}`, status: 500 });
  chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
  // The 500 is used up by the first request, so the second attempt gets the real room.
  await retry.click();
  await expect.poll(shownName).toBe('Ben Okafor');
  expect([retry.query(), loader(), shownChat()?.hasEnded]).toEqual([null, null, false]);
});

test('a room in which the user is no more says so', async () => {
  await open('Weekly sync');
  chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID: '3-left' });
  const notice = page.getByRole('dialog');
  await expect.element(notice).toHaveTextContent('This chat was deleted, or you are no longer in it');
  expect(shownName()).toBe('Weekly sync');
});

const openRoom = (roomID: string) => chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID });
const openSource = (forwardRoomID: string) => goToSourceMessage(new MessageModel({ forwardRoomID }));

// Each case gives the place that has the focus and the way in which the other room is asked for:
// by the navigation event, or from a forwarded message to its source.
test.each([
  ['its row', () => rowElement('Weekly sync'), openRoom],
  ['its history', () => document.querySelector('#chat-dialog .dialog-chat') as HTMLElement, openRoom],
  ['a saved copy of a message there', () => rowElement('Weekly sync'), openSource],
])('what is typed while another room is awaited reaches no open chat from %s', async (_name, place, choose) => {
  const { knobs } = stage.server;
  const roomID = String(fromBen.roomID);
  onBus('DELETE_ROOM', { roomID });
  await open('Weekly sync');
  const field = document.querySelector('#chat-dialog .js-message-text');
  await expect.poll(() => document.activeElement).toBe(field);
  // The text is compared with what the field held before, so the test needs no assumption that it
  // starts out empty.
  const text = field?.textContent;
  place().focus();
  // The answer is held while the letters are typed, so they fall into the time when one chat is
  // still open and the other is already awaited.
  await knobs.hold(`/chat/${roomID}`);
  choose(roomID);
  await userEvent.keyboard('yes');
  expect(field?.textContent).toBe(text);
  await knobs.release();
  await expect.poll(shownName).toBe('Ben Okafor');
});

test('a chat that a link has led to opens once, also when it was open already', async () => {
  const link = { isChatOpenedByLink: false, roomID: `3-${stage.server.roomId}`, linkUrl: 'code' };
  const followed = { isChatOpenedByLink: true, isJoinGroupByLinkCompleted: true, roomID: null };
  loginByLinkState.merge(link);
  view.render({ activeTab: 'chats' });
  await expect.poll(activeNames).toEqual(['Weekly sync']);
  // Following the link uses it up: the room id is null, and linkUrl must be gone too, since
  // toEqual would report any defined value left there.
  expect(loginByLinkState.read()).toEqual(followed);

  loginByLinkState.merge(link);
  // The chat is open already and the request now comes by an event instead of a render. The link
  // has to be used up all the same, or it could be followed again later.
  eventBus.trigger(APP_EVENTS.OPEN_JOIN_GROUP_MODAL, link.roomID);
  expect(loginByLinkState.read()).toEqual(followed);
});

test('a chat that a link has led to takes the keyboard from a field that nobody has entered, and from no other', async () => {
  const search = document.createElement('input');
  stage.page.append(search);
  const openByLink = async (name: string, roomID = '') => {
    loginByLinkState.merge({ isChatOpenedByLink: false, roomID });
    eventBus.trigger(APP_EVENTS.OPEN_JOIN_GROUP_MODAL, roomID);
    await expect.poll(shownName).toBe(name);
    return document.querySelector('#chat-dialog .js-message-text');
  };

  // Focus set by script stands for a field that nobody has entered, so the composer may take the
  // keyboard. The real click further down makes the same field one that the user has entered, and
  // the letters typed then must stay in it.
  search.focus();
  const field = await openByLink('Weekly sync', `3-${stage.server.roomId}`);
  await expect.poll(() => document.activeElement).toBe(field);

  await userEvent.click(search);
  await openByLink('Ben Okafor', fromBen.roomID);
  await userEvent.keyboard('ver');
  expect(search.value).toBe('ver');
});

test('the start view follows the search and the appearance settings', async () => {
  channel('search-channel').trigger(APP_EVENTS.HEADER_SEARCH_ALL, 'benj');
  await expect.element(page.getByText('Select a chat in the search results to see more details')).toBeVisible();

  const settings = injector.get('settings.model');
  settings.gui.set({ transparency: { value: 0.4 }, backgroundCover: { value: BackgroundCoverType.Cover } });
  // Fired by hand on the settings model, because the values above were set on the nested gui
  // model.
  settings.trigger('change:gui');
  // The background is drawn by the pseudo-element, so its style has to be read there and not from
  // the element.
  const { opacity, backgroundSize } = getComputedStyle(document.querySelector('.chat-initial') as Element, '::before');
  expect([opacity, backgroundSize]).toEqual(['0.4', 'cover']);
});

test('files dropped on a row reach the composer of that chat, and a channel refuses them', async () => {
  const attached: unknown[] = [];
  // The name is read at the moment the files are handed over, which shows that the chat of the row
  // is open by then and not only afterwards.
  eventBus.on(APP_EVENTS.DRAG_AND_DROP, (files: File[]) =>
    attached.push([shownName(), ...files.map(({ name }) => name)]),
  );
  const drop = (name: string, ...files: File[]) => {
    const dataTransfer = new DataTransfer();
    for (const file of files) dataTransfer.items.add(file);
    // Events sent by dispatchEvent are handled before it returns, so the highlight can be read
    // straight after each: on at dragenter, off again at the drop.
    const highlights = ['dragenter', 'drop'].map((type) => {
      rowElement(name).dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }));
      return rowElement(name).matches('.contacts-list__item-active-drop');
    });
    expect(highlights).toEqual([true, false]);
  };
  const files = ['a.txt', 'b.txt'].map((name) => new File(['text'], name, { type: 'text/plain' }));

  await open('Weekly sync');
  drop('Ben Okafor', ...files);
  // The second drop finds the chat already open and must attach the files once more. The one on
  // the channel below adds no third entry.
  drop('Ben Okafor', ...files);
  drop('Новости компании', ...files);

  expect(attached).toEqual([
    ['Ben Okafor', 'a.txt', 'b.txt'],
    ['Ben Okafor', 'a.txt', 'b.txt'],
  ]);
  await expect.element(page.getByText('Files cannot be sent there')).toBeVisible();
});

test('in a small window the open info panel covers the messages, unless a docked call lies above them with it', async () => {
  await open('Ben Okafor');
  const told: boolean[] = [];
  const note = () => told.push(attention.isPageInSight);
  attention.events.on('change', note);
  onTestFinished(() => void attention.events.off('change', note));
  toggleChatInfoPanel(false);
  const call = Object.assign(document.createElement('div'), { className: 'conference-modal' });
  // With the panel open the page counts as out of sight, and the docked call brings it back in
  // sight. Over the whole test two changes are told, false and then true.
  document.querySelector('#conference-modal-mode')?.append(call);
  expect(attention.isPageInSight).toBe(true);
  call.remove();
  toggleChatInfoPanel(true);
  expect(told).toEqual([false, true]);
});

describe('choosing a target', () => {
  const startForward = () => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, [new MessageModel(fromBen)]);
  const channelOfOthers = () => new ChatModel({ roomID: '3-news', chatType: 3, isReadOnly: 1, room: {} });

  test('the text as it stands when a target is picked reaches it, and its chat is open by then', async () => {
    await open('Weekly sync');
    let text = 'see';
    chats.reply(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT, () => text);
    onTestFinished(() => chats.stopReplying(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT));
    const handedOver = vi.fn();
    // Notes which chat is shown at the moment of the request. If the forward were handed over
    // before its target had opened, the name would still be that of the first chat.
    chats.on(APP_EVENTS.MESSAGE_FORWARD_REQUEST, ({ draftText }) => handedOver(shownName(), draftText));
    toggleChatInfoPanel(false);

    startForward();
    expect([isBlurred(), appStateManager.state.get('infoPanel')?.get('closed')]).toEqual([true, true]);
    // Changed after the choice has started: had the text been taken at the start, "see" would
    // arrive instead of "see this".
    text = 'see this';
    await open('Ben Okafor');

    expect([handedOver.mock.calls, isBlurred()]).toEqual([[['Ben Okafor', 'see this']], false]);
  });

  test('a row that cannot receive a forward does nothing, and the open chat takes it at once', async () => {
    await open('Ben Okafor');
    const handedOver = hear('MESSAGE_FORWARD_REQUEST');
    startForward();

    rowElement('Notifications').click();
    // The click is ignored without ending the choice, so the frame stays covered and a valid
    // target can still be picked.
    expect([shownName(), isBlurred()]).toEqual(['Ben Okafor', true]);
    await open('Ben Okafor');
    expect([handedOver.mock.calls.length, isBlurred()]).toEqual([1, false]);
  });

  // The number is how many notices are due: a refused forward tells the user, while sharing a
  // contact ends without this one. In all cases no chat opens and the choice is over.
  test.each([
    ['CHAT_SELECT_REQUEST', 'MESSAGE_FORWARD_START', 1],
    ['CHAT_MESSAGE_SELECT_REQUEST', 'MESSAGE_FORWARD_START', 1],
    ['CHAT_SELECT_REQUEST', 'CONTACT_SHARE_START', 0],
  ] as const)('%s of a read-only channel ends %s', (request, start, alerts) => {
    chats.trigger(APP_EVENTS[start], []);
    chats.trigger(APP_EVENTS[request], channelOfOthers());

    expect(page.getByText('Message cannot be forwarded there').elements()).toHaveLength(alerts);
    expect([shownChat(), isBlurred(), targetChoice.isOn]).toEqual([undefined, false, false]);
  });

  test('a found chat that has no composer refuses a forward, whose text would be lost there', () => {
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_START, []);
    chats.trigger(APP_EVENTS.CHAT_SELECT_REQUEST, new ChatModel({ roomID: '5-system', chatType: 5 }));

    expect(page.getByText('Message cannot be forwarded there').elements()).toHaveLength(1);
    expect([shownChat(), isBlurred()]).toEqual([undefined, false]);
  });

  // The last value is the chat shown afterwards. Escape ends only the choice and leaves the open
  // chat, a notification goes on to its own room, and the other two leave none.
  test.each<[string, () => unknown, string | undefined]>([
    ['Escape', pressEscape, 'Weekly sync'],
    ['a change of section', () => view.render({ activeTab: 'calls' }), undefined],
    [
      'a notification',
      () => chats.trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID: String(fromBen.roomID) }),
      'Ben Okafor',
    ],
    ['the deletion of the chat', () => onBus('DELETE_ROOM', { roomID: String(shownChat()?.roomID) }), undefined],
  ])('%s cancels a forward and lifts the blur', async (_name, leave, shown) => {
    await open('Weekly sync');
    const cancelled = hear('MESSAGE_FORWARD_CANCEL');
    startForward();
    // During the choice the saved messages are third in the list. That they are no longer there
    // after the cancel shows that the list has left the order it has for choosing.
    expect(names()[2]).toBe('Saved Messages');

    await leave();

    // At least one cancel is required, not exactly one, so a way out that announces it twice
    // passes as well.
    expect([cancelled.mock.calls.length > 0, isBlurred(), shownName()]).toEqual([true, false, shown]);
    expect(names()[2]).not.toBe('Saved Messages');
  });
});
