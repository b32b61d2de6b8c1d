import type { Server as SocketServer } from 'socket.io';
import type { Route } from './http/routing';
import type { ServerState } from './ServerState';
import type { SocketEvent } from './socket/socketEvent';

export interface Listening {
  state: ServerState;
  /** A socket server under another path of the same port. It refuses foreign pages like the main one. */
  openSockets(path: string): SocketServer;
}

export type Stop = () => unknown;

/** All that one subject adds to the server. `areas.ts` lists them; each step runs for all areas, in that order. */
export interface Area {
  /** CREATE statements. A change here sets the data of earlier runs aside. */
  tables?: string;
  /** What every server begins with, also in tests: keep it small. */
  seed?(state: ServerState): void;
  /** The lived-in organisation that a newcomer meets. Tests get it by the knob `addSamples`. */
  samples?(state: ServerState): void;
  /** The area's share of the large account. */
  bulk?(state: ServerState, chatCount: number): void;
  /** The first route that fits answers: "/room/info/:linkId" must stand before "/room/:roomId/users". */
  routes?: Route[];
  events?: SocketEvent[];
  /** What a test can make the server do. Arguments and results are plain data, so that a page can turn them too. */
  knobs?(state: ServerState): object;
  /** Runs at every start of listening; what it gives back runs at the stop. */
  listen?(listening: Listening): Stop | undefined;
  /** A user's first line has logged in, or the last one has gone. */
  onPresence?(state: ServerState, userId: string, isOnline: boolean): void;
}
