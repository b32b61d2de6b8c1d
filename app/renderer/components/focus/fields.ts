const FIELD =
  'textarea, select, iframe, [role="spinbutton"], input:not([type="checkbox"], [type="radio"], [type="button"], [type="submit"], [type="file"], [type="range"])';

export const canTakeKeys = (element: Element) =>
  element.checkVisibility({ visibilityProperty: true }) && !element.matches('body, :disabled, [inert], [inert] *');

/** Takes what is typed. */
export const isField = (element: Element | null | undefined) =>
  Boolean(element?.matches(FIELD) || (element instanceof HTMLElement && element.isContentEditable));

/** The engine takes the focus from what is hidden, covered or disabled only with the next frame. */
export function isFocusLost(): boolean {
  const focused = document.activeElement;
  return !focused || !canTakeKeys(focused);
}

export const isShortcut = (event: KeyboardEvent) =>
  (event.ctrlKey || event.altKey || event.metaKey) && !event.getModifierState('AltGraph');

/** Also what an input method or a dead key begins. A blank presses buttons. */
export const isLetterKey = (event: KeyboardEvent) => /^([^ ]|Process|Dead)$/u.test(event.key) && !isShortcut(event);
