import { useEffect, useRef } from 'react';

export interface QueryReports {
  onError?(error: Error): void;
  onLoading?(isLoading: boolean): void;
}

/** Tells the caller once of each failure, and of each start and end of loading, however often it renders. */
export function useQueryReports(
  { error, isLoading }: { error: Error | null; isLoading: boolean },
  reports: QueryReports,
): void {
  const latest = useRef(reports);
  latest.current = reports;

  useEffect(() => {
    if (error) latest.current.onError?.(error);
  }, [error]);

  useEffect(() => {
    if (!isLoading) return;
    latest.current.onLoading?.(true);
    return () => latest.current.onLoading?.(false);
  }, [isLoading]);
}
