import { SearchDialogMessagesView } from '../../message-search';
import { ChatsCollection } from '../../records/chats';
import type { Shown } from '../chatParts';
import { ChatListView } from '../list/ChatListView';
import type { PageState } from '../pageState';
import { ChatsSearchView } from '../search/ChatsSearchView';
import { SectionNoticeView } from './SectionNoticeView';

export type Section = 'chats' | 'contacts' | 'calls';

export interface Sidebar {
  /** The page asks for its first page, and releases it. */
  collection?: ChatsCollection;
  /** From the top: the list, the results of the search, the search within a chat. */
  views: Shown[];
}

export const sidebars: Record<Section, (state: PageState) => Sidebar> = {
  chats(state) {
    const collection = new ChatsCollection();
    return {
      collection,
      views: [new ChatListView({ collection, state }), new ChatsSearchView({ state }), new SearchDialogMessagesView()],
    };
  },
  contacts: () => ({ views: [new SectionNoticeView({ section: 'contacts' })] }),
  calls: () => ({ views: [new SectionNoticeView({ section: 'calls' })] }),
};
