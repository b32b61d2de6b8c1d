import { useCallback, useEffect, useState } from 'react';
import { channel, SOCKET_IS_BACK } from '../../../core/bus';
import { useDelayedAppearance } from './useDelayedAppearance';

/** A failure ends when the line is back: what the caller then shows again is asked for again. */
export function useMediaLoadingState() {
  const [hasEnded, setEnded] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const isLoaded = useDelayedAppearance(hasEnded);
  const handleLoad = useCallback(() => setEnded(true), []);
  const handleError = useCallback(() => {
    setEnded(true);
    setFailed(true);
  }, []);
  useEffect(() => {
    if (!hasFailed) return undefined;
    const begin = () => {
      setEnded(false);
      setFailed(false);
    };
    channel('socket-channel').on(SOCKET_IS_BACK, begin);
    return () => void channel('socket-channel').off(SOCKET_IS_BACK, begin);
  }, [hasFailed]);
  return { isLoaded, isLoadedWithError: isLoaded && hasFailed, handleLoad, handleError };
}
