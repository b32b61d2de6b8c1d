import { type ChildProcess, fork } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { Supervision } from '../app/main/supervision';

/** The host as a child of this command. It outlives neither the command nor, over a relaunch, leaves its terminal. */
export class SupervisedHost extends EventEmitter<{
  started: [];
  ended: [code: number, signal: NodeJS.Signals | null];
}> {
  private child?: ChildProcess;
  private startsAgain = false;

  constructor(
    private readonly appFolder: string,
    private readonly environment: NodeJS.ProcessEnv,
  ) {
    super();
  }

  start(): void {
    this.startsAgain = false;
    this.child = fork(join(this.appFolder, 'main.js'), { env: this.environment, execArgv: [] })
      .on('message', (message) => {
        if (message === Supervision.started) this.emit('started');
        if (message === Supervision.relaunch) this.startsAgain = true;
      })
      .on('close', (code, signal) => (this.startsAgain ? this.start() : this.emit('ended', code ?? 1, signal)));
  }

  reloadPage(): void {
    if (this.child?.connected) this.child.send(Supervision.reload);
  }

  restart(): void {
    this.startsAgain = true;
    this.child?.kill();
  }

  quit(): void {
    this.startsAgain = false;
    this.child?.kill();
  }
}
