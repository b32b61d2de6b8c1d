/** A template tag for paths. Ids come from links and from other people: each stays one component. */
export function safePath(fixed: TemplateStringsArray, ...components: string[]): string {
  return String.raw(fixed, ...components.map(encodeComponent));
}

/** The browser resolves "." and ".." as steps of the path even when they are encoded once. */
function encodeComponent(component: string): string {
  return /^\.\.?$/.test(component) ? component.replaceAll('.', '%252E') : encodeURIComponent(component);
}
