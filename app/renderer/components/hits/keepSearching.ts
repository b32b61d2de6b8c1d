/** Whoever picks from this list by a click goes on with the next name, too: in the search box, in place of the last one. */
export function keepSearching(list: HTMLElement): void {
  list.addEventListener('mousedown', (event) => event.preventDefault());
  list.addEventListener('click', () => {
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.select();
  });
}
