import { join, resolve } from 'node:path';
import type {
  Application,
  ApplicationEvents,
  AppWindow,
  CertificateError,
  FolderKind,
  Off,
  OtherComputer,
} from '../api';
import type { DesktopParts } from './DesktopParts';
import { Emitter } from './Emitter';
import { deferred, messageOf } from './promises';

export const APP_HOST = 'app.localhost';
export const APP_ORIGIN = `http://${APP_HOST}`;

const OPENABLE_SCHEMES = ['http:', 'https:', 'ftp:', 'mailto:', 'tel:'];

interface ApplicationFacts {
  platform: string;
  arch: string;
  args: readonly string[];
  folders: Record<'app' | 'appData' | 'downloads', string>;
}

/** The life of the application, from its folders to its end, whichever form serves it. */
export abstract class BaseApplication extends Emitter<ApplicationEvents> implements Application {
  readonly platform: string;
  readonly arch: string;
  readonly args: readonly string[];
  readonly execPath = process.execPath;
  name = 'desktop-application';
  launcher: string | undefined;
  otherScreen: string | undefined;
  otherComputer: OtherComputer | undefined;
  /** Set once a relaunch is asked for. */
  relaunchArgs: readonly string[] | undefined;
  hasQuit = false;
  private packageToInstall: string | undefined;
  private userDataFolder: string | undefined;
  private readonly ready = deferred();
  private starting: Promise<void> | undefined;
  private ending: Promise<void> | undefined;
  private isQuitting = false;
  private judge: ((error: CertificateError) => Promise<boolean>) | undefined;

  constructor(
    private readonly facts: ApplicationFacts,
    private readonly desktop: Pick<DesktopParts, 'open' | 'logInStart' | 'install'>,
    private readonly openWindows: () => AppWindow[],
  ) {
    super();
    this.platform = facts.platform;
    this.arch = facts.arch;
    this.args = facts.args;
  }

  abstract takeSingleInstance(): Promise<boolean>;
  abstract forgetOtherComputer(): void;
  abstract setDockBadge(text: string): void;
  protected abstract startEngine(): Promise<void>;
  protected abstract endProcess(exitCode: number): Promise<void>;

  get isPackaged(): boolean {
    return this.launcher !== undefined;
  }

  get logInStart(): Application['logInStart'] {
    return this.desktop.logInStart;
  }

  folder(kind: FolderKind): string {
    if (kind === 'logs') return join(this.folder('userData'), 'logs');
    if (kind === 'userData') return this.userDataFolder ?? join(this.facts.folders.appData, this.name);
    return this.facts.folders[kind];
  }

  setUserDataFolder(path: string): void {
    this.userDataFolder = path;
  }

  pageUrl(page: string): string {
    return `${APP_ORIGIN}/${page}`;
  }

  start(): Promise<void> {
    this.starting ??= this.startEngine().then(this.ready.resolve);
    return this.starting;
  }

  whenReady(): Promise<void> {
    return this.ready.promise;
  }

  get willRelaunch(): boolean {
    return this.relaunchArgs !== undefined;
  }

  relaunchAfterQuit(args = this.args): void {
    this.relaunchArgs = args;
  }

  installBeforeRelaunch(packageFile: string): void {
    this.packageToInstall = resolve(packageFile);
  }

  /** True when a package waits: the relaunch then follows its installation. */
  protected startInstalling(): boolean {
    if (!(this.packageToInstall && this.launcher && this.relaunchArgs)) return false;
    this.desktop.install(this.packageToInstall, [this.launcher, ...this.relaunchArgs]);
    return true;
  }

  async quit(): Promise<void> {
    if (this.isQuitting) return this.ending;
    this.isQuitting = true;
    this.emit('beforeQuit');
    for (const window of this.openWindows().toReversed()) window.close();
    if (this.openWindows().length === 0) return this.exit(0);
    this.isQuitting = false;
  }

  /** Ends the application without asking any window. */
  exit(exitCode: number): Promise<void> {
    if (this.hasQuit) return this.ending ?? Promise.resolve();
    this.isQuitting = true;
    this.hasQuit = true;
    for (const window of this.openWindows()) window.destroy();
    this.emit('willExit');
    this.ending = this.endProcess(exitCode);
    return this.ending;
  }

  reportAllWindowsClosed(): void {
    if (!this.isQuitting) this.emit('allWindowsClosed');
  }

  judgeCertificates(judge: (error: CertificateError) => Promise<boolean>): Off {
    this.judge = judge;
    return () => {
      if (this.judge === judge) this.judge = undefined;
    };
  }

  async trusts(error: CertificateError): Promise<boolean> {
    try {
      return (await this.judge?.(error)) === true;
    } catch (failure) {
      this.emit('trouble', `A certificate could not be judged: ${messageOf(failure)}`);
      return false;
    }
  }

  async openAddress(url: string): Promise<void> {
    const { protocol, href } = new URL(url);
    if (!OPENABLE_SCHEMES.includes(protocol)) throw new Error(`Addresses of the scheme "${protocol}" are not opened`);
    await this.desktop.open(href);
  }

  openPath(path: string): Promise<void> {
    return this.desktop.open(resolve(path));
  }
}
