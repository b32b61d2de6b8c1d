/*
 * Holds whether the drawer of pinned messages is open, as state that components share.
 */
import { createSelectorsModule, createStoreModule } from '../../../../shared/stores';

interface ActiveChatState {
  isPinnedMessagesDrawerOpen: boolean;
  togglePinnedMessageDrawer(): void;
  reset(): void;
}

export const ActiveChatStore = createSelectorsModule(
  createStoreModule<ActiveChatState>(
    (set, get) => ({
      isPinnedMessagesDrawerOpen: false,
      // Reads the state at the call, so two toggles in a row cancel out.
      togglePinnedMessageDrawer: () => set({ isPinnedMessagesDrawerOpen: !get().isPinnedMessagesDrawerOpen }),
      reset: () => set({ isPinnedMessagesDrawerOpen: false }),
    }),
    { name: 'ActiveChatStore' },
  ),
);
