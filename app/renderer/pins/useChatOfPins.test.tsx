/*
 * Prints the hook's result as JSON from a bare component, changes the chat through socket events,
 * and polls the page until the text agrees. One case takes a contact whose user record changes,
 * the other a read-only channel whose reader gets a new role.
 */
import { expect, test } from 'vitest';
import { loginUserManager } from '../connection/session';
import { type ChatAttributes, ChatModel, ContactModel } from '../records/chats';
import { groupEntry, onSocket } from '../records/chats/chats.fixture';
import { stageEachTest } from '../testing';
import { useChatOfPins } from './useChatOfPins';

const stage = stageEachTest();
const ChatOfPins = ({ chat }: { chat: ChatModel }) => JSON.stringify(useChatOfPins(chat));
/**
 * An empty page reads as null instead of making JSON.parse throw, and each poll reads the text
 * afresh.
 */
const told = () => expect.poll(() => JSON.parse(stage.page.textContent || 'null'));

test('a chat opened from the contacts has its pins, also after its person has changed', async () => {
  loginUserManager.setUser({ _id: 'anna', type: 1, created: 1 });
  const ben = new ContactModel({ _id: 'ben', name: 'Ben', created: 2 } as ChatAttributes, { parse: true });
  stage.render(<ChatOfPins chat={ben} />);
  await told().toEqual({ roomID: ben.get('roomID'), mayUnpin: true });
  onSocket('USER_DATA_CHANGE', { _id: 'ben', user: { name: 'Benjamin' } });
  // Waits until the new name has arrived; the unchanged expectation below could otherwise pass on
  // the old drawing.
  await expect.poll(() => ben.get('user')?.name).toBe('Benjamin');
  await told().toEqual({ roomID: ben.get('roomID'), mayUnpin: true });
});

test("a channel's reader takes no pin away, also where a search has found the channel, until the role changes", async () => {
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  stage.render(<ChatOfPins chat={new ChatModel(groupEntry('news', {}, { readOnly: 1 }))} />);
  await told().toEqual({ roomID: '3-news', mayUnpin: false });
  onSocket('UPDATE_CHAT', { roomID: '3-news', userStatus: 3 });
  await told().toEqual({ roomID: '3-news', mayUnpin: true });
});
