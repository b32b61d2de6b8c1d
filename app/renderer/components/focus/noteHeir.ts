/**
 * Notes where the element stands, for the time when it has gone. The answer finds who gets the keyboard then: the part that
 * the area around it names in `data-heir`.
 */
export function noteHeir(element: Element | null): () => HTMLElement | null | undefined {
  const area = element?.closest<HTMLElement>('[data-heir]');
  return () => area?.querySelector<HTMLElement>(area.dataset.heir ?? '');
}
