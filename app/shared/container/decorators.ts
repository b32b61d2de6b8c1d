import type { Identifier } from './identifier';

const injectables = new WeakSet<object>();
const constructorArguments = new WeakMap<object, Identifier[]>();

/** Marks a class that a container may build. */
export function injectable(): ClassDecorator {
  return (target) => {
    injectables.add(target);
  };
}

/** Names the service that the container passes as this constructor argument. */
export function inject(id: Identifier): ParameterDecorator {
  return (target, _member, position) => {
    const ids = constructorArguments.get(target) ?? [];
    ids[position] = id;
    constructorArguments.set(target, ids);
  };
}

/** A class that names no arguments of its own takes those of its base, as its constructor does. */
function declaredArguments(target: object | null): (Identifier | undefined)[] {
  if (!target) return [];
  return constructorArguments.get(target) ?? declaredArguments(Object.getPrototypeOf(target));
}

export function argumentsOf(target: { name: string; length: number }): Identifier[] {
  if (!injectables.has(target)) throw new Error(`${target.name} is not marked @injectable()`);
  const ids = declaredArguments(target);
  return Array.from({ length: Math.max(ids.length, target.length) }, (_, position) => {
    const id = ids[position];
    if (!id) throw new Error(`Argument ${position} of ${target.name} is not marked @inject()`);
    return id;
  });
}
