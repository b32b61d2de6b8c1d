/*
 * Gives a component the raised hands as one flat list, with the viewer's role and an element that
 * loads more. An infinite query holds the pages, `HandList` and `useHandListSync` keep them up to
 * date, and `participantsIn` flattens them.
 */
import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { HAND_RAISING_PARTICIPANTS_PAGE_SIZE, handRaisingUserListQueries } from '../../calls';
import { Icon } from '../../components/kit/icons';
import { useNextPageInView } from '../../components/kit/lists';
import { type QueryReports, useQueryReports } from '../../connection/query';
import { useRoomUserRole } from '../../records/rooms';
import { HandList } from './HandList';
import { useHandListSync } from './handEvents';
import { participantsIn } from './handPages';
import { handRaisingTranslations } from './handRaisingTranslations';
import styles from './hands.module.css';

interface Options extends Pick<QueryReports, 'onError'> {
  conferenceId: string;
  userId: string;
  roomId: string;
  keyword?: string;
}

/** The raised hands, oldest first. Place `cursor` after them: it loads the next ones when it comes into view. */
export function useParticipantsHandRaised({ conferenceId, userId, roomId, keyword, onError }: Options) {
  const { t } = handRaisingTranslations();
  // Created on mount and kept, so another `conferenceId` needs the component to be mounted anew.
  const [list] = useState(() => new HandList(conferenceId));
  useHandListSync(list, roomId);
  const query = useInfiniteQuery(handRaisingUserListQueries.getHandRaising(conferenceId, keyword));
  const { data, hasNextPage, isFetchingNextPage, isError, isLoading } = query;
  useQueryReports(query, { onError });
  const { userInfoInChat } = useRoomUserRole({ roomId, userId });

  /** Hands that went down since have left the last page short, and moved the next ones up. */
  const fetchNextPage = () => {
    // If one of 40 loaded hands goes down, 20 and 19 are left, and the server's third page now
    // starts one hand later: fetching it would skip somebody.
    const isShort = (data?.pages.at(-1)?.users.length ?? 0) < HAND_RAISING_PARTICIPANTS_PAGE_SIZE;
    // `list` knows the conference but no keyword, so a search goes on to its next page even when
    // the last is short.
    return isShort && !keyword ? list.readAgain() : query.fetchNextPage();
  };
  const ref = useNextPageInView({ hasNextPage, isFetching: query.isFetching, isError, fetchNextPage });
  const cursor = hasNextPage && (
    <div ref={ref} className={styles.cursor}>
      {isFetchingNextPage ? <Icon.Loader /> : t('hand-raised-load-more')}
    </div>
  );

  return {
    participants: useMemo(() => participantsIn(data), [data]),
    isError,
    isLoading,
    cursor,
    currentUserInfo: { userId, role: userInfoInChat?.role },
  };
}
