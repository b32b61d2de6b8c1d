import { useCallback, useLayoutEffect, useState } from 'react';
import { channel, SOCKET_IS_BACK } from '../../../core/bus';

/** Lost only until the line is back: what the caller then shows again is asked for again. */
export function useLostPicture(): [isLost: boolean, lose: () => void] {
  const [isLost, setLost] = useState(false);
  const lose = useCallback(() => setLost(true), []);
  // Not after the next frame: the line may be back by then.
  useLayoutEffect(() => {
    if (!isLost) return undefined;
    const begin = () => setLost(false);
    channel('socket-channel').on(SOCKET_IS_BACK, begin);
    return () => void channel('socket-channel').off(SOCKET_IS_BACK, begin);
  }, [isLost]);
  return [isLost, lose];
}
