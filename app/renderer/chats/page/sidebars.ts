import { CallHistoryCollection, CallsSidebarView, SearchedCallsView } from '../../calls';
import type { ShownView } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { ContactsSearchResultsView, ContactsSidebarView } from '../../contacts';
import { SearchDialogMessagesView } from '../../message-search';
import { ChatsCollection, ContactsCollection } from '../../records/chats';
import { ChatListView } from '../list/ChatListView';
import type { PageState } from '../pageState';
import { ChatsSearchView } from '../search/ChatsSearchView';

export type Section = 'chats' | 'contacts' | 'calls';
export interface Sidebar {
  /** The page asks for its first page, and releases it. */
  collection: ChatsCollection | ContactsCollection | CallHistoryCollection;
  /** From the top: the list, the results of the search, the search within a chat. */
  views: ShownView[];
}

/** Each begins with a new list, but for the chats: theirs may have been there before. */
export const sidebars: Record<Section, (state: PageState, chats?: ChatsCollection) => Sidebar> = {
  chats(state, collection = new ChatsCollection()) {
    return {
      collection,
      views: [new ChatListView({ collection, state }), new ChatsSearchView({ state }), new SearchDialogMessagesView()],
    };
  },
  contacts(state) {
    const collection = new ContactsCollection(null, { excludeIds: [loginUserManager.getUserId() ?? ''] });
    return {
      collection,
      views: [
        new ContactsSidebarView({ collection, state }),
        new ContactsSearchResultsView({ state }),
        new SearchDialogMessagesView(),
      ],
    };
  },
  calls(state) {
    const collection = new CallHistoryCollection();
    return { collection, views: [new CallsSidebarView({ collection, state }), new SearchedCallsView({ state })] };
  },
};
