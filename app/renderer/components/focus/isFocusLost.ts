/** The engine takes the focus from what is hidden, covered or disabled only with the next frame. */
export function isFocusLost(): boolean {
  const focused = document.activeElement;
  return !focused?.checkVisibility({ visibilityProperty: true }) || focused.matches('body, :disabled, [inert] *');
}
