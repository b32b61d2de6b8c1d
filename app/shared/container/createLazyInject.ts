import type { Container } from './Container';
import type { Identifier } from './identifier';

/**
 * Makes the decorator for properties, static ones too, that ask the container when they are read.
 * The getter lies on the prototype: compiled with `useDefineForClassFields`, an empty field would hide it.
 */
export function createLazyInject(container: Container): (id: Identifier) => PropertyDecorator {
  return (id) => (target, property) => {
    Object.defineProperty(target, property, { configurable: true, get: () => container.get(id) });
  };
}
