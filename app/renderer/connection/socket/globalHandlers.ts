/*
 * Attaches socket event handlers whose lifetime is kept in a store rather than in a component. The
 * hook waits until `SocketStore` reports a connected socket, attaches a listener and files its
 * remover under an id. Whoever has the same store and id can then detach or replace that listener,
 * even after the component has unmounted.
 */
import { useCallback, useEffect, useRef } from 'react';
import { createStoreModule, type Store } from '../../../shared/stores';
import { SocketStore } from './SocketStore';

type HandlerId = string | symbol;
type Remover = () => void;

interface GlobalHandlerState {
  handlers: ReadonlyMap<HandlerId, Remover>;
  setHandler(id: HandlerId, remover: Remover): void;
  getHandler(id: HandlerId): Remover | undefined;
  hasHandler(id: HandlerId): boolean;
  removeHandler(id: HandlerId): void;
  reset(): void;
}

export type GlobalHandlerStore = Store<GlobalHandlerState>;

/** Remembers how to detach each registration, so that any island can end or replace it. */
export function createGlobalHandlerStoreModule(name: string): GlobalHandlerStore {
  return createStoreModule<GlobalHandlerState>(
    (set, get) => ({
      handlers: new Map(),
      setHandler: (id, remover) => set({ handlers: new Map(get().handlers).set(id, remover) }),
      getHandler: (id) => get().handlers.get(id),
      hasHandler: (id) => get().handlers.has(id),
      // Only forgets the remover. The caller must run it first, or the listener stays attached
      // with nothing left to detach it.
      removeHandler: (id) => set({ handlers: new Map([...get().handlers].filter(([key]) => key !== id)) }),
      reset() {
        for (const remove of get().handlers.values()) remove();
        set({ handlers: new Map() });
      },
    }),
    { name },
  );
}

interface GlobalSocketHandler<Payload> {
  store: GlobalHandlerStore;
  event: string;
  handler: (payload: Payload) => void;
  id: HandlerId;
}

/** Keeps one handler per id on the current connection. It outlives the component: only `remove` ends it. */
export function useGlobalSocketHandler<Payload>(registration: GlobalSocketHandler<Payload>): { remove: Remover } {
  const socket = SocketStore.use.socket();
  const isConnected = SocketStore.use.isConnected();
  const latest = useRef(registration);
  latest.current = registration;

  useEffect(() => {
    // Losing the connection detaches nothing: the effect stops here, and the next connection
    // replaces the old listener.
    if (!socket || !isConnected) return;
    const { store, event, handler, id } = latest.current;
    // A listener of its own, because two ids may share one handler.
    const listener = (payload: Payload) => handler(payload);
    // A remover is bound to the socket it was made for, so this also clears a listener on an
    // earlier connection. Without it, two reconnects on one socket would leave three listeners,
    // and one event would run the handler three times.
    store.getState().getHandler(id)?.();
    socket.on(event, listener);
    store.getState().setHandler(id, () => socket.off(event, listener));
  }, [socket, isConnected]);

  const remove = useCallback(() => {
    const { store, id } = latest.current;
    store.getState().getHandler(id)?.();
    store.getState().removeHandler(id);
  }, []);

  return { remove };
}
