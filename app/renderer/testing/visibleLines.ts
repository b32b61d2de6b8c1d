/** The text that a person can see in an element, line by line. */
export function visibleLines(element: HTMLElement): string[] {
  // biome-ignore lint/performance/useDomNodeTextContent: only this one leaves out what is hidden
  return element.innerText.split('\n').filter((line) => line.trim() !== '');
}
