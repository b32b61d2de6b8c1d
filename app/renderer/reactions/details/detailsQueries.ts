/*
 * Defines the paged queries behind the two lists of the message details. `pagedList` holds the
 * paging they share, and each query adds its key and a function that reads one page as a bare
 * array.
 */
import { infiniteQueryOptions } from '@tanstack/react-query';
import { CHANGES_ON_SERVER, cleanupQueryParams } from '../../connection/query';
import { messageApi } from '../../records/messages';

const PAGE_SIZE = 50;

/**
 * `queryKey` has to contain everything that `read` depends on, or two lists would share one cache
 * entry.
 */
function pagedList<Entry>(queryKey: unknown[], read: (page: number, signal: AbortSignal) => Promise<Entry[]>) {
  return infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam, signal }) => read(pageParam, signal),
    initialPageParam: 1,
    meta: CHANGES_ON_SERVER,
    // Pages are bare arrays without a number, so the next one is counted from the last page param.
    // With 120 entries the pages hold 50, 50 and 20, and the third ends the list; with exactly 100
    // an empty third page does.
    getNextPageParam: (list, _pages, page) => (list.length < PAGE_SIZE ? undefined : page + 1),
    select: ({ pages }) => pages.flat(),
  });
}

export const MessageDetailsSeenByQueries = {
  baseKey: 'MessageDetailsSeenByQueries',
  list(messageId: string) {
    return pagedList([this.baseKey, messageId], async (page, signal) => {
      const { data } = await messageApi.seenByQuery(messageId, { params: { page, size: PAGE_SIZE }, signal });
      return data.list;
    });
  },
};

export const MessageDetailsReactionsQueries = {
  baseKey: 'MessageDetailsReactionsQueries',
  list(messageId: string, reactionId?: string) {
    return pagedList([this.baseKey, messageId, reactionId], async (page, signal) => {
      const params = cleanupQueryParams({ reactionId, page, size: PAGE_SIZE });
      const { data } = await messageApi.reactionsQuery(messageId, { params, signal });
      // One person may give several reactions to a message, so the user's id alone would make the
      // list drop rows as repeats.
      return data.list.map((row) => ({ ...row, _id: `${row.user._id} ${row.reaction._id}` }));
    });
  },
};
