/*
 * Joins the parts of the runtime and orders their start and end. The constructor links them by
 * closures that look up the other parts only when called, so parts may refer to some that are made
 * later. `start` opens the loopback listener, chooses the window system, starts the disk reserve
 * and only then lets browsers start, for `startEngine` waits on `systemChosen`. A browser that
 * ends by itself is reported to `loseEngine`, which ends the application only when it was the
 * default session's.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { type Capture, type DesktopRuntime, RuntimeStartError } from '../api';
import { APP_HOST } from '../common/BaseApplication';
import { SessionList } from '../common/BaseSession';
import { BridgeDoor } from '../common/BridgeDoor';
import type { DesktopParts } from '../common/DesktopParts';
import { displaysFrom } from '../common/geometry';
import { KeyedEncryption } from '../common/KeyedEncryption';
import { deferred, ignore, messageOf } from '../common/promises';
import { ChromiumApplication } from './ChromiumApplication';
import { mediaAccessStatus } from './desktop/mediaAccess';
import { SystemDesktop } from './desktop/SystemDesktop';
import { DiskReserve } from './engine/DiskReserve';
import { Engine } from './engine/Engine';
import { ChromiumSession } from './network/ChromiumSession';
import type { ChromiumRuntimeOptions } from './options';
import { AppOrigin } from './origin/AppOrigin';
import { ChromiumWindows } from './windows/ChromiumWindows';
import { chooseWindowSystem } from './windows/chooseWindowSystem';
import type { WindowSystem } from './windows/WindowSystem';

export type { ChromiumRuntimeOptions };

/** The host's own requests come from a page without an address, which the browser keeps from plain servers in the own network. */
const OWN_NETWORK = '--disable-features=LocalNetworkAccessChecks';
const LOOPBACK_RULES = ['MAP * ~NOTFOUND', 'EXCLUDE 127.0.0.1', 'EXCLUDE localhost'];

/** The runtime on an installed Chromium, which it starts and drives over the debugging pipe. */
class ChromiumRuntime implements DesktopRuntime {
  readonly app: ChromiumApplication;
  readonly windows: ChromiumWindows;
  readonly sessions: SessionList<ChromiumSession>;
  readonly dialogs: DesktopParts['dialogs'];
  readonly secrets: DesktopParts['secrets'];
  readonly createTray: DesktopParts['createTray'];
  readonly notify: DesktopParts['notify'];
  readonly encryption: KeyedEncryption;
  readonly bridge = new BridgeDoor();
  /**
   * Before `start` has chosen a window system the list is empty, whereas `startedSystem` would
   * throw.
   */
  readonly displays = displaysFrom(() => this.system?.displays() ?? []);
  readonly capture: Capture = {
    sources: (options) => this.app.whenReady().then(() => this.startedSystem.captureSources(options)),
    accessStatus: mediaAccessStatus,
  };

  private readonly origin: AppOrigin;
  private readonly systemDesktop: SystemDesktop;
  private system: WindowSystem | undefined;
  /**
   * Resolved once by `start`, or rejected by `stop`; until then each `startEngine` waits.
   */
  private readonly systemChosen = deferred();
  /**
   * Stays 0 until `start` has the listener. `startEngine` reads it only after `systemChosen`, so
   * the 0 reaches no browser.
   */
  private originPort = 0;
  private reserve: DiskReserve | undefined;

  constructor(private readonly options: ChromiumRuntimeOptions) {
    this.systemDesktop = new SystemDesktop(() => ({ app: this.app, windows: this.windows }));
    // Parts from the options come second and so replace the system's own, one by one.
    const desktop: DesktopParts = { ...this.systemDesktop.parts, ...options.desktop };
    this.app = new ChromiumApplication(options, {
      open: desktop.open,
      install: desktop.install,
      logInStart: desktop.logInStart,
      start: () => this.start(),
      stop: () => this.stop(),
      // Kills all browsers side by side, where `stop` asks them to end and also closes the
      // desktop, the window system and the origin.
      abandon: async () => void (await Promise.all(this.sessions.all().map((session) => session.kill()))),
      openWindows: () => this.windows.all(),
      setDockBadge: (badgeLabel) =>
        this.sessions.default
          .engine()
          .then(({ browser }) => browser.tell('Browser.setDockTile', { badgeLabel }), ignore),
    });
    this.sessions = new SessionList((partition) => this.createSession(partition));
    this.origin = new AppOrigin({
      pagesFolder: join(this.app.folder('app'), 'pages'),
      forwardTarget: (path) => this.sessions.default.forwardTarget(path),
      send: (url, request) => this.sessions.default.request(url, request),
    });
    const { app, sessions, origin, displays, bridge: door } = this;
    this.windows = new ChromiumWindows({ app, sessions, origin, displays, door, system: () => this.startedSystem });
    this.dialogs = desktop.dialogs;
    this.secrets = desktop.secrets;
    this.createTray = desktop.createTray;
    this.notify = desktop.notify;
    this.encryption = new KeyedEncryption(desktop.secrets, () => app.name);
  }

