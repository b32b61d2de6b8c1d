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

/** What each section shows. It outlives the section, so that coming back needs no answer. */
export interface SectionLists {
  chats?: ChatsCollection;
  contacts?: ContactsCollection;
  calls?: CallHistoryCollection;
}

export interface Sidebar {
  /** The page asks for its first page, pauses and releases it. */
  collection: ChatsCollection | ContactsCollection | CallHistoryCollection;
  /** From the top: the list, the results of the search, the search within a chat. */
  views: ShownView[];
}

/** Each takes over the list that was there before, or begins one. */
export const sidebars: Record<Section, (state: PageState, lists: SectionLists) => Sidebar> = {
  chats(state, lists) {
    lists.chats ??= new ChatsCollection();
    const collection = lists.chats;
    return {
      collection,
      views: [new ChatListView({ collection, state }), new ChatsSearchView({ state }), new SearchDialogMessagesView()],
    };
  },
  contacts(state, lists) {
    const excludeIds = [loginUserManager.getUserId() ?? ''];
    lists.contacts ??= new ContactsCollection(null, { excludeIds });
    const collection = lists.contacts;
    return {
      collection,
      views: [
        new ContactsSidebarView({ collection, state }),
        new ContactsSearchResultsView({ state }),
        new SearchDialogMessagesView(),
      ],
    };
  },
  calls(state, lists) {
    lists.calls ??= new CallHistoryCollection();
    const collection = lists.calls;
    return { collection, views: [new CallsSidebarView({ collection, state }), new SearchedCallsView({ state })] };
  },
};
