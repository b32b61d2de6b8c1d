import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import _ from 'underscore';
import { Icon } from '../../components/kit/icons';
import { useNextPageInView } from '../../components/kit/lists';
import { useQueryReports, wasLost } from '../../connection/query';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { type Deletion, deletedId, MessageSearchStore } from '../../records/messages';
import { messageSearchTexts } from '../messageSearchTexts';
import { messageSearchQueries } from './messageSearchQueries';

/** Whole days: a picked date stands at its midnight, and a typed one at the time of its typing. */
function useDayLimits() {
  const { startDate, endDate } = MessageSearchStore.use.dateRange() ?? {};
  if (startDate === undefined || endDate === undefined) return undefined;
  return { minDate: new Date(startDate).setHours(0, 0, 0, 0), maxDate: new Date(endDate).setHours(23, 59, 59, 999) };
}

export function useMessageSearch(onError?: (error: Error) => void) {
  const { t } = messageSearchTexts();
  const isOpen = MessageSearchStore.use.isInitialized();
  const roomID = MessageSearchStore.use.searchData()?.roomId;
  const keyword = MessageSearchStore.use.keyword() || undefined;
  const senderId = MessageSearchStore.use.senderId();
  const days = useDayLimits();

  const query = useInfiniteQuery({
    ...messageSearchQueries.chatSearchInfinityQuery({ roomID, keyword, senderId, ...days }),
    enabled: isOpen && Boolean(roomID && (keyword || senderId || days)),
  });
  const { data, hasNextPage, isFetchingNextPage, isLoading, isFetched, refetch, fetchNextPage } = query;
  const cursorRef = useNextPageInView(query);
  // What has been found stays when there is no more to be had.
  useQueryReports(query.isFetchNextPageError ? { ...query, error: null } : query, { onError });
  const isLost = query.isPaused || (query.isFetching && wasLost(query.failureReason));

  // A message that is written between two pages shifts the second by one.
  const messages = useMemo(() => _.uniq(data?.pages.flatMap((page) => page.messages) ?? [], '_id'), [data]);
  useEffect(() => {
    // All pages: behind a message that is gone, each later one begins elsewhere.
    const handleDeletion = (deletion: Deletion) => {
      const id = deletedId(deletion);
      if (messages.some(({ _id }) => _id === id)) void refetch();
    };
    eventBus.on(APP_EVENTS.DELETE_MESSAGE, handleDeletion);
    return () => void eventBus.off(APP_EVENTS.DELETE_MESSAGE, handleDeletion);
  }, [messages, refetch]);

  const cursor = hasNextPage && (
    <li ref={cursorRef} className="message-search__cursor">
      {isFetchingNextPage ? (
        <Icon.Loader size={22} />
      ) : (
        <button type="button" className="main-text__link" onClick={() => fetchNextPage({ cancelRefetch: false })}>
          {t('message-search-load-more')}
        </button>
      )}
    </li>
  );
  return { messages, messagesCount: data?.pages[0]?.messagesCount ?? null, isLoading, isFetched, isLost, cursor };
}
