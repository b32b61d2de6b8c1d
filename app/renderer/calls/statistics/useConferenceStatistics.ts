import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { ForbiddenError } from '../../connection/http';
import { queryClient } from '../../connection/query';
import { APP_EVENTS, channel } from '../../core/bus';
import { conferenceStatisticsQueries } from './conferenceStatisticsQueries';

type Failure =
  | 'conference-information-not-available-description'
  | 'no-information-about-the-conference-description'
  | 'unknown-error-description';

function nameFailure(error: Error | null, isEmpty: boolean): Failure | undefined {
  if (error instanceof ForbiddenError) return 'conference-information-not-available-description';
  if (error) return 'unknown-error-description';
  return isEmpty ? 'no-information-about-the-conference-description' : undefined;
}

/** The participants come first: for a conference without any, nothing else is asked. A conference of one was none. */
export function useConferenceStatistics(conferenceId: string) {
  const participants = useInfiniteQuery(
    conferenceStatisticsQueries.conferenceParticipantsStatisticsInfiniteQuery(conferenceId),
  );
  const statistics = useQuery({
    ...conferenceStatisticsQueries.conferenceStatisticsQuery(conferenceId),
    enabled: (participants.data?.length ?? 0) > 1,
  });
  const isEmpty = (participants.data?.length ?? 2) <= 1 || (statistics.data?.connectedUsersCount ?? 2) <= 1;
  // A later page that fails leaves the rows in their place.
  const error = participants.data ? statistics.error : participants.error;
  return { participants, statistics, failure: nameFailure(error, isEmpty) };
}

/** Whether all members may read the statistics of a room's conferences is one of its settings. */
export function useConferenceStatisticsSocketEvents(roomId: string): void {
  useEffect(() => {
    const handleRoomUpdate = (update?: { roomID?: string; showCallStatisticsAdminsOnly?: unknown }) => {
      if (update?.roomID !== roomId || !('showCallStatisticsAdminsOnly' in update)) return;
      void queryClient.resetQueries({ queryKey: [conferenceStatisticsQueries.baseKey] });
    };
    channel('socket-channel').on(APP_EVENTS.UPDATE_CHAT, handleRoomUpdate);
    return () => void channel('socket-channel').off(APP_EVENTS.UPDATE_CHAT, handleRoomUpdate);
  }, [roomId]);
}
