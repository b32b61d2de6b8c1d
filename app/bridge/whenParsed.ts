/** Runs as soon as the document is parsed, which is before the page's module scripts. */
export function whenParsed(run: () => void): void {
  if (document.readyState === 'loading') document.addEventListener('readystatechange', run, { once: true });
  else run();
}
