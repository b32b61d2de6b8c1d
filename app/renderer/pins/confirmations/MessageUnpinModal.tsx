import { type PropsWithChildren, useEffect, useState } from 'react';
import { SocketStore } from '../../connection/socket';
import type { Ending } from '../../core/alerts';
import { APP_EVENTS, channel, createEvents } from '../../core/bus';
import { CHAT_TYPES } from '../../core/consts';
import { type MessageToUnpin, MessageUnpinModalStore, messageUnpinContext } from '../../message-actions';
import { untilMessagesGo, useActiveChatContext } from '../../records/chats';
import type { PinChange } from '../../records/messages';
import { MESSAGE_PIN_SOCKET } from '../lists/socketEvents';
import { PinQuestion } from './PinQuestion';
import { unpinTexts } from './pinTexts';

function untilUnpinned(id: string, chatId?: string | null): Ending {
  return (close) => {
    const listener = createEvents();
    listener.listenTo(channel('socket-channel'), {
      [APP_EVENTS.MESSAGES_UNPINNED]: (change: PinChange) => change.messageId === id && close(),
      [APP_EVENTS.ALL_MESSAGES_UNPINNED]: (change: PinChange) => change.chatId === chatId && close(),
    });
    return () => void listener.stopListening();
  };
}

function useMessageUnpinModal({ id, isPinnedForAll }: MessageToUnpin) {
  const { t } = unpinTexts();
  const { chatType, roomID, room, user } = useActiveChatContext().chat;

  function question(): string | undefined {
    if (chatType === CHAT_TYPES.ROOM) return t('modal-message-room', { isReadOnly: Boolean(room?.readOnly) });
    if (chatType === CHAT_TYPES.PERSONAL) return t('modal-message-personal');
    if (chatType === CHAT_TYPES.PRIVATE && user?.name) {
      return t('modal-message-private', { isPinnedForAll, userName: user.name });
    }
  }

  const unpin = () => SocketStore.getState().socket?.emit(MESSAGE_PIN_SOCKET.UNPIN, { messageId: id });
  return { t, text: question(), unpin, until: [untilMessagesGo(() => [id]), untilUnpinned(id, roomID)] };
}

function MessageUnpinModal({ message, onClose }: { message: MessageToUnpin; onClose(): void }) {
  const { t, text, unpin, until } = useMessageUnpinModal(message);
  return (
    <PinQuestion
      title={t('modal-title')}
      cancelText={t('close')}
      confirmText={t('unpin')}
      until={until}
      onConfirm={unpin}
      onClose={onClose}
    >
      {text}
    </PinQuestion>
  );
}

export function MessageUnpinModalContext({ children }: PropsWithChildren) {
  const message = MessageUnpinModalStore.use.message();
  const [controls] = useState(MessageUnpinModalStore.getState);
  useEffect(() => controls.close, [controls]);
  return (
    <messageUnpinContext.Provider value={controls}>
      {children}
      {message && <MessageUnpinModal key={message.id} message={message} onClose={controls.close} />}
    </messageUnpinContext.Provider>
  );
}
