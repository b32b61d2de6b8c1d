import { type KeyboardEvent, useId, useLayoutEffect } from 'react';
import { useEvent } from '../islands';
import { claimKey } from '../view';

/** Stands on the Escape stack while mounted, so that the key closes only the topmost layer. */
export function useEscapeKey(onEscape: () => void): void {
  const name = `kit${useId()}`;
  const handleEscape = useEvent(onEscape);

  useLayoutEffect(() => {
    const claim = claimKey('escape', name, () => {
      // The owner may decide to stay open.
      claim.renew();
      handleEscape();
    });
    return claim.release;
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
