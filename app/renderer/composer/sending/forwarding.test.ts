/*
 * Drives the composer in a browser through forwards, shared contacts and edits, and compares the
 * field, the strip, the drafts and what reaches the test server. A typical test writes something,
 * begins a mode, moves to another chat or ticks several, and then sends or gives up. Most of the
 * cases ask which chat owns which words afterwards. Time is moved by hand with passSeconds, while
 * settle and expect.poll let pending work finish, so their order within a test matters.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { pageReload } from '../../core/connectivity';
import { CHAT_TYPES } from '../../core/consts';
import { ChatModel, targetChoice } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { watchReload } from '../../testing';
import { KEYBOARD_TYPES, roomDrafts } from '..';
import { untilExamined } from '../attachments';
import { keptTexts } from '../drafts/keptTexts';
import {
  button,
  canSend,
  chats,
  comesAgo,
  composerEachTest,
  edit,
  field,
  heard,
  keys,
  menuItem,
  reply,
  startForward,
  strip,
} from '../testing/composerStage';

/**
 * Tests that type before opening a chat do so in stage.group, as the drafts they expect there
 * show.
 */
const stage = composerEachTest();
const PHOTO = {
  type: 2,
  file: { file: { name: 'webdav/files/p', originalName: 'lake.jpg', mimeType: 'image/jpeg', size: 9 } },
};
/**
 * A personal chat whose roomID is built from the first account's own id. Forwards to it end in
 * stage.saveMessages and not in a forwardMessage event.
 */
const savedMessages = () =>
  new ChatModel({ roomID: `4-${stage.server.accounts[0].id}`, chatType: CHAT_TYPES.PERSONAL });
const closeStrip = () =>
  userEvent.click(document.querySelector('.js-mode-strip .keyboard-message-preview__close') as Element);

/**
 * Choosing several has to be switched on before the chats are toggled. The chosen ones stay in the
 * shared targetChoice until the choice is sent or cancelled.
 */
function tick(chosen: ChatModel[]): void {
  targetChoice.switchSeveral(true);
  for (const chat of chosen) targetChoice.toggle(chat);
}

/** As the chats page does when a target is picked. */
function handOver(forwardMessages: MessageModel[], chat = stage.direct): void {
  // A forward that a test has already begun is not started again. The draft text is taken while
  // the old chat is still open, because open() changes the field, and handOver() comes last so
  // that the forward lands in the new chat.
  if (!targetChoice.isOn) startForward(...forwardMessages);
  targetChoice.takeDraftText();
  stage.open(chat);
  targetChoice.handOver();
}

/**
 * The menu exists only after the button has been clicked, so each option takes two steps.
 */
async function choose(option: string): Promise<void> {
  await button('Forwarding options').click();
  await menuItem(option).click();
}

test("the field's text goes with a forward as its comment, and is its own chat's draft until it has left", async () => {
  const messages = [await stage.said('One'), await stage.said('Two', {}, 'anna')];
  const ids = messages.map(({ id }) => id);
  await keys('older');
  // The pause falls in the middle of the typing, so the test covers a text of which an earlier
  // part may have been saved already. The draft must still end up as the whole "older and newer".
  stage.passSeconds(7);
  await keys(' and newer');
  startForward(...messages);
  expect(strip()).toBe(`Ben Okafor, ${stage.server.accounts[0].name} 2 messages will be forwarded`);
  handOver(messages);
  await stage.settle();
  // Until the forward leaves, the words are stored with the chat they were written in. The
  // target's draft has an empty message and just the ids to be forwarded.
  expect(stage.group.get('draftMessage')).toMatchObject({ message: 'older and newer' });
  expect(stage.direct.get('draftMessage')).toMatchObject({ message: '', forwardMessageId: ids });

  await keys('!{Enter}');
  await stage.settle();
  const { roomID } = stage.direct;
  const { events } = await stage.server.record();
  expect(stage.sent()).toMatchObject([{ roomID, message: 'older and newer!' }]);
  // The order counts: the comment reaches the server before the messages it comments on. Each
  // forwarded message also gets a localID of its own.
  expect(events.filter(({ name }) => /^(send|forward)Message/.test(name))).toMatchObject([
    { name: 'sendMessage', payload: { roomID } },
    { payload: { roomID, messageId: ids, localID: ids.map(() => expect.stringMatching(/^_\w+$/)) } },
  ]);
  // After the send nothing may be left on either side, neither the target's forward nor the
  // comment in the chat where it was written.
  expect([strip(), field().textContent, stage.direct.get('draftMessage')]).toEqual(['', '', undefined]);
  expect(stage.group.get('draftMessage')).toBeUndefined();
});

