/**
 * What all rows or tiles have in common, drawn and parsed once. Measured: copying it takes a fraction of parsing it for
 * each.
 */
export function copiesOf(draw: () => string): () => Node {
  let pattern: HTMLTemplateElement | undefined;
  return () => {
    if (!pattern) {
      pattern = document.createElement('template');
      pattern.innerHTML = draw();
    }
    return document.importNode(pattern.content, true);
  };
}
