import { type KeyboardEvent, useId, useLayoutEffect } from 'react';
import { appStateManager } from '../../core/app-state';
import { channel } from '../../core/bus';
import { useEvent } from '../islands';

/** Stands on the Escape stack while mounted, so that the key closes only the topmost layer. */
export function useEscapeKey(onEscape: () => void): void {
  const name = `kit${useId()}`;
  const handleEscape = useEvent(() => {
    // The key took the name off the stack, but the owner may decide to stay open.
    appStateManager.addEscapedEvent(name);
    onEscape();
  });

  useLayoutEffect(() => {
    const appChannel = channel('app-channel');
    appChannel.on(`escape.${name}`, handleEscape);
    appStateManager.addEscapedEvent(name);
    return () => {
      appChannel.off(`escape.${name}`, handleEscape);
      appStateManager.removeEscapedEvent(name);
    };
  }, [name, handleEscape]);
}

/** Without this the Enter stack would submit a popup that lies beneath. */
export function keepEnterInside(event: KeyboardEvent): void {
  if (event.key === 'Enter') event.stopPropagation();
}

/** Lets Enter and the space bar press an element that is not a native button. */
export function pressByKey(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Enter' && event.key !== ' ') return;
  event.preventDefault();
  event.stopPropagation();
  event.currentTarget.click();
}
