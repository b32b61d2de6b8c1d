const REFERENCES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#x27;',
  '`': '&#x60;',
  '=': '&#x3D;',
  '/': '&#x2F;',
  $: '&#36;',
  '{': '&#123;',
  '}': '&#125;',
};

export function escapeHtml(value: unknown): string {
  return String(value ?? '').replace(/[&<>"'`=/${}]/g, (character) => REFERENCES[character] ?? character);
}

/** Parses markup where nothing runs and nothing loads. Unlike a whole document, it keeps leading white space. */
export function parseMarkup(markup: string): DocumentFragment {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return template.content;
}

/** Turns character references back into characters and leaves all else, tags and a bare "&copy=1" included. */
export function unescapeHtml(markup: string): string {
  return markup.replace(/(?:&#?\w+;)+/g, (references) => parseMarkup(references).textContent ?? references);
}

export function escapeRegExp(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|/-]/g, (character) => (character === '-' ? '\\x2d' : `\\${character}`));
}
