/*
 * Turns an element's load and error events into flags that follow late; a failure also ends the
 * loading, until the socket's return clears it.
 */
import { useCallback, useState } from 'react';
import { useDelayedAppearance } from './useDelayedAppearance';
import { useLostPicture } from './useLostPicture';

export function useMediaLoadingState() {
  const [hasCome, setCome] = useState(false);
  const [hasFailed, handleError] = useLostPicture();
  const isLoaded = useDelayedAppearance(hasCome || hasFailed);
  const handleLoad = useCallback(() => setCome(true), []);
  return { isLoaded, isLoadedWithError: isLoaded && hasFailed, handleLoad, handleError };
}
