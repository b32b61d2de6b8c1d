/** The engine takes the focus from what is hidden or covered only with the next frame. */
export function isFocusLost(): boolean {
  const focused = document.activeElement;
  return !focused?.checkVisibility({ visibilityProperty: true }) || focused.matches('body, [inert] *');
}
