import { focusables } from './tabStops';

/** Redraws a control without throwing out a keyboard user: the element at the same place gets the focus again. */
export function keepFocus(container: Element, redraw: () => void): void {
  const place = focusables(container).indexOf(document.activeElement as HTMLElement);
  redraw();
  if (place >= 0) focusables(container)[place]?.focus({ preventScroll: true });
}
