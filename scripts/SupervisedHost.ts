import { type ChildProcess, fork } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { Supervision } from '../app/main/supervision';

type HostEvents = { started: []; failed: []; ended: [code: number, signal: NodeJS.Signals | null] };

/** The host as a child of this command. It outlives neither the command nor, over a relaunch, leaves its terminal. */
export class SupervisedHost extends EventEmitter<HostEvents> {
  /** While true, a host that fails is reported as `failed` and waits for `restart`; it has not ended. */
  outlastsFailures = false;
  private child?: ChildProcess;
  private startsAgain = false;
  private isQuitting = false;

  constructor(
    private readonly appFolder: string,
    private readonly environment: NodeJS.ProcessEnv,
  ) {
    super();
  }

  start(args: string[] = []): void {
    this.startsAgain = false;
    this.child = fork(join(this.appFolder, 'main.js'), args, { env: this.environment, execArgv: [] })
      .on('message', (message) => {
        if (message === Supervision.started) this.emit('started');
        if (message === Supervision.relaunch) this.startsAgain = true;
      })
      .on('close', (code, signal) => this.followEnd(code ?? 1, signal));
  }

  private followEnd(code: number, signal: NodeJS.Signals | null): void {
    this.child = undefined;
    if (this.isQuitting) this.emit('ended', code, null);
    else if (this.startsAgain) this.start();
    else if (code !== 0 && this.outlastsFailures) this.emit('failed');
    else this.emit('ended', code, signal);
  }

  reloadPage(): void {
    if (this.child?.connected) this.child.send(Supervision.reload);
    else this.restart();
  }

  restart(): void {
    if (this.isQuitting) return;
    this.startsAgain = true;
    if (this.child) this.child.kill();
    else this.start();
  }

  quit(): void {
    this.isQuitting = true;
    if (this.child) this.child.kill();
    else this.emit('ended', 0, null);
  }
}
