/** One of the page frame's fixed containers. `failure` says what cannot be done without it. */
export function pageElement(id: string, failure: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`${failure}, #${id} not found!`);
  return element;
}