  /** Where a second driver can attach, when the browser was given the switch `--remote-debugging-port=0`. */
  async debuggingUrl(partition?: string): Promise<string> {
    const { folder } = await this.sessions.partition(partition).engine();
    // The browser may answer on its pipe before it has written the file.
    for (const deadline = Date.now() + 30_000; Date.now() < deadline; await pause(25)) {
      // The port is the first line. A line break proves that it is complete: `41235` and a break
      // give 41235, while a half-written `412` without one is read again 25 ms later. A file that
      // is not there yet counts as empty.
      const text = await readFile(join(folder, 'DevToolsActivePort'), 'utf8').catch(() => '');
      if (text.includes('\n')) return `http://127.0.0.1:${Number.parseInt(text, 10)}`;
    }
    throw new Error('The browser has opened no debugging port');
  }

  private get startedSystem(): WindowSystem {
    if (!this.system) throw new Error('The application has not been started');
    return this.system;
  }

  private createSession(partition: string | undefined): ChromiumSession {
    return new ChromiumSession(partition, {
      userDataFolder: () => this.app.folder('userData'),
      startEngine: (folder) => this.startEngine(folder, partition),
      onEngineLost: () => this.loseEngine(partition),
      trouble: (sentence) => this.app.emit('trouble', sentence),
      trusts: (error) => this.app.trusts(error),
    });
  }

  private async start(): Promise<void> {
    // Comes first because the port goes into the resolver rule of the default browser.
    this.originPort = await this.origin.listen().catch((error) => {
      throw new RuntimeStartError(`No port of the loopback address can be opened (${messageOf(error)}).`);
    });
    this.system = await chooseWindowSystem(this.options, this.app.name);
    this.reserve = new DiskReserve(this.app.folder('userData'), () => this.app.emit('diskFull'));
    this.reserve.start();
    // `system` and `originPort` must be set by now, since waiting engines read both at once. It
    // must also precede the request for the default engine below, whose start waits for this
    // promise.
    this.systemChosen.resolve();
    await this.system.prepare(await this.sessions.default.engine());
  }

  private async startEngine(folder: string, partition: string | undefined): Promise<Engine> {
    // A session can be asked for its engine before the application has started. The quit check
    // follows the wait because the application may have quit meanwhile.
    await this.systemChosen.promise;
    if (this.app.hasQuit) throw new Error('closed');
    const { browser, browserSwitches = [], loopbackOnly, display } = this.options;
    const isDefault = partition === undefined;
    const rules = [
      `MAP ${APP_HOST}:80 ${isDefault ? `127.0.0.1:${this.originPort}` : '~NOTFOUND'}`,
      ...(loopbackOnly ? LOOPBACK_RULES : []),
    ];
    // The array of rules becomes text with commas between its items, which is how the switch
    // separates them.
    const switches = [
      ...this.startedSystem.switches(isDefault),
      ...(isDefault ? [OWN_NETWORK] : []),
      `--host-resolver-rules=${rules}`,
      ...browserSwitches,
    ];
    // A failed start of an outside browser is announced here and still thrown to whoever asked for
    // the engine. After quitting it is expected, so nothing is announced.
    return Engine.start(folder, { switches, program: browser, display, keepsHistory: !isDefault }).catch((error) => {
      if (!isDefault && !this.app.hasQuit) this.app.emit('outsidePagesFailed', messageOf(error));
      throw error;
    });
  }

  private loseEngine(partition: string | undefined): void {
    // Once the application has quit, browsers are meant to end.
    if (this.app.hasQuit) return;
    if (partition !== undefined) {
      this.app.emit('trouble', 'The Chromium of the outside pages has ended unexpectedly; they were closed.');
      return;
    }
    const sentence = 'Chromium has ended unexpectedly, so the application ends too.';
    this.app.emit('trouble', sentence);
    this.app.emit('engineLost');
    // Both events go out before the exit, so that listeners still hear them. The sentence goes to
    // the error stream only if the options bring no `exit` of their own.
    if (!this.options.exit) process.stderr.write(`${sentence}\n`);
    void this.app.exit(1);
  }

  private async stop(): Promise<void> {
    this.reserve?.stop();
    // Frees the engine starts that still wait, when `start` failed or never came so far. After
    // `start` has resolved the promise this changes nothing.
    this.systemChosen.reject(new Error('closed'));
    const sessions = this.sessions.all().map((session) => session.stop().catch(ignore));
    // The window system and the origin close only after every session has settled, because running
    // browsers still use them. One session that fails to stop does not hold up the others.
    await Promise.all([this.systemDesktop.close(), ...sessions]);
    this.system?.close();
    this.origin.close();
  }
}

export function createChromiumRuntime(options: ChromiumRuntimeOptions): ChromiumRuntime {
  return new ChromiumRuntime(options);
}
