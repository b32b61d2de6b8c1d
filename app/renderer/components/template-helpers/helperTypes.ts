import type { HelperOptions } from 'handlebars';

export type Helper = (...args: never[]) => unknown;

/** Used inline, a helper gets no block to render. */
export type CallOptions = Pick<HelperOptions, 'hash'> & Partial<Pick<HelperOptions, 'fn' | 'inverse'>>;

/** The engine adds its options after the last argument, where they would pass for an optional one. */
export function positional(helper: Helper): Helper {
  return (...args) => helper(...args.slice(0, -1));
}
