import { useMediaLoadingState } from '../../components/kit/resources';
import { ReactionCounterNew } from './ReactionCounter';

/** A custom reaction as a plain image, or the sticker icon when it has no picture or the picture fails. */
export function useCustomReaction(path: string | null | undefined) {
  const { isLoaded, isLoadedWithError, handleLoad, handleError } = useMediaLoadingState();
  if (!path || isLoadedWithError) return { content: <ReactionCounterNew.Fallback />, isLoading: false };
  const content = <ReactionCounterNew.Custom path={path} onLoad={handleLoad} onError={handleError} />;
  return { content, isLoading: !isLoaded };
}
