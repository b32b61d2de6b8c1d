/*
 * Opens the relay's own socket path and hands it each new connection, with tokens looked up in the
 * server's state.
 */
import type { Area } from '../core';
import { Relay } from './Relay';

export const remoteControl = {
  listen({ state, openSockets }) {
    const relay = new Relay((token) => state.tokens.userIdOf(token));
    openSockets('/socket.io.remote')
      .of('/remote')
      .on('connection', (socket) => relay.serve(socket));
    return undefined;
  },
} satisfies Area;
