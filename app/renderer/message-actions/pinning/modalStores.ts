/*
 * Holds the state of the pin and unpin modals in two separate stores made by one factory. `open`
 * stores the message with an optional callback, `close` runs that callback and then clears the
 * state, and `reset` clears it without running anything.
 */
import { createSelectorsModule, createStoreModule } from '../../../shared/stores';

export interface MessageToPin {
  id: string;
  created: number;
}

export interface MessageToUnpin {
  id: string;
  isPinnedForAll: boolean;
}

export interface MessageModalControls<Message> {
  open(message: Message, onCloseCallback?: () => void): void;
  /** Runs the opener's callback, whichever button closed the modal. */
  close(): void;
}

interface MessageModalState<Message> extends MessageModalControls<Message> {
  isOpen: boolean;
  message: Message | null;
  onCloseCallback: (() => void) | null;
  reset(): void;
}

const CLOSED = { isOpen: false, message: null, onCloseCallback: null };

function createMessageModalStore<Message>(name: string) {
  return createSelectorsModule(
    createStoreModule<MessageModalState<Message>>(
      (set, get) => ({
        ...CLOSED,
        // Opening again replaces the message and the callback, and the earlier callback is not
        // run.
        open: (message, onCloseCallback) => set({ isOpen: true, message, onCloseCallback: onCloseCallback ?? null }),
        close() {
          // Runs before the state is cleared, so the callback still finds the message in the
          // store.
          get().onCloseCallback?.();
          set(CLOSED);
        },
        reset: () => set(CLOSED),
      }),
      { name },
    ),
  );
}

export const MessagePinModalStore = createMessageModalStore<MessageToPin>('MessagePinModalStore');

export const MessageUnpinModalStore = createMessageModalStore<MessageToUnpin>('MessageUnpinModalStore');
