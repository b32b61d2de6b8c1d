// The two places that an open search takes over. What it shows there is loaded when one is first opened.
import { useEffect } from 'react';
import { useLoadedModule } from '../components/islands';
import { BaseView, View } from '../components/view';
import { I18nStore } from '../core/i18n';
import { MessageSearchStore } from '../records/messages';

const loadScreens = () => import('./screens');

function useOpenSearch() {
  const isOpen = MessageSearchStore.use.isInitialized();
  const chat = MessageSearchStore.use.searchData();
  const screens = useLoadedModule(loadScreens, isOpen);
  return isOpen && chat && screens && { ...screens, chat };
}

export function SearchDialogMessageInput() {
  const search = useOpenSearch();
  return search && <search.MessageSearchField chat={search.chat} />;
}

function SearchDialogMessages() {
  const search = useOpenSearch();
  useEffect(() => I18nStore.subscribe(({ language }) => language, MessageSearchStore.getState().reset), []);
  return search && <search.SearchPanel chat={search.chat} />;
}

/** Stands last in a sidebar. It takes no room while the search is closed. */
@View({ attributes: { style: 'display: contents' } })
export class SearchDialogMessagesView extends BaseView<undefined> {
  render(): this {
    MessageSearchStore.getState().reset();
    this.addComponentSubview('panel', { component: SearchDialogMessages, container: this.el });
    return this;
  }

  remove(): this {
    // The header would keep a field whose results show nowhere.
    MessageSearchStore.getState().reset();
    return super.remove();
  }
}
