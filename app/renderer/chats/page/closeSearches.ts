/*
 * Ends the global search by a request on the search channel and the search within a dialog by
 * clearing its flag, each only while it is on.
 */
import { APP_EVENTS, channel } from '../../core/bus';
import { getSearchDialogMessageInitialized, setSearchDialogMessageInitialized } from '../../records/messages';
import type { PageState } from '../pageState';

export function closeGlobalSearch(state: PageState): void {
  if (state.get('isSearching')) channel('search-channel').request(APP_EVENTS.HEADER_SEARCH_FINISH);
}

export function closeSearches(state: PageState): void {
  closeGlobalSearch(state);
  if (getSearchDialogMessageInitialized()) setSearchDialogMessageInitialized(false);
}
