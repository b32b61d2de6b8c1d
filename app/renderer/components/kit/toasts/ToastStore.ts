/*
 * Keeps the toasts in one list per page corner, outside the components, so that code without
 * access to the React tree can use them too. addToast makes the id by which updateToast and
 * removeToast later find the list that holds the toast. A change puts a new list in place of the
 * old one and leaves the other corners' lists as they are.
 */
import type { ReactNode } from 'react';
import { createSelectorsModule, createStoreModule } from '../../../../shared/stores';

export enum TOAST_TYPES {
  INFO = 'info',
  SUCCESS = 'success',
  ERROR = 'error',
  WARNING = 'warning',
}

export enum TOAST_POSITIONS {
  TOP_RIGHT = 'top-right',
  TOP_LEFT = 'top-left',
  BOTTOM_RIGHT = 'bottom-right',
  BOTTOM_LEFT = 'bottom-left',
}

export interface ToastOptions {
  children?: ReactNode;
  className?: string;
  onClose?: () => void;
  type?: TOAST_TYPES;
  position?: TOAST_POSITIONS;
  /** Milliseconds until it closes by itself. */
  duration?: number;
  isAutoCloseable?: boolean;
  isLoading?: boolean;
}

export interface ToastRecord extends ToastOptions {
  id: string;
}

interface ToastState {
  toasts: Record<TOAST_POSITIONS, ToastRecord[]>;
  getToastPosition(id: string): TOAST_POSITIONS | undefined;
  addToastsItem(toast: ToastOptions): string;
  updateToastsItem(position: TOAST_POSITIONS, id: string, patch: ToastOptions): void;
  removeToastsItem(position: TOAST_POSITIONS, id: string): void;
  reset(): void;
}

/**
 * Also the state that reset returns to, so the lists in it must never be changed in place.
 */
const NO_TOASTS: ToastState['toasts'] = {
  [TOAST_POSITIONS.TOP_LEFT]: [],
  [TOAST_POSITIONS.TOP_RIGHT]: [],
  [TOAST_POSITIONS.BOTTOM_LEFT]: [],
  [TOAST_POSITIONS.BOTTOM_RIGHT]: [],
};

export const ToastStore = createSelectorsModule(
  createStoreModule<ToastState>(
    (set, get) => {
      // Not through a working copy: that would freeze whatever the toast's content refers to.
      const changeList = (position: TOAST_POSITIONS, change: (list: ToastRecord[]) => ToastRecord[]) =>
        set({ toasts: { ...get().toasts, [position]: change(get().toasts[position]) } });

      return {
        toasts: NO_TOASTS,
        // Searches the lists instead of reading the record, which may carry no position.
        getToastPosition: (id) =>
          Object.values(TOAST_POSITIONS).find((position) => get().toasts[position].some((toast) => toast.id === id)),
        addToastsItem(toast) {
          const id = crypto.randomUUID();
          // The id is set last, so nothing in the options can replace it; without a position the
          // toast goes to the bottom left.
          changeList(toast.position ?? TOAST_POSITIONS.BOTTOM_LEFT, (list) => [...list, { ...toast, id }]);
          return id;
        },
        updateToastsItem: (position, id, patch) =>
          changeList(position, (list) => list.map((toast) => (toast.id === id ? { ...toast, ...patch, id } : toast))),
        removeToastsItem: (position, id) => changeList(position, (list) => list.filter((toast) => toast.id !== id)),
        reset: () => set({ toasts: NO_TOASTS }),
      };
    },
    { name: 'ToastStore' },
  ),
);

export const addToast = (toast: ToastOptions): string => ToastStore.getState().addToastsItem(toast);

/** A toast that has already gone comes back as a new one, so that the outcome of a long task is never missed. */
export function updateToast(id: string, patch: ToastOptions): string {
  const { getToastPosition, updateToastsItem } = ToastStore.getState();
  const position = getToastPosition(id);
  // Only the patch is shown, not the earlier content, and under a new id: callers must go on with
  // the returned one.
  if (!position) return addToast(patch);
  updateToastsItem(position, id, patch);
  return id;
}

/**
 * Does not call onClose, which is left to the toast's own closing; an unknown id changes nothing.
 */
export function removeToast(id: string): void {
  const { getToastPosition, removeToastsItem } = ToastStore.getState();
  const position = getToastPosition(id);
  if (position) removeToastsItem(position, id);
}
