import { spawn } from 'node:child_process';
import { resolve } from 'node:path';
import type { AppWindow } from '../api';
import { BaseApplication } from '../common/BaseApplication';
import type { DesktopParts } from '../common/DesktopParts';
import { ignore } from '../common/promises';
import { appDataFolder, downloadsFolder } from './desktop/folders';
import { FolderClaim } from './instance/FolderClaim';
import { type InstanceLock, takeInstanceLock } from './instance/singleInstance';
import type { ChromiumRuntimeOptions } from './options';

interface Machinery extends Pick<DesktopParts, 'open' | 'logInStart' | 'install'> {
  start(): Promise<void>;
  stop(): Promise<void>;
  /** Ends the engine without another word to the files. */
  abandon(): Promise<void>;
  openWindows(): AppWindow[];
  setDockBadge(text: string): void;
}

function startThisProcessAgain(ownArgs: readonly string[]): void {
  const args = [...process.execArgv, ...process.argv.slice(1, 2), ...ownArgs];
  spawn(process.execPath, args, { detached: true, stdio: 'ignore' }).on('error', ignore).unref();
}

/** Ties the application's life to the process: its lock, its signals, its end. */
export class ChromiumApplication extends BaseApplication {
  private lock: InstanceLock | undefined;
  private claim: FolderClaim | undefined;

  constructor(
    private readonly options: ChromiumRuntimeOptions,
    private readonly machinery: Machinery,
  ) {
    const folders = {
      app: resolve(options.appFolder),
      appData: resolve(options.appDataFolder ?? appDataFolder()),
      downloads: downloadsFolder(),
    };
    const { platform, arch } = process;
    const { args = process.argv.slice(2) } = options;
    super({ platform, arch, args, folders }, machinery, machinery.openWindows);
  }

  async takeSingleInstance(): Promise<boolean> {
    const { DISPLAY, WAYLAND_DISPLAY = '' } = process.env;
    // ":0.0" is the same as ":0".
    const ownScreen = (this.options.display ?? DISPLAY ?? WAYLAND_DISPLAY).replace(/\.\d+$/, '');
    const hearStart = (args: string[]) => {
      if (!this.hasQuit) this.emit('secondStart', args);
      return !this.hasQuit;
    };
    this.lock ??= await takeInstanceLock(this.folder('userData'), this.args, hearStart, ownScreen, (screen) => {
      if (ownScreen && screen && screen !== ownScreen) this.otherScreen = screen;
    });
    if (!this.lock) return false;
    if (!this.claim) {
      this.claim = new FolderClaim(this.folder('userData'), () => void this.loseFolder());
      this.otherComputer = await this.claim.take();
    }
    return this.otherComputer === undefined;
  }

  forgetOtherComputer(): void {
    this.claim?.forgetSilent();
  }

  private async loseFolder(): Promise<void> {
    if (this.hasQuit) return;
    this.emit('folderLost');
    await this.machinery.abandon();
    this.emit('trouble', 'Another computer has the user-data folder now, so the application ends here.');
    await this.exit(0);
  }

  private release(): void {
    this.claim?.release();
    this.lock?.release();
  }

  setDockBadge(text: string): void {
    this.machinery.setDockBadge(text);
  }

  protected async startEngine(): Promise<void> {
    if (!this.options.exit) this.obeySignals();
    try {
      await this.machinery.start();
    } catch (error) {
      await this.machinery.stop();
      this.release();
      throw error;
    }
  }

  private obeySignals(): void {
    const end = () => void this.quit().then(() => this.exit(0));
    process.on('SIGINT', end);
    // What the session manager sends at log-out and shutdown.
    for (const signal of ['SIGTERM', 'SIGHUP']) {
      process.on(signal, () => {
        this.emit('shutdown');
        end();
      });
    }
  }

  protected async endProcess(exitCode: number): Promise<void> {
    await this.machinery.stop();
    this.release();
    if (this.relaunchArgs && !this.startInstalling())
      (this.options.relaunch ?? startThisProcessAgain)(this.relaunchArgs);
    // A host that failed to start has set its code before it quit.
    (this.options.exit ?? process.exit)(exitCode || Number(process.exitCode ?? 0));
  }
}
