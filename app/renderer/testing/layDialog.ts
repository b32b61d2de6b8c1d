/** Something lies over the page, as a photo or the settings do, or has gone again. */
export function layDialog(isThere: boolean): void {
  const layer = document.getElementById('main-modal') as HTMLElement;
  const dialog = document.createElement('div');
  dialog.setAttribute('aria-modal', 'true');
  layer.replaceChildren(...(isThere ? [dialog] : []));
}