// The last two columns are what the target chat and the first chat hold in the end. A comment that
// was merely altered goes home altered: "Look" with its first letter replaced becomes "Cook"
// there. One that was selected and overwritten counts as written for the target, so it is added
// below the text waiting there, and the first chat has its old "Look" again.
test.each<[string, string, () => unknown, string, string]>([
  ['is cancelled', ' here', closeStrip, 'For Ben', 'Look here'],
  ['waits while its chat is left', ' here', () => {}, 'For Ben', 'Look here'],
  ['is cancelled', '{Backspace}p here', closeStrip, 'For Ben', 'Loop here'],
  ['waits while its chat is left', '{Home}{Delete}C', () => {}, 'For Ben', 'Cook'],
  ['gives way to a reply', '{Backspace}', async () => reply(await stage.said('Other')), 'For Ben', 'Look'],
  ['is cancelled', '{Control>}a{/Control}For Ben, too', closeStrip, 'For Ben\nFor Ben, too', 'Look'],
])('when a forward %s after "%s", each chat has its own words again', async (_name, typed, end, there, here) => {
  stage.open(stage.direct);
  await keys('For Ben');
  stage.open();
  await keys('Look');
  const message = await stage.said('One');
  startForward(message);
  handOver([message]);
  expect(field().textContent).toBe('Look');
  await keys(typed);
  await end();
  stage.open();
  expect(field().textContent).toBe(here);
  stage.open(stage.direct);
  expect(field().textContent).toBe(there);
  await stage.settle();
});

// The first column only completes the title, so the test skips it when it unpacks the row.
test.each([
  ['as it was', '', 'Look'],
  ['written on', ' here', 'Look here'],
])('a comment that leaves %s does not stay behind beside what another device adds', async (...given) => {
  const [, typed, sent] = given;
  const message = await stage.said('One');
  socketIOManager.disconnect();
  await keys('Look');
  startForward(message);
  handOver([message]);
  const { knobs, accounts } = stage.server;
  const { roomID = '' } = stage.group;
  // The second device writes its draft while this one is offline. After the reconnection the
  // server joins both texts, one per line.
  await knobs.emitAs(accounts[0].id, 'draft', { roomID, draftMessage: { message: 'From the phone' } });
  socketIOManager.connect();
  const path = `GET /user/history/chat/${roomID}`;
  const draftThere = async () => Object(await knobs.requestAs(accounts[0].id, path)).list[0].draftMessage?.message;
  await expect.poll(draftThere).toBe('From the phone\nLook');
  await keys(`${typed}{Enter}`);
  expect(stage.sent()).toMatchObject([{ message: sent }]);
  // Sending must take away just the line that was the comment. "From the phone" was never part of
  // it and has to survive on the server as well as in the field.
  await expect.poll(draftThere).toBe('From the phone');
  stage.open();
  expect(field().textContent).toBe('From the phone');
});

// The comment was written in the direct chat and brought to the group, where an edit then covers
// it. Whatever begins next, "Look" has to return to the direct chat and the changed edit has to
// stay in the group.
test.each<[string, (other: MessageModel) => unknown]>([
  ['a reply', reply],
  ['a shared contact', () => chats.trigger(APP_EVENTS.CONTACT_SHARE_START, stage.direct)],
  ['another forward', startForward],
  ['nothing else', () => {}],
])('an edit over a comment from another chat leaves its words here when %s begins', async (_name, begin) => {
  const [other, own] = [await stage.said('One'), await stage.said('Mine', {}, 'anna')];
  stage.open(stage.direct);
  await keys('Look');
  startForward(other);
  handOver([other], stage.group);
  edit(own);
  await keys(', too');
  begin(other);
  // Another forward opens the choice of targets, which must be closed before the chats are
  // visited.
  if (targetChoice.isOn) targetChoice.cancel();
  stage.open(stage.direct);
  expect(field().textContent).toBe('Look');
  stage.open();
  expect(field().textContent).toBe('Mine, too');
  await stage.settle();
});

test('what is typed behind an edit over a comment from another chat is for this one, and kept at once', async () => {
  const [other, own] = [await stage.said('One'), await stage.said('Mine', {}, 'anna')];
  stage.open(stage.direct);
  await keys('Look');
  startForward(other);
  handOver([other], stage.group);
  edit(own);
  // Enter submits the edit, and the rest is typed without waiting for the result. The new text
  // begins with "Look" on purpose: it resembles the comment from the other chat and must not be
  // mistaken for it.
  await keys('!{Enter}Look here, all');
  await expect.poll(() => own.getMessage()).toBe('Mine!');
  await stage.settle();
  await keys('!');
  // Less than half a second has to be enough for the text to be kept. The other chat still has its
  // own "Look" afterwards.
  stage.passSeconds(0.4);
  expect(keptTexts.get(stage.group.roomID ?? '')?.message).toBe('Look here, all!');
  stage.open(stage.direct);
  expect(field().textContent).toBe('Look');
  stage.open();
  expect(field().textContent).toBe('Look here, all!');
  await stage.settle();
});

// In the first row nothing had waited, so the typed "Look" is the comment and moves on. In the
// second it is typed straight behind the waiting text, with no line break between them, so the two
// cannot be told apart and the comment is empty.
test.each<[string, string, string]>([
  ['takes its comment along', '', 'Look'],
  ['leaves what had waited in the chat', 'For Ben', ''],
])('after a look at an edit, a forward that moves on %s', async (_name, waiting, along) => {
  const [other, own] = [await stage.said('One'), await stage.said('Mine', {}, 'anna')];
  stage.open(stage.direct);
  if (waiting) await keys(waiting);
  stage.open();
  handOver([other]);
  await keys('Look');
  edit(own);
  await keys('{Escape}');
  await choose('Change receiver');
  expect(field().textContent).toBe(along);
  await stage.settle();
});

