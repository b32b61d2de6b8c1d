import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { moveFocusByKey } from '../../components/focus';
import { Skeleton } from '../../components/kit/lists';
import { useDelayedAppearance } from '../../components/kit/resources';
import { FoundMessage } from './FoundMessage';
import type { SearchResult } from './foundMessages';

interface FoundChatMessagesProps {
  messages: SearchResult[];
  isLoading: boolean;
  cursor: ReactNode;
  onSelect(message: SearchResult): void;
}

function walkRows(event: KeyboardEvent<HTMLElement>): void {
  moveFocusByKey(event, [...event.currentTarget.querySelectorAll('button')], 'vertical');
}

export function FoundChatMessages({ messages, isLoading, cursor, onSelect }: FoundChatMessagesProps) {
  const [currentId, setCurrentId] = useState<string>();
  const isSlow = useDelayedAppearance(isLoading);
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
    <ul className="message-search__results" onKeyDown={walkRows}>
      {messages.map((message) => (
        <FoundMessage key={message._id} message={message} isCurrent={message._id === currentId} onSelect={select} />
      ))}
      {cursor}
    </ul>
  );
}
