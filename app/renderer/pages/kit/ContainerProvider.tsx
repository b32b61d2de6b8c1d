/*
 * Hands a container down the React tree, so that components can look up services by identifier
 * without being given the container.
 */
import { createContext, type PropsWithChildren, useContext } from 'react';
import type { Container, Identifier } from '../../../shared/container';

export const ContainerContext = createContext<Container | null>(null);

export function ContainerProvider({ container, children }: PropsWithChildren<{ container: Container }>) {
  return <ContainerContext.Provider value={container}>{children}</ContainerContext.Provider>;
}

export function useContainer<Service>(id: Identifier<Service>): Service {
  const container = useContext(ContainerContext);
  // The context starts as null, so a component rendered outside a `ContainerProvider` fails here.
  if (!container) throw new Error('The container is not available in its context');
  return container.get(id);
}
