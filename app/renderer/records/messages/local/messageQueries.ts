import { queryOptions } from '@tanstack/react-query';
import { messageApi } from '../messageApi';
import { MESSAGES_PAGE_SIZE } from './listConstants';
import { transformMessagesDto, transformToMessageDto } from './transforms';

const baseKey = 'messages';

export const messageQueries = {
  baseKey,

  /** The page around a message. It is never kept, because its key does not tell which page it is. */
  messageListQuery: (roomID: string, messageId: string) =>
    queryOptions({
      queryKey: [baseKey, roomID],
      queryFn: ({ signal }) =>
        transformMessagesDto(
          messageApi.getMessagesQuery(roomID, messageId, { params: { size: MESSAGES_PAGE_SIZE }, signal }),
        ),
      staleTime: 0,
      gcTime: 0,
    }),

  singleMessageQuery: (messageId: string) =>
    queryOptions({
      queryKey: [baseKey, 'single', messageId],
      queryFn: ({ signal }) => transformToMessageDto(messageApi.singleMessageQuery(messageId, { signal })),
    }),
};
