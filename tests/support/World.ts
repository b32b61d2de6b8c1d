import { join } from 'node:path';
import { type LocalServer, type LocalServerOptions, startLocalServer } from '../../local-server';
import { type LaunchOptions, RunningApp } from './RunningApp';

/** Three people talk to each other at most, and each idle program fills some 300 MB. */
const MOST_IDLE_APPS = 3;

export type Launch = (options?: Partial<LaunchOptions>) => Promise<RunningApp>;

/** A mailed code has so few digits that an id or a time may hold them by chance. */
const SHORTEST_UNIQUE_SECRET = 8;

function tells(line: string, secret: string): boolean {
  if (secret.length >= SHORTEST_UNIQUE_SECRET) return line.includes(secret);
  return line.split(/\W+/).includes(secret);
}

/** A local server and every application that was launched against it. */
export class World {
  private apps: RunningApp[] = [];
  /** Tidied programs of earlier stories, the last ones first. */
  private idleApps: RunningApp[] = [];
  private otherServers: LocalServer[] = [];

  private constructor(
    readonly server: LocalServer,
    /** For every application, unless it is launched with others. */
    private readonly usual: Partial<LaunchOptions> = {},
  ) {}

  static async open(): Promise<World> {
    return new World(await startLocalServer());
  }

  /** For screens and benchmarks, which have no fixtures to clean up after them. What is measured has all its frames. */
  static async during<Result>(work: (world: World) => Promise<Result>): Promise<Result> {
    const world = new World(await startLocalServer(), { hasAllFrames: true });
    try {
      return await work(world);
    } finally {
      await world.close();
    }
  }

  /** An installation that has not been started yet. */
  readonly install = (options: Partial<LaunchOptions> = {}): RunningApp => {
    const app = new RunningApp({ server: this.server.address, ...this.usual, ...options });
    this.apps.push(app);
    return app;
  };

  readonly launch: Launch = (options = {}) => {
    const index = this.idleApps.findIndex((app) =>
      app.fits({ server: this.server.address, ...this.usual, ...options }),
    );
    const [idle] = index < 0 ? [] : this.idleApps.splice(index, 1);
    if (!idle) return this.install(options).start();
    this.apps.push(idle);
    return idle.resume(options);
  };

  /** Another organisation's. It is closed with the story. */
  readonly startServer = async (options?: LocalServerOptions): Promise<LocalServer> => {
    const server = await startLocalServer(options);
    this.otherServers.push(server);
    return server;
  };

  /** For another story: everything is as at first, but programs that can be used again need no start. */
  async tidy(): Promise<void> {
    const areTidy = await Promise.all(this.apps.map((app) => app.tidy(this.server.address)));
    const idle = [...this.apps.filter((_, index) => areTidy[index]), ...this.idleApps];
    const leaving = [...this.apps.filter((_, index) => !areTidy[index]), ...idle.splice(MOST_IDLE_APPS)];
    this.apps = [];
    this.idleApps = idle;
    await Promise.all([...leaving.map((app) => app.dispose()), this.closeOtherServers()]);
    this.server.reset();
    await this.server.start();
  }

  /** The lines of any log or console that hold a token, password, code or link which a server issued or received. */
  leaks(): string[] {
    const secrets = [this.server, ...this.otherServers].flatMap(({ record }) => record.secrets);
    return this.apps
      .flatMap((app) => [...app.log().split('\n'), ...app.consoleLines])
      .filter((line) => secrets.some((secret) => tells(line, secret)));
  }

  uncaughtErrors(): string[] {
    return this.apps.flatMap((app) => app.uncaughtErrors);
  }

  async saveEvidence(folder: string): Promise<void> {
    await Promise.all(this.apps.map((app, index) => app.saveEvidence(join(folder, `app-${index + 1}`))));
  }

  async close(): Promise<void> {
    await Promise.all([...[...this.apps, ...this.idleApps].map((app) => app.dispose()), this.server.close()]);
    await this.closeOtherServers();
  }

  private async closeOtherServers(): Promise<void> {
    await Promise.all(this.otherServers.splice(0).map((server) => server.close()));
  }
}
