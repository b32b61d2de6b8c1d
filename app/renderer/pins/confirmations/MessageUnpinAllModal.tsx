import { type PropsWithChildren, useEffect, useMemo, useState } from 'react';
import { createStrictContext, useStrictContext } from '../../components/islands';
import { SocketStore } from '../../connection/socket';
import { ActiveChatStore } from '../../records/chats';
import { MESSAGE_PIN_SOCKET } from '../lists/socketEvents';
import { PinQuestion } from './PinQuestion';
import { unpinAllTexts } from './pinTexts';

const messageUnpinAllContext = createStrictContext<{ openModal(action?: () => void): void }>();

function MessageUnpinAllModal(props: { isOpen: boolean; onConfirm(): void; onClose(): void }) {
  const { t } = unpinAllTexts();
  return (
    <PinQuestion title={t('title')} cancelText={t('cancel')} confirmText={t('unpin')} {...props}>
      {t('message')}
    </PinQuestion>
  );
}

export function MessageUnpinAllModalProvider({ children }: PropsWithChildren) {
  const [asked, setAsked] = useState<{ action?: () => void } | null>(null);
  const controls = useMemo(() => ({ openModal: (action?: () => void) => setAsked({ action }) }), []);
  // The drawer, where it is asked, closes by itself with the last pin.
  const isDrawerOpen = ActiveChatStore.use.isPinnedMessagesDrawerOpen();
  useEffect(() => {
    if (!isDrawerOpen) setAsked(null);
  }, [isDrawerOpen]);
  return (
    <messageUnpinAllContext.Provider value={controls}>
      {children}
      <MessageUnpinAllModal
        isOpen={asked !== null}
        onConfirm={() => asked?.action?.()}
        onClose={() => setAsked(null)}
      />
    </messageUnpinAllContext.Provider>
  );
}

export function useMessageUnpinAll(roomId: string, closeDrawer: () => void): () => void {
  const { openModal } = useStrictContext(messageUnpinAllContext);
  return () =>
    openModal(() => {
      closeDrawer();
      SocketStore.getState().socket?.emit(MESSAGE_PIN_SOCKET.UNPIN_ALL_MESSAGES, { chatId: roomId });
    });
}
