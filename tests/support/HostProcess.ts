import { type ChildProcess, fork } from 'node:child_process';
import { join } from 'node:path';
import { outFolder } from '../../scripts/paths';
import type { HostQuestion, HostReport, HostScope, StoryHostOptions } from './storyHost';

const appFolder = join(outFolder, 'app');
export const storyHostFile = join(appFolder, '.stories/storyHost.js');

export interface HostProcessOptions extends Omit<StoryHostOptions, 'appFolder'> {
  server: string;
  args?: string[];
  environment?: NodeJS.ProcessEnv;
}

/** One run of the host. Whatever waits for it fails, with what it printed, when it ends first. */
export class HostProcess {
  /** The exit code, or null after a signal. */
  readonly ended: Promise<number | null>;
  output = '';
  private readonly child: ChildProcess;
  private readonly reports: HostReport[] = [];
  private questionCount = 0;

  constructor({ server, args = [], environment, ...options }: HostProcessOptions) {
    const env = {
      ...process.env,
      ...environment,
      STORY_SERVER: server,
      STORY_HOST: JSON.stringify({ ...options, appFolder }),
    };
    this.child = fork(storyHostFile, args, { env, execArgv: [], silent: true });
    this.child.setMaxListeners(0).on('message', (report: HostReport) => this.reports.push(report));
    for (const stream of [this.child.stdout, this.child.stderr]) {
      stream?.on('data', (text) => {
        this.output += text;
      });
    }
    this.ended = new Promise((resolve) => this.child.on('exit', resolve));
  }

  get pid(): number {
    return this.child.pid as number;
  }

  get isRunning(): boolean {
    return this.child.exitCode === null && this.child.signalCode === null;
  }

  /** The first report of a kind, also one that came earlier. */
  async reported<Kind extends HostReport['kind']>(kind: Kind, id?: number): Promise<HostReport & { kind: Kind }> {
    const find = () =>
      this.reports.find((report) => report.kind === kind && (!('id' in report) || report.id === id)) as
        | (HostReport & { kind: Kind })
        | undefined;
    for (;;) {
      const report = find();
      if (report) return report;
      if (!this.child.connected) throw new Error(`The host ended before its "${kind}". It printed: ${this.output}`);
      await this.nextNews();
    }
  }

  /** Runs `fn` inside the host. It can use nothing but what it is given; argument and result travel as JSON. */
  async run<Result, Argument = undefined>(
    fn: (scope: HostScope, argument: Argument) => Result,
    argument?: Argument,
  ): Promise<Awaited<Result>> {
    const question: HostQuestion = { id: ++this.questionCount, source: String(fn), argument };
    this.child.send(question, () => {});
    const { result, error } = await this.reported('answer', question.id);
    if (error !== undefined) throw new Error(error);
    return result as Awaited<Result>;
  }

  signal(signal: NodeJS.Signals): Promise<number | null> {
    this.child.kill(signal);
    return this.ended;
  }

  private nextNews(): Promise<void> {
    return new Promise((resolve) => {
      const hear = () => {
        this.child.off('message', hear).off('disconnect', hear);
        resolve();
      };
      this.child.on('message', hear).on('disconnect', hear);
    });
  }
}