// The number says how often the chats page hears a cancel. It is 0 for the refused target, because
// there the chats page itself ended the forward and needs no answer.
test.each<[string, () => unknown, number]>([
  ['its cross', closeStrip, 1],
  ['Escape in the field', () => keys('{Escape}'), 1],
  ['Escape elsewhere', () => userEvent.tab().then(() => keys('{Escape}')), 1],
  ['a reply', async () => reply(await stage.said('Other')), 1],
  ['a refused target', () => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_FINISH), 0],
])('a forward that is ended by %s leaves the text, and the chats page knows', async (_name, end, cancels) => {
  const cancelled = heard(chats, APP_EVENTS.MESSAGE_FORWARD_CANCEL);
  await keys('mine');
  expect(startForward(await stage.said('One'))).toBe('mine');
  await end();
  expect([field().textContent, cancelled.mock.calls.length]).toEqual(['mine', cancels]);
  // Ticking a chat afterwards must not wake the ended forward, which would show in the strip.
  tick([stage.direct]);
  expect(strip()).not.toContain('forwarded');
});

// The first Escape only opens a question, and the second closes that question with both chats
// still ticked. It takes a third one and a click on the button to give the forward up.
test.each<[string, () => unknown]>([
  ['in the field', () => {}],
  ['elsewhere', () => userEvent.tab()],
])('one Escape %s does not lose the chats that are ticked for a forward', async (_place, leave) => {
  startForward(await stage.said('One'));
  tick([stage.direct, stage.group]);
  await leave();
  await keys('{Escape}');
  await expect.element(page.getByRole('dialog', { name: /cancel the sending/ })).toBeVisible();
  await keys('{Escape}');
  expect([strip(), targetChoice.targets.length]).toEqual([expect.stringContaining('to 2 chat'), 2]);
  await keys('{Escape}');
  await button('Cancel the forwarding').click();
  expect(targetChoice.isOn).toBe(false);
});

// Each row puts "aside" away in its own manner and then has "Next" ready to be sent, either in the
// field or already on its way.
test.each<[string, () => unknown]>([
  [
    'a forward that has come',
    async () =>
      chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, {
        forwardMessages: [await stage.said('One')],
        draftText: 'Next',
      }),
  ],
  [
    'a contact for ticked chats',
    async () => {
      chats.trigger(APP_EVENTS.CONTACT_SHARE_START, stage.direct);
      tick([stage.direct]);
      await keys(' Next');
    },
  ],
  [
    'an edit that is taken at once',
    async () => {
      edit(await stage.said('Mine', {}, 'anna'));
      await keys('!{Enter}');
      await expect.poll(() => stage.composer.keyboardType).toBe(KEYBOARD_TYPES.DEFAULT);
      await keys('Next');
    },
  ],
  [
    'what was written after an edit',
    async () => {
      const own = await stage.said('Mine', {}, 'anna');
      edit(own);
      // The server's answer to the edit is held back, so "Next" is written and waits while the
      // edit is still unconfirmed.
      await stage.server.knobs.hold(`/message/update/${own.id}`);
      await keys('!{Enter}Next');
      await stage.server.knobs.release();
      await expect.poll(() => stage.composer.keyboardType).toBe(KEYBOARD_TYPES.DEFAULT);
    },
  ],
])('who types on blindly behind %s sends nothing of what was put aside for it', async (_name, begin) => {
  await keys('aside');
  await begin();
  // The doubled Enters are the trap. The first of a pair sends what was typed, and the second
  // meets an empty field, which must not be filled with "aside" yet. The P that is deleted at once
  // leaves the field empty again after a key press.
  await keys('{Enter}{Enter}P{Backspace}Then{Enter}{Enter}');
  await stage.settle();
  expect(stage.sent()).toMatchObject([{ message: expect.stringContaining('Next') }, { message: 'Then' }]);
  // Once the typing has rested, "aside" comes back. The Enter that follows directly is still taken
  // as part of the blind typing, so the count of sent messages stays at two.
  await comesAgo(-5000, () => stage.passSeconds(2));
  expect(field().textContent).toBe('aside');
  await keys('{Enter}');
  expect(stage.sent()).toHaveLength(2);
});

// Three targets give three comments but only two forwardMessage events. The saved messages are
// covered by a single saveMessages call that gets both messages.
test('several chats each get the comment once and all messages, the saved messages by their own way', async () => {
  const messages = [await stage.said('One'), await stage.said('Two')];
  const targets = [stage.direct, savedMessages(), stage.group];
  startForward(...messages);
  tick(targets);
  expect(strip()).toBe('Ben Okafor 2 messages will be forwarded to 3 chat rooms');
  await keys('See{Enter}');
  expect(stage.sent()).toMatchObject(targets.map(({ roomID }) => ({ roomID, message: 'See' })));
  expect(stage.emitted('forwardMessage').map(({ roomID }) => roomID)).toEqual([
    stage.direct.roomID,
    stage.group.roomID,
  ]);
  expect(stage.saveMessages.mock.calls.map(([saved]) => saved.length)).toEqual([2]);
  await stage.settle();
});

