/*
 * Keeps whether the sidebar is open in a persisted store named `sidebar`, open until something is
 * stored; components read it through selectors, other code through getState() and subscribe().
 */
import { createPersistStoreModule, createSelectorsModule, type StoreInitializer } from '../../../shared/stores';

interface SidebarState {
  isOpen: boolean;
  setOpen(isOpen: boolean): void;
}

const sidebarButtonStoreName = 'sidebar';

const sidebarButtonStoreInitializer: StoreInitializer<SidebarState> = (set) => ({
  isOpen: true,
  setOpen: (isOpen) => set({ isOpen }),
});

const sidebarButtonStoreOptions = { name: sidebarButtonStoreName, persist: { version: 1 } };

export const sidebarStore = createSelectorsModule(
  createPersistStoreModule(sidebarButtonStoreInitializer, sidebarButtonStoreOptions),
);
