/** Without a real click: an alert goes by itself after some seconds, and a busy machine may need them for one. */
export function closeAlert(): void {
  document.querySelector<HTMLElement>('.popup--confirmation .js-cancel-btn')?.click();
}
