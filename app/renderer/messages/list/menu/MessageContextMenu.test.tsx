/*
 * Draws the menu's guardian in a real browser beside an open menu, then changes the room twice:
 * first a field the menu does not depend on, then the user's rights.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { openMenu } from '../../../components/kit/context-menu';
import { ActiveChat, ChatModel } from '../../../records/chats';
import { groupEntry, onSocket } from '../../../records/chats/chats.fixture';
import { stageEachTest } from '../../../testing';
import { MessageContextMenu } from './MessageContextMenu';

const stage = stageEachTest();

test('an open menu stays while people write, and goes when one may no longer do what it offers', async () => {
  // In a read-only room, status 3 holds the admin bit, which gives the right to write.
  const chat = new ChatModel(groupEntry('news', {}, { readOnly: 1, userStatus: 3 }));
  stage.render(
    <ActiveChat chat={chat}>
      <MessageContextMenu />
      Mounted
    </ActiveChat>,
  );
  await expect.element(page.getByText('Mounted')).toBeVisible();
  openMenu({ x: 10, y: 10, items: [{ id: 'unpin', label: 'Unpin', onClick: () => {} }] });
  const entry = page.getByRole('menuitem', { name: 'Unpin' });
  await expect.element(entry).toBeVisible();
  chat.set({ unreadCount: 5 });
  // Lets React draw the new count first. Checked at once, the menu would still stand even if that
  // change closed it.
  await new Promise(requestAnimationFrame);
  await expect.element(entry).toBeVisible();

  onSocket('UPDATE_CHAT', { roomID: '3-news', userStatus: 0 });
  await expect.element(entry).not.toBeInTheDocument();
});