test("the comment for ticked chats does not cost those chats' drafts", async () => {
  const chosen = [stage.direct, stage.group];
  for (const chat of chosen) {
    stage.open(chat);
    await keys(`half a thought for ${chat.roomID}`);
  }
  stage.open(savedMessages());
  await stage.settle();
  startForward(await stage.said('One'));
  tick(chosen);
  await keys('See{Enter}');
  await stage.settle();
  // fetch() renews each chat from the server before the check, so the expectation is about the
  // stored draft and not about a leftover in the local model.
  for (const chat of chosen) {
    await chat.fetch();
    expect(chat.get('draftMessage')?.message).toBe(`half a thought for ${chat.roomID}`);
  }
});

// "Old" has time to reach the server before the connection is cut, and it is deleted only during
// the outage. The forward to another chat leaves after the reconnection. If it took the deletion's
// place, the server would bring "Old" back.
test('a draft that was emptied in an outage stays so after a forward to another chat', async () => {
  const message = await stage.said('Lunch?');
  await keys('Old');
  stage.passSeconds(7);
  await stage.settle();
  socketIOManager.disconnect();
  await keys('{Control>}a{/Control}{Delete}');
  stage.passSeconds(7);
  startForward(message);
  tick([stage.direct]);
  await button('Send').click();
  socketIOManager.connect();
  const heardNames = async () => (await stage.server.record()).events.map(({ name }) => name);
  await expect.poll(heardNames).toContain('forwardMessage');
  const keptDraft = async () => {
    await stage.group.fetch();
    return stage.group.get('draftMessage');
  };
  await expect.poll(keptDraft).toBeUndefined();
});

// The channel cannot be written to, so the field stays locked until a target is ticked, and then
// opens for the comment alone. The empty list of draft events shows that the words are not stored
// as a draft of the channel.
test('out of a channel only ticked chats can be written to', async () => {
  const message = await stage.said('News');
  stage.open(new ChatModel({ roomID: '3-news', chatType: CHAT_TYPES.CHANNEL }));
  startForward(message);
  expect([canSend(), field().isContentEditable]).toEqual([false, false]);
  tick([stage.direct]);
  await userEvent.type(field(), 'See{Enter}');
  expect([stage.sent().length, stage.emitted('forwardMessage').length, stage.emitted('draft')]).toEqual([1, 1, []]);
});

// A channel has no field text of its own to which the words could return. They must therefore
// vanish with the forward or share that they were written for, and the next forward has to start
// with an empty text.
test.each<[string, 'MESSAGE_FORWARD' | 'CONTACT_SHARE', () => unknown]>([
  ['given up', 'MESSAGE_FORWARD', () => keys('{Escape}')],
  ['refused by the picked chat', 'MESSAGE_FORWARD', () => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_FINISH)],
  ['refused with a contact', 'CONTACT_SHARE', () => chats.trigger(APP_EVENTS.CONTACT_SHARE_FINISH)],
])('what was written out of a channel, and %s, does not go along with the next forward', async (_name, kind, end) => {
  const message = await stage.said('News');
  stage.open(new ChatModel({ roomID: '3-news', chatType: CHAT_TYPES.CHANNEL }));
  if (kind === 'MESSAGE_FORWARD') startForward(message);
  else chats.trigger(APP_EVENTS.CONTACT_SHARE_START, stage.direct);
  tick([stage.direct]);
  await userEvent.type(field(), 'For Ben alone');
  await end();
  startForward(message);
  expect(chats.request(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT)).toBe('');
});

// Entries read as type and message. With the sender hidden, the comment goes ahead of the text,
// the photo and the answer, while the sticker gets none. With the caption hidden too, the photo
// has room for the comment, so "1 Note" and "2 Lake" shrink to "2 Note".
test.each([
  ['Hide sender name', ['1 Note', '1 a sticker VCARD', '1 Note', '2 Lake', '5 /a.svg', '1 Note', '1 Nice']],
  ['Hide caption', ['1 Note', '1 a sticker VCARD', '2 Note', '5 /a.svg', '1 Note', '1 Nice']],
])('after "%s" each message leaves anew, by its type', async (option, expected) => {
  const photo = await stage.said('Lake', PHOTO);
  const answer = await stage.said('Nice', { repliedMessageId: photo.id, senderType: 3 });
  // The answer carries the file of the photo it quotes and still has to leave as a text of type 1.
  // Likewise a text that merely contains the words "sticker" and "VCARD" must not be treated as
  // either.
  answer.set({ file: PHOTO.file });
  handOver([await stage.said('a sticker VCARD'), photo, await stage.said('', { type: 5, message: '/a.svg' }), answer]);
  await choose(option);
  await keys('Note{Enter}');
  expect(stage.sent().map(({ type, message }) => `${type} ${message}`)).toEqual(expected);
  expect(stage.emitted('forwardMessage')).toEqual([]);
  await stage.settle();
});

