import { createSelectorsModule, createStoreModule } from '../../../../shared/stores';
import { pageReload } from '../../../core/connectivity';

export interface SearchedChat {
  chatType: number;
  roomId: string;
  /** The room's own id, the private partner's, or the user's own for the saved messages. */
  _id: string;
}

interface Search {
  isInitialized: boolean;
  searchData?: SearchedChat;
  keyword?: string;
  senderId?: string;
  dateRange?: { startDate?: number; endDate?: number };
  /** The field takes the focus whenever this changes. */
  focusInputTimestamp: number;
}

interface MessageSearchState extends Search {
  setIsInitialized(isInitialized: boolean): void;
  setKeyword(keyword?: string): void;
  setDateRange(dateRange?: Search['dateRange']): void;
  setSenderId(senderId?: string): void;
  setSearchData(searchData?: SearchedChat): void;
  focusSearchInput(): void;
  reset(): void;
}

const CLOSED: Search = {
  isInitialized: false,
  searchData: undefined,
  keyword: undefined,
  senderId: undefined,
  dateRange: undefined,
  focusInputTimestamp: 0,
};

/** The search inside one chat. Bubbles, lists and the frame read it, so it lies below them all. */
export const MessageSearchStore = createSelectorsModule(
  createStoreModule<MessageSearchState>(
    (set) => ({
      ...CLOSED,
      setIsInitialized: (isInitialized) => set(isInitialized ? { isInitialized } : CLOSED),
      setKeyword: (keyword) => set({ keyword: keyword?.trim() }),
      setDateRange: (dateRange) => set({ dateRange }),
      setSenderId: (senderId) => set({ senderId }),
      setSearchData: (searchData) => set({ searchData, focusInputTimestamp: Date.now() }),
      focusSearchInput: () => set({ focusInputTimestamp: Date.now() }),
      reset: () => set(CLOSED),
    }),
    { name: 'MessageSearchStore' },
  ),
);

/** Its results, its sender and its dates would be gone after a reload. */
MessageSearchStore.subscribe(({ isInitialized }) => isInitialized, pageReload.createHold());

export function setSearchDialogMessageInitialized(isOpen: boolean, keyword?: string, chat?: SearchedChat): void {
  const { setIsInitialized, setKeyword, setSearchData } = MessageSearchStore.getState();
  setIsInitialized(isOpen);
  setKeyword(keyword);
  setSearchData(chat);
}

export function getSearchDialogMessageInitialized(): boolean {
  return MessageSearchStore.getState().isInitialized;
}
