/** An element that the page's own markup is known to hold. */
export function find<Found extends Element = HTMLElement>(selector: string): Found {
  const element = document.querySelector<Found>(selector);
  if (!element) throw new Error(`The page has no "${selector}"`);
  return element;
}

export function closeOnClickOrEscape(button: HTMLElement, close: () => void = () => window.close()): void {
  button.addEventListener('click', close);
  document.body.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') close();
  });
}

/** Names the buttons that show only a glyph, in the language that the host puts on the document, now or later. */
export function nameGlyphButtons(): void {
  const root = document.documentElement;
  const nameAll = () => {
    for (const button of document.querySelectorAll<HTMLElement>('[data-name-ru]')) {
      button.title = (root.lang === 'en' ? button.dataset.nameEn : button.dataset.nameRu) ?? '';
    }
  };
  nameAll();
  new MutationObserver(nameAll).observe(root, { attributeFilter: ['lang'] });
}
