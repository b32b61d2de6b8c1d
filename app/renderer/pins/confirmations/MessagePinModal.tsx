import { type PropsWithChildren, useEffect, useState } from 'react';
import { Checkbox } from '../../components/kit/inputs';
import { SocketStore } from '../../connection/socket';
import { CHAT_TYPES } from '../../core/consts';
import { MessagePinModalStore, type MessageToPin, messagePinContext } from '../../message-actions';
import { untilMessagesGo, useActiveChatContext } from '../../records/chats';
import { ShortPinList } from '../banner/ShortPinList';
import { MESSAGE_PIN_SOCKET } from '../lists/socketEvents';
import { PinQuestion } from './PinQuestion';
import { pinTexts } from './pinTexts';

function useMessagePinModal({ id, created }: MessageToPin) {
  const { t } = pinTexts();
  const { chatType, roomID, room, user } = useActiveChatContext().chat;
  const [isRoom, isPrivate] = [chatType === CHAT_TYPES.ROOM, chatType === CHAT_TYPES.PRIVATE];
  const [isTicked, setTicked] = useState(isRoom);

  function question(): string | undefined {
    const { entries } = new ShortPinList(roomID ?? '');
    if (entries.some((entry) => entry.created > created)) return t('modal-message-older');
    if (isRoom) return t(room?.readOnly ? 'modal-message-room-read-only' : 'modal-message-room');
    if (isPrivate) return t('modal-message-private');
    if (chatType === CHAT_TYPES.PERSONAL) return t('modal-message-personal');
  }

  function checkboxLabel(): string | undefined {
    if (isPrivate && user?.name) return t('modal-checkbox-private', { userName: user.name });
    if (isRoom && !room?.readOnly) return t('modal-checkbox-room');
  }

  function pin(): void {
    const wish = { ids: [id], pinForAll: isRoom || isTicked, notifyOthers: isTicked };
    SocketStore.getState().socket?.emit(MESSAGE_PIN_SOCKET.PIN, wish);
  }

  return { t, text: question(), label: checkboxLabel(), isTicked, setTicked, pin };
}

function MessagePinModal({ message, onClose }: { message: MessageToPin; onClose(): void }) {
  const { t, text, label, isTicked, setTicked, pin } = useMessagePinModal(message);
  return (
    <PinQuestion
      title={t('modal-title')}
      cancelText={t('close')}
      confirmText={t('pin')}
      until={[untilMessagesGo(() => [message.id])]}
      onConfirm={pin}
      onClose={onClose}
    >
      {text && <p>{text}</p>}
      {label && <Checkbox label={label} value={isTicked} onChange={setTicked} />}
    </PinQuestion>
  );
}

export function MessagePinModalContext({ children }: PropsWithChildren) {
  const message = MessagePinModalStore.use.message();
  const [controls] = useState(MessagePinModalStore.getState);
  // Left open, it would be answered by the rules of the next chat.
  useEffect(() => controls.close, [controls]);
  return (
    <messagePinContext.Provider value={controls}>
      {children}
      {message && <MessagePinModal key={message.id} message={message} onClose={controls.close} />}
    </messagePinContext.Provider>
  );
}
