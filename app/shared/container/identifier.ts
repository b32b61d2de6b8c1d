declare const serviceType: unique symbol;

/** Names one binding and remembers, for the compiler only, what it yields. */
export type Identifier<Service = unknown> = symbol & { readonly [serviceType]?: Service };

/** Registered symbols, so that copies of a table in different scripts of one process are equal. */
export function identifier<Service>(key: string): Identifier<Service> {
  return Symbol.for(key);
}
