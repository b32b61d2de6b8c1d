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
  /** The pinned message that the history is on its way to. */
  goingTo: string | null;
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
  goingTo: null,
  isUpdateDisabled: false,
};

/** Where the bar of the open chat stands in its walk through the pins. */
export const MessagePinStore = createSelectorsModule(
  createStoreModule<MessagePinState>(
    (set, get) => ({
      ...IDLE,
      init: (chatId) => set({ ...IDLE, chatId }),
      setTargetMessage(chatId, targetMessage) {
        if (!get().goingTo && chatId === get().chatId) set({ targetMessage });
      },
      setPinnedMessage: (pinnedMessage) => set({ pinnedMessage }),
      goToPinnedMessage(messageId) {
        const { goingTo, chatId } = get();
        const showNext = () => set({ targetMessage: { messageId, showNext: true, isRecursive: true } });
        if (goingTo === messageId) {
          // A press that comes before the history has arrived means the next one.
          showNext();
          const next = get().pinnedMessage?._id;
          if (next && next !== messageId) get().goToPinnedMessage(next);
          return;
        }
        set({ goingTo: messageId });
        const onEnd = (hasArrived: boolean) => {
          if (chatId !== get().chatId || get().goingTo !== messageId) return;
          set({ goingTo: null });
          if (hasArrived) showNext();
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
