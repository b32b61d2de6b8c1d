import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useNextPageInView } from '../../components/kit/lists';
import { reactionsQueries } from './reactionsQueries';

/** The first five reactions, or once the picker is open all of them, page by page as `sentinelRef` comes into view. */
export function useCatalogue(isOpen: boolean) {
  const first = useQuery({ ...reactionsQueries.getReactions(), enabled: !isOpen });
  const all = useInfiniteQuery({ ...reactionsQueries.getInfiniteReactions(), enabled: isOpen });
  const { data: reactions = [], isFetching } = isOpen ? all : first;
  return { reactions, isLoading: isFetching && reactions.length === 0, sentinelRef: useNextPageInView(all) };
}
