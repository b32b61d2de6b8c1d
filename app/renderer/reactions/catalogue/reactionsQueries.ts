/*
 * Reads the catalogue of reactions page by page and wraps the request in two cached queries. Both
 * go through `reactionsApi`, which passes the params through one schema and the answer through
 * another. The cache keeps whole pages, and `select` hands components just the reactions.
 */
import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { privateV2ApiClient, requestContract, responseContract } from '../../connection/http';
import { pageParamsSchema, pageSchema, REACTION_TYPE } from '../../records/messages';

/**
 * Both the requested size and the end test use this number, so they must stay equal: 42 entries
 * ask for another page, 41 end the list.
 */
const PAGE_SIZE = 42;

export const ReactionDtoSchema = z.object({
  _id: z.string(),
  type: z.enum(REACTION_TYPE),
  emoji: z.optional(z.string()),
  path: z.nullable(z.string()),
  tag: z.string(),
  created: z.number(),
});

export const ReactionsDtoSchema = pageSchema(ReactionDtoSchema);

export const ReactionsParamsDtoSchema = pageParamsSchema({ firstPage: 1 });

export type Reaction = z.output<typeof ReactionDtoSchema>;

export const reactionsApi = {
  reactionsQuery: ({ params, signal }: { params: z.input<typeof ReactionsParamsDtoSchema>; signal?: AbortSignal }) =>
    privateV2ApiClient
      .get('/reactions', { params: requestContract(ReactionsParamsDtoSchema, params), signal })
      .then(responseContract(ReactionsDtoSchema)),
};

const baseKey = 'reactions-queries';

export const reactionsQueries = {
  baseKey,

  /** What a picker offers before it is opened. */
  getReactions: (size = 5, page = 1) =>
    queryOptions({
      queryKey: [baseKey, 'prefetchedReactions'],
      // Passing `signal` on lets the query client abort the request.
      queryFn: async ({ signal }) => (await reactionsApi.reactionsQuery({ params: { size, page }, signal })).data,
      select: ({ list }) => list,
      staleTime: Number.POSITIVE_INFINITY,
    }),

  getInfiniteReactions: () =>
    infiniteQueryOptions({
      queryKey: [baseKey, 'infiniteScroll-reactions'],
      queryFn: async ({ pageParam: page, signal }) =>
        (await reactionsApi.reactionsQuery({ params: { size: PAGE_SIZE, page }, signal })).data,
      initialPageParam: 1,
      getNextPageParam: ({ list, page }) => (list.length < PAGE_SIZE ? undefined : page + 1),
      // Runs on what is read from the cache, so data written there by hand must still be whole
      // pages.
      select: ({ pages }) => pages.flatMap(({ list }) => list),
    }),
};
