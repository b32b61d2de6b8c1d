import { createContext, useContext } from 'react';
import type { ToggleReaction } from '../../reactions';
import type {
  MESSAGE_AVATAR_TYPE,
  MESSAGE_DIRECTION_TYPE,
  MESSAGE_ROUNDING_TYPE,
  SearchedChat,
} from '../../records/messages';

type OneOf<Table> = Table[keyof Table];

/** Rows compare it field by field: while the functions stay the same ones, a context built anew redraws nothing. */
export interface MessageContextValue {
  direction: OneOf<typeof MESSAGE_DIRECTION_TYPE>;
  messageRoundingType: OneOf<typeof MESSAGE_ROUNDING_TYPE>;
  avatarType: OneOf<typeof MESSAGE_AVATAR_TYPE>;
  /** The row opens its sender's run: it shows the avatar and the name. */
  isAvatarVisible: boolean;
  /** The row is indented by the avatar that it lacks. */
  isWrapperHasSpacing: boolean;
  activeUserId: string | undefined;
  isGoToMessageVisible: boolean;
  onGoToMessage(messageId: string): void;
  toggleMessageReaction: ToggleReaction;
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
