import { type FocusEvent, useEffect, useRef } from 'react';
import { isFocusLost, takeFocus } from '../../components/focus';
import { pageReload } from '../../core/connectivity';

function leave(strip: HTMLElement | null): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && strip?.contains(focused)) focused.blur();
}

/**
 * While a service of the suite lies over the chats nobody sees them, and nobody writes there. The way to it and back leads
 * over the strip's buttons, which take the focus. Gives what the strip needs to hand it back to the field that had it.
 * Dialogs wait out of sight: their ground would take every click on the strip.
 */
export function useServiceInFront(isInFront: boolean, covered?: HTMLElement) {
  const strip = useRef<HTMLElement>(null);
  const field = useRef<HTMLElement>(null);

  useEffect(() => {
    if (!isInFront) return;
    // A page that has reloaded begins with the messenger, in front of whoever works in a service.
    const letReload = pageReload.hold();
    const focused = document.activeElement;
    const dialogs = document.getElementById('main-modal');
    if (focused instanceof HTMLElement && [covered, dialogs].some((part) => part?.contains(focused)))
      field.current = focused;
    // Nor does Tab lead there: from the service it comes to the strip, and from there back.
    covered?.toggleAttribute('inert', true);
    // Unlike plain hiding, this keeps where they are scrolled to.
    dialogs?.setAttribute('hidden', 'until-found');
    // Tab goes on from where the focus was last.
    takeFocus(strip.current?.querySelector<HTMLElement>('[aria-current]'));
    leave(strip.current);
    return () => {
      covered?.toggleAttribute('inert', false);
      dialogs?.removeAttribute('hidden');
      letReload();
      leave(strip.current);
      // Whoever has gone elsewhere meanwhile, say into a menu or another chat, stays there.
      if (isFocusLost()) takeFocus(field.current, { preventScroll: true });
      field.current = null;
    };
  }, [isInFront, covered]);

  function onFocus({ relatedTarget, currentTarget }: FocusEvent): void {
    if (relatedTarget instanceof HTMLElement && !currentTarget.contains(relatedTarget)) field.current = relatedTarget;
  }
  return { ref: strip, onFocus };
}
