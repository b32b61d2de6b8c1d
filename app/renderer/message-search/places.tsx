// The two places that an open search takes over. What it finds is shown by code that is loaded when one is first opened.
import { useEffect } from 'react';
import { useLoadedModule } from '../components/islands';
import { BaseView, View } from '../components/view';
import { I18nStore } from '../core/i18n';
import { MessageSearchStore } from '../records/messages';
import { MessageSearchField } from './filters/MessageSearchField';
import './messageSearch.css';

const loadPanel = () => import('./SearchPanel');

function useSearchedChat() {
  const isOpen = MessageSearchStore.use.isInitialized();
  const chat = MessageSearchStore.use.searchData();
  return isOpen ? chat : undefined;
}

/** There at once: whoever opens the search types on. */
export function SearchDialogMessageInput() {
  const chat = useSearchedChat();
  return chat && <MessageSearchField chat={chat} />;
}

function SearchDialogMessages() {
  const chat = useSearchedChat();
  const code = useLoadedModule(loadPanel, Boolean(chat));
  useEffect(() => I18nStore.subscribe(({ language }) => language, MessageSearchStore.getState().reset), []);
  return chat && code && <code.SearchPanel chat={chat} />;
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
