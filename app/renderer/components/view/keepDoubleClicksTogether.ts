const FLOATING = '[role="dialog"], [role="menu"], [role="listbox"]';
const EVENTS = ['mousedown', 'mouseup', 'click', 'dblclick'] as const;

/**
 * Many people double-click everything. When the first half closes the menu or popup that it hits, the second half would
 * hit whatever lay beneath: another chat, say. So it hits nothing. Returns the undo.
 */
export function keepDoubleClicksTogether(): () => void {
  let layer: Element | null = null;
  const follow = (event: MouseEvent) => {
    if (event.detail > 1 && layer?.checkVisibility({ visibilityProperty: true }) === false) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else if (event.type === 'mousedown') {
      layer = event.target instanceof Element ? event.target.closest(FLOATING) : null;
    }
  };
  const controller = new AbortController();
  for (const type of EVENTS) addEventListener(type, follow, { capture: true, signal: controller.signal });
  return () => controller.abort();
}
