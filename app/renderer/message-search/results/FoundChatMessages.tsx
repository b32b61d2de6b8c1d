/*
 * Draws the found messages as a list that can be walked by keys, with skeletons in its place while
 * loading is slow. After each drawing it hands the row elements to `headerHits`, which links them
 * to the search field in the header.
 */
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { moveFocusByKey } from '../../components/focus';
import { Skeleton } from '../../components/kit/lists';
import { useDelayedAppearance } from '../../components/kit/resources';
import { headerHits } from '../../contacts';
import { MessageSearchStore } from '../../records/messages';
import { FoundMessage } from './FoundMessage';
import type { SearchResult } from './foundMessages';

interface FoundChatMessagesProps {
  messages: SearchResult[];
  isLoading: boolean;
  isFetched: boolean;
  cursor: ReactNode;
  onSelect(message: SearchResult): void;
}

/**
 * Collects the buttons anew at each key press, so rows from later pages and a button inside the
 * cursor take part as well.
 */
function walkRows(event: KeyboardEvent<HTMLElement>): void {
  moveFocusByKey(event, [...event.currentTarget.querySelectorAll('button')], 'vertical');
}

export function FoundChatMessages({ messages, isLoading, isFetched, cursor, onSelect }: FoundChatMessagesProps) {
  const [currentId, setCurrentId] = useState<string>();
  const isSlow = useDelayedAppearance(isLoading);
  const keyword = MessageSearchStore.use.keyword();
  const list = useRef<HTMLUListElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows are there once the messages are drawn
  useEffect(() => {
    // While skeletons are shown there is no list, so no rows are passed and they are reported as
    // not ready. The cleanup withdraws the rows before the next run and on unmount, so that
    // elements already removed are not kept as hits.
    const rows = list.current?.querySelectorAll<HTMLElement>('.found-message') ?? [];
    headerHits.show(keyword, [...rows], isFetched && !isSlow);
    return () => headerHits.show();
  }, [messages, isSlow, isFetched, keyword]);

  if (isSlow) {
    return (
      <Skeleton.RepeateContainer className="message-search__results">
        <FoundMessage.Skeleton />
      </Skeleton.RepeateContainer>
    );
  }

  const select = (message: SearchResult) => {
    setCurrentId(message._id);
    onSelect(message);
  };
  return (
    <ul ref={list} className="message-search__results" onKeyDown={walkRows}>
      {messages.map((message) => (
        <FoundMessage key={message._id} message={message} isCurrent={message._id === currentId} onSelect={select} />
      ))}
      {cursor}
    </ul>
  );
}
