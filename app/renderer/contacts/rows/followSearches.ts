import type Backbone from 'backbone';
import { getSearchDialogMessageInitialized, MessageSearchStore } from '../../records/messages';

/** What the contacts read of the chats page's state. */
export type SearchState = Backbone.Model<{ isSearching: boolean; searchString?: string }>;

/** Tells at once, and at every change, whose turn it is in the sidebar. Answers the way to stop. */
export function followSearches(state: SearchState, show: (shown: 'list' | 'results' | 'messages') => void): () => void {
  const tell = () => {
    if (getSearchDialogMessageInitialized()) show('messages');
    else show(state.get('isSearching') ? 'results' : 'list');
  };
  const unsubscribe = MessageSearchStore.subscribe(({ isInitialized }) => isInitialized, tell);
  state.on('change:isSearching', tell);
  tell();
  return () => {
    unsubscribe();
    state.off('change:isSearching', tell);
  };
}
