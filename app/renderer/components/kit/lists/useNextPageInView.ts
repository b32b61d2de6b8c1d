import { useEffect, useState } from 'react';
import { useEvent } from '../../islands';

interface PagedQuery {
  hasNextPage: boolean;
  isFetching: boolean;
  isError: boolean;
  fetchNextPage(): unknown;
}

/**
 * The ref for the anchor at a paged list's end. The anchor is looked at anew after each page, so a page that pushes it
 * away asks for no further one. A failed page is asked for again only when the anchor comes back into view.
 */
export function useNextPageInView({ hasNextPage, isFetching, isError, fetchNextPage }: PagedQuery) {
  const [anchor, ref] = useState<Element | null>(null);
  const fetchPage = useEvent(() => fetchNextPage());

  useEffect(() => {
    if (!anchor || !hasNextPage || isFetching) return;
    let mayFetch = !isError;
    const observer = new IntersectionObserver((entries) => {
      if (!entries.at(-1)?.isIntersecting) mayFetch = true;
      else if (mayFetch) fetchPage();
    });
    observer.observe(anchor);
    return () => observer.disconnect();
  }, [anchor, hasNextPage, isFetching, isError, fetchPage]);

  return ref;
}
