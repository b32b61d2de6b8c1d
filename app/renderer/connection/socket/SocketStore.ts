/*
 * Holds the current socket connection and whether it is up, so that components can follow both as
 * state. `initSocket` gets the connection from the manager, copies its status and then keeps that
 * status current from its events. `reset` empties the state again.
 */
import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { loggable } from '../logging';
import type { SocketConnection } from './SocketConnection';

interface SocketState {
  socket: SocketConnection | null;
  isConnected: boolean;
  initSocket(): Promise<void>;
  reset(): void;
}

/** Reaches the manager by its key: the manager itself imports the store. */
export const socketIORepository = {
  async getSocketIoNamespace(): Promise<SocketConnection> {
    const { ioNsp } = injector.get('socket.io.manager');
    if (!ioNsp) throw new Error('[socketIORepository] ioNsp is not defined');
    return ioNsp;
  },
};

export const SocketStoreRaw = createStoreModule<SocketState>(
  (set, get) => ({
    socket: null,
    isConnected: false,
    async initSocket() {
      try {
        const socket = await socketIORepository.getSocketIoNamespace();
        const follow = () => {
          // `reset` does not detach these listeners, so one from an earlier connection must not
          // overwrite the state of its successor.
          if (get().socket === socket) set({ isConnected: socket.connected });
        };
        set({ socket, isConnected: socket.connected });
        socket.on('connect', follow).on('disconnect', follow);
      } catch (error) {
        // A failure ends here: the promise still resolves, and the state stays as it was.
        log.error('[SocketStore] Socket initialization error:', loggable(error));
      }
    },
    reset: () => set({ socket: null, isConnected: false }),
  }),
  { name: 'SocketStore' },
);

export const SocketStore = createSelectorsModule(SocketStoreRaw);