// The one sent message shows that the comment is the photo's caption and is not sent a second time
// as a text.
test('with the sender hidden, a photo without a caption takes the comment as that, and no other message brings it', async () => {
  handOver([await stage.said('', PHOTO)]);
  await choose('Hide sender name');
  await keys('Note{Enter}');
  expect(stage.sent()).toMatchObject([{ type: 2, message: 'Note' }]);
  await stage.settle();
});

// A sticker or card cannot take a comment. If there is nothing else, the comment goes first as a
// message of its own. With a text in the list it waits for that one, so it comes third, right
// before "Nice".
test.each<[string, string, string[]]>([
  ['of their own', '', ['1 Note', '5 /a.svg', '4 VCARD']],
  ['beside a text', 'Nice', ['5 /a.svg', '4 VCARD', '1 Note', '1 Nice']],
])('with the sender hidden, stickers and cards %s bring the comment into each chat once', async (...given) => {
  const [, text, expected] = given;
  const sticker = await stage.said('', { type: 5, message: '/a.svg' });
  handOver([sticker, await stage.said('', { type: 4, message: 'VCARD' }), ...(text ? [await stage.said(text)] : [])]);
  await choose('Hide sender name');
  await choose('Change receiver');
  const targets = [stage.group, savedMessages()];
  tick(targets);
  await keys('Note{Enter}');
  const sentTo = (roomID: unknown) => stage.sent().filter((message) => message.roomID === roomID);
  // Checked for each target separately, because a comment that was sent twice to one chat and not
  // at all to the other would give the same total.
  for (const { roomID } of targets)
    expect(sentTo(roomID).map(({ type, message }) => `${type} ${message}`)).toEqual(expected);
  await stage.settle();
});

test('the strip shows what is hidden, and that holds for every chat chosen after a change of receiver', async () => {
  handOver([await stage.said('Lake', PHOTO)]);
  // A waiting forward must not be taken for a reply by those who ask for the message being
  // answered.
  expect([stage.composer.replyTarget, chats.request(APP_EVENTS.MESSAGE_REPLY_MODEL)]).toEqual([undefined, undefined]);
  await choose('Hide caption');
  expect(strip()).toBe('Forwarded message lake.jpg');
  // Showing the sender undoes the hidden caption as well: the strip changes from the file name
  // back to the author and "Lake".
  await choose('Show sender name');
  expect(strip()).toBe('Ben Okafor Lake');

  await choose('Hide sender name');
  await choose('Change receiver');
  const targets = [stage.group, savedMessages()];
  tick(targets);
  await button('Send').click();
  expect(stage.sent()).toMatchObject(targets.map(({ roomID }) => ({ roomID, type: 2, message: 'Lake' })));
  await stage.settle();
  // The first receiver was given up, so nothing of the forward may stay in its draft.
  expect(stage.direct.get('draftMessage')).toBeUndefined();
});

test('a hidden sender stays hidden in a forward that waits, also after a restart, or moves on', async () => {
  const message = await stage.said('Lake', PHOTO);
  handOver([message]);
  await choose('Hide sender name');
  const hidden = strip();
  expect(hidden).not.toContain('Ben Okafor');
  // The first pass only leaves the chat and lets things settle. The second starts the room drafts
  // anew, which plays the part of a restart.
  for (const leave of [stage.settle, () => roomDrafts.start()()]) {
    stage.open();
    await leave();
    stage.open(stage.direct);
    expect(strip()).toBe(hidden);
  }
  await choose('Change receiver');
  handOver([message], stage.group);
  expect(strip()).toBe(hidden);
  // Closing the strip ends the forward together with its choice. The same message forwarded again
  // shows its author, so the hiding belongs to one forward and not to the message.
  await closeStrip();
  handOver([message]);
  expect(strip()).toContain('Ben Okafor');
});

test('a forward that moves on takes its comment along, and leaves what had waited in the chat', async () => {
  const message = await stage.said('One');
  // Returns three texts in order: the comment while a new receiver is being chosen, the field in
  // the new chat, and the draft that stays in the old one.
  const moveOn = async () => {
    await choose('Change receiver');
    const comment = field().textContent;
    handOver([message], stage.group);
    await stage.settle();
    return [comment, field().textContent, stage.direct.get('draftMessage')?.message];
  };
  stage.open(stage.direct);
  await keys('For Ben');
  stage.open();
  await keys('Look');
  startForward(message);
  handOver([message]);
  await keys(' here');
  // The waiting text and the comment stand on separate lines, so they can be split: "Look here"
  // moves on and the older text stays.
  expect(await moveOn()).toEqual(['Look here', 'Look here', 'For Ben']);

  await closeStrip();
  await keys('{Control>}a{/Control}{Delete}');
  startForward(message);
  handOver([message]);
  await keys(' only');
  // This time the forward came without a comment and " only" was added to the waiting text itself.
  // It belongs to that chat, so nothing moves on.
  expect(await moveOn()).toEqual(['', '', 'For Ben only']);

  handOver([message]);
  stage.open();
  stage.open(stage.direct);
  // Leaving the chat and coming back in between must not change which words count as the comment.
  expect(await moveOn()).toEqual(['', '', 'For Ben only']);
});

