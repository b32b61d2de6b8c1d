import { type PropsWithChildren, useEffect, useMemo } from 'react';
import { createStrictContext, useStrictContext } from '../../components/islands';
import { injector } from '../../core/injector';
import type { SocketConnection } from './SocketConnection';
import { SocketStore } from './SocketStore';

declare module '../../core/injector' {
  interface PageServices {
    /** Provided by the feature that knows what a refused command means to the user. */
    'socket.error.subscription': { useSocketErrorSocketEvents(): { remove(): void } };
  }
}

/** Wrapped, because "no connection yet" is a value, while a strict context takes null for a missing provider. */
const socketContext = createStrictContext<{ socket: SocketConnection | null }>();

export function useSocket(): SocketConnection | null {
  return useStrictContext(socketContext).socket;
}

export function SocketProvider({ children }: PropsWithChildren) {
  const socket = SocketStore.use.socket();
  const value = useMemo(() => ({ socket }), [socket]);
  return <socketContext.Provider value={value}>{children}</socketContext.Provider>;
}

export function SocketErrorProvider({ children }: PropsWithChildren) {
  const { useSocketErrorSocketEvents } = injector.get('socket.error.subscription');
  const { remove } = useSocketErrorSocketEvents();
  useEffect(() => remove, [remove]);
  return children;
}
