/** A function as an expression for a page. Bundlers that keep names call a helper, which must exist there too. */
export function sourceOf(fn: (...args: never[]) => unknown): string {
  const source = fn.toString();
  const helpers = [...new Set(source.match(/\b__name[\w$]*/g))];
  return `((${helpers}) => (${source}))(${helpers.map(() => '(named) => named')})`;
}
