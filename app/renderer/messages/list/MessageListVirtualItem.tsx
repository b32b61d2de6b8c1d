/*
 * Turns one list item into a virtual row: a date item becomes a day label, a message item becomes
 * a Message with its model and context.
 */
import { type ComponentProps, memo } from 'react';
import { VirtualList } from '../../components/kit/lists';
import { MESSAGE_LIST_ITEM_TYPE } from '../../records/messages';
import { MessageListDay } from './MessageListDay';
import { Message } from './templates/Message';
import type { ListItem } from './useMessageList';

/**
 * item may be missing, and the row is then drawn empty with its other props still passed on.
 */
type RowProps = ComponentProps<typeof VirtualList.Item> & { item?: ListItem };

/** A scroll draws the list anew, and none of the rows that stay. */
export const MessageListVirtualItem = memo(function MessageListVirtualItem({ item, ...row }: RowProps) {
  return (
    <VirtualList.Item role="listitem" {...row}>
      {item?.type === MESSAGE_LIST_ITEM_TYPE.DATE && <MessageListDay.Item date={item.date} />}
      {item?.type === MESSAGE_LIST_ITEM_TYPE.MESSAGE && (
        <Message messageModel={item.message} messageContext={item.messageContext} />
      )}
    </VirtualList.Item>
  );
});
