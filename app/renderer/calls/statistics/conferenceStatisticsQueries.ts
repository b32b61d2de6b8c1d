/*
 * Defines the two queries behind the statistics modal, one for the figures and one for the
 * participants in pages. Both keys start with the same base key, so a reset by that key reaches
 * the two together.
 */
import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { requestContract } from '../../connection/http';
import { getNextPageParamDefault } from '../../connection/query';
import { ConferenceParticipantsStatisticsParamsDtoSchema, conferenceApi } from '../api';

/**
 * Nine participants come as pages of 7 and 2.
 */
const PAGE_SIZE = 7;
const baseKey = 'conference-statistics';

/** Who may read them can change at any time, so they are forgotten with the window that shows them. */
const forgotten = { staleTime: 0, gcTime: 0 };

export const conferenceStatisticsQueries = {
  baseKey,

  conferenceStatisticsQuery: (conferenceId: string) =>
    queryOptions({
      queryKey: [baseKey, conferenceId],
      queryFn: async ({ signal }) => (await conferenceApi.conferenceStatisticsQuery(conferenceId, { signal })).data,
      ...forgotten,
    }),

  conferenceParticipantsStatisticsInfiniteQuery: (conferenceId: string) =>
    infiniteQueryOptions({
      queryKey: [baseKey, 'conference-participant-statistics', conferenceId],
      // The signal lets a cancelled query abort its request.
      queryFn: async ({ pageParam: page, signal }) => {
        const params = requestContract(ConferenceParticipantsStatisticsParamsDtoSchema, { size: PAGE_SIZE, page });
        return (await conferenceApi.conferenceParticipantsStatisticsQuery(conferenceId, { params, signal })).data;
      },
      initialPageParam: 1,
      getNextPageParam: getNextPageParamDefault,
      // Makes data one flat list, so its length counts participants and not pages, as
      // useConferenceStatistics relies on.
      select: ({ pages }) => pages.flatMap(({ list }) => list),
      ...forgotten,
    }),
};
