import { Children, cloneElement, isValidElement, type ReactNode } from 'react';

/** Nests its children into one another, the first outermost: a provider stack reads as a flat list. */
export function ComposeChildren({ children }: { children: ReactNode }) {
  const layers = Children.toArray(children);
  const content: ReactNode = layers.pop();
  const nested = layers.reduceRight<ReactNode>(
    (inner, layer) => (isValidElement(layer) ? cloneElement(layer, undefined, inner) : inner),
    content,
  );
  return <>{nested}</>;
}
