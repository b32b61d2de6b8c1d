/*
 * Keeps the state of an open viewer: which message it shows, whether that is still the one it was
 * opened with, and how its loading goes. Opening and paging choose a message, the load handlers
 * report on it, and closing puts everything back to CLOSED.
 */
import type * as z from 'zod/mini';
import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import type { FileMessageDtoSchema } from '../../records/messages';

export type FileMessage = z.output<typeof FileMessageDtoSchema>;

export interface ViewerControls {
  isOpen: boolean;
  openModal(message: FileMessage): void;
  closeModal(): void;
}

interface ViewerState extends ViewerControls {
  originMessage: FileMessage | null;
  currentMessageId: string | null;
  /** The message that was opened can be shown before its record has come. */
  isMessageOrigin: boolean;
  /**
   * A failure sets isLoaded as well as hasError; LOADING, with both false, means that an answer is
   * still awaited.
   */
  loadingState: { isLoaded: boolean; hasError: boolean };
  handleLoad(): void;
  handleError(): void;
  loadAgain(): void;
  changeMessage(messageId: string): void;
}

const LOADING = { isLoaded: false, hasError: false };
const CLOSED = {
  isOpen: false,
  originMessage: null,
  currentMessageId: null,
  isMessageOrigin: false,
  loadingState: LOADING,
};

function createViewerStore(name: string) {
  return createSelectorsModule(
    createStoreModule<ViewerState>(
      (set, get) => ({
        ...CLOSED,
        // Does not touch loadingState: it is LOADING at the start, and closeModal has restored it
        // before the next opening.
        openModal: (message) =>
          set({ isOpen: true, originMessage: message, currentMessageId: message._id, isMessageOrigin: true }),
        closeModal: () => set(CLOSED),
        handleLoad: () => set({ loadingState: { isLoaded: true, hasError: false } }),
        handleError: () => set({ loadingState: { isLoaded: true, hasError: true } }),
        loadAgain: () => set({ loadingState: LOADING }),
        changeMessage(messageId) {
          // The shown picture would not load again, and its loader would stay.
          if (messageId === get().currentMessageId) return;
          set({ currentMessageId: messageId, isMessageOrigin: false, loadingState: LOADING });
        },
      }),
      { name },
    ),
  );
}

/**
 * Two separate stores, so opening a video leaves the photo viewer's state alone.
 */
export const MediaImageModalStore = createViewerStore('MediaImageModalStore');

export const MediaVideoModalStore = createViewerStore('MediaVideoModalStore');
