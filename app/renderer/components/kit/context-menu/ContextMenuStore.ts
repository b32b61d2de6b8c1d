/*
 * Holds the state of the one context menu: whether it is open, what it lists and where it stands.
 * Opening stores the request, the placement code then adds the measured offset, size and corner,
 * and closing puts the CLOSED values back. The two functions at the end reach the store without a
 * hook, so plain event handlers can call them.
 */
import type { ReactNode } from 'react';
import { createSelectorsModule, createStoreModule } from '../../../../shared/stores';
import type { Size } from '../../view';
import { type Corner, cornerOf, type Point } from './placement';

export enum CONTEXT_MENU_TYPE {
  DEFAULT = 'default',
  ROUNDED = 'rounded',
}

export interface MenuEntry {
  id: string | number;
  label: string;
  icon?: (className?: string) => ReactNode;
  onClick?: () => void;
  submenu?: MenuEntry[];
  isDisabled?: boolean;
  /** It takes something away for good, and looks like it. */
  isDanger?: boolean;
}

/** Shown above the list. `onExpand` hides the list and leaves the room to it; `onChoose` closes the menu. */
export type MenuSubview = (onExpand: () => void, onChoose: () => void) => ReactNode;

interface OpenMenuOptions extends Point {
  items: MenuEntry[];
  type?: CONTEXT_MENU_TYPE;
  subview?: MenuSubview | null;
}

interface MenuFields {
  isOpen: boolean;
  /** Where the menu was asked for; `menuOffset` is where its list ended up. */
  position: Point;
  menuOffset: Point;
  menuRect: Size;
  menuArrowPosition: Corner;
  type: CONTEXT_MENU_TYPE;
  items: MenuEntry[];
  activeItem: MenuEntry['id'] | null;
  subview: MenuSubview | null;
}

interface MenuActions {
  openMenu(options: OpenMenuOptions): void;
  setMenuSizes(x: number, y: number, width: number, height: number): void;
  setActiveItem(id: MenuEntry['id']): void;
  closeMenu(): void;
  reset(): void;
}

const CLOSED: MenuFields = {
  isOpen: false,
  position: { x: 0, y: 0 },
  menuOffset: { x: 0, y: 0 },
  menuRect: { width: 0, height: 0 },
  menuArrowPosition: cornerOf(true, true),
  type: CONTEXT_MENU_TYPE.DEFAULT,
  items: [],
  activeItem: null,
  subview: null,
};

export const ContextMenuStore = createSelectorsModule(
  createStoreModule<MenuFields & MenuActions>(
    (set, get) => ({
      ...CLOSED,
      // The offset starts at the requested point and is replaced once the list has been measured.
      openMenu: ({ x, y, items, type = CONTEXT_MENU_TYPE.DEFAULT, subview = null }) =>
        set({ isOpen: true, position: { x, y }, menuOffset: { x, y }, items, type, subview }),
      // The square corner follows from the side on which the list ended up. Asked for at (780,
      // 630), a list of 200 by 100 goes to (580, 530), so both comparisons fail and the bottom
      // right corner points at the request.
      setMenuSizes(x, y, width, height) {
        const { position } = get();
        set({
          menuOffset: { x, y },
          menuRect: { width, height },
          menuArrowPosition: cornerOf(y >= position.y, x >= position.x),
        });
      },
      setActiveItem(id) {
        // Pointer moves can repeat the same id many times; the store is written on a change.
        if (id !== get().activeItem) set({ activeItem: id });
      },
      closeMenu: () => set(CLOSED),
      reset: () => set(CLOSED),
    }),
    { name: 'ContextMenuStore' },
  ),
);

export const openMenu = (options: OpenMenuOptions) => ContextMenuStore.getState().openMenu(options);

export const closeMenu = () => ContextMenuStore.getState().closeMenu();
