import type { ComponentProps } from 'react';
import { VirtualList } from '../../components/kit/lists';
import { MESSAGE_LIST_ITEM_TYPE } from '../../records/messages';
import { MessageListDay } from './MessageListDay';
import { Message } from './templates/Message';
import type { ListItem } from './useMessageList';

export function MessageListVirtualItem({
  item,
  ...row
}: ComponentProps<typeof VirtualList.Item> & { item?: ListItem }) {
  return (
    <VirtualList.Item role="listitem" {...row}>
      {item?.type === MESSAGE_LIST_ITEM_TYPE.DATE && <MessageListDay.Item date={item.date} />}
      {item?.type === MESSAGE_LIST_ITEM_TYPE.MESSAGE && (
        <Message messageModel={item.message} messageContext={item.messageContext} />
      )}
    </VirtualList.Item>
  );
}
