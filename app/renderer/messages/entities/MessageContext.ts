import { createContext, useContext } from 'react';
import type { SearchedChat } from '../../records/messages';

export interface MessageContextValue {
  openUserProfile(userId: string): void;
  onHashTagClick(isOpen: boolean, tag: string, chat: SearchedChat): void;
}

/** What the screen that shows a message as components does for it. */
export const MessageContext = createContext<MessageContextValue | undefined>(undefined);

export function useMessageContext(): MessageContextValue {
  const context = useContext(MessageContext);
  if (!context) throw new Error('useMessageContext must be used within <MessageProvider>');
  return context;
}