// The last two columns differ only for the file. There the field shows the comment "Look" alone
// while the choice is ended, yet the chat's draft holds the waiting text and the comment, so
// neither is lost.
test.each<[string, () => unknown, string, string]>([
  ['ended', closeStrip, 'For Ben\nLook', 'For Ben\nLook'],
  ['sent to ticked chats', () => keys('{Enter}').then(() => stage.passSeconds(2)), 'For Ben', 'For Ben'],
  [
    'ended by a file',
    () => eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [new File(['x'], 'a.txt')]),
    'Look',
    'For Ben\nLook',
  ],
])('a choice of another receiver that is %s costs nothing of what had waited in the chat', async (...given) => {
  const [, end, inField, text] = given;
  const message = await stage.said('One');
  stage.open(stage.direct);
  await keys('For Ben');
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages: [message], draftText: 'Look' });
  await choose('Change receiver');
  tick([stage.group]);
  await end();
  await expect.poll(() => field().textContent).toBe(inField);
  // What had waited in the chat was never meant for the ticked chats, so it must not turn up in a
  // sent message.
  expect(stage.sent().filter(({ message: sent }) => sent?.includes('Ben'))).toEqual([]);
  await stage.settle();
  expect(stage.direct.get('draftMessage')?.message).toBe(text);
});

// The cancel that is heard concerns the choice of targets. The forward itself goes on in this
// chat, as its mode shows, and one Enter sends both the file and the forwarded message.
test('a dropped file ends the choice of targets, and goes into this chat with the forward', async () => {
  const cancelled = heard(chats, APP_EVENTS.MESSAGE_FORWARD_CANCEL);
  startForward(await stage.said('One'));
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [new File(['x'], 'a.txt')]);
  await expect.element(button('Cancel all (2)')).toBeVisible();
  expect([stage.composer.keyboardType, cancelled.mock.calls.length]).toEqual([KEYBOARD_TYPES.FORWARD, 1]);
  await keys('{Enter}');
  await expect.poll(stage.sent).toMatchObject([{ type: 2 }]);
  expect(stage.emitted('forwardMessage')).toHaveLength(1);
});

// Both modes hide the file that was picked before. They are tried twice, first given up and then
// sent, and the file has to come back both times.
test.each<[string, (message: MessageModel) => void]>([
  ['an edit', edit],
  [
    'a forward to others',
    (message) => {
      startForward(message);
      tick([stage.direct]);
    },
  ],
])('picked files wait while %s lasts, and leave neither with it nor with what is typed next', async (_name, begin) => {
  const message = await stage.said('Mine', {}, 'anna');
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [new File(['a'], 'a.txt')]);
  await untilExamined(stage.composer.filesForUploadCollection.models);
  const file = button('Cancel a.txt');
  await expect.element(file).toBeVisible();

  begin(message);
  await expect.element(file).not.toBeInTheDocument();
  await keys('{Escape}');
  // Escape alone ends the edit, but with a ticked chat it only asks, so the question has to be
  // answered here.
  if (targetChoice.isOn) await button('Cancel the forwarding').click();
  await expect.element(file).toBeVisible();
  expect(canSend()).toBe(true);

  begin(message);
  await keys(' anew{Enter}');
  await stage.settle();
  await keys('Next{Enter}');
  stage.passSeconds(2);
  await expect.element(file).toBeVisible();
  // The last message is a plain text, and the file is still in the composer after it. "Next" went
  // out by itself although the file was waiting.
  expect(stage.sent().at(-1)).toMatchObject({ type: 1, message: 'Next' });
});

// The reply is set aside by the edit and returns only after "Next" has left. Its strip is back in
// the end, and the sent message has no repliedMessageId.
test('what is typed at once behind an edit is no answer, though a reply had begun before', async () => {
  const [question, own] = [await stage.said('Lunch?'), await stage.said('Mine', {}, 'anna')];
  reply(question);
  edit(own);
  await keys('!{Enter}');
  await expect.poll(() => own.getMessage()).toBe('Mine!');
  await stage.settle();
  await keys('Next{Enter}');
  stage.passSeconds(2);
  await expect.poll(strip).toBe('Ben Okafor Lunch?');
  expect(stage.sent()).toMatchObject([{ message: 'Next' }]);
  expect(stage.sent()[0]?.repliedMessageId).toBeFalsy();
});

// The forward is covered by an edit twice. The first edit is dropped with Escape, the second is
// changed, left with the chat and then saved, and each time the forward has to come back with
// "Look".
test('a forward waits with its comment beneath an edit, also while the chat is left, and then goes', async () => {
  const [own, forwarded] = [await stage.said('Mine', {}, 'anna'), await stage.said('One')];
  const mode = () => [stage.composer.keyboardType, field().textContent];
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages: [forwarded], draftText: 'Look' });
  edit(own);
  await keys('{Escape}');
  expect(mode()).toEqual([KEYBOARD_TYPES.FORWARD, 'Look']);

  edit(own);
  await keys('!');
  stage.open(stage.direct);
  stage.open();
  expect(mode()).toEqual([KEYBOARD_TYPES.EDIT, 'Mine!']);
  await keys('{Enter}');
  stage.passSeconds(2);
  await expect.poll(mode).toEqual([KEYBOARD_TYPES.FORWARD, 'Look']);
  // This Enter follows right after the edit gave way to the forward, so it is ignored. Typing "!"
  // shows that the user has seen the change, and the next Enter counts.
  await keys('{Enter}');
  expect(stage.sent(), 'by an Enter that was still meant for the edit').toEqual([]);
  await keys('!{Enter}');
  expect([stage.sent(), stage.emitted('forwardMessage')]).toMatchObject([
    [{ message: 'Look!' }],
    [{ messageId: [forwarded.id] }],
  ]);
});

