import { useCallback, useState } from 'react';
import { useDelayedAppearance } from './useDelayedAppearance';

export function useMediaLoadingState() {
  const [hasEnded, setEnded] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const isLoaded = useDelayedAppearance(hasEnded);
  const handleLoad = useCallback(() => setEnded(true), []);
  const handleError = useCallback(() => {
    setEnded(true);
    setFailed(true);
  }, []);
  return { isLoaded, isLoadedWithError: isLoaded && hasFailed, handleLoad, handleError };
}
