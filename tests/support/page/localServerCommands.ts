import type { BrowserCommand } from 'vitest/node';
import { type LocalServer, type LocalServerOptions, startLocalServer } from '../../../local-server';

const servers = new Map<string, LocalServer>();

const startServer: BrowserCommand<[LocalServerOptions]> = async (_context, options) => {
  const server = await startLocalServer(options);
  servers.set(server.address, server);
  const { address, port, accounts, links, roomId } = server;
  return { address, port, accounts, links, roomId };
};

const callServer: BrowserCommand<[string, string, unknown[]]> = (_context, address, name, values) => {
  const server = servers.get(address);
  if (!server) throw new Error(`No local server runs at ${address}`);
  if (name === 'record') return server.record;
  return Reflect.apply(Reflect.get(server.knobs, name) ?? Reflect.get(server, name), undefined, values);
};

/** The Node half of `startTestServer`: a page cannot listen on a port, so the test runner does it. */
export const localServerCommands = { startServer, callServer };
