// A process that runs local servers for the page tests. See `localServerCommands`.
import { type LocalServer, type LocalServerOptions, startLocalServer } from '../../../local-server';

const servers = new Map<string, LocalServer>();

const commands = {
  async startServer(options: LocalServerOptions) {
    const server = await startLocalServer(options);
    servers.set(server.address, server);
    const { address, port, accounts, links, roomId } = server;
    return { address, port, accounts, links, roomId };
  },

  callServer(address: string, name: string, values: unknown[]): unknown {
    const server = servers.get(address) as LocalServer;
    if (name === 'record') return server.record;
    return Reflect.apply(Reflect.get(server.knobs, name) ?? Reflect.get(server, name), undefined, values);
  },
};

export type ServerCommands = typeof commands;
export type ServerQuestion = { id: number; command: keyof ServerCommands; values: unknown[] };
export type ServerAnswer = { id: number; result?: unknown; error?: unknown };

process.on('message', async ({ id, command, values }: ServerQuestion) => {
  const answer = (answer: ServerAnswer) => process.send?.(answer);
  try {
    answer({ id, result: await Reflect.apply(commands[command], undefined, values) });
  } catch (error) {
    answer({ id, error });
  }
});
