const FOCUSABLE =
  'a[href], button, input, select, textarea, summary, iframe, [controls], [contenteditable], [tabindex]';

export const focusables = (container: Element) => [...container.querySelectorAll<HTMLElement>(FOCUSABLE)];

const isRadio = (element: Element): element is HTMLInputElement => element.matches('input[type="radio"][name]');

/** The buttons of one radio group are a single stop for the Tab key. */
export function isSameTabStop(one: Element, other: Element): boolean {
  return one === other || (isRadio(one) && isRadio(other) && one.name === other.name);
}

function isReachable(element: HTMLElement): boolean {
  const takesTab = element.tabIndex >= 0 || (element.isContentEditable && !element.hasAttribute('tabindex'));
  return takesTab && !element.matches(':disabled, [inert] *') && element.checkVisibility({ visibilityProperty: true });
}

/** The elements that Tab visits inside a container, in order. */
export function tabStops(container: Element): HTMLElement[] {
  const reachable = focusables(container).filter(isReachable);
  const checkedRadios = reachable.filter((element) => isRadio(element) && element.checked);
  return reachable.filter(
    (element) => !checkedRadios.some((radio) => radio !== element && isSameTabStop(radio, element)),
  );
}
