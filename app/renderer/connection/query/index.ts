import { QueryClient, type QueryKey } from '@tanstack/react-query';
import { isAxiosError } from 'axios';
import { ForbiddenError } from '../http';
import { isUnanswered } from '../rest';

export { type QueryReports, useQueryReports } from './useQueryReports';

const MAX_RETRIES = 3;
const MAX_PAUSE_MS = 10_000;

const isWorthRetrying = (failureCount: number, error: Error) =>
  !(error instanceof ForbiddenError) && failureCount < MAX_RETRIES;

export function wasLost(error: Error | null): boolean {
  return isAxiosError(error) && isUnanswered({ status: error.response?.status ?? 0 });
}

/** For a query that somebody waits for: without an answer it is sent again until one comes. */
export function retryUntilAnswered(failureCount: number, error: Error): boolean {
  return wasLost(error) || isWorthRetrying(failureCount, error);
}

/** For a query whose answer other people change: it is read again after an outage, whose events are gone. */
export const CHANGES_ON_SERVER = { changesOnServer: true };

export function readChangesAgain(): void {
  void queryClient.invalidateQueries({ predicate: ({ meta }) => meta === CHANGES_ON_SERVER });
}

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 60_000,
      gcTime: 86_400_000,
      refetchOnWindowFocus: false,
      retry: isWorthRetrying,
      retryDelay: (failureCount) => Math.min(1000 * 2 ** failureCount, MAX_PAUSE_MS),
    },
  },
});

export function getNextPageParamDefault({
  totalCount,
  size,
  page,
}: {
  totalCount: number;
  size: number;
  page: number;
}) {
  return page + 1 <= Math.ceil(totalCount / size) ? page + 1 : undefined;
}

export function getNextPageParamLegacy({ total, size, page }: { total: number; size: number; page: number }) {
  return getNextPageParamDefault({ totalCount: total, size, page });
}

/** Drops what is absent, null or empty text; 0 and false stay. */
export function cleanupQueryParams<Params extends object>(params: Params): Partial<Params> {
  return Object.fromEntries(Object.entries(params).filter(([, value]) => (value ?? '') !== '')) as Partial<Params>;
}

export function removeQueryBatch(queryKeys: QueryKey[]): void {
  for (const queryKey of queryKeys) queryClient.removeQueries({ queryKey });
}