// The edit on top is not disturbed when the message beneath it disappears. After Escape the strip
// is empty because there is nothing left to forward, but the comment remains as ordinary text.
test('an edit goes on when the message that waits beneath it to be forwarded is deleted', async () => {
  const [own, forwarded] = [await stage.said('Mine', {}, 'anna'), await stage.said('One')];
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages: [forwarded], draftText: 'Look' });
  edit(own);
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: String(forwarded.id), roomID: String(stage.group.roomID) });
  expect([strip(), field().textContent]).toEqual(['Edit message Mine', 'Mine']);
  await keys('{Escape}');
  expect([strip(), field().textContent]).toEqual(['', 'Look']);
});

// The contact's name becomes a mention with the user's id in front of the typed words. The finish
// event carries true, and the text that had stood in the field before the share returns.
test('a contact goes to each ticked chat as a mention', async () => {
  const finished = heard(chats, APP_EVENTS.CONTACT_SHARE_FINISH);
  const ben = stage.server.accounts[1];
  await keys('half a thought');
  chats.trigger(APP_EVENTS.CONTACT_SHARE_START, stage.direct);
  tick([stage.group, savedMessages()]);
  expect(strip()).toBe('Contact will be forwarded to 2 chat rooms Ben Okafor');
  await keys('knows{Enter}');
  stage.passSeconds(2);
  const shared = { type: 1, message: '@Ben Okafor knows', entities: [{ type: 1, userId: ben.id }] };
  expect(stage.sent()).toMatchObject([shared, shared]);
  expect([finished.mock.calls, strip(), field().innerHTML]).toEqual([[[true]], '', 'half a thought']);
  await stage.settle();
});

// A bare mention was only the share's own doing and disappears with it. Once words stand beside
// it, it is the user's text and is added below what had been written before.
test.each<[string, string, () => unknown, string]>([
  ['goes', '', () => chats.trigger(APP_EVENTS.CONTACT_SHARE_FINISH), 'half a thought'],
  ['goes', '', () => keys('{Escape}'), 'half a thought'],
  ['stays', 'knows', () => chats.trigger(APP_EVENTS.CONTACT_SHARE_FINISH), 'half a thought\n@Ben Okafor knows'],
  ['stays', 'knows', () => keys('{Escape}'), 'half a thought\n@Ben Okafor knows'],
])(
  'a contact %s with "%s" beside it when the picked chat refuses it, or by Escape',
  async (_name, words, end, left) => {
    await keys('half a thought');
    chats.trigger(APP_EVENTS.CONTACT_SHARE_START, stage.direct);
    if (words) await keys(words);
    await end();
    expect([field().textContent, strip()]).toEqual([left, '']);
  },
);

// Words may be put aside both where a share starts and where it arrives, so the test follows one
// share through two chats.
test('what was written stays in the chat that a share leaves, and in the one that it comes to', async () => {
  const share = (event: string) => raise(chats, event, stage.direct);
  await keys('here');
  share(APP_EVENTS.CONTACT_SHARE_START);
  chats.request(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT);
  stage.open(stage.direct);
  expect(stage.group.get('draftMessage')).toMatchObject({ message: 'here' });

  await keys('there');
  share(APP_EVENTS.CONTACT_SHARE_REQUEST);
  expect(field().textContent).toBe('@Ben Okafor ');
  // The cross only opens the question. After the cancel the mention is gone and the chat's own
  // "there" is back.
  await closeStrip();
  await button('Cancel the forwarding').click();
  expect(field().innerHTML).toBe('there');

  share(APP_EVENTS.CONTACT_SHARE_REQUEST);
  await keys('knows');
  stage.open();
  stage.open(stage.direct);
  // Leaving the chat ends the share, and its mention with the words joins the draft on a new line.
  // The next share, ended by a reply, adds a third line in the same way.
  expect(field().textContent).toBe('there\n@Ben Okafor knows');

  const question = await stage.said('Who?');
  share(APP_EVENTS.CONTACT_SHARE_REQUEST);
  await keys('too');
  reply(question);
  expect(field().textContent).toBe('there\n@Ben Okafor knows\n@Ben Okafor too');
});

// The contact with its words is put aside when the forward starts, so the field is empty and not
// offered as a comment. Escape brings it back.
test('a forward that begins beside a waiting contact takes neither the contact nor its words along', async () => {
  const message = await stage.said('One');
  chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, stage.direct);
  await keys('knows');
  startForward(message);
  expect(field().textContent).toBe('');
  await keys('{Escape}');
  expect(field().textContent).toBe('@Ben Okafor knows');
});

