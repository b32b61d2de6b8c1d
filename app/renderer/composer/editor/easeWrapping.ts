const MOST_LETTERS = 5000;
/** Their letters come from another font than the blanks between them. */
const OTHER_SCRIPTS = /[^\0-\u058f\u1e00-\u20cf]/;

/**
 * Only texts of usual length have words broken that are longer than a line, and blanks of the product's own font. Measured:
 * either kept the engine busy for 10 to 30 s when 90,000 letters were pasted, and for seconds again at each key.
 */
export function easeWrapping(field: HTMLElement, textToCome = ''): void {
  const text = field.textContent + textToCome;
  const isLong = text.length > MOST_LETTERS;
  field.classList.toggle('keyboard-panel__field--long', isLong);
  field.classList.toggle('keyboard-panel__field--other-script', isLong && OTHER_SCRIPTS.test(text));
}
