/*
 * Offers a gallery scene that fills three corners: the toasts without a position gather at the
 * bottom left, one stands at the top right and one at the bottom right.
 */
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { LONG_TEXT } from '../samples';
import { addToast, TOAST_POSITIONS, TOAST_TYPES, type ToastOptions } from '.';

const TOASTS: ToastOptions[] = [
  { children: 'Anna Larsen raised a hand' },
  { children: 'The problem is being diagnosed', isLoading: true },
  { children: 'You have the floor', type: TOAST_TYPES.SUCCESS },
  { children: LONG_TEXT, type: TOAST_TYPES.WARNING, position: TOAST_POSITIONS.TOP_RIGHT },
  { children: 'The diagnosis failed', type: TOAST_TYPES.ERROR, position: TOAST_POSITIONS.BOTTOM_RIGHT },
];

export default {
  scenes: {
    corners: () => {
      // Without a time-out they stay until closed.
      for (const toast of TOASTS) addToast({ ...toast, isAutoCloseable: false });
    },
  },
} satisfies GalleryPage;