// The second contact covers the first without replacing it. A cancel removes the one on top and
// uncovers the waiting one, words included.
test('another contact that is shared from a chat leaves the one that waits there', async () => {
  chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, stage.direct);
  await keys('knows');
  const vera = new ChatModel({ user: { _id: 'vera', name: 'Vera' } });
  chats.trigger(APP_EVENTS.CONTACT_SHARE_START, vera);
  expect(field().textContent).toBe('@Vera ');
  chats.trigger(APP_EVENTS.CONTACT_SHARE_CANCEL);
  expect(field().textContent).toBe('@Ben Okafor knows');
});

test('files and a changed edit that wait in a chat outlive a contact or a forward that comes to it', async () => {
  // Leaves the chat and opens it again before the event is raised, so that the files or the edit
  // are already waiting when the contact or forward arrives.
  const comeWith = (event: string, load: unknown) => {
    stage.open(stage.direct);
    stage.open();
    raise(chats, event, load);
  };
  const file = page.getByRole('listitem');
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [new File(['x'], 'a.txt')]);
  await expect.element(file).toBeVisible();
  // Nobody has examined this one when the contact comes.
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [new File(['x'], 'b.txt')]);
  comeWith(APP_EVENTS.CONTACT_SHARE_REQUEST, stage.direct);
  await expect.poll(() => stage.composer.filesForUploadCollection.length).toBe(2);
  await expect.element(file).not.toBeInTheDocument();
  await keys('{Enter}');
  // Only the contact is sent. The two files stay hidden while it lasts and show up again
  // afterwards.
  expect(stage.sent()).toMatchObject([{ type: 1, message: '@Ben Okafor' }]);
  stage.passSeconds(2);
  await expect.poll(() => file.elements()).toHaveLength(2);

  const own = await stage.said('Mine', {}, 'anna');
  edit(own);
  await keys('!');
  comeWith(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages: [own], draftText: 'Look' });
  expect([stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.FORWARD, 'Look']);
});

// A file that waits in a chat holds the reload back even when another chat is open. Nobody can
// send it once the chat is read-only, so after the chat has been opened again the reload may go
// ahead.
test('what waits in a chat that has become read-only lets the page reload', async () => {
  const reload = watchReload();
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [new File(['x'], 'a.txt')]);
  await untilExamined(stage.composer.filesForUploadCollection.models);
  stage.open(stage.direct);
  pageReload.request();
  stage.passSeconds(1);
  expect(reload).not.toHaveBeenCalled();
  vi.spyOn(stage.group, 'isReadOnlyChat').mockReturnValue(true);
  stage.open();
  stage.passSeconds(1);
  expect(reload).toHaveBeenCalledOnce();
});

// Both rows hold something that a reload would lose. The request is remembered while that lasts
// and carried out once, shortly after it has ended.
test.each([
  [
    'a shared contact',
    () => chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, stage.direct),
    () => closeStrip().then(() => button('Cancel the forwarding').click()),
  ],
  ['a forward that has no chat yet', async () => startForward(await stage.said('Look')), () => keys('{Escape}')],
])('the reload waits for %s', async (_name, begin, end) => {
  const reload = watchReload();
  await begin();
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();
  await end();
  stage.passSeconds(3);
  expect(reload).toHaveBeenCalledOnce();
});

test.each([true, false])(
  'Up in the comment for a forward begins no edit, which would end the forward; read-only chat: %s',
  async (isReadOnly) => {
    const own = await stage.said('Mine', {}, 'anna');
    // Answers the request for the last message, so that Up would have something to edit. The
    // handler is taken away when the test finishes, or it would go on answering in later ones.
    chats.reply(APP_EVENTS.LAST_MESSAGE, () => own);
    onTestFinished(() => chats.stopReplying(APP_EVENTS.LAST_MESSAGE));
    vi.spyOn(stage.group, 'isReadOnlyChat').mockReturnValue(isReadOnly);
    stage.open();
    startForward(own);
    tick([stage.direct]);
    field().focus();
    await keys('{ArrowUp}Look{Enter}');
    // One text and one forward mean that the forward survived the key: an edit in its place would
    // have sent neither.
    expect([stage.sent(), stage.emitted('forwardMessage')]).toMatchObject([[{ message: 'Look' }], [{}]]);
  },
);

test('closing a share asks first', async () => {
  const [started, cancelled] = [
    heard(chats, APP_EVENTS.CONTACT_SHARE_START),
    heard(chats, APP_EVENTS.CONTACT_SHARE_CANCEL),
  ];
  chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, stage.direct);
  await keys('knows');
  await closeStrip();
  await button('Choose another chat').click();
  // Choosing another chat starts the share again with the same contact and clears the draft in
  // this chat, while the words stay in the field.
  expect([started.mock.calls, stage.emitted('draft').at(-1).draftMessage]).toEqual([[[stage.direct]], null]);
  expect(field().textContent).toBe('@Ben Okafor knows');
  await closeStrip();
  await button('Cancel the forwarding').click();
  // The second closing is a real cancel: strip and field are empty, and the chats page hears of it
  // once in the whole test.
  expect([strip(), field().innerHTML, cancelled.mock.calls.length]).toEqual(['', '', 1]);
});
