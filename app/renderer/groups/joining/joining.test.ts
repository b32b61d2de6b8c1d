/*
 * Runs the join modal and the handling of links in a browser against a test server. Three spies
 * record the effects: chats asked to open, dialogs, and the media settings that greet a first
 * sign-in. Before each test they are cleared and the last account signs in, a stranger to the
 * room; openModal then sets the server version and the pending link before it shows the modal.
 */
import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, test, vi } from 'vitest';
import { mediaCheck } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { fetchRoomInfo, loginByLinkState, RoomService, type RoomSummary } from '../../records/rooms';
import { hearDialogs, stageWithServerEachTest } from '../../testing';
import { JoinGroupModalView } from '.';

const stage = stageWithServerEachTest();
const [opened, notices, greeted] = [vi.fn(), vi.fn(), vi.fn()];

async function openModal(isAccessByRequest: boolean, version: string) {
  const link = stage.server.links.plain;
  // The summary comes from the server by the link itself, so the modal gets the same data as in
  // the app.
  const chat = await new Promise<RoomSummary>((resolve) => RoomService.getInfo(link, resolve));
  runServerVersion(version);
  // Puts in place the pending question that an answer has to clear.
  loginByLinkState.merge({ isJoinGroupByLinkCompleted: false, chatModel: chat, linkUrl: link });
  stage.show(new JoinGroupModalView({ chat, link, isAccessByRequest }));
  // Waiting for the text makes sure the modal is drawn before a test presses a key.
  await expect.element(page.getByRole('dialog')).toHaveTextContent(/Weekly sync.*Participants: 12/);
}

beforeEach(async () => {
  vi.clearAllMocks();
  await stage.signIn(stage.server.accounts.at(-1));
  mediaCheck.putOff();
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat) => opened(chat.roomID));
  hearDialogs(notices);
  channel('app-channel').on({
    [APP_EVENTS.APP_MODAL_MEDIA_SETTINGS_VIEW]: greeted,
  });
});

test('shows six members; a server that knows no requests is joined directly, and the chat opens', async () => {
  // The link asks for approval, but version 1.9.0 does not know it, so Enter has to join directly.
  await openModal(true, '1.9.0');
  expect(document.querySelectorAll('.join-group__members img')).toHaveLength(6);
  await userEvent.keyboard('{Enter}');
  // toEqual passes over keys that are undefined, so the cleared chat and link need not be listed.
  expect(loginByLinkState.read()).toEqual({ isJoinGroupByLinkCompleted: true });
  await expect.poll(() => opened.mock.calls).toEqual([[`3-${stage.server.roomId}`]]);
  // No notice proves the direct path, as a request for access would have ended in one.
  expect([notices.mock.calls.length, greeted.mock.calls.length]).toEqual([0, 1]);
});

test('a refused join says why and opens nothing', async () => {
  await openModal(false, '1.11.0');
  const path = `/room/join/${stage.server.links.plain}`;
  // Set once the modal is open, so only the join itself meets the refusal.
  await stage.server.knobs.answerWith({ path, status: 400, body: { errCode: 4100039 } });
  await page.getByRole('button', { name: 'Join' }).click();
  await expect.poll(() => notices.mock.calls).toMatchObject([[{ title: 'The link has expired' }]]);
  expect(opened).not.toHaveBeenCalled();
});

test('a link asks a stranger to join, and leads a member to the devices of a first sign-in', async () => {
  const asked = vi.fn();
  channel('app-channel').on(APP_EVENTS.APP_MODAL_JOIN_CHAT_VIEW, asked);
  fetchRoomInfo(stage.server.links.plain);
  await expect.poll(() => asked.mock.calls.length).toBe(1);
  // A stranger is not greeted yet: that waits for the answer to the question.
  expect([greeted.mock.calls.length, mediaCheck.isDue]).toEqual([0, true]);

  // The first account is a member, so the same link now leads past the question to the greeting.
  await stage.signIn(stage.server.accounts[0]);
  fetchRoomInfo(stage.server.links.plain);
  await expect.poll(() => greeted.mock.calls.length).toBe(1);
});
