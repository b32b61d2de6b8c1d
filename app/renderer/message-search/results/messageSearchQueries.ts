import { infiniteQueryOptions } from '@tanstack/react-query';
import { CHANGES_ON_SERVER, cleanupQueryParams, retryUntilAnswered } from '../../connection/query';
import { messageApi } from '../../records/messages';
import { transformSearchResponse } from './foundMessages';

const PAGE_SIZE = 20;

const baseKey = 'message-search';

interface Question {
  roomID?: string;
  keyword?: string;
  senderId?: string;
  minDate?: number;
  maxDate?: number;
}

export const messageSearchQueries = {
  baseKey,
  chatSearchInfinityQuery: ({ roomID, keyword, senderId, minDate, maxDate }: Question) =>
    infiniteQueryOptions({
      queryKey: [baseKey, roomID, keyword, senderId, minDate, maxDate],
      queryFn: ({ pageParam: page, signal }) => {
        const params = cleanupQueryParams({ roomID, keyword, senderId, minDate, maxDate, size: PAGE_SIZE, page });
        return transformSearchResponse(messageApi.searchQuery({ params, signal }));
      },
      initialPageParam: 0,
      getNextPageParam: ({ totalCount, messages }, pages, page) =>
        messages.length > 0 && pages.flatMap((each) => each.messages).length < totalCount ? page + 1 : undefined,
      retry: retryUntilAnswered,
      meta: CHANGES_ON_SERVER,
      staleTime: 0,
      gcTime: 0,
    }),
};
