import { canTakeKeys, isField } from './fields';

/** From the inside outwards. An element that has left the page no longer knows where it was. */
const surroundings = new WeakMap<Element, Element[]>();

export function noteSurroundings(element: Element | null): void {
  if (!element?.isConnected) return;
  const around: Element[] = [];
  for (let next = element.parentElement; next; next = next.parentElement) around.push(next);
  surroundings.set(element, around);
}

/** As `contains` answers while the element is there. */
export const hasStoodIn = (element: Element | null, place: Element) =>
  element !== null && (element === place || Boolean(surroundings.get(element)?.includes(place)));

/** The element, or in its place what stands around it and takes keys: a list, a dialog, or the field that it belonged to. */
export function whatIsLeftOf(element: Element | null | undefined): HTMLElement | undefined {
  if (!element) return undefined;
  if (element instanceof HTMLElement && canTakeKeys(element)) return element;
  const places = (surroundings.get(element) ?? []).map(
    (place) => [...place.children].find(isField) ?? (place.matches('[tabindex]') ? place : undefined),
  );
  return places.find((place): place is HTMLElement => place instanceof HTMLElement && canTakeKeys(place));
}
