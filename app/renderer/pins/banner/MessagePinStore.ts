import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import { eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import type { MessagePinnedShort } from '../../records/messages';

export interface PinTarget {
  messageId: string;
  /** The bar shows the next older pin instead. */
  showNext: boolean;
  /** After the oldest comes the newest. */
  isRecursive: boolean;
}

interface Walk {
  chatId: string | null;
  targetMessage: PinTarget | null;
  pinnedMessage: MessagePinnedShort | null;
  isGoingToMessage: boolean;
  /** The list is being changed, and the target that goes with the change is still to come. */
  isUpdateDisabled: boolean;
}

interface MessagePinState extends Walk {
  init(chatId: string): void;
  setTargetMessage(chatId: string, target: PinTarget): void;
  setPinnedMessage(pinnedMessage: MessagePinnedShort): void;
  goToPinnedMessage(messageId: string): void;
  setUpdateDisabled(isUpdateDisabled: boolean): void;
  resetMessageDisplay(): void;
  reset(): void;
}

const IDLE: Walk = {
  chatId: null,
  targetMessage: null,
  pinnedMessage: null,
  isGoingToMessage: false,
  isUpdateDisabled: false,
};

/** Where the bar of the open chat stands in its walk through the pins. */
export const MessagePinStore = createSelectorsModule(
  createStoreModule<MessagePinState>(
    (set, get) => ({
      ...IDLE,
      init: (chatId) => set({ ...IDLE, chatId }),
      setTargetMessage(chatId, targetMessage) {
        if (!get().isGoingToMessage && chatId === get().chatId) set({ targetMessage });
      },
      setPinnedMessage: (pinnedMessage) => set({ pinnedMessage }),
      goToPinnedMessage(messageId) {
        const { isGoingToMessage, chatId } = get();
        if (isGoingToMessage) return;
        set({ isGoingToMessage: true });
        const onEnd = (hasArrived: boolean) => {
          if (chatId !== get().chatId) return;
          set({ isGoingToMessage: false });
          if (hasArrived) set({ targetMessage: { messageId, showNext: true, isRecursive: true } });
        };
        eventBus.trigger(MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID, { messageId, needToHighlight: true, onEnd });
      },
      setUpdateDisabled: (isUpdateDisabled) => set({ isUpdateDisabled }),
      resetMessageDisplay: () => set({ targetMessage: null, pinnedMessage: null }),
      reset: () => set(IDLE),
    }),
    { name: 'MessagePinStore' },
  ),
);
