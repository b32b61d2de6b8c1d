const shownMarkup = new WeakMap<Element, string>();

/** Touches the element only on a difference: a picture is not asked for again, and a click in progress survives. */
export function fill(element: Element | null, markup: string): void {
  if (!element || shownMarkup.get(element) === markup) return;
  shownMarkup.set(element, markup);
  element.innerHTML = markup;
}
