/*
 * Puts the pin confirmations around a chat's content and mounts the drawer of pinned messages
 * among them. The list is created and kept in sync even while the drawer is closed. The drawer's
 * own code is loaded through useLoadedModule, which is given the open flag, and nothing is drawn
 * until it is there.
 */
import type { PropsWithChildren } from 'react';
import { ComposeChildren, useLoadedModule } from '../../components/islands';
import { ActiveChat, ActiveChatStore, type ChatModel } from '../../records/chats';
import { MessagePinModalContext } from '../confirmations/MessagePinModal';
import { MessageUnpinAllModalProvider } from '../confirmations/MessageUnpinAllModal';
import { MessageUnpinModalContext } from '../confirmations/MessageUnpinModal';
import { useMessagesPinnedDrawerSync } from './useMessagesPinnedDrawerSync';

const loadDrawer = () => import('./PinnedMessages');

/** The confirmations serve the whole chat, also while the drawer is closed. */
function Outer({ chat, children }: PropsWithChildren<{ chat: ChatModel }>) {
  return (
    <ComposeChildren>
      <ActiveChat chat={chat} />
      <MessagePinModalContext />
      <MessageUnpinModalContext />
      <MessageUnpinAllModalProvider />
      {children}
    </ComposeChildren>
  );
}

function Inner({ roomId, chat }: { roomId: string; chat: ChatModel }) {
  const list = useMessagesPinnedDrawerSync(roomId);
  const code = useLoadedModule(loadDrawer, ActiveChatStore.use.isPinnedMessagesDrawerOpen());
  return code && <code.PinnedMessages list={list} chat={chat} />;
}

export function MessagesPinnedDrawer({ chat }: { chat: ChatModel }) {
  const roomId = chat.roomID ?? '';
  // The key mounts everything anew when the room changes. The list depends on it, being created
  // once per mount for the room it first sees.
  return (
    <Outer key={roomId} chat={chat}>
      <Inner roomId={roomId} chat={chat} />
    </Outer>
  );
}
