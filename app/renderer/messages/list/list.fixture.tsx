/*
 * Draws a MessageList alone on a page, within the chat, pin, unpin and media viewer contexts, from
 * nothing but an array of local messages. The messages pass through normalizeMessageList, which
 * gets each row's context from contextOfRow; fields of the caller's own context are spread over
 * that and win. The other props are spread last on MessageList, so a caller can replace even the
 * items or the scroll container.
 */
import { type PropsWithChildren, useMemo, useRef } from 'react';
import { MediaImageModalContext, MediaVideoModalContext } from '../../media';
import {
  MessagePinModalStore,
  MessageUnpinModalStore,
  messagePinContext,
  messageUnpinContext,
} from '../../message-actions';
import { activeChatContext, type ComponentChat } from '../../records/chats';
import { type LocalMessage, normalizeMessageList } from '../../records/messages';
import type { MessageContextValue } from '../entities/MessageContext';
import { MessageList } from './MessageList';
import type { MessageListProps } from './useMessageList';

const nothing = () => {};

export const GROUP: ComponentChat = { chatId: 'weekly', roomID: '3-weekly', chatType: 3, room: { allowReactions: 1 } };

/** As the drawer of pinned messages gives it to Anna. */
export function contextOfRow(isFirst: boolean, isLast: boolean): MessageContextValue {
  return {
    direction: 'incoming',
    messageRoundingType: isLast ? 'oneCorner' : 'twoCorners',
    avatarType: 0,
    isAvatarVisible: isFirst,
    isWrapperHasSpacing: !isFirst,
    activeUserId: 'anna',
    isGoToMessageVisible: true,
    onGoToMessage: nothing,
    toggleMessageReaction: nothing,
    openUserProfile: nothing,
    onHashTagClick: nothing,
  };
}

function InChat({ chat, children }: PropsWithChildren<{ chat: ComponentChat }>) {
  // The value keeps its identity while the chat does. A new object at each render would redraw all
  // readers of the context.
  const value = useMemo(() => ({ chat }), [chat]);
  return (
    <activeChatContext.Provider value={value}>
      <messagePinContext.Provider value={MessagePinModalStore.getInitialState()}>
        <messageUnpinContext.Provider value={MessageUnpinModalStore.getInitialState()}>
          <MediaImageModalContext>
            <MediaVideoModalContext>{children}</MediaVideoModalContext>
          </MediaImageModalContext>
        </messageUnpinContext.Provider>
      </messagePinContext.Provider>
    </activeChatContext.Provider>
  );
}

export interface SampleListProps extends Partial<MessageListProps> {
  messages: readonly LocalMessage[];
  context?: Partial<MessageContextValue>;
  chat?: ComponentChat;
  height?: number;
}

/** A list without a drawer around it. */
export function SampleList({ messages, context, chat = GROUP, height = 500, ...props }: SampleListProps) {
  const container = useRef<HTMLDivElement>(null);
  // Rebuilt when either array or context is a new object. A caller that writes its context inline
  // pays for this at each of its own renders, and the rows get new items.
  const items = useMemo(
    () => normalizeMessageList(messages, (isFirst, isLast) => ({ ...contextOfRow(isFirst, isLast), ...context })),
    [messages, context],
  );
  return (
    <InChat chat={chat}>
      <div style={{ height, width: '100%' }}>
        <MessageList scrollContainerRef={container} dataSource={items} {...props} />
      </div>
    </InChat>
  );
}
