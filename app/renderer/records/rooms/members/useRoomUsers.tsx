import { useInfiniteQuery } from '@tanstack/react-query';
import { useEffect, useMemo } from 'react';
import { Icon } from '../../../components/kit/icons';
import { useInView } from '../../../components/kit/lists';
import { type QueryReports, useQueryReports } from '../../../connection/query';
import { createI18nModule } from '../../../core/i18n';
import type { USER_TYPE } from '../../users';
import { roomParticipantsSearchTexts } from './roomParticipantsSearchTexts';
import { roomUsersQueries } from './roomUsersQueries';
import './useRoomUsers.css';

const participantTexts = createI18nModule(roomParticipantsSearchTexts);

interface RoomUsersOptions extends Pick<QueryReports, 'onError'> {
  roomId: string;
  text?: string | null;
  excludeUserTypes?: readonly USER_TYPE[];
}

/** Place `cursor` after the list: while it is in view, the next pages are loaded. */
export function useRoomUsers({ roomId, text, excludeUserTypes, onError }: RoomUsersOptions) {
  const { t } = participantTexts();
  const query = useInfiniteQuery(roomUsersQueries.roomUsersIntinityQuery(roomId, text));
  const { data, hasNextPage, isFetching, isFetchingNextPage, fetchNextPage, isError, isLoading, isFetched } = query;
  const { ref, inView } = useInView();
  useQueryReports(query, { onError });

  // After a failure only a new sighting asks again: a cursor that stays in view would ask without end.
  const canGoOn = Boolean(data) && hasNextPage && !isFetching;
  const pagesLoaded = data?.pages.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs at each sighting and after each page that came
  useEffect(() => {
    if (inView && canGoOn) void fetchNextPage();
  }, [inView, pagesLoaded]);

  const users = useMemo(
    () => (data?.pages ?? []).flatMap((page) => page.users).filter(({ type }) => !excludeUserTypes?.includes(type)),
    [data, excludeUserTypes],
  );
  const usersCount = excludeUserTypes?.length ? users.length : (data?.pages[0]?.usersCount ?? 0);
  const cursor = hasNextPage ? (
    <div ref={ref} className="room-users-cursor">
      {isFetchingNextPage ? <Icon.Loader /> : t('room-users-load-more')}
    </div>
  ) : null;

  return { users, usersCount, cursor, isError, isLoading, isFetched };
}
