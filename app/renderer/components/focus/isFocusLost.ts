export const canTakeKeys = (element: Element) =>
  element.checkVisibility({ visibilityProperty: true }) && !element.matches('body, :disabled, [inert], [inert] *');

/** The engine takes the focus from what is hidden, covered or disabled only with the next frame. */
export function isFocusLost(): boolean {
  const focused = document.activeElement;
  return !focused || !canTakeKeys(focused);
}
