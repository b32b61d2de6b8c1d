/*
 * Lays out the message search: the filters, a line with the number of hits, and the hits
 * themselves. `useMessageSearch` delivers the results and gets `closeWithAlert` for its errors,
 * which shows the failure and resets the search. Choosing a hit goes through `showInChat`, which
 * scrolls the current chat or opens the right one first.
 */
import { useState } from 'react';
import { appStateManager } from '../core/app-state';
import { goToMessageInChat, openChatOfRoom } from '../message-actions';
import { ActiveChatStore } from '../records/chats';
import { MessageSearchStore, type SearchedChat } from '../records/messages';
import { SearchDialogMessagesFilters } from './filters/SearchDialogMessagesFilters';
import { messageSearchTexts } from './messageSearchTexts';
import { FoundChatMessages } from './results/FoundChatMessages';
import { useMessageSearch } from './results/useMessageSearch';
import { showFailure } from './showFailure';

function closeWithAlert(error: Error): void {
  showFailure(error);
  MessageSearchStore.getState().reset();
}

/** The search stays open while other chats come and go beside it. */
function showInChat(roomId: string, _id: string): void {
  const { isPinnedMessagesDrawerOpen, togglePinnedMessageDrawer } = ActiveChatStore.getState();
  // The store offers a toggle and no way to close, so the drawer is checked first: otherwise a
  // closed one would open.
  if (isPinnedMessagesDrawerOpen) togglePinnedMessageDrawer();
  if (appStateManager.getCurrentChatID() === roomId) {
    goToMessageInChat(_id);
    return;
  }
  // A room that is missing and one that fails to open end alike, with an alert and the search
  // reset. The message to go to is set in `onOpening`, as its chat is not the current one yet.
  const onMissing = () => closeWithAlert(new Error('The searched chat cannot be opened'));
  openChatOfRoom(roomId, { onOpening: () => appStateManager.setMessageToGo({ _id }), onMissing, onError: onMissing });
}

function SearchDialogMessagesHeader({ title, role }: { title: string; role?: 'status' }) {
  return (
    <div className="message-search__header" role={role}>
      {title}
    </div>
  );
}

export function SearchPanel({ chat }: { chat: SearchedChat }) {
  const { t } = messageSearchTexts();
  const { messagesCount, isFetched, isLost, ...results } = useMessageSearch(closeWithAlert);
  // Remembers that an answer has come, even when `isFetched` falls back to false for a later
  // search. Setting state during rendering is allowed here because the condition is false on the
  // next pass; without `!wasAnswered` it would loop.
  const [wasAnswered, setAnswered] = useState(false);
  if (isFetched && !wasAnswered) setAnswered(true);

  // While an answer is on its way, nothing is known to be missing.
  const count = messagesCount ?? (wasAnswered && !results.isLoading ? undefined : null);
  // A known count is shown as it is, and 0 counts as known. With no count, `null` stands for a
  // search that is unanswered or loading, and `undefined` for one that was answered before and is
  // now idle.
  return (
    <section className="message-search" aria-label={t('search-chat-messages-found', { count: null })}>
      <SearchDialogMessagesHeader title={t('search-chat-message-in')} />
      <SearchDialogMessagesFilters chat={chat} />
      <SearchDialogMessagesHeader
        role="status"
        title={isLost ? t('no-connection') : t('search-chat-messages-found', { count })}
      />
      <FoundChatMessages {...results} isFetched={isFetched} onSelect={({ _id }) => showInChat(chat.roomId, _id)} />
    </section>
  );
}
