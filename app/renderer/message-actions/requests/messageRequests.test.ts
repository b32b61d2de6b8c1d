/*
 * Runs the saving, forwarding and jumping of messages against a test server. Results are read from
 * the notice on the page, the alert, the chats channel and the server's own list of saved
 * messages. Where the order of events matters, the server holds back an answer or the test
 * triggers the event itself.
 */
import { userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { router } from '../../core/navigation';
import { MessageModel, type MessageRecord } from '../../records/messages';
import { messageAt } from '../../records/messages/messages.fixture';
import { hearDialogs, stageWithServerEachTest } from '../../testing';
import { goToSourceMessage, useMessageAddToFavourites, useMessageForward } from '..';

const stage = stageWithServerEachTest();
const notice = () => document.querySelector('#tooltip-wrapper')?.textContent;

let token: string;
beforeEach(async () => {
  token = (await stage.signIn()).newToken;
  // Undoes the spies when the stage closes, so the replaced `navigate` does not reach the next
  // case.
  stage.onClose(() => vi.restoreAllMocks());
});

async function savedMessages(): Promise<MessageRecord[]> {
  // Asks the server directly instead of the client, so the answer shows what was really stored for
  // the first account.
  const address = `${stage.server.address}/api/v2/message/list/4-${stage.server.accounts[0].id}/0/new`;
  return (await (await fetch(address, { headers: { 'access-token': token } })).json()).data.messages;
}

test('a saved copy names its author, and leads back to its source', async () => {
  const [, ben] = stage.server.accounts;
  const roomID = `3-${stage.server.roomId}`;
  const source = await stage.server.knobs.write(ben.id, roomID, 'Keep this');
  // The record holds nothing but an id, so the author and room found in the copy cannot have come
  // from here.
  useMessageAddToFavourites()({ _id: source._id });
  await expect.poll(notice).toContain('The message has been sent to Saved Messages');
  const copies = await savedMessages();
  expect(copies).toMatchObject([{ forwardFromUserId: ben.id, forwardRoomID: roomID }]);

  // The listener goes up before the jump, so the request to open the chat cannot be missed.
  const opened = new Promise((resolve) => channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, resolve));
  goToSourceMessage(new MessageModel(copies[0]));
  expect(await opened).toMatchObject({ attributes: { roomID } });
  expect(appStateManager.getMessageToGo()).toMatchObject({ _id: source._id });
});

test('a source that is gone is said so, and misdirects no other chat', async () => {
  goToSourceMessage(new MessageModel({ forwardRoomID: '3-ffffffffffffffffffffffff', forwardMessageId: 'lost' }));
  await expect.poll(notice).toContain('Chat has been deleted');
  // A target left behind here would still be waiting when the user opened some other chat.
  expect(appStateManager.getMessageToGo()).toBeFalsy();
});

test('the way to a source opens nothing once another was wished for, and says when it fails', async () => {
  const { server } = stage;
  const onAlert = vi.fn();
  hearDialogs(onAlert);
  const opened: unknown[] = [];
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, ({ roomID }) => opened.push(roomID));
  const goTo = (forwardRoomID: string) => goToSourceMessage(new MessageModel({ forwardRoomID }));
  // Two chats that the account can open: the answer for the first is held back, and the second is
  // asked for while it waits.
  const [slow, wanted] = [`4-${server.accounts[0].id}`, `3-${server.roomId}`];
  await server.knobs.hold(`/chat/${slow}`);
  // The test never focuses this field itself. The keys typed below reach it only if the jump has
  // put the focus there.
  stage.page.innerHTML = '<div contenteditable="true" data-message-field></div>';
  goTo(slow);
  goTo(wanted);
  await expect.poll(() => opened).toEqual([wanted]);
  await userEvent.keyboard('yes');
  expect(stage.page.textContent).toBe('yes');
  stage.page.replaceChildren();
  const answered = vi.fn();
  // This event marks the arrival of the late answer. Without waiting for it, the check that only
  // the wanted chat was opened could pass before the slow one had its chance.
  eventBus.on(APP_EVENTS.CONFERENCE_UPDATE, answered);
  await server.knobs.release();
  await expect.poll(() => answered.mock.calls.length).toBe(1);
  expect(opened).toEqual([wanted]);

  // The same chat opened a moment ago, so the alert can only come from the failing answer.
  await server.knobs.answerWith({ path: `/chat/${wanted}`, status: 500 });
  goTo(wanted);
  await expect.poll(() => onAlert.mock.calls.length).toBe(1);
});

test('a message that the server refuses to save raises the alert', async () => {
  const onAlert = vi.fn();
  hearDialogs(onAlert);
  // The message comes from the fixture and was not written to the server beforehand.
  useMessageAddToFavourites()(messageAt(0));
  await expect.poll(() => onAlert.mock.calls).toMatchObject([[{ title: 'Error', message: 'Try again later' }]]);
  expect(await savedMessages()).toEqual([]);
});

test('a forward from another page begins once the chats stand, and only once', () => {
  // Navigation is only recorded, so the test can decide for itself when the chats are ready.
  const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => router as never);
  const forwarded: unknown[] = [];
  const chats = channel('chats-channel');
  chats.on(APP_EVENTS.MESSAGE_FORWARD_START, (list) =>
    forwarded.push(...list.map((message) => message.get('message'))),
  );
  useMessageForward()(messageAt(0));
  // At this point the page has been asked for, but the forward is still waiting.
  expect([navigate.mock.calls, forwarded]).toEqual([[['chats']], []]);

  chats.trigger(APP_EVENTS.CHATS_READY);
  // The second signal must find nothing left to forward, so 'Hello' appears once and not twice.
  chats.trigger(APP_EVENTS.CHATS_READY);
  expect(forwarded).toEqual(['Hello']);
});
