/** While the search box holds a text. Without one the arrows go on from the row that was clicked. */
function boxInUse(): HTMLInputElement | undefined {
  const { activeElement: box } = document;
  return box instanceof HTMLInputElement && box.value ? box : undefined;
}

/** Whoever picks a hit by a click goes on with the next name, too: in the search box, in place of the last one. */
export function keepSearching(list: HTMLElement): void {
  list.addEventListener('mousedown', (event) => boxInUse() && event.preventDefault());
  list.addEventListener('click', () => boxInUse()?.select());
}
