import { type ChildProcess, fork } from 'node:child_process';
import { join } from 'node:path';
import type { BrowserCommand } from 'vitest/node';
import { endWithParent, projectFolder } from '../../../scripts/paths';
import type { ServerAnswer, ServerCommands, ServerQuestion } from './localServers';

/** The runner answers all pages from one thread. While that was their server, too, they waited for it. */
const PROCESS_COUNT = 3;

class ServerProcess {
  private readonly child: ChildProcess;
  private readonly waiting = new Map<number, (answer: Omit<ServerAnswer, 'id'>) => void>();
  private questionCount = 0;

  constructor() {
    const file = join(projectFolder, 'tests/support/page/localServers.ts');
    this.child = fork(file, { execArgv: [...endWithParent, '--import', 'tsx'], serialization: 'advanced' });
    this.child.on('message', ({ id, ...answer }: ServerAnswer) => this.waiting.get(id)?.(answer));
    this.child.on('exit', () => {
      for (const answer of this.waiting.values()) answer({ error: new Error('The process of the local server ended') });
    });
    // The runner ends when its work is done, and this process with it.
    this.child.unref();
    this.child.channel?.unref();
  }

  async ask<Command extends keyof ServerCommands>(
    command: Command,
    ...values: Parameters<ServerCommands[Command]>
  ): Promise<Awaited<ReturnType<ServerCommands[Command]>>> {
    const id = ++this.questionCount;
    const { result, error } = await new Promise<Omit<ServerAnswer, 'id'>>((resolve) => {
      this.waiting.set(id, resolve);
      this.child.send({ id, command, values } satisfies ServerQuestion, (error) => error && resolve({ error }));
    }).finally(() => this.waiting.delete(id));
    if (error) throw error;
    return result as Awaited<ReturnType<ServerCommands[Command]>>;
  }
}

const processes: ServerProcess[] = [];
const processOf = new Map<string, ServerProcess>();

/** The processes take turns. */
function nextProcess(): ServerProcess {
  const next = processes.length < PROCESS_COUNT ? new ServerProcess() : (processes.shift() as ServerProcess);
  processes.push(next);
  return next;
}

const startServer: BrowserCommand<Parameters<ServerCommands['startServer']>> = async (_context, options) => {
  const process = nextProcess();
  const server = await process.ask('startServer', options);
  processOf.set(server.address, process);
  return server;
};

const callServer: BrowserCommand<Parameters<ServerCommands['callServer']>> = (_context, address, ...call) => {
  const process = processOf.get(address);
  if (!process) throw new Error(`No local server runs at ${address}`);
  return process.ask('callServer', address, ...call);
};

/** The Node half of `startTestServer`: a page cannot listen on a port, so the test runner has it done. */
export const localServerCommands = { startServer, callServer };
