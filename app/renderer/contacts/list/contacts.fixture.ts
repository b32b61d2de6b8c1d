/*
 * Builds the contacts sidebar and the search results in one column, on a shared search state, and
 * hands back what a test needs to drive them. Searching through that state hides the one and shows
 * the other.
 */
import Backbone from 'backbone';
import { ContactsCollection } from '../../records/chats';
import type { SearchState } from '../rows/followSearches';
import { ContactsSearchResultsView } from '../search/ContactsSearchResultsView';
import { ContactsSidebarView } from './ContactsSidebarView';

/**
 * `from` shifts the ids, so pages can be made to overlap: manyPeople(50, 49) runs from user49 to
 * user98.
 */
export const manyPeople = (count: number, from = 0) =>
  Array.from({ length: count }, (_, index) => ({ _id: `user${from + index}`, name: `Person ${from + index}` }));

/** The sidebar of the contacts as the chats page builds it. `people` stand for pages that have come. */
export function showContacts(place: HTMLElement, people: object[] = [], heightPx = 600) {
  const state: SearchState = new Backbone.Model({ isSearching: false, searchString: '' });
  const collection = new ContactsCollection();
  // With `parse` the people take the same way in as a server's answer.
  collection.set({ data: { list: people } } as never, { parse: true });
  const views = [new ContactsSidebarView({ collection, state }), new ContactsSearchResultsView({ state })];
  const column = place.appendChild(document.createElement('div'));
  column.style.cssText = `position: relative; display: flex; flex-direction: column; width: 280px; height: ${heightPx}px`;
  for (const view of views) column.append(view.render().el);
  return {
    collection,
    scroller: column.querySelector('.js-scroll') as HTMLElement,
    // An empty text ends the search and brings the list back.
    search: (searchString: string) => state.set({ isSearching: searchString !== '', searchString }),
    // Uses no `this`, so it can be handed on as a bare callback.
    remove() {
      for (const view of views) view.remove();
      collection.release();
      column.remove();
    },
  };
}
