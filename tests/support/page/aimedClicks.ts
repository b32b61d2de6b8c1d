/**
 * The driver clicks once its target stands where it stood a frame before. A slide that the compositor runs begins some
 * frames late on a busy machine, and the click went to where the target had been.
 */
export const promptAnimations = '--disable-threaded-animation';

/**
 * Only in a frame without any transform, even one that changes nothing, does the driver look what lies under a click.
 * Elsewhere a click beside the frame passes for done.
 */
export const plainFrame = `
  const sheet = new CSSStyleSheet();
  sheet.replaceSync('#vitest-tester { transform: none !important; }');
  document.adoptedStyleSheets.push(sheet);
`;
